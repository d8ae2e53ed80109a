#include "UI/Battle/Selection/SelectionFacts.h"

#include <algorithm>
#include <cmath>

#include "Base/Numbers.h"
#include "Base/Text.h"
#include "Definitions/AbilityDefinitions.h"
#include "Definitions/FactionDefinitions.h"
#include "Match/Economy/SpoilsConfig.h"
#include "Match/Entities/SupplyConfig.h"
#include "UI/Language/Language.h"

namespace Ordovan::UI {

namespace SupplyConfig = Match::SupplyConfig;
using Match::EntityKey;
using Match::ViewEntity;
using Ability = SelectionFacts::Ability;

namespace {

using Entities = std::vector<std::shared_ptr<const ViewEntity>>;

int SecondsUntil(double time, double now) {
    return std::max(1, static_cast<int>(std::ceil(time - now)));
}

/// The first record about one of these units.
template <typename Record>
const Record* FindFor(const std::vector<Record>& records, EntityKey Record::*key, const EntityKey& unit) {
    const auto found = std::ranges::find(records, unit, key);
    return found == records.end() ? nullptr : &*found;
}

/// Builds the facts of units from what the player sees of them.
class Describer {
public:
    Describer(const Match::PlayerPicture& picture, Entities units)
        : picture_(picture), view_(*picture.View), units_(std::move(units)) {
        std::ranges::copy_if(units_, std::back_inserter(own_),
                             [&](const auto& unit) { return unit->Owner == picture.Player.Owner; });
    }

    SelectionFacts Describe() const {
        SelectionFacts facts;
        facts.Kinds = CountKinds();
        facts.Title = Title(facts.Kinds);
        facts.Detail = Detail();
        facts.TakesOrders = !own_.empty();
        facts.CanReverse = std::ranges::any_of(own_, [](const auto& unit) {
            const UnitDefinition* definition = UnitDefinitions::TryGet(unit->DefinitionId);
            return definition && definition->IsGroundVehicle();
        });
        facts.Power = FindPower();
        facts.CanUnload = std::ranges::any_of(own_, [](const auto& unit) {
            const UnitDefinition* definition = UnitDefinitions::TryGet(unit->DefinitionId);
            return unit->IsGarrisoned ||
                   (definition && (definition->IsTransport || definition->IsSupplyTruck || definition->IsDecoy));
        });
        const auto are = [this](bool UnitDefinition::*trait) {
            return !own_.empty() && std::ranges::all_of(own_, [trait](const auto& unit) {
                return UnitDefinitions::Has(unit->DefinitionId, trait);
            });
        };
        if (are(&UnitDefinition::IsSupplyTruck)) {
            facts.UnloadHint = "order_placeDecoy";
        } else if (are(&UnitDefinition::IsDecoy)) {
            facts.UnloadHint = "order_packDecoy";
        }
        AddSpecial(facts);
        if (own_.size() == 1 && !own_.front()->IsGarrisoned) {
            facts.Steerable = own_.front()->Key;
        }
        return facts;
    }

private:
    std::vector<SelectionFacts::Kind> CountKinds() const {
        std::vector<SelectionFacts::Kind> kinds;
        for (const auto& unit : units_) {
            auto kind = std::ranges::find_if(kinds, [&](const SelectionFacts::Kind& known) {
                return known.DefinitionId == unit->DefinitionId && known.Faction == unit->Faction;
            });
            if (kind == kinds.end()) {
                kinds.push_back({unit->DefinitionId, unit->Faction});
                kind = std::prev(kinds.end());
            }
            ++kind->Count;
            kind->Health += (unit->HealthFraction - kind->Health) / kind->Count;
        }
        return kinds;
    }

    std::string Title(const std::vector<SelectionFacts::Kind>& kinds) const {
        if (kinds.size() > 1) {
            const auto veterans = std::ranges::count_if(units_, [](const auto& unit) { return unit->Rank > 0; });
            return Text("selected") + ": " + ToText(units_.size()) +
                   (veterans > 0 ? " " + Text("veterans", {ToText(veterans)}) : "");
        }
        std::string title = NameOf(kinds.front().Faction, kinds.front().DefinitionId);
        if (units_.size() > 1) {
            return ToText(units_.size()) + " × " + title;
        }
        for (int star = 0; star < std::min(units_.front()->Rank, 2); ++star) {
            title += star == 0 ? " ★" : "★";
        }
        return title;
    }

