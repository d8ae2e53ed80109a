#pragma once

// One connection of one player to their match: orders come in through it, and what the player may know goes out, as
// fast as they take it.

#include <memory>
#include <string>

#include "Hosting/Players/HumanSeat.h"
#include "Networking/Snapshots/SnapshotSender.h"
#include "Networking/Wire/BootstrapText.h"
#include "Networking/Wire/ClientFrame.h"
#include "Networking/Wire/PrivateText.h"
#include "Server/Web/WebSocket.h"

namespace Ordovan::Server {

class PlayerLink {
public:
    /// `welcome` tells the player where they are. The seat must outlive the link.
    PlayerLink(Hosting::HumanSeat& seat, const Networking::Bootstrap& welcome, std::shared_ptr<WebSocket> socket,
               double now);
    /// Says goodbye.
    ~PlayerLink();
    PlayerLink(const PlayerLink&) = delete;
    PlayerLink& operator=(const PlayerLink&) = delete;

    bool IsOpen() const { return isOpen_; }
    /// The line may be cut without a word. Whoever is there answers each picture.
    bool IsSilent() const { return now_ - heardAt_ > 4; }
    /// Whoever sees the battlefield says so by steering nobody yet.
    bool IsLoading() const { return isLoading_; }
    /// After each step of the match; `now` is in seconds, on a clock that never jumps.
    void Update(double now, const SharedList<Match::MissingPlayer>& missing, bool isOver = false);
    /// The player goes on from another connection, and this one must not come back by itself.
    void GiveWay() { socket_->Close(Networking::PlaysElsewhere); }

private:
    void Take(const Networking::SocketMessage& message);
    void Do(const Match::CommandRequest& order);
    void Do(const Networking::PossessionMessage& message);
    void Do(const Networking::SnapshotAcknowledgement& acknowledgement) { sender_.Receive(acknowledgement); }
    void Do(const Networking::SnapshotRequest& request) { sender_.Receive(request, now_); }
    void TellWhatBecameOfOrders();
    void SendPicture(const SharedList<Match::MissingPlayer>& missing);

    Hosting::HumanSeat& seat_;
    Networking::RecipientBinding binding_;
    std::shared_ptr<WebSocket> socket_;
    Networking::SnapshotSender sender_;
    Networking::PlayerNews news_;
    /// The number of the last that has come.
    std::int64_t newestOrder_ = 0;
    bool isOpen_ = true;
    bool isLoading_ = true;
    double now_;
    double heardAt_;
    double nextPictureAt_ = 0;
};

}  // namespace Ordovan::Server
