#pragma once

// Everything that the game knows of the server it plays on. One for the program.
//
//     online.TrySetServer("friend.example:7717#BwtcZbmp...");
//     ...once a frame:
//     online.Update(now);
//     if (PrivateRoom* room = online.Room()) Show(*room);

#include <memory>
#include <optional>
#include <string_view>

#include "Networking/Services/Account.h"
#include "Networking/Services/OnlineProgress.h"
#include "Networking/Services/PrivateRoom.h"

namespace Ordovan::Networking {

class Online {
public:
    /// Leaves the server before. False for what is no address.
    bool TrySetServer(std::string_view address);
    /// Null until one is set.
    const ServerAddress* Server() const { return link_ ? &link_->Http.Server() : nullptr; }

    void Update(double now);

    /// Null without a server.
    HttpClient* Http() { return link_ ? &link_->Http : nullptr; }

    /// Null without a server.
    Networking::Account* Account() { return link_ ? &link_->Who : nullptr; }
    bool IsSignedIn() const { return link_ && link_->Who.IsSignedIn(); }
    // Of the player who is signed in; null without one. They go with the session.
    PrivateRoom* Room() { return member_ ? &member_->Room : nullptr; }
    OnlineProgress* Progress() { return member_ ? &member_->Progress : nullptr; }

    NetThread& Net() { return net_; }

private:
    struct Link {
        Link(NetThread& net, ServerAddress server) : Http(net, std::move(server)), Who(Http) {}

        HttpClient Http;
        Networking::Account Who;
    };
    struct Member {
        explicit Member(Networking::Account& account) : Session(account.Session()), Room(account), Progress(account) {}

        int Session;
        PrivateRoom Room;
        OnlineProgress Progress;
    };

    NetThread net_;
    std::unique_ptr<Link> link_;
    std::unique_ptr<Member> member_;
};

}  // namespace Ordovan::Networking
