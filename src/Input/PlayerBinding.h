#pragma once

// For whom the controls work: one player of one match, what he sees, and where his commands go.

#include <cstdint>
#include <string>

#include "Input/Contracts.h"

namespace Ordovan::Input {

struct InputIdentity {
    std::int64_t Owner = 0;
    int Team = 0;
    std::string SessionId;
    /// 1 in a local match; a server counts its sessions.
    std::int64_t SessionGeneration = 1;

    /// A player's owner and team, and a printable session id of at most 128 characters.
    bool IsValid() const;
    bool operator==(const InputIdentity&) const = default;
};

struct PlayerBinding {
    InputIdentity Identity;
    Uid MatchUid;
    std::int64_t Epoch = 0;
    IInputCommandSink& Commands;
    const IVisibleEntityProvider& Entities;
    IRtsCamera& Camera;
};

/// Commands of the player at this machine. Whether they are accepted, the host tells him by itself.
class LocalInputCommandSink final : public IInputCommandSink {
public:
    LocalInputCommandSink(Core::ActorHandle actor, Core::ICommandIngress& ingress)
        : actor_(std::move(actor)), ingress_(ingress) {}

    bool IsAvailable() const override { return true; }
    bool TrySubmit(const Core::CommandRequest& request) override {
        ingress_.Submit(actor_, request);
        return true;
    }

private:
    Core::ActorHandle actor_;
    Core::ICommandIngress& ingress_;
};

}  // namespace Ordovan::Input
