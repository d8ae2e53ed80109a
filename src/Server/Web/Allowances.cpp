#include "Server/Web/Allowances.h"

namespace Ordovan::Server {

std::optional<Subscription> Allowances::TryConnect(const std::string& address) {
    Visitor& visitor = visitors_[address];
    if (connections_ >= limits_.Connections || visitor.Connections >= limits_.ConnectionsPerAddress) {
        return std::nullopt;
    }
    ++connections_;
    ++visitor.Connections;
    return Subscription([this, address] {
        --connections_;
        --visitors_[address].Connections;
        ForgetIdle();
    });
}

bool Allowances::TrySignIn(const std::string& address) {
    Visitor& visitor = visitors_[address];
    const auto now = std::chrono::steady_clock::now();
    if (now >= visitor.PeriodEnd) {
        visitor.SignIns = 0;
        visitor.PeriodEnd = now + limits_.SignInPeriod;
    }
    return ++visitor.SignIns <= limits_.SignInsPerAddress;
}

void Allowances::ForgetIdle() {
    const auto now = std::chrono::steady_clock::now();
    std::erase_if(visitors_,
                  [&](const auto& entry) { return entry.second.Connections == 0 && now >= entry.second.PeriodEnd; });
}

}  // namespace Ordovan::Server
