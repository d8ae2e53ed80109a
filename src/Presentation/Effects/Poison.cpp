/*
 * Shows poisoned places in two ways. Present takes the latest picture: it keeps the crystal list,
 * rebuilds gas and stained ground when the toxic zones change, and puffs vapour at victims of
 * toxin. Update works between pictures on its own clock and lets one visible crystal cell breathe
 * at a time, drawn from the list that Present left. Until a first picture comes, both lists are
 * empty and nothing is shown.
 */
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

// In seconds: at most five breaths in one.
constexpr double BetweenBreaths = 0.2;
/// Cells that are looked at for one that the camera sees.
constexpr std::size_t MostTries = 24;

}  // namespace

Poison::Poison(Node& node, const EntityView& entities, EffectKit& kit, const Match::MapBlueprint& map)
    : Component(node),
      entities_(entities),
      kit_(kit),
      cellSize_(static_cast<float>(map.GridSize())),
      blueCells_(SelectBlueCrystal(map)),
      gas_(node.AddChild("Gas").Add<GasCloud>(kit.Smoke.Billows())),
      spoilt_(node.AddChild("Poisoned ground").Add<QuadRenderer>(Handle<Material>())) {
    Surface ground(MaterialRole::Decal);
    ground.BaseMap = MarkPictures();
    ground.Emission = {0.07f, 0.06f, 0.01f};
    spoilt_.Surface = assets_.Keep("Poisoned ground", ground);
}

void Poison::Present(const Match::PlayerPicture& picture) {
    const ViewProjection& view = *picture.View;
    crystal_ = picture.Crystal;
    // The exchange stores the new list and hands back the earlier one, so patches and gas are laid
    // anew only when the two differ.
    if (std::exchange(zones_, view.ToxicZones) != view.ToxicZones) {
        ShowZones();
    }
    for (const Match::ProjectedReadout& hit : *view.Readouts) {
        if (hit.Kind != Match::CombatReadoutKind::Hit || hit.Cause != Match::DamageCause::Toxin || !hit.Target) {
            continue;
        }
        // A victim without an anchor in the view gets no puff.
        if (const auto victim = entities_.TryGetAnchor(*hit.Target)) {
            kit_.Smoke.Burst(Puff::Vapor, *victim, 5, 1.3f);
        }
    }
}

// Reads zones_, which must be set before. All patches are cleared first, so an empty list leaves
// clean ground.
void Poison::ShowZones() {
    gas_.Cover(*zones_);
    constexpr Color Sludge{0.42f, 0.36f, 0.14f, 0.5f};
    constexpr int Patches = 16;
    spoilt_.Clear();
    for (const Match::ToxicZoneSnapshot& zone : *zones_) {
        const Vector3 middle(zone.Center.X, GroundLevels::Decals + 0.04f, zone.Center.Z);
        const auto radius = static_cast<float>(zone.Radius);
        for (int patch = 0; patch < Patches; ++patch) {
            // Evenly over the whole, as the seeds of a sunflower lie.
            const float size = radius * (0.22f + 0.04f * static_cast<float>(patch * 7 % 5));
            // Taking the size off keeps patches inside the zone: the last, of size 0.22, lies 0.77
            // out and ends at 0.99 of the radius. The root spreads them evenly by area rather than
            // by distance.
            const float out = (radius - size) * std::sqrt((static_cast<float>(patch) + 0.5f) / Patches);
            const Quaternion turn = Rotation({0, 137.5f * static_cast<float>(patch), 0});
            spoilt_.Add(Quad::Around(middle + turn * Vector3(0, 0, out), turn * Vector3(size, 0, 0),
                                     turn * Vector3(0, 0, size), Sludge, ScorchPicture));
        }
    }
}

void Poison::Update() {
    const double now = GetScene().Time().Now;
    // The next breath counts from now, so a long frame isn't followed by a burst of missed ones.
    if (now >= nextBreath_) {
        nextBreath_ = now + BetweenBreaths;
        Breathe();
    }
}

void Poison::Breathe() {
    // With no crystal the bound is zero, so the remainder below never divides by zero.
    for (std::size_t tries = 0; tries < std::min(MostTries, crystal_->size()); ++tries) {
        // In a stride that reaches all of them, without going along the rows.
        nextCell_ = (nextCell_ + 37) % crystal_->size();
        const Match::CellCoordinate cell = (*crystal_)[nextCell_].Cell;
        // The middle of the cell: with cells 2 wide, cell 3 gives 7.
        const Vector3 at((static_cast<float>(cell.X) + 0.5f) * cellSize_, 1,
                         (static_cast<float>(cell.Z) + 0.5f) * cellSize_);
        if (!kit_.SeesDetail(at)) {
            continue;
        }
        if (std::ranges::find(blueCells_, cell) != blueCells_.end()) {
            kit_.Smoke.Burst(Puff::Welding, at + Vector3(0, 2.5f, 0), 3, 0.7f);
        } else {
            kit_.Smoke.Burst(Puff::Vapor, at, 8, 1.7f);
        }
        // One cell a breath; when none of those tried is seen, this breath is left out.
        return;
    }
}

}  // namespace Ordovan::Presentation
