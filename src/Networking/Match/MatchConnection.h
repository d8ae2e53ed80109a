#pragma once

// One connection of a player to their match, from the ticket to its end. It never connects again by itself.
//
//     MatchConnection connection(net, server, std::move(ticket), owner, lastPicture, session);
//     ...once a frame:
//     connection.Update(now);
//     if (connection.Picture()) Show(*connection.Picture());
//     for (const CommandReceipt& receipt : connection.TakeReceipts()) ...

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "Networking/Match/PictureBuilder.h"
#include "Networking/Snapshots/SnapshotReceiver.h"
#include "Networking/Sockets/MatchSocket.h"
#include "Networking/Wire/BootstrapText.h"
#include "Networking/Wire/ReceiptText.h"
#include "Networking/Wire/RoomText.h"

namespace Ordovan::Networking {

class MatchConnection {
public:
    /// `former` is the last picture of the connection before, if there was one: what it knew stays known. `session` is
    /// that of the connection before when this one only mends it, and leaves the place to another device that has it.
    MatchConnection(NetThread& net, const ServerAddress& server, MatchTicket ticket, std::int64_t owner,
                    std::shared_ptr<const Match::PlayerPicture> former, std::string_view session);

    /// Reads what has come, up to the next picture. `now` in seconds, on a clock that never jumps.
    void Update(double now);

    /// Over: it was cut, was silent for too long, or said what can't be.
    bool IsBroken() const { return isBroken_; }
    /// The player plays from somewhere else now, and that is why.
    bool IsReplaced() const { return isBroken_ && socket_.CloseReason() == PlaysElsewhere; }
    /// Pictures should have come meanwhile.
    bool IsSilent() const { return isSilent_; }
    /// Which match it is; none until the server has said so.
    const std::optional<Bootstrap>& Welcome() const { return welcome_; }
    /// The newest one; null until the first has come.
    const std::shared_ptr<const Match::PlayerPicture>& Picture() const { return picture_; }

    std::vector<CommandReceipt> TakeReceipts() { return std::exchange(receipts_, {}); }
    std::vector<double> TakeSalvages() { return std::exchange(salvages_, {}); }
    std::vector<Match::PossessionRefusal> TakeSteeringRefusals() { return std::exchange(steeringRefusals_, {}); }

    /// A frame of the player's. False when it can't be sent now.
    bool Send(std::span<const std::uint8_t> frame) { return socket_.SendBinary(frame); }

private:
    /// False when there is nothing more.
    bool TakeSome(double now);
    void Take(const SocketMessage& message, double now);
    void TakeText(const std::string& text, double now);
    void TakePicture(const TeamSnapshot& snapshot);

    MatchDescriptor match_;
    std::int64_t owner_;
    std::shared_ptr<const Match::PlayerPicture> former_;
    MatchSocket socket_;
    std::optional<Bootstrap> welcome_;
    std::optional<SnapshotReceiver> receiver_;
    std::optional<PictureBuilder> builder_;
    std::shared_ptr<const Match::PlayerPicture> picture_;
    std::vector<CommandReceipt> receipts_;
    std::vector<double> salvages_;
    std::vector<Match::PossessionRefusal> steeringRefusals_;
    std::int64_t refusalsHeard_ = 0;
    double heardAt_ = 0;
    bool isBroken_ = false;
    bool isSilent_ = false;
};

}  // namespace Ordovan::Networking
