#include "Commanders/Base/McvNode.h"

#include <algorithm>
#include <array>
#include <utility>

#include "Match/Entities/McvConfig.h"

namespace Ordovan::Commanders {
namespace {

/// Credits of a commander who can afford a reserve.
constexpr double RichCredits = 3500;
constexpr double PurchaseSeconds = 35;

constexpr double DriveSeconds = 30;
/// It may take so long to start.
constexpr double StartSeconds = 2;
/// Between two decisions, less is standing still.
constexpr double LeastMotion = 0.1;

constexpr double RingDistance = 48;
constexpr int Rings = 3;
constexpr double MapMargin = 40;
constexpr double Diagonal = 0.70710678118654752;
/// Eight directions, the first along x.
constexpr std::array<std::array<double, 2>, 8> Directions{{{1, 0},
                                                           {Diagonal, Diagonal},
                                                           {0, 1},
                                                           {-Diagonal, Diagonal},
                                                           {-1, 0},
                                                           {-Diagonal, -Diagonal},
                                                           {0, -1},
                                                           {Diagonal, -Diagonal}}};
constexpr int Places = Rings * static_cast<int>(Directions.size());

}  // namespace

void McvNode::Tick(AiBlackboard& board) {
    const EntityState* mcv = board.FindOwnUnit(McvConfig::McvId);
    if (board.Owns(McvConfig::YardId)) {
        anchor_ = board.Base;
        triedPlaces_ = 0;
        leftAt_.reset();
        hasTriedHere_ = false;
    } else if (mcv) {
        FoundNewBase(board, *mcv);
    }
    if (!mcv) {
        BuyReserve(board);
    }
}

void McvNode::BuyReserve(AiBlackboard& board) {
    if (board.Now >= nextPurchaseAt_ && board.Credits > RichCredits && board.Owns("WarFactory") &&
        board.Owns("CommunicationsCenter")) {
        nextPurchaseAt_ = board.Now + PurchaseSeconds;
        board.TryProduce(McvConfig::McvId);
    }
}

void McvNode::FoundNewBase(AiBlackboard& board, const EntityState& mcv) {
    anchor_ = anchor_ ? anchor_ : mcv.Position;
    const auto lastPosition = std::exchange(lastPosition_, mcv.Position);
    const bool isMoving = !lastPosition || GroundDistance(*lastPosition, mcv.Position) >= LeastMotion;
    if (leftAt_) {
        const double driven = board.Now - *leftAt_;
        if (driven >= DriveSeconds && isMoving) {
            DriveOn(board, mcv);
            return;
        }
        if (isMoving || driven < StartSeconds) {
            return;
        }
        leftAt_.reset();
    } else if (isMoving) {
        return;
    }
    if (hasTriedHere_) {
        DriveOn(board, mcv);
    } else {
        hasTriedHere_ =
            board.Orders.Submit(CommandKind::UseUnitAbility, Payload::UnitsAbility{{mcv.Key.Id}, "DeployMcv"});
    }
}

void McvNode::DriveOn(AiBlackboard& board, const EntityState& mcv) {
    hasTriedHere_ = false;
    leftAt_.reset();
    if (board.Orders.Submit(CommandKind::Move, Payload::UnitsAt{{mcv.Key.Id}, NextPlace(board)})) {
        leftAt_ = board.Now;
    }
}

WorldPosition McvNode::NextPlace(const AiBlackboard& board) {
    const auto place = static_cast<std::size_t>(triedPlaces_);
    triedPlaces_ = (triedPlaces_ + 1) % Places;
    const auto& [x, z] = Directions[place % Directions.size()];
    const double distance = RingDistance * static_cast<double>(place / Directions.size() + 1);
    const auto onMap = [](double position, double size) {
        return std::max(MapMargin, std::min(size - MapMargin, position));
    };
    const MatchState& state = board.World.State();
    return {onMap(anchor_->X + x * distance, state.MapWidth()), 0, onMap(anchor_->Z + z * distance, state.MapHeight())};
}

}  // namespace Ordovan::Commanders