    /// What a truck is just doing.
    std::string WorkOf(const Match::SupplyTruckSnapshot& truck) const {
        if (truck.State == Match::SupplyDeployState::Deploying ||
            truck.State == Match::SupplyDeployState::Undeploying) {
            return "\n" +
                   Text(truck.State == Match::SupplyDeployState::Deploying ? "truckSettingUp" : "truckPackingUp");
        }
        return truck.ChargeEndsAt
                   ? "\n" + Text("decoyLoading", {ToText(SecondsUntil(*truck.ChargeEndsAt, view_.ServerTime))})
                   : "";
    }

    std::string Detail() const {
        const ViewEntity& lead = *units_.front();
        const bool isGrounded = view_.Storm && view_.Storm->Active && std::ranges::any_of(own_, [](const auto& unit) {
                                    return UnitDefinitions::Has(unit->DefinitionId, &UnitDefinition::IsAir);
                                });
        if (isGrounded) {
            return Text("groundedByStorm");
        }
        const UnitDefinition* unit = FactionDefinitions::TryUnit(lead.Faction, lead.DefinitionId);
        if (!unit || std::ranges::any_of(units_, [&](const auto& other) { return other->DefinitionId != unit->Id; })) {
            return {};
        }
        if (units_.size() == 1 && !own_.empty()) {
            if (const auto* transport = FindFor(*view_.OwnTransports, &Match::TransportSnapshot::Transport, lead.Key)) {
                return Text("passengers", {ToText(transport->Passengers.size()), ToText(transport->Capacity)});
            }
            const auto* truck = FindFor(*view_.SupplyTrucks, &Match::SupplyTruckSnapshot::Truck, lead.Key);
            if (truck) {
                return Text("supplyLine", {PointsText(truck->Pool / SupplyConfig::MaxPool * 100), ToText(truck->Cargo),
                                           ToText(SupplyConfig::CargoSlots)}) +
                       WorkOf(*truck);
            }
        }
        if (!own_.empty() && unit->IsDecoy) {
            return Text("decoyFacts", {NameOf(lead.Faction, SupplyConfig::DecoyMimicId)});
        }
        if (unit->Damage <= 0) {
            return Text("unarmedFacts", {PointsText(unit->Hp), PointsText(unit->Speed)});
        }
        // Each rank adds a quarter.
        const double damage = unit->Damage * (1 + (units_.size() == 1 ? 0.25 * lead.Rank : 0));
        return Text("unitStats", {PointsText(damage), PointsText(unit->Range), PointsText(unit->Speed)});
    }

    std::optional<Ability> FindPower() const {
        std::optional<Ability> best;
        for (const auto& unit : own_) {
            const auto ability = PowerOf(*unit);
            // One that works is shown first, then one that could.
            const auto rank = [](const Ability& known) {
                return known.Now == Ability::State::Active  ? 0
                       : known.Now == Ability::State::Ready ? 1
                                                            : 1 + known.Seconds;
            };
            if (ability && (!best || rank(*ability) < rank(*best))) {
                best = ability;
            }
        }
        return best;
    }

    std::optional<Ability> PowerOf(const ViewEntity& unit) const {
        const UnitDefinition* definition = UnitDefinitions::TryGet(unit.DefinitionId);
        const AbilityDefinition* ability = definition ? AbilityDefinitions::TryGet(definition->Ability) : nullptr;
        if (!ability) {
            return std::nullopt;
        }
        const auto* truck = FindFor(*view_.SupplyTrucks, &Match::SupplyTruckSnapshot::Truck, unit.Key);
        if (truck && truck->State == Match::SupplyDeployState::Deployed) {
            return Ability{ability->Hint, Ability::State::Active};
        }
        const auto* track = FindFor(*view_.OwnUnitAbilities, &Match::UnitAbilitySnapshot::Unit, unit.Key);
        if (track && view_.ServerTime < track->ActiveUntil) {
            return Ability{ability->Hint, Ability::State::Active, SecondsUntil(track->ActiveUntil, view_.ServerTime)};
        }
        if (track && view_.ServerTime < track->ReadyAt) {
            return Ability{ability->Hint, Ability::State::Charging, SecondsUntil(track->ReadyAt, view_.ServerTime)};
        }
        return Ability{ability->Hint};
    }

