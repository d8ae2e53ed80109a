#include "Match/Commands/Commands.h"

#include <algorithm>

#include "Base/Enums.h"
#include "Match/Commands/CommandTable.h"

namespace Ordovan::Match {
namespace {

constexpr auto Unit = EntityKind::Unit;
constexpr auto Building = EntityKind::Building;
/// A selection unloads at once, by one command for each carrier.
constexpr double All = CoreLimits::MaxSelection;

constexpr EnumTable<CommandKind, CommandRow> Rows{{
    // clang-format off
    {CommandKind::Move,                ShapeOf<Payload::UnitsAt>,      {},       8,   12, true},
    {CommandKind::AttackMove,          ShapeOf<Payload::UnitsAt>,      {},       8,   12, true},
    {CommandKind::AttackTarget,        ShapeOf<Payload::UnitsTarget>,  {},       8,   12, true},
    {CommandKind::Stop,                ShapeOf<Payload::Units>,        {},       8,   12, true},
    {CommandKind::Scatter,             ShapeOf<Payload::Units>,        {},       8,   12, true},
    {CommandKind::QueueMove,           ShapeOf<Payload::UnitsAt>,      {},       8,   12, true},
    {CommandKind::SetStance,           ShapeOf<Payload::UnitsStance>,  {},       8,   12, false},
    {CommandKind::LoadTransport,       ShapeOf<Payload::UnitsTarget>,  Unit,     8,   12, false},
    {CommandKind::UnloadTransport,     ShapeOf<Payload::Entity>,       Unit,     8,   All, false},
    {CommandKind::UseUnitAbility,      ShapeOf<Payload::UnitsAbility>, {},       8,   12, false},
    {CommandKind::PlaceBuilding,       ShapeOf<Payload::Placement>,    {},       6,   10, true},
    {CommandKind::ProduceUnit,         ShapeOf<Payload::Production>,   Building, 6,   10, true},
    {CommandKind::CancelProduction,    ShapeOf<Payload::Cancellation>, Building, 6,   10, false},
    {CommandKind::SetRallyPoint,       ShapeOf<Payload::BuildingAt>,   Building, 6,   10, false},
    {CommandKind::SellBuilding,        ShapeOf<Payload::Entity>,       Building, 6,   10, false},
    {CommandKind::RepairBuilding,      ShapeOf<Payload::Entity>,       Building, 6,   10, false},
    {CommandKind::IonStrike,           ShapeOf<Payload::At>,           {},       1,    2, false},
    {CommandKind::Airdrop,             ShapeOf<Payload::At>,           {},       1,    2, false},
    {CommandKind::RequestFullSnapshot, ShapeOf<Payload::Snapshot>,     {},       0.2,  2, false},
    {CommandKind::ReverseMove,         ShapeOf<Payload::UnitsAt>,      {},       8,   12, true},
    {CommandKind::EnterStructure,      ShapeOf<Payload::UnitsAt>,      {},       8,   12, true},
    {CommandKind::ExitStructure,       ShapeOf<Payload::Units>,        {},       8,   12, true},
    {CommandKind::AttackStructure,     ShapeOf<Payload::UnitsAt>,      {},       8,   12, true},
    // clang-format on
}};

constexpr bool StandInOrder() {
    return std::ranges::all_of(AllOf<CommandKind>(), [](CommandKind kind) { return Rows[kind].Kind == kind; });
}
static_assert(StandInOrder());

constexpr EnumTable<SafeRefusal, std::string_view> RefusalNames{
    {"None", "InsufficientCredits", "MissingPrerequisites", "InvalidPlacement", "ProducerUnavailable",
     "AbilityCharging", "LowPower", "UnitLimit", "BuildingLimit", "NotForTaking", "OutOfTheirPower"}};

}  // namespace

std::string_view NameOf(SafeRefusal refusal) {
    return RefusalNames[refusal];
}

const CommandRow& RowOf(CommandKind kind) {
    return Rows[kind];
}

const std::vector<std::int64_t>* SelectionOf(const CommandPayload& payload) {
    return std::visit(
        [](const auto& order) -> const std::vector<std::int64_t>* {
            if constexpr (requires { order.Selection; }) {
                return &order.Selection;
            }
            return nullptr;
        },
        payload);
}

const EntityKey* TargetOf(const CommandPayload& payload) {
    return std::visit(
        [](const auto& order) -> const EntityKey* {
            if constexpr (requires { order.Target; }) {
                return &order.Target;
            } else if constexpr (requires { order.Building; }) {
                return &order.Building;
            }
            return nullptr;
        },
        payload);
}

}  // namespace Ordovan::Match
