#include "Server/Web/Allowances.h"

namespace Ordovan::Server {

std::optional<Subscription> Allowances::TryConnect(const std::string& address) {
    int all = 0;
    for (const auto& [each, visitor] : visitors_) {
        all += visitor.Connections;
    }
    if (all >= limits_.Connections || visitors_[address].Connections >= limits_.ConnectionsPerAddress) {
        return std::nullopt;
    }
    return Count(address, &Visitor::Connections);
}

std::optional<Subscription> Allowances::TryWait(const std::string& address) {
    if (visitors_[address].Waiting >= limits_.WaitingPerAddress) {
        return std::nullopt;
    }
    return Count(address, &Visitor::Waiting);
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

Subscription Allowances::Count(const std::string& address, int Visitor::*number) {
    ++(visitors_[address].*number);
    return Subscription([this, address, number] {
        --(visitors_[address].*number);
        ForgetIdle();
    });
}

void Allowances::ForgetIdle() {
    const auto now = std::chrono::steady_clock::now();
    std::erase_if(visitors_, [&](const auto& entry) {
        const Visitor& visitor = entry.second;
        return visitor.Connections == 0 && visitor.Waiting == 0 && now >= visitor.PeriodEnd;
    });
}

}  // namespace Ordovan::Server
