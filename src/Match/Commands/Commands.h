#pragma once

// Everything that a player or a computer commander may ask of a match.
//
//     CommandRequest request{stamp.MatchUid, stamp.Epoch, ++sequence, CommandKind::Move,
//                            Payload::UnitsAt{{7, 8}, {120, 0, 300}}};
//     ingress.Submit(actor, request);

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "Match/Entities/Entity.h"
#include "Match/Entities/Roster.h"

namespace Ordovan::Match {

enum class CommandKind : std::int32_t {
    Move,
    AttackMove,
    AttackTarget,
    Stop,
    Scatter,
    QueueMove,
    SetStance,
    LoadTransport,
    UnloadTransport,
    UseUnitAbility,
    PlaceBuilding,
    ProduceUnit,
    CancelProduction,
    SetRallyPoint,
    SellBuilding,
    RepairBuilding,
    IonStrike,
    Airdrop,
    RequestFullSnapshot,
    ReverseMove,
    EnterStructure,
    ExitStructure,
    AttackStructure
};
constexpr CommandKind LastOf(CommandKind) {
    return CommandKind::AttackStructure;
}

/// Whom units fight that have nobody to attack: whoever comes near, whom they reach from their place, or, with
/// Standground, nobody at all. Players read "pursue", "hold" and "no fire".
enum class UnitStance : std::int32_t { Aggressive, Hold, Standground };
constexpr UnitStance LastOf(UnitStance) {
    return UnitStance::Standground;
}

/// The arguments of commands, one struct for each shape. A selection names 1 to 30 units by their ids.
namespace Payload {

struct Units {
    std::vector<std::int64_t> Selection{};
    bool operator==(const Units&) const = default;
};
struct UnitsAt {
    std::vector<std::int64_t> Selection{};
    WorldPosition Position{};
    bool operator==(const UnitsAt&) const = default;
};
struct UnitsTarget {
    std::vector<std::int64_t> Selection{};
    EntityKey Target{};
    bool operator==(const UnitsTarget&) const = default;
};
struct UnitsStance {
    std::vector<std::int64_t> Selection{};
    UnitStance Stance{};
    bool operator==(const UnitsStance&) const = default;
};
struct UnitsAbility {
    std::vector<std::int64_t> Selection{};
    /// Empty for the one that each unit has.
    std::string Ability{};
    bool operator==(const UnitsAbility&) const = default;
};
struct Entity {
    EntityKey Target{};
    bool operator==(const Entity&) const = default;
};
struct BuildingAt {
    EntityKey Building{};
    WorldPosition Position{};
    bool operator==(const BuildingAt&) const = default;
};
struct Production {
    EntityKey Building{};
    std::string UnitType{};
    bool operator==(const Production&) const = default;
};
struct Cancellation {
    EntityKey Building{};
    /// Counted from 1. Without it, or without a type, the last in the queue goes.
    std::optional<std::int32_t> QueueIndex{};
    std::string UnitType{};
    bool operator==(const Cancellation&) const = default;
};
struct Placement {
    std::string BuildingType{};
    std::int32_t GridX = 0;
    std::int32_t GridZ = 0;
    bool operator==(const Placement&) const = default;
};
struct At {
    WorldPosition Position{};
    /// "ion", also when empty, or "nuke". An airdrop names none.
    std::string Strike{};
    bool operator==(const At&) const = default;
};
struct Snapshot {
    std::optional<std::int64_t> KnownRevision{};
    bool operator==(const Snapshot&) const = default;
};

}  // namespace Payload

/// What a command says, in the order of the online protocol, which counts the shapes from 1.
using CommandPayload = std::variant<Payload::Units, Payload::UnitsAt, Payload::UnitsTarget, Payload::UnitsStance,
                                    Payload::UnitsAbility, Payload::Entity, Payload::BuildingAt, Payload::Production,
                                    Payload::Cancellation, Payload::Placement, Payload::At, Payload::Snapshot>;

/// The units that a command is for. Null when it names none.
const std::vector<std::int64_t>* SelectionOf(const CommandPayload& payload);
/// The unit or building that it names besides those. Null when there is none.
const EntityKey* TargetOf(const CommandPayload& payload);

struct CommandRequest {
    Uid MatchUid;
    std::int64_t Epoch = 0;
    /// Rises within one session of the sender.
    std::int64_t Sequence = 0;
    CommandKind Kind{};
    CommandPayload Payload;
    std::int32_t ProtocolVersion = 1;

    bool operator==(const CommandRequest&) const = default;
};

enum class CommandStatus : std::int32_t {
    Queued,
    Accepted,
    NoOp,
    Malformed,
    Unauthorized,
    StaleMatch,
    WrongPhase,
    SequenceConflict,
    OldSequence,
    QueueFull,
    RateLimited,
    Unregistered,
    Refused,
    HandlerFailure
};
constexpr CommandStatus LastOf(CommandStatus) {
    return CommandStatus::HandlerFailure;
}

/// Why a command was refused, in terms that a player may be told.
enum class SafeRefusal : std::int32_t {
    None,
    InsufficientCredits,
    MissingPrerequisites,
    InvalidPlacement,
    ProducerUnavailable,
    AbilityCharging,
    LowPower,
    UnitLimit,
    BuildingLimit,
    /// No engineer can take it.
    NotForTaking,
    /// Nobody who was told to attack it could ever hurt it.
    OutOfTheirPower
};
constexpr SafeRefusal LastOf(SafeRefusal) {
    return SafeRefusal::OutOfTheirPower;
}

/// The enumerator's name, for logs.
std::string_view NameOf(SafeRefusal refusal);

struct CommandResult {
    CommandStatus Status{};
    SafeRefusal Reason = SafeRefusal::None;
    std::int64_t Sequence = 0;
    Uid MatchUid;
    std::int64_t Epoch = 0;
    /// 0 when the command was never queued.
    std::int64_t ReceiveOrdinal = 0;

    bool operator==(const CommandResult&) const = default;
};

}  // namespace Ordovan::Match
