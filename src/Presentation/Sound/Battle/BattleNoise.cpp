#include "Presentation/Sound/Battle/BattleNoise.h"

#include <algorithm>
#include <array>

#include "Definitions/UnitDefinitions.h"
#include "Engine/Scene/Scene.h"
#include "Presentation/Effects/Crashes.h"
#include "Presentation/Effects/WeaponLook.h"
#include "Presentation/Field/CrateView.h"
#include "Presentation/Quality/GraphicsQuality.h"

namespace Ordovan::Presentation {

using namespace Match;

namespace {

constexpr std::size_t MostBlasts = 32;
/// Seconds until even the slowest one is heard.
constexpr double LongestWait = 10;

/// What is heard at the muzzle, and where it lands.
struct WeaponSound {
    DamageCause Weapon;
    std::string_view Shot;
    std::string_view Blast;
};
constexpr std::array<WeaponSound, 9> Weapons{{
    {DamageCause::Bullets, "Bullets", ""},
    {DamageCause::Sniper, "Bullets", ""},
    {DamageCause::Cannon, "Cannon", "Explosion"},
    {DamageCause::Rockets, "Rockets", "Explosion"},
    {DamageCause::AARockets, "AARockets", "Explosion"},
    {DamageCause::Grenade, "Grenade", "Explosion"},
    {DamageCause::Flame, "Flame", ""},
    {DamageCause::Claws, "Bite", ""},
    {DamageCause::Bomb, "BombRelease", "Bomb"},
}};

/// What nobody has fired: it is told of as a hit on nobody.
struct DangerSound {
    DamageCause Danger;
    std::string_view Cue;
    /// Debris, or the ground that bursts.
    std::string_view After;
    double Seconds;
    /// Somebody's doing, unlike the weather; whom it harms is told apart.
    bool IsFight;
};
constexpr std::array<DangerSound, 3> Dangers{{
    {DamageCause::Lightning, "Thunder", "Bullets", 0.18, false},
    {DamageCause::SupplyBlast, "Explosion", "Grenade", 0.25, true},
    {DamageCause::BlueBlast, "Explosion", "", 0, true},
}};

constexpr std::array<std::pair<StrikeEvent, std::string_view>, 6> Strikes{{
    {StrikeEvent::IonBeacon, "KlaxonAlarm"},
    {StrikeEvent::IonBeacon, "OrbitalLance"},
    {StrikeEvent::IonStrike, "OrbitalLance"},
    {StrikeEvent::NukeLaunch, "KlaxonAlarm"},
    {StrikeEvent::Nuke, "Bomb"},
    {StrikeEvent::Nuke, "Explosion"},
}};

Engine::Vector3 ToVector(const WorldPosition& place) {
    return {place.X, std::max(place.Y, 0.0), place.Z};
}

}  // namespace

void BattleNoise::Play(std::string_view cue, const WorldPosition& place) {
    audio_.PlayCue(cue, ToVector(place));
}

void BattleNoise::PlayIn(double seconds, std::string_view cue, const WorldPosition& place) {
    if (blasts_.size() < MostBlasts) {
        blasts_.push_back({cue, ToVector(place), audio_.GetScene().Time().Now + std::min(seconds, LongestWait)});
    }
}

void BattleNoise::Present(const ViewProjection& view, const ViewProjection& before) {
    for (const ProjectedReadout& event : *view.Readouts) {
        if (event.Kind == CombatReadoutKind::Shot) {
            HearShot(event, view);
        } else if (event.Kind == CombatReadoutKind::Destroyed) {
            HearLoss(event, before);
        } else if (event.Position) {
            HearDanger(event);
        }
    }
    for (const AbilityReadout& strike : *view.AbilityReadouts) {
        HearStrike(strike);
    }
    HearPromotions(view, before);
    for (const CrateSnapshot& crate : *before.Crates) {
        if (FindTaker(crate, view)) {
            Play("CratePickup", crate.Position);
        }
    }
}

void BattleNoise::HearShot(const ProjectedReadout& shot, const ViewProjection& view) {
    audio_.Music.NoteCombat();
    const auto sound = std::ranges::find(Weapons, shot.Cause, &WeaponSound::Weapon);
    if (sound == Weapons.end()) {
        return;
    }
    if (shot.Origin) {
        Play(sound->Shot, *shot.Origin);
    }
    const std::optional<Match::WorldPosition> end = EndOf(shot);
    if (!end || sound->Blast.empty()) {
        return;
    }
    double seconds = 0;
    if (shot.ImpactAt) {
        seconds = *shot.ImpactAt - view.ServerTime;
    } else if (shot.Origin) {
        // As it is seen.
        const auto shooter = shot.Attacker ? view.Find(*shot.Attacker) : nullptr;
        seconds = GroundDistance(*shot.Origin, *end) / LookOfShot(shot.Cause, shooter.get()).Speed;
    }
    PlayIn(seconds, sound->Blast, *end);
}

void BattleNoise::HearDanger(const ProjectedReadout& hit) {
    const auto sound = std::ranges::find(Dangers, hit.Cause, &DangerSound::Danger);
    if (sound == Dangers.end() || (sound->IsFight && hit.Damage > 0)) {
        return;
    }
    if (sound->IsFight) {
        audio_.Music.NoteCombat();
    }
    Play(sound->Cue, *hit.Position);
    if (!sound->After.empty()) {
        PlayIn(sound->Seconds, sound->After, *hit.Position);
    }
}

void BattleNoise::HearLoss(const ProjectedReadout& loss, const ViewProjection& before) {
    if (!loss.Target || !loss.Position) {
        return;
    }
    const auto victim = before.Find(*loss.Target);
    const UnitDefinition* unit = victim ? UnitDefinitions::TryGet(victim->DefinitionId) : nullptr;
    if (loss.Cause == DamageCause::DecoyPop) {
        Play("Bullets", *loss.Position);
    } else if (loss.Cause == DamageCause::Crush) {
        Play("Grenade", *loss.Position);
    } else if (victim && !(unit && unit->Category == UnitCategory::Infantry)) {
        Play("Explosion", *loss.Position);
        if (unit && unit->IsAir && CurrentTier(audio_.GetScene()) != Engine::RenderQuality::Low) {
            PlayIn(Crashes::FallSeconds, "Bomb", *loss.Position);
        }
    }
}

void BattleNoise::HearPromotions(const ViewProjection& view, const ViewProjection& before) {
    if (view.Entities == before.Entities) {
        return;
    }
    for (const auto& entity : *view.Entities) {
        if (entity->Rank > 0 && entity->IsAlive) {
            const auto known = before.Find(entity->Key);
            if (known && known->Rank < entity->Rank) {
                Play("Promotion", entity->Position);
            }
        }
    }
}

void BattleNoise::HearStrike(const AbilityReadout& strike) {
    for (const auto& [event, cue] : Strikes) {
        if (strike.Event == event) {
            Play(cue, strike.Position);
        }
    }
}

void BattleNoise::Update() {
    std::erase_if(blasts_, [&, now = audio_.GetScene().Time().Now](const Blast& blast) {
        const bool lands = now >= blast.At;
        if (lands) {
            audio_.PlayCue(blast.Cue, blast.Place);
        }
        return lands;
    });
}

}  // namespace Ordovan::Presentation
