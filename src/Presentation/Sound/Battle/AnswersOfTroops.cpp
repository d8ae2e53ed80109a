#include "Presentation/Sound/Battle/AnswersOfTroops.h"

#include <algorithm>
#include <array>
#include <optional>
#include <vector>

#include "Definitions/UnitDefinitions.h"
#include "Input/OrderPoints.h"

namespace Ordovan::Presentation {

using namespace Match;

namespace {

/// An answer that comes late answers nothing.
constexpr double Patience = 1.2;

enum class Verb : std::uint8_t { Select, Order, Attack };

/// Of mixed troops the first one speaks.
enum class Speech : std::uint8_t { Vehicle, Infantry, Engineer, Medic, Dog, None };

std::string_view CueOf(Speech troops, Verb verb) {
    constexpr std::array<std::array<std::string_view, 3>, 5> cues{{
        {"SelectVehicle", "OrderVehicle", "AttackVehicle"},
        {"SelectInfantry", "OrderInfantry", "AttackInfantry"},
        {"SelectEngineer", "OrderEngineer", "ActionEngineer"},
        {"SelectMedic", "OrderMedic", "ActionMedic"},
        {"SelectDog", "OrderDog", "AttackDog"},
    }};
    return cues[static_cast<std::size_t>(troops)][static_cast<std::size_t>(verb)];
}

Speech SpeechOf(const ViewEntity& unit) {
    const UnitDefinition* definition = UnitDefinitions::TryGet(unit.DefinitionId);
    if (!definition) {
        return Speech::Infantry;
    }
    return definition->Category == UnitCategory::Vehicle ? Speech::Vehicle
           : definition->IsEngineer                      ? Speech::Engineer
           : definition->Heals                           ? Speech::Medic
           : definition->WeaponType == WeaponType::Claws ? Speech::Dog
                                                         : Speech::Infantry;
}

std::shared_ptr<const ViewEntity> FindOwn(const ViewProjection& view, const EntityKey& key, std::int64_t owner) {
    auto found = view.Find(key);
    return found && found->IsAlive && found->Owner == owner ? found : nullptr;
}

/// None for what is done without a word.
std::optional<Verb> VerbOf(const CommandAnswer& order, const ViewProjection& view) {
    switch (order.Kind) {
        case CommandKind::AttackTarget:
        case CommandKind::UseUnitAbility:
            return Verb::Attack;
        case CommandKind::AttackStructure:
            return Input::BridgeAt(view, std::get<Payload::UnitsAt>(order.Payload).Position)
                       ? std::nullopt
                       : std::optional(Verb::Attack);
        case CommandKind::ReverseMove:
        case CommandKind::EnterStructure:
        case CommandKind::ExitStructure:
            return std::nullopt;
        default:
            return Verb::Order;
    }
}

/// What isn't said, but done; empty for the rest.
std::string_view ClickOf(CommandKind order) {
    switch (order) {
        case CommandKind::PlaceBuilding:
            return "UiPlace";
        case CommandKind::SetRallyPoint:
            return "UiClick";
        case CommandKind::SellBuilding:
            return "CashRegister";
        case CommandKind::RepairBuilding:
            return "RepairBuilding";
        default:
            return {};
    }
}

}  // namespace

AnswersOfTroops::AnswersOfTroops(AudioManager& audio, const PlayerSeat& player)
    : audio_(audio), owner_(player.Owner), speaker_(audio, player.Faction, 1, Patience) {}

void AnswersOfTroops::Select(const PlayerSelection& selection, const ViewProjection& view) {
    std::set<EntityKey> selected;
    Speech speech = Speech::None;
    for (const EntityKey& key : selection.Units) {
        if (const auto unit = FindOwn(view, key, owner_)) {
            selected.insert(key);
            speech = std::min(speech, SpeechOf(*unit));
        }
    }
    if (selection.Building && FindOwn(view, *selection.Building, owner_)) {
        selected.insert(*selection.Building);
    }
    const bool hasGained = !std::ranges::includes(selected_, selected);
    selected_ = std::move(selected);
    if (hasGained && speech != Speech::None) {
        speaker_.Say(CueOf(speech, Verb::Select));
    } else if (hasGained) {
        audio_.PlayCue("UiClick");
    }
}

void AnswersOfTroops::Accept(const CommandAnswer& order, const ViewProjection& view) {
    audio_.PlayCue(ClickOf(order.Kind));
    Speech speech = Speech::None;
    const auto ask = [&](const EntityKey& key) {
        if (const auto unit = FindOwn(view, key, owner_)) {
            speech = std::min(speech, SpeechOf(*unit));
        }
    };
    if (const auto* selection = SelectionOf(order.Payload)) {
        for (const std::int64_t id : *selection) {
            ask({view.Stamp.MatchUid, EntityKind::Unit, id});
        }
    } else if (order.Kind == CommandKind::UnloadTransport) {
        ask(*TargetOf(order.Payload));
    }
    if (const auto verb = VerbOf(order, view); verb && speech != Speech::None) {
        speaker_.Say(CueOf(speech, *verb));
    }
}

}  // namespace Ordovan::Presentation
