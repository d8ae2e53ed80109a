#include "Server/Web/Allowances.h"

#include <algorithm>

namespace Ordovan::Server {

std::shared_ptr<Place> Allowances::TryConnect(const std::string& address) {
    Visitor& visitor = visitors_[address];
    const auto own =
        std::ranges::count_if(places_, [&](const Place* each) { return &each->Whose == &visitor && !each->IsKept; });
    const bool isFull = static_cast<int>(places_.size()) >= limits_.Connections;
    if (own >= limits_.ConnectionsPerAddress || (isFull && !TryMakeRoom(visitor, own))) {
        ForgetIdle();
        return nullptr;
    }
    auto place = std::make_shared<Place>(Place{address, visitor});
    ++visitor.Places;
    places_.push_back(place.get());
    place->End = Subscription([this, &visitor, left = place.get()] {
        --visitor.Places;
        places_.remove(left);
        ForgetIdle();
    });
    return place;
}

bool Allowances::TryMakeRoom(const Visitor& newcomer, std::int64_t own) {
    const auto claim = [](const Place* each) {
        return each->IsKept ? std::pair(false, 0) : std::pair(!each->Whose.IsFriend, each->Whose.Places);
    };
    // The oldest place of the greediest.
    const auto found = std::ranges::max_element(places_, {}, claim);
    if (found == places_.end() || (*found)->IsKept) {
        return false;
    }
    const Visitor& greediest = (*found)->Whose;
    // Two who both take much don't push each other out.
    if (greediest.IsFriend == newcomer.IsFriend ? greediest.Places <= 2 * own : greediest.IsFriend) {
        return false;
    }
    const Place& place = **found;
    places_.erase(found);
    if (place.Cut) {
        place.Cut();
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
    std::erase_if(visitors_, [&](const auto& entry) {
        const Visitor& each = entry.second;
        return each.Places == 0 && each.Waiting == 0 && !each.IsFriend && now >= each.PeriodEnd;
    });
}

}  // namespace Ordovan::Server
