#pragma once

// Both ends of a match's connection, without sockets between them.
//
//     Carriage carriage(battle.Bootstrap());
//     const auto arrived = carriage.Carry(*battle.Draw());

#include <memory>

#include "Networking/Match/PictureBuilder.h"
#include "Networking/Snapshots/SnapshotSender.h"

namespace Ordovan::Networking {

struct Carriage {
    explicit Carriage(const Bootstrap& bootstrap, std::shared_ptr<const Match::PlayerPicture> former = nullptr)
        : Binding(bootstrap.Binding),
          Sender(Binding),
          Receiver(Binding, 0),
          Builder(ReadBootstrap(WriteBootstrap(bootstrap), bootstrap.Match, bootstrap.Owner), std::move(former)) {}

    /// What the client makes of it; null when it asks for a whole snapshot instead.
    std::shared_ptr<const Match::PlayerPicture> Carry(const Match::PlayerPicture& picture,
                                                      const PlayerNews& news = {}) {
        Builder.Stage(Json::Read(WritePrivateText(Binding, Sender.NextRevision(), picture, news), MaxServerTextSize));
        std::shared_ptr<const Match::PlayerPicture> built;
        for (const auto& frame : Sender.Send(*picture.View, 0)) {
            if (const auto snapshot = Receiver.Receive(frame, 0)) {
                built = Builder.Build(*snapshot);
                Sender.Receive(ReadFrame<SnapshotAcknowledgement>(Binding, snapshot->Acknowledgement));
            }
        }
        return built;
    }

    RecipientBinding Binding;
    SnapshotSender Sender;
    SnapshotReceiver Receiver;
    PictureBuilder Builder;
};

}  // namespace Ordovan::Networking
