#include "Presentation/Effects/DamageEffects.h"

#include "Engine/Scene/Scene.h"
#include "Presentation/Effects/Kit/EffectKit.h"
#include "Presentation/Units/EntityView.h"
#include "Presentation/Units/EntityVisual.h"

namespace Ordovan::Presentation {

using namespace Engine;
using Match::EntityKind;
using Match::ViewEntity;

namespace {

constexpr int RoundsBetweenSteam = 3;
constexpr Color Welding = Color::Hex(0xA8D8FF);

/// A place on the roof: always the same one for the same number.
Vector3 OnRoof(const EntityVisual& building, std::int64_t number) {
    const float angle = static_cast<float>(number * 137 % 360);
    const Vector3 half = building.Size().Size() * 0.5f;
    const Vector3 out = Rotation({0, angle, 0}) * Vector3(0, 0, 0.25f + 0.15f * static_cast<float>(number % 3));
    return building.Place() + Vector3(out.x * 1.5f * half.x, 0.55f * building.Height(), out.z * 1.5f * half.z);
}

/// Where a building smokes or burns at once: more, the less is left of the health at which that began.
int PlacesOf(float left) {
    constexpr float Most = 4;
    return left < 1 ? 1 + static_cast<int>((1 - left) * (Most - 1) + 0.5f) : 0;
}

}  // namespace

DamageEffects::DamageEffects(Node& node, const EntityView& entities, EffectKit& kit)
    : Component(node), entities_(entities), kit_(kit) {}

void DamageEffects::Update() {
    if (!rhythm_.Beats(GetScene().Time().Now)) {
        return;
    }
    entities_.Visit([this](const ViewEntity& entity, const EntityVisual& visual) {
        if (!entity.IsAlive || entity.IsGarrisoned) {
            return;
        }
        if (!entity.IsBuilt) {
            unfinished_.insert(entity.Key);
            Build(visual);
            return;
        }
        if (!unfinished_.empty() && unfinished_.erase(entity.Key) > 0) {
            kit_.Smoke.Burst(Puff::Gust, visual.Place() + Vector3(0, 0.5f, 0), 30, 0.5f * visual.Radius());
        }
        if (!visual.Chimneys().empty() && (rhythm_.Round() + entity.Key.Id) % RoundsBetweenSteam == 0) {
            Steam(visual);
        }
        if (entity.HealthFraction >= EffectKit::SmokesBelow) {
            return;
        }
        if (entity.Key.Kind == EntityKind::Building) {
            BurnBuilding(entity, visual);
        } else {
            BurnUnit(entity, visual);
        }
    });
    Mend();
}

void DamageEffects::BurnBuilding(const ViewEntity& now, const EntityVisual& building) {
    const float size = std::clamp(building.Radius() / 9, 0.5f, 1.3f);
    const auto health = static_cast<float>(now.HealthFraction);
    const int fires = PlacesOf(health / EffectKit::BurnsBelow);
    for (int place = 0; place < PlacesOf(health / EffectKit::SmokesBelow); ++place) {
        const float heat = place < fires ? 1 - 0.4f * health / EffectKit::BurnsBelow : 0;
        kit_.Burn(OnRoof(building, now.Key.Id + place), size * (place % 2 == 0 ? 1 : 0.7f), heat,
                  rhythm_.Round() + place);
    }
}

void DamageEffects::BurnUnit(const ViewEntity& now, const EntityVisual& unit) {
    if (!unit.Unit() || unit.Unit()->Category != UnitCategory::Vehicle) {
        return;
    }
    const Vector3 at = unit.Place() + Vector3(0, 0.8f * unit.Height(), 0);
    const float size = std::clamp(unit.Radius() / 9, 0.22f, 0.45f);
    if (now.HealthFraction < EffectKit::BurnsBelow) {
        kit_.Burn(at, size, 0.7f, rhythm_.Round() + now.Key.Id);
    } else {
        // Thin enough to see the unit through it.
        kit_.Smoke.Burst(Puff::Exhaust, at, 2, 5 * size);
    }
}

void DamageEffects::Build(const EntityVisual& building) {
    if (rhythm_.Round() % 3 != 0 || !kit_.SeesDetail(building.Place(), building.Radius())) {
        return;
    }
    Vector3 at = OnRoof(building, rhythm_.Round());
    at.y = building.Risen();
    kit_.Smoke.Burst(Puff::Sparks, at, 5, 0.45f);
    kit_.Smoke.Burst(Puff::Dust, {at.x, 0.5f, at.z}, 2, 1.4f);
    kit_.Lights.Flash(at + Vector3(0, 1, 0), {.Tint = Welding, .Range = 9, .Intensity = 14, .Seconds = 0.12f});
}

void DamageEffects::Steam(const EntityVisual& building) {
    if (kit_.SeesDetail(building.Place(), building.Radius())) {
        for (const Node* chimney : building.Chimneys()) {
            kit_.Smoke.Burst(Puff::Steam, chimney->Position(), 1);
        }
    }
}

void DamageEffects::Mend() {
    for (const Match::SupportSnapshot& support : *support_) {
        const auto at = entities_.TryGetAnchor(support.Recipient);
        if (at) {
            kit_.Smoke.Burst(support.IsHealing ? Puff::Healing : Puff::Welding, *at, 2);
        }
    }
}

}  // namespace Ordovan::Presentation
