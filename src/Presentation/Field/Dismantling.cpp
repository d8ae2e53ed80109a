#include "Presentation/Field/Dismantling.h"

#include "Content/Buildings/Construction.h"
#include "Engine/Scene/Scene.h"
#include "Presentation/Effects/Kit/EffectKit.h"
#include "Presentation/Units/FactionModel.h"
#include "Presentation/Units/TeamColors.h"

namespace Ordovan::Presentation {

using namespace Engine;
using Match::ViewEntity;

namespace {

constexpr double StageSeconds = 0.16;
constexpr std::size_t MostSites = 24;

}  // namespace

void Dismantling::Present(const Match::ViewProjection& view) {
    if (std::exchange(viewerTeam_, view.ViewerTeam) != view.ViewerTeam) {
        standing_.clear();
    }
    auto before = std::exchange(standing_, {});
    for (const Building& entity : *view.Entities) {
        before.erase(entity->Key);
        // Nobody has seen when one went that was only remembered.
        if (entity->Key.Kind == Match::EntityKind::Building && !entity->IsRemembered && entity->IsAlive) {
            standing_.emplace(entity->Key, entity);
        }
    }
    for (const Match::ProjectedReadout& event : *view.Readouts) {
        if (event.Kind == Match::CombatReadoutKind::Destroyed && event.Target) {
            before.erase(*event.Target);
        }
    }
    // Whoever was away may not have been told what was destroyed.
    constexpr double LongestGap = 1;
    if (view.ServerTime > std::exchange(seenAt_, view.ServerTime) + LongestGap) {
        before.clear();
    }
    for (const auto& [key, building] : before) {
        if (FindModel(building->DefinitionId, building->Faction) && sites_.size() < MostSites) {
            const double share = building->IsBuilt ? 0 : 1 - std::clamp(building->BuildProgress, 0.0, 1.0);
            const double gone = share * Content::ConstructionStages * StageSeconds;
            sites_.push_back({.Of = building, .Start = GetScene().Time().Now - gone});
        }
    }
}

void Dismantling::Update() {
    const double now = GetScene().Time().Now;
    for (Site& site : sites_) {
        const int passed = static_cast<int>((now - site.Start) / StageSeconds);
        if (const int stage = Content::ConstructionStages - 1 - passed; stage != site.Stage) {
            Show(site, stage);
        }
    }
    std::erase_if(sites_, [](const Site& site) { return site.Stage < 0; });
}

void Dismantling::Show(Site& site, int stage) {
    site.Stage = stage;
    if (site.Shown) {
        site.Shown->Destroy();
    }
    const ViewEntity& building = *site.Of;
    const Content::Model& finished = *FindModel(building.DefinitionId, building.Faction);
    const Vector3 place(building.Position.X, building.Position.Y, building.Position.Z);
    kit_.Smoke.Burst(Puff::Gust, place + Vector3(0, 0.5f, 0), 8, finished.LocalBounds().Size().x / 4);
    if (stage >= 0) {
        site.Shown = Content::UnderConstruction(finished, stage).Place(GetNode());
        site.Shown->SetLocalPosition(place);
        Content::PaintTeam(*site.Shown, PaintOfTeam(building.Team, viewerTeam_));
    }
}

}  // namespace Ordovan::Presentation
