#include "UI/Battle/Selection/SelectionFacts.h"

#include <algorithm>
#include <cmath>

#include "Base/Enums.h"
#include "Base/Numbers.h"
#include "Base/Text.h"
#include "Definitions/AbilityDefinitions.h"
#include "Definitions/FactionDefinitions.h"
#include "Match/Economy/BuildingPrices.h"
#include "Match/Economy/SpoilsConfig.h"
#include "Match/Entities/McvConfig.h"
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

/// What only some kinds can do.
bool Has(const ViewEntity& unit, Name ability) {
    const UnitDefinition* definition = UnitDefinitions::TryGet(unit.DefinitionId);
    return definition && definition->SpecialAbility == ability;
}

/// From 0 to 2.
int RankOf(const ViewEntity& unit) {
    return std::clamp(unit.Rank, 0, 2);
}

/// Builds the facts of units from what the player sees of them.
class Describer {
public:
    Describer(const Match::PlayerPicture& picture, Entities units) : view_(*picture.View), units_(std::move(units)) {
        std::ranges::copy_if(units_, std::back_inserter(own_),
                             [&](const auto& unit) { return unit->Owner == picture.Player.Owner; });
    }

    SelectionFacts Describe() const {
        SelectionFacts facts;
        facts.Kinds = CountKinds();
        facts.Title = Title(facts.Kinds);
        facts.Detail = Detail();
        facts.TakesOrders = !own_.empty();
        facts.HasStance = std::ranges::any_of(own_, [](const auto& unit) {
            const UnitDefinition* definition = UnitDefinitions::TryGet(unit->DefinitionId);
            return definition && (definition->Damage > 0 || definition->Heals || definition->Repairs);
        });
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
        const std::string name = NameOf(kinds.front().Faction, kinds.front().DefinitionId);
        if (units_.size() == 1) {
            constexpr std::string_view stars[] = {"", " ★", " ★★"};
            return name + std::string(stars[RankOf(*units_.front())]);
        }
        const std::string count = ToText(units_.size());
        const auto veterans = std::ranges::count_if(units_, [](const auto& unit) { return unit->Rank > 0; });
        return (kinds.size() > 1 ? Text("selected") + ": " + count : count + " × " + name) +
               (veterans > 0 ? " " + Text("veterans", {ToText(veterans)}) : "");
    }

    std::string DetailOf(const Match::SupplyTruckSnapshot& truck) const {
        constexpr EnumTable<Match::SupplyDeployState, std::string_view> states{
            {"truckMobile", "truckSettingUp", "truckSupports", "truckPackingUp"}};
        const std::string line =
            Text("supplyLine", {PointsText(truck.Pool / SupplyConfig::MaxPool * 100), ToText(truck.Cargo),
                                ToText(SupplyConfig::CargoSlots), Text(states[truck.State])});
        return truck.ChargeEndsAt
                   ? line + " · " + Text("decoyLoading", {ToText(SecondsUntil(*truck.ChargeEndsAt, view_.ServerTime))})
                   : line;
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
        const std::string more = MoreOf(*unit);
        return ValuesOf(*unit) + (more.empty() ? "" : "\n" + more);
    }

    /// What only some kinds have to tell.
    std::string MoreOf(const UnitDefinition& unit) const {
        const ViewEntity& lead = *units_.front();
        if (units_.size() == 1 && !own_.empty()) {
            if (unit.IsTransport) {
                const auto* loaded = FindFor(*view_.OwnTransports, &Match::TransportSnapshot::Transport, lead.Key);
                return Text("passengers", {ToText(loaded ? loaded->Passengers.size() : 0), ToText(unit.Capacity)});
            }
            for (const Match::GarrisonStructureSnapshot& house : *view_.Garrisons) {
                if (std::ranges::count(house.Occupants, lead.Key) > 0) {
                    return Text("garrisonFacts", {ToText(house.Occupants.size()), ToText(house.Slots)});
                }
            }
            const auto* truck = FindFor(*view_.SupplyTrucks, &Match::SupplyTruckSnapshot::Truck, lead.Key);
            if (truck) {
                return DetailOf(*truck);
            }
            if (unit.SpecialAbility == Match::McvConfig::DeployAbility) {
                return Text("mcvFacts", {NameOf(lead.Faction, Match::McvConfig::YardId)});
            }
        }
        if (unit.SpecialAbility == Match::SpoilsConfig::ReclaimAbility && DoReclaim()) {
            return Text("reclaimFacts");
        }
        return !own_.empty() && unit.IsDecoy ? Text("decoyFacts", {NameOf(lead.Faction, SupplyConfig::DecoyMimicId)})
                                             : "";
    }

    std::string ValuesOf(const UnitDefinition& unit) const {
        if (unit.Damage <= 0 || unit.IsDecoy) {
            return Text("unarmedStats", {PointsText(unit.Hp), PointsText(unit.Speed)});
        }
        // Each rank adds a quarter.
        const int bonus = units_.size() == 1 ? 25 * RankOf(*units_.front()) : 0;
        const std::string damage = PointsText(unit.Damage * (1 + bonus / 100.0));
        return Text("unitStats", {bonus > 0 ? damage + " (+" + ToText(bonus) + "%)" : damage, PointsText(unit.Range),
                                  PointsText(unit.Speed)});
    }

    /// All engineers of the player among them are told to.
    bool DoReclaim() const {
        const auto isToldTo = [this](const ViewEntity& unit) {
            return std::ranges::count(*view_.OwnReclaimArmed, unit.Key) > 0;
        };
        return !own_.empty() && std::ranges::all_of(own_, [&](const auto& unit) {
            return !Has(*unit, Match::SpoilsConfig::ReclaimAbility) || isToldTo(*unit);
        });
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
        for (const AbilityDefinition& ability : AbilityDefinitions::All()) {
            if (std::ranges::any_of(own_, [&](const auto& unit) { return Has(*unit, ability.Id); })) {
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
        facts.IsSpecialOn = facts.Special == Match::SpoilsConfig::ReclaimAbility && DoReclaim();
    }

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
    const std::string income = PointsText(Match::IncomeOf(*definition, picture.Kind));
    if (isNeutral) {
        // Its first line is the title.
        const std::string text =
            Text(picture.Player.Faction == Faction::Syndicate ? "derrickNeutral_syndicate" : "derrickNeutral",
                 {facts.Title, income, health, PointsText(definition->Hp)});
        const std::size_t end = text.find('\n');
        facts.Title = text.substr(0, end);
        facts.Detail = text.substr(end + 1);
    } else {
        facts.Detail = Text("buildingStats",
                            {health, PointsText(definition->Hp), PointsText(std::floor(building.HealthFraction * 100)),
                             PointsText(definition->EnergyProduction), PointsText(definition->EnergyConsumption)});
        if (definition->NeutralIncome > 0) {
            facts.Detail += "\n" + Text("incomeLine", {income});
        }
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
