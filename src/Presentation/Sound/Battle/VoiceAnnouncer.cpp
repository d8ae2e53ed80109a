#include "Presentation/Sound/Battle/VoiceAnnouncer.h"

#include <algorithm>

#include "Definitions/BuildingDefinitions.h"
#include "Definitions/UnitDefinitions.h"
#include "Presentation/Units/Recruits.h"
#include "Presentation/Units/Victims.h"

namespace Ordovan::Presentation {

using namespace Match;

namespace {

constexpr std::size_t LinesWaiting = 2;
/// Later, it is no news any more.
constexpr double Patience = 4;

/// Something else can be built or trained only with such a building.
bool OpensOptions(Name building) {
    const auto needs = [&](const auto& definition) {
        return std::ranges::find(definition.Prerequisites, building) != definition.Prerequisites.end();
    };
    return std::ranges::any_of(BuildingDefinitions::All(), needs) ||
           std::ranges::any_of(UnitDefinitions::All(),
                               [&](const UnitDefinition& unit) { return unit.ProducedAt == building || needs(unit); });
}

}  // namespace

VoiceAnnouncer::VoiceAnnouncer(AudioManager& audio, const PlayerSeat& player)
    : player_(player), speaker_(audio, player.Faction, LinesWaiting, Patience) {}

void VoiceAnnouncer::Present(const PlayerPicture& picture, const ViewProjection& before) {
    if (picture.Verdict) {
        TellOfEnd(*picture.Verdict);
        return;
    }
    TellOfStrikes(*picture.View, before);
    TellOfFights(*picture.View, before);
    TellOfArmy(*picture.View, before);
    TellOfPower(picture.Economy);
}

void VoiceAnnouncer::Accept(CommandKind order) {
    if (order == CommandKind::SellBuilding) {
        speaker_.Say("StructureSold");
    }
}

void VoiceAnnouncer::Refuse(SafeRefusal reason) {
    speaker_.Say(reason == SafeRefusal::InsufficientCredits ? "LowFunds" : "Denied");
}

void VoiceAnnouncer::TellOfFights(const ViewProjection& view, const ViewProjection& before) {
    for (const ProjectedReadout& event : *view.Readouts) {
        const auto victim = FindVictim(event, view, before);
        if (!victim || victim->Team != player_.Team) {
            continue;
        }
        const bool isBuilding = victim->Key.Kind == EntityKind::Building;
        if (victim->Owner != player_.Owner) {
            if (isBuilding) {
                speaker_.Warn("AllyAttacked");
            }
        } else if (isBuilding) {
            speaker_.Warn("BaseAttacked");
        } else if (event.Kind == CombatReadoutKind::Destroyed) {
            speaker_.Say("UnitLost");
        } else if (UnitDefinitions::Has(victim->DefinitionId, &UnitDefinition::IsHarvester)) {
            speaker_.Warn("HarvesterAttacked");
        }
    }
}

void VoiceAnnouncer::TellOfStrikes(const ViewProjection& view, const ViewProjection& before) {
    for (const AbilityReadout& strike : *view.AbilityReadouts) {
        if (strike.Event == StrikeEvent::NukeLaunch) {
            speaker_.Warn("NuclearWarning");
        } else if (strike.Event == StrikeEvent::AirdropDrop) {
            speaker_.Say("AirdropInbound");
        } else if (strike.Event == StrikeEvent::AirdropLanded && strike.Owner == player_.Owner) {
            speaker_.Say("Reinforcements");
        }
    }
    const auto isReady = [](const ViewProjection& when, const std::string& ability) {
        const auto found = std::ranges::find(*when.OwnAbilities, ability, &AbilitySnapshot::Ability);
        return found != when.OwnAbilities->end() && found->Available;
    };
    for (const AbilitySnapshot& ability : *view.OwnAbilities) {
        if (ability.Kind == CommandKind::IonStrike && ability.Available && !isReady(before, ability.Ability)) {
            speaker_.Say("OrbitalReady");
        }
    }
}

void VoiceAnnouncer::TellOfArmy(const ViewProjection& view, const ViewProjection& before) {
    if (view.Entities == before.Entities) {
        return;
    }
    if (!FindRecruits(view, before, player_.Owner).empty()) {
        speaker_.Say("UnitReady");
    }
    for (const auto& entity : *view.Entities) {
        if (entity->Owner != player_.Owner || !entity->IsAlive) {
            continue;
        }
        const auto known = before.Find(entity->Key);
        if (known == entity) {
            continue;
        }
        if (entity->Key.Kind == EntityKind::Unit) {
            if (known && entity->Rank > known->Rank) {
                speaker_.Say("RankUp");
            }
        } else {
            TellOfBuilding(*entity, known.get(), view);
        }
    }
}

void VoiceAnnouncer::TellOfBuilding(const ViewEntity& building, const ViewEntity* before, const ViewProjection& view) {
    if (!before) {
        if (!building.IsBuilt) {
            speaker_.Say("BuildStart");
        }
        return;
    }
    if (before->Owner != player_.Owner) {
        speaker_.Say("BuildingCaptured");
    } else if (building.IsBuilt && !before->IsBuilt) {
        speaker_.Say("BuildDone");
    } else {
        return;
    }
    const auto count = std::ranges::count_if(*view.Entities, [&](const auto& other) {
        return other->Owner == player_.Owner && other->DefinitionId == building.DefinitionId && other->IsBuilt;
    });
    if (count == 1 && OpensOptions(building.DefinitionId)) {
        speaker_.Say("NewOptions");
    }
}

void VoiceAnnouncer::TellOfPower(const PlayerEconomySnapshot& economy) {
    const bool wasLow = std::exchange(isPowerLow_, economy.EnergyConsumed > economy.EnergyProduced);
    if (isPowerLow_ && !wasLow) {
        speaker_.Warn("LowPower");
    }
}

void VoiceAnnouncer::TellOfEnd(const MatchVerdict& verdict) {
    if (!std::exchange(hasEnded_, true)) {
        speaker_.Conclude(verdict.Outcome == MatchOutcome::Victory ? "YouWin" : "GameOver");
    }
}

}  // namespace Ordovan::Presentation
