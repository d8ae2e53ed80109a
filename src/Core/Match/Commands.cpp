/*
 * Holds what is fixed for each kind of command, and builds the payloads. Rows ties a kind to its
 * shape, target and rate limits, and RowOf reads it by the kind's number. The functions of
 * CommandPayload set a shape and fill the fields that count for it, by way of Selecting or
 * Targeting where units or a target are named; other fields keep their defaults. Only the size of
 * a selection is checked here. TryNormalize judges the rest against the match, so a payload built
 * here may still be refused.
 */
#include "Core/Match/Commands.h"

#include <array>
#include <utility>

#include "Base/Errors.h"
#include "Core/Match/CommandTable.h"

namespace Ordovan::Core {
namespace {

constexpr auto Unit = EntityKind::Unit;
constexpr auto Building = EntityKind::Building;

// Must follow the order of CommandKind, because the kind is the index. A rate below 1 means
// seconds between commands: RequestFullSnapshot at 0.2 is one every five seconds, with two at once
// allowed by its burst.
constexpr std::array<CommandRow, CommandKindCount> Rows{{
    // clang-format off
    {CommandKind::Move,                PayloadShape::UnitsAt,      {},       8,   12},
    {CommandKind::AttackMove,          PayloadShape::UnitsAt,      {},       8,   12},
    {CommandKind::AttackTarget,        PayloadShape::UnitsTarget,  {},       8,   12},
    {CommandKind::Stop,                PayloadShape::Units,        {},       8,   12},
    {CommandKind::Scatter,             PayloadShape::Units,        {},       8,   12},
    {CommandKind::QueueMove,           PayloadShape::UnitsAt,      {},       8,   12},
    {CommandKind::SetStance,           PayloadShape::UnitsStance,  {},       8,   12},
    {CommandKind::LoadTransport,       PayloadShape::UnitsTarget,  Unit,     8,   12},
    {CommandKind::UnloadTransport,     PayloadShape::Entity,       Unit,     8,   12},
    {CommandKind::UseUnitAbility,      PayloadShape::UnitsAbility, {},       8,   12},
    {CommandKind::PlaceBuilding,       PayloadShape::Placement,    {},       6,   10},
    {CommandKind::ProduceUnit,         PayloadShape::Production,   Building, 6,   10},
    {CommandKind::CancelProduction,    PayloadShape::Cancellation, Building, 6,   10},
    {CommandKind::SetRallyPoint,       PayloadShape::BuildingAt,   Building, 6,   10},
    {CommandKind::SellBuilding,        PayloadShape::Entity,       Building, 6,   10},
    {CommandKind::RepairBuilding,      PayloadShape::Entity,       Building, 6,   10},
    {CommandKind::IonStrike,           PayloadShape::At,           {},       1,    2},
    {CommandKind::Airdrop,             PayloadShape::At,           {},       1,    2},
    {CommandKind::RequestFullSnapshot, PayloadShape::Snapshot,     {},       0.2,  2},
    {CommandKind::ReverseMove,         PayloadShape::UnitsAt,      {},       0.2,  2},
    {CommandKind::EnterStructure,      PayloadShape::UnitsAt,      {},       0.2,  2},
    {CommandKind::ExitStructure,       PayloadShape::Units,        {},       0.2,  2},
    {CommandKind::AttackStructure,     PayloadShape::UnitsAt,      {},       0.2,  2},
    // clang-format on
}};

// Also catches a forgotten row. The array has CommandKindCount places, so a missing last row would
// be filled with zeros; its Kind would read Move, 0, instead of 22, and the build would stop.
constexpr bool StandInOrder() {
    for (int row = 0; row < CommandKindCount; ++row) {
        if (static_cast<int>(Rows[row].Kind) != row) {
            return false;
        }
    }
    return true;
}
static_assert(StandInOrder());

// In the order of SafeRefusal, which nothing checks at compile time: a new refusal needs its name
// at the same place and a larger array size.
constexpr std::array<std::string_view, 12> RefusalNames{"None",
                                                        "InsufficientCredits",
                                                        "MissingPrerequisites",
                                                        "InvalidPlacement",
                                                        "ProducerUnavailable",
                                                        "AbilityCharging",
                                                        "LowPower",
                                                        "UnitLimit",
                                                        "BuildingLimit",
                                                        "OnCrystal",
                                                        "TooCloseToBuilding",
                                                        "TooFarFromBase"};

// Throws before anything is built when there are too many ids. An empty list passes here, though
// TryNormalize refuses it for shapes that name units. Payloads can also be filled without this
// function, so the size is checked there again.
CommandPayload Selecting(PayloadShape shape, std::vector<std::int64_t> ids) {
    if (ids.size() > CoreLimits::MaxSelection) {
        throw ArgumentRangeError("ids");
    }
    CommandPayload payload;
    payload.Shape = shape;
    payload.Selection = std::move(ids);
    return payload;
}

CommandPayload Targeting(PayloadShape shape, const EntityKey& target) {
    CommandPayload payload;
    payload.Shape = shape;
    payload.Target = target;
    return payload;
}

}  // namespace

std::string_view NameOf(SafeRefusal refusal) {
    // A value outside the enumeration makes at() throw std::out_of_range; a negative one turns
    // into a huge index and throws as well.
    return RefusalNames.at(static_cast<std::size_t>(refusal));
}

const CommandRow& RowOf(CommandKind kind) {
    // Unchecked, unlike NameOf: a kind from outside has to pass IsCommandKind first, as
    // HasValidEnvelope sees to. The row lives as long as the program, so the reference may be
    // kept.
    return Rows[static_cast<std::size_t>(kind)];
}

CommandPayload CommandPayload::Units(std::vector<std::int64_t> ids) {
    return Selecting(PayloadShape::Units, std::move(ids));
}

CommandPayload CommandPayload::UnitsAt(std::vector<std::int64_t> ids, const WorldPosition& position) {
    CommandPayload payload = Selecting(PayloadShape::UnitsAt, std::move(ids));
    payload.Position = position;
    return payload;
}

CommandPayload CommandPayload::UnitsTarget(std::vector<std::int64_t> ids, const EntityKey& target) {
    CommandPayload payload = Selecting(PayloadShape::UnitsTarget, std::move(ids));
    payload.Target = target;
    return payload;
}

// The stance is stored as given; AreNumbersValid later refuses numbers outside the enumeration.
CommandPayload CommandPayload::UnitsStance(std::vector<std::int64_t> ids, UnitStance stance) {
    CommandPayload payload = Selecting(PayloadShape::UnitsStance, std::move(ids));
    payload.Stance = stance;
    return payload;
}

CommandPayload CommandPayload::UnitsAbility(std::vector<std::int64_t> ids, std::string ability) {
    CommandPayload payload = Selecting(PayloadShape::UnitsAbility, std::move(ids));
    payload.Ability = std::move(ability);
    return payload;
}

CommandPayload CommandPayload::Entity(const EntityKey& target) {
    return Targeting(PayloadShape::Entity, target);
}

CommandPayload CommandPayload::BuildingAt(const EntityKey& building, const WorldPosition& position) {
    CommandPayload payload = Targeting(PayloadShape::BuildingAt, building);
    payload.Position = position;
    return payload;
}

CommandPayload CommandPayload::Production(const EntityKey& building, std::string unitType) {
    CommandPayload payload = Targeting(PayloadShape::Production, building);
    payload.Definition = std::move(unitType);
    return payload;
}

// Index and type may both be left out. A given index must be 1 to 64 to pass AreNumbersValid, so 0
// is refused and doesn't mean the front item.
CommandPayload CommandPayload::Cancellation(const EntityKey& building, std::optional<std::int32_t> queueIndex,
                                            std::string unitType) {
    CommandPayload payload = Targeting(PayloadShape::Cancellation, building);
    payload.QueueIndex = queueIndex;
    payload.Definition = std::move(unitType);
    return payload;
}

// Names a grid cell, not a world position. A cell outside the grid is therefore refused later,
// where a position would be clamped to the map.
CommandPayload CommandPayload::Placement(std::string buildingType, std::int32_t gridX, std::int32_t gridZ) {
    CommandPayload payload;
    payload.Shape = PayloadShape::Placement;
    payload.Definition = std::move(buildingType);
    payload.GridX = gridX;
    payload.GridZ = gridZ;
    return payload;
}

// Leaves Ability empty. Airdrop needs it so, while for IonStrike TryNormalize turns the empty name
// into "ion".
CommandPayload CommandPayload::At(const WorldPosition& position) {
    CommandPayload payload;
    payload.Shape = PayloadShape::At;
    payload.Position = position;
    return payload;
}

CommandPayload CommandPayload::StrikeAt(const WorldPosition& position, std::string kind) {
    // The shape stays At, so only Ability tells the strikes apart. Another kind than "ion" or
    // "nuke" is stored here and refused by IsAbilityValid.
    CommandPayload payload = At(position);
    payload.Ability = std::move(kind);
    return payload;
}

CommandPayload CommandPayload::Snapshot(std::optional<std::int64_t> knownRevision) {
    // The shape is not set because Snapshot is the default of CommandPayload. With another
    // default, this function would have to set it itself.
    CommandPayload payload;
    payload.KnownRevision = knownRevision;
    return payload;
}

}  // namespace Ordovan::Core
