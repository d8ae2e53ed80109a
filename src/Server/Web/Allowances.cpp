#include "Server/Web/Allowances.h"

#include <algorithm>

namespace Ordovan::Server {

std::shared_ptr<Place> Allowances::TryConnect(const std::string& address) {
    int own = 0;
    std::erase_if(places_, [&](const std::weak_ptr<Place>& each) {
        const auto place = each.lock();
        own += place && !place->IsKept && place->Address == address ? 1 : 0;
        return !place;
    });
    const bool isFull = static_cast<int>(places_.size()) >= limits_.Connections;
    if (own >= limits_.ConnectionsPerAddress || (isFull && !TryMakeRoom(own))) {
        return nullptr;
    }
    auto place = std::make_shared<Place>(Place{address});
    places_.push_back(place);
    return place;
}

bool Allowances::TryMakeRoom(int own) {
    std::map<std::string, int> counts;
    for (const auto& each : places_) {
        ++counts[each.lock()->Address];
    }
    const auto greed = [&](const std::weak_ptr<Place>& each) {
        const auto place = each.lock();
        return place->IsKept ? 0 : counts[place->Address];
    };
    // The oldest place of them.
    const auto greediest = std::ranges::max_element(places_, {}, greed);
    // Two who both take much don't push each other out.
    if (greediest == places_.end() || greed(*greediest) <= 2 * own) {
        return false;
    }
    const auto place = greediest->lock();
    places_.erase(greediest);
    if (place->Cut) {
        place->Cut();
    }
    return true;
}

std::optional<Subscription> Allowances::TryWait(const std::string& address) {
    if (visitors_[address].Waiting >= limits_.WaitingPerAddress) {
        return std::nullopt;
    }
    ++visitors_[address].Waiting;
    return Subscription([this, address] {
        --visitors_[address].Waiting;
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
                  [&](const auto& entry) { return entry.second.Waiting == 0 && now >= entry.second.PeriodEnd; });
}

}  // namespace Ordovan::Server