    void AddSpecial(SelectionFacts& facts) const {
        const auto has = [](const ViewEntity& unit, Name ability) {
            const UnitDefinition* definition = UnitDefinitions::TryGet(unit.DefinitionId);
            return definition && definition->SpecialAbility == ability;
        };
        for (const AbilityDefinition& ability : AbilityDefinitions::All()) {
            if (std::ranges::any_of(own_, [&](const auto& unit) { return has(*unit, ability.Id); })) {
                facts.Special = ability.Id;
                break;
            }
        }
        // A truck whose places are taken, or which loads one now, has to wait.
        facts.CanUseSpecial = facts.Special != SupplyConfig::LoadDecoyAbility ||
                              std::ranges::any_of(*view_.SupplyTrucks, [this](const auto& truck) {
                                  return truck.Cargo < SupplyConfig::CargoSlots && !truck.ChargeEndsAt &&
                                         std::ranges::find(own_, truck.Truck, &ViewEntity::Key) != own_.end();
                              });
        facts.IsSpecialOn =
            facts.Special == Match::SpoilsConfig::ReclaimAbility && std::ranges::all_of(own_, [&](const auto& unit) {
                return !has(*unit, facts.Special) ||
                       std::ranges::find(*view_.OwnReclaimArmed, unit->Key) != view_.OwnReclaimArmed->end();
            });
    }

    const Match::PlayerPicture& picture_;
    const Match::ViewProjection& view_;
    /// Never empty.
    Entities units_;
    Entities own_;
};

std::optional<SelectionFacts> DescribeBuilding(const Match::PlayerPicture& picture, const ViewEntity& building) {
    const BuildingDefinition* definition = FactionDefinitions::TryBuilding(building.Faction, building.DefinitionId);
    const bool isNeutral = building.Owner == 0 && definition && definition->NeutralIncome > 0;
    if (!definition || (!isNeutral && building.Owner != picture.Player.Owner)) {
        return std::nullopt;
    }
    SelectionFacts facts;
    facts.Title = NameOf(building.Faction, building.DefinitionId);
    facts.Kinds = {{building.DefinitionId, building.Faction, 1, building.HealthFraction}};
    const std::string health = PointsText(building.HealthFraction * definition->Hp);
    if (isNeutral) {
        // Its first line is the title.
        const std::string text =
            Text(picture.Player.Faction == Faction::Syndicate ? "derrickNeutral_syndicate" : "derrickNeutral",
                 {facts.Title, PointsText(definition->NeutralIncome), health, PointsText(definition->Hp)});
        const std::size_t end = text.find('\n');
        facts.Title = text.substr(0, end);
        facts.Detail = text.substr(end + 1);
    } else if (definition->NeutralIncome > 0) {
        facts.Detail = Text("incomeLine", {PointsText(definition->NeutralIncome)});
    } else {
        facts.Detail =
            Text("buildingStats", {health, PointsText(definition->Hp),
                                   PointsText(definition->EnergyProduction - definition->EnergyConsumption)});
    }
    return facts;
}

}  // namespace

std::optional<SelectionFacts> SelectionFacts::Of(const Match::PlayerPicture& picture,
                                                 const Input::SelectionState& selection) {
    Entities units;
    for (const EntityKey& key : selection.SelectedUnits()) {
        if (auto unit = picture.View->Find(key)) {
            units.push_back(std::move(unit));
        }
    }
    if (!units.empty()) {
        return Describer(picture, std::move(units)).Describe();
    }
    const auto building = selection.SelectedBuilding() ? picture.View->Find(*selection.SelectedBuilding()) : nullptr;
    return building ? DescribeBuilding(picture, *building) : std::nullopt;
}

}  // namespace Ordovan::UI
