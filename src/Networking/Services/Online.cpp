#include "Networking/Services/Online.h"

#include <utility>

namespace Ordovan::Networking {

bool Online::TrySetServer(std::string_view text) {
    auto address = ServerAddress::Parse(text);
    if (!address) {
        return false;
    }
    if (!link_ || link_->Http.Server() != *address) {
        member_.reset();
        link_ = std::make_unique<Link>(net_, *std::move(address));
    }
    return true;
}

void Online::Update(double now) {
    if (!link_) {
        return;
    }
    Networking::Account& account = link_->Who;
    account.Update(now);
    if (member_ && (!account.IsSignedIn() || member_->Session != account.Session())) {
        member_.reset();
    }
    if (!member_ && account.IsSignedIn()) {
        member_ = std::make_unique<Member>(account);
    }
    if (member_) {
        member_->Room.Update(now);
        member_->Progress.Update();
    }
}

}  // namespace Ordovan::Networking
