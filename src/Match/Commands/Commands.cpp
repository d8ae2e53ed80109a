#include "Match/Commands/Commands.h"

#include <array>

#include "Match/Commands/CommandTable.h"

namespace Ordovan::Match {
namespace {

constexpr auto Unit = EntityKind::Unit;
constexpr auto Building = EntityKind::Building;

constexpr std::array<CommandRow, CommandKindCount> Rows{{
    // clang-format off
    {CommandKind::Move,                ShapeOf<Payload::UnitsAt>,      {},       8,   12},
    {CommandKind::AttackMove,          ShapeOf<Payload::UnitsAt>,      {},       8,   12},
    {CommandKind::AttackTarget,        ShapeOf<Payload::UnitsTarget>,  {},       8,   12},
    {CommandKind::Stop,                ShapeOf<Payload::Units>,        {},       8,   12},
    {CommandKind::Scatter,             ShapeOf<Payload::Units>,        {},       8,   12},
    {CommandKind::QueueMove,           ShapeOf<Payload::UnitsAt>,      {},       8,   12},
    {CommandKind::SetStance,           ShapeOf<Payload::UnitsStance>,  {},       8,   12},
    {CommandKind::LoadTransport,       ShapeOf<Payload::UnitsTarget>,  Unit,     8,   12},
    {CommandKind::UnloadTransport,     ShapeOf<Payload::Entity>,       Unit,     8,   12},
    {CommandKind::UseUnitAbility,      ShapeOf<Payload::UnitsAbility>, {},       8,   12},
    {CommandKind::PlaceBuilding,       ShapeOf<Payload::Placement>,    {},       6,   10},
    {CommandKind::ProduceUnit,         ShapeOf<Payload::Production>,   Building, 6,   10},
    {CommandKind::CancelProduction,    ShapeOf<Payload::Cancellation>, Building, 6,   10},
    {CommandKind::SetRallyPoint,       ShapeOf<Payload::BuildingAt>,   Building, 6,   10},
    {CommandKind::SellBuilding,        ShapeOf<Payload::Entity>,       Building, 6,   10},
    {CommandKind::RepairBuilding,      ShapeOf<Payload::Entity>,       Building, 6,   10},
    {CommandKind::IonStrike,           ShapeOf<Payload::At>,           {},       1,    2},
    {CommandKind::Airdrop,             ShapeOf<Payload::At>,           {},       1,    2},
    {CommandKind::RequestFullSnapshot, ShapeOf<Payload::Snapshot>,     {},       0.2,  2},
    {CommandKind::ReverseMove,         ShapeOf<Payload::UnitsAt>,      {},       8,   12},
    {CommandKind::EnterStructure,      ShapeOf<Payload::UnitsAt>,      {},       8,   12},
    {CommandKind::ExitStructure,       ShapeOf<Payload::Units>,        {},       8,   12},
    {CommandKind::AttackStructure,     ShapeOf<Payload::UnitsAt>,      {},       8,   12},
    // clang-format on
}};

constexpr bool StandInOrder() {
    for (int row = 0; row < CommandKindCount; ++row) {
        if (static_cast<int>(Rows[row].Kind) != row) {
            return false;
        }
    }
    return true;
}
static_assert(StandInOrder());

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

}  // namespace

std::string_view NameOf(SafeRefusal refusal) {
    return RefusalNames.at(static_cast<std::size_t>(refusal));
}

const CommandRow& RowOf(CommandKind kind) {
    return Rows[static_cast<std::size_t>(kind)];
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
