#include "Presentation/Effects/Poison.h"

#include <algorithm>
#include <utility>

#include "Engine/Scene/Scene.h"
#include "Match/Map/BlueCrystal.h"
#include "Presentation/Effects/Kit/EffectKit.h"
#include "Presentation/Effects/Kit/EffectPictures.h"
#include "Presentation/Units/EntityView.h"
#include "Presentation/World/Ground/GroundLevels.h"

namespace Ordovan::Presentation {

using namespace Engine;
using Match::ViewProjection;

namespace {

constexpr double BetweenPuffs = 0.2;
/// Cells that are looked at for one that the camera sees.
constexpr std::size_t MostTries = 24;

}  // namespace

Poison::Poison(Node& node, const EntityView& entities, EffectKit& kit, const Match::MapBlueprint& map)
    : Component(node),
      entities_(entities),
      kit_(kit),
      cellSize_(static_cast<float>(map.GridSize())),
      blueCells_(SelectBlueCrystal(map)),
      spoilt_(node.AddChild("Poisoned ground").Add<QuadRenderer>(Handle<Material>())) {
    Surface ground(MaterialRole::Decal);
    ground.BaseMap = MarkPictures();
    ground.Emission = {0.03f, 0.07f, 0.005f};
    spoilt_.Surface = assets_.Keep("Poisoned ground", ground);
}

void Poison::Present(const ViewProjection& view, const SharedList<Match::ResourceCellSnapshot>& crystal) {
    crystal_ = crystal;
    if (std::exchange(zones_, view.ToxicZones) != view.ToxicZones) {
        ShowZones();
    }
    for (const Match::ProjectedReadout& hit : *view.Readouts) {
        if (hit.Kind != Match::CombatReadoutKind::Hit || hit.Weapon != "Toxin" || !hit.Target) {
            continue;
        }
        if (const auto victim = entities_.TryGetAnchor(*hit.Target)) {
            kit_.Smoke.Burst(Puff::Vapor, *victim, 5, 1.3f);
        }
    }
}

void Poison::ShowZones() {
    constexpr Color Sludge{0.3f, 0.48f, 0.08f, 0.75f};
    spoilt_.Clear();
    for (const Match::ToxicZoneSnapshot& zone : *zones_) {
        const Vector3 at(zone.Center.X, GroundLevels::Decals + 0.04f, zone.Center.Z);
        const auto radius = static_cast<float>(zone.Radius);
        for (const Rectangle& picture : {ScorchPicture, RingPicture}) {
            spoilt_.Add(Quad::Around(at, {radius, 0, 0}, {0, 0, radius}, Sludge, picture));
        }
    }
}

void Poison::Update() {
    const double now = GetScene().Time().Now;
    if (now < nextPuff_) {
        return;
    }
    nextPuff_ = now + BetweenPuffs;
    ++round_;
    for (const Match::ToxicZoneSnapshot& zone : *zones_) {
        for (int puff = 0; puff < 12; ++puff) {
            const std::int64_t number = round_ * 12 + puff;
            const float out = static_cast<float>(zone.Radius) * std::sqrt(static_cast<float>(number * 61 % 100) / 100);
            const Vector3 at = Vector3(zone.Center.X, 0, zone.Center.Z) +
                               Rotation({0, static_cast<float>(number * 137 % 360), 0}) * Vector3(0, 1.5f, out);
            if (kit_.SeesDetail(at, 8)) {
                kit_.Smoke.Burst(Puff::Vapor, at, 2, 6);
            }
        }
    }
    Breathe();
}

void Poison::Breathe() {
    for (std::size_t tries = 0; tries < std::min(MostTries, crystal_->size()); ++tries) {
        // In a stride that reaches all of them, without going along the rows.
        nextCell_ = (nextCell_ + 37) % crystal_->size();
        const Match::CellCoordinate cell = (*crystal_)[nextCell_].Cell;
        const Vector3 at((static_cast<float>(cell.X) + 0.5f) * cellSize_, 1,
                         (static_cast<float>(cell.Z) + 0.5f) * cellSize_);
        if (!kit_.SeesDetail(at)) {
            continue;
        }
        if (std::ranges::find(blueCells_, cell) != blueCells_.end()) {
            kit_.Smoke.Burst(Puff::Welding, at + Vector3(0, 2.5f, 0), 3, 0.7f);
        } else {
            kit_.Smoke.Burst(Puff::Vapor, at, 3, 3);
        }
        return;
    }
}

}  // namespace Ordovan::Presentation
