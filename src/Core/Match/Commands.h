#pragma once

// Everything that a player or a computer commander may ask of a match.
//
//     CommandRequest request{stamp.MatchUid, stamp.Epoch, ++sequence, CommandKind::Move,
//                            CommandPayload::UnitsAt({7, 8}, {120, 0, 300})};
//     ingress.Submit(actor, request);

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "Core/Match/Entity.h"
#include "Core/Match/Roster.h"

namespace Ordovan::Core {

class MatchState;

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
inline constexpr int CommandKindCount = 23;

enum class UnitStance : std::int32_t { Aggressive, Hold, Standground };

/// Which of a payload's fields count. The numbers are those of the online protocol.
enum class PayloadShape : std::int32_t {
    Units = 1,
    UnitsAt,
    UnitsTarget,
    UnitsStance,
    UnitsAbility,
    Entity,
    BuildingAt,
    Production,
    Cancellation,
    Placement,
    At,
    Snapshot
};

/// The arguments of one command. Make them with the functions below; at most 30 units fit.
struct CommandPayload {
    PayloadShape Shape = PayloadShape::Snapshot;
    std::vector<std::int64_t> Selection;
    WorldPosition Position;
    EntityKey Target;
    /// A building or unit definition; empty for none.
    std::string Definition;
    std::int32_t GridX = 0;
    std::int32_t GridZ = 0;
    /// Counted from 1.
    std::optional<std::int32_t> QueueIndex;
    UnitStance Stance = UnitStance::Aggressive;
    /// An ability's name or a strike's kind; empty for none.
    std::string Ability;
    std::optional<std::int64_t> KnownRevision;

    static CommandPayload Units(std::vector<std::int64_t> ids);
    static CommandPayload UnitsAt(std::vector<std::int64_t> ids, const WorldPosition& position);
    static CommandPayload UnitsTarget(std::vector<std::int64_t> ids, const EntityKey& target);
    static CommandPayload UnitsStance(std::vector<std::int64_t> ids, UnitStance stance);
    static CommandPayload UnitsAbility(std::vector<std::int64_t> ids, std::string ability);
    static CommandPayload Entity(const EntityKey& target);
    static CommandPayload BuildingAt(const EntityKey& building, const WorldPosition& position);
    static CommandPayload Production(const EntityKey& building, std::string unitType);
    static CommandPayload Cancellation(const EntityKey& building, std::optional<std::int32_t> queueIndex = {},
                                       std::string unitType = {});
    static CommandPayload Placement(std::string buildingType, std::int32_t gridX, std::int32_t gridZ);
    static CommandPayload At(const WorldPosition& position);
    /// `kind` is "ion" or "nuke".
    static CommandPayload StrikeAt(const WorldPosition& position, std::string kind);
    static CommandPayload Snapshot(std::optional<std::int64_t> knownRevision = {});

    bool operator==(const CommandPayload&) const = default;
};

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
    ClockFailure,
    HandlerFailure
};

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
    /// More exactly than InvalidPlacement:
    OnCrystal,
    TooCloseToBuilding,
    TooFarFromBase
};

/// It may be built, only not there.
constexpr bool IsAboutPlace(SafeRefusal refusal) {
    return refusal == SafeRefusal::InvalidPlacement || refusal >= SafeRefusal::OnCrystal;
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

/// What a rule is given to judge and to carry out. Lives only for the call.
struct CommandExecution {
    const MatchState& State;
    const ActorHandle& Actor;
    const CommandRequest& Request;
    /// The payload's units that live and belong to the actor, each once, in its order.
    const std::vector<EntityKey>& OwnedSelection;
};

/// A rule that carries out commands. Match, sender, phase, shape, ranges, known definitions and the ownership of what
/// is named are checked before it is asked: it judges only by its own rules.
class ICommandHandler {
public:
    virtual ~ICommandHandler() = default;
    /// Judges without changing anything.
    virtual SafeRefusal Validate(const CommandExecution& execution) = 0;
    /// Called right after a Validate without refusal: nothing has changed since.
    virtual void Commit(const CommandExecution& execution) = 0;
};

class ICommandIngress {
public:
    virtual ~ICommandIngress() = default;
    /// Answers at once: Queued, or why not.
    virtual CommandResult Submit(const ActorHandle& actor, const CommandRequest& request) = 0;
};

/// What the command router asks of its host.
class ICommandPolicy {
public:
    virtual ~ICommandPolicy() = default;
    virtual bool HasDefinition(EntityKind kind, std::string_view definitionId) = 0;
    virtual bool IsTargetVisible(const ActorContext& actor, const EntityState& target) = 0;
};

}  // namespace Ordovan::Core
