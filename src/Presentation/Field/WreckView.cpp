#include "Presentation/Field/WreckView.h"

#include <algorithm>

#include "Engine/Scene/Scene.h"
#include "Match/Economy/SpoilsConfig.h"
#include "Presentation/Effects/Kit/EffectKit.h"
#include "Presentation/Quality/GraphicsQuality.h"
#include "Presentation/Units/Charred.h"
#include "Presentation/Units/EntityView.h"
#include "Presentation/Units/EntityVisual.h"
#include "Presentation/Units/FactionModel.h"

namespace Ordovan::Presentation {

using namespace Engine;
using Match::WreckSnapshot;

namespace {

constexpr double SinkSeconds = 3;
constexpr float SinkDepth = 2.5f;
/// A vehicle and its wreck.
constexpr double SamePlace = 0.5;
/// A burning vehicle comes to rest this soon, and not farther away.
constexpr float RollPace = 5;
constexpr float LongestRoll = 16;
constexpr float Imperceptible = 0.01f;
/// Where smoke leaves the hull.
constexpr float HullTop = 2.8f;

/// How many wrecks smoke at a time, and for how long each of them burns.
struct Blaze {
    std::size_t Most;
    double Seconds;
};

Blaze BlazeOf(RenderQuality tier) {
    switch (tier) {
        case RenderQuality::Low:
            return {8, 0};
        case RenderQuality::High:
            return {24, 30};
        default:
            return {16, 20};
    }
}

const Content::Model& ModelOf(const WreckSnapshot& wreck) {
    const Content::Model* model = FindModel(wreck.DefinitionId, wreck.Faction);
    return model ? *model : *Content::FindModel("TankWreck_0");
}

float DepthOf(const WreckSnapshot& wreck, double now) {
    const double expired = 1 - (wreck.ExpiresAt - now) / SinkSeconds;
    // Half reclaimed and left alone, it is still in the way and must be seen.
    const double reclaimed = 0.4 * wreck.ReclaimProgress;
    return SinkDepth * static_cast<float>(std::clamp(std::max(expired, reclaimed), 0.0, 1.0));
}

/// Those that fell with a bridge lie on its broken ends, and between them in the river.
float FallOf(const WreckSnapshot& wreck, const std::vector<Match::BridgeSnapshot>& bridges) {
    constexpr double Slope = 0.12;
    constexpr double Deepest = 2.4;
    // Also who stood on its edge has fallen.
    constexpr double Edge = 8;
    for (const Match::BridgeSnapshot& bridge : bridges) {
        const double x = std::abs(wreck.Position.X - bridge.Center.X);
        const double z = std::abs(wreck.Position.Z - bridge.Center.Z);
        if (bridge.Destroyed && x < bridge.SizeX / 2 + Edge && z < bridge.SizeZ / 2 + Edge) {
            const double fromBank = std::max(bridge.SizeX, bridge.SizeZ) / 2 - std::max(x, z);
            return static_cast<float>(std::clamp(Slope * fromBank, 0.0, Deepest));
        }
    }
    return 0;
}

/// The blast has thrown its turret off the ring, and its gun hangs.
void Break(Node& model, std::int64_t seed) {
    const float side = seed % 2 ? 1.0f : -1.0f;
    if (Node* turret = model.FindChild("Turret")) {
        turret->SetLocalPose(turret->LocalPosition() + Vector3(0.45f * side, 0.12f, 0.3f),
                             Rotation({-5, side * (25 + 20 * static_cast<float>(seed % 5)), side * 9}));
        if (Node* barrel = turret->FindChild("Barrel")) {
            barrel->SetLocalRotation(Rotation({-8, 0, 0}));
        }
    }
}

}  // namespace

void WreckView::Present(const Match::ViewProjection& view) {
    wrecks_ = view.Wrecks;
    matchTime_ = view.ServerTime;
    models_.Begin();
    for (const WreckSnapshot& wreck : *wrecks_) {
        const bool isNew = !models_.Find(wreck.Id);
        Node& model = models_.Next(wreck.Id, ModelOf(wreck));
        if (isNew) {
            Char(model);
            Break(model, wreck.Id);
            // No two of them lie alike.
            const float lean = wreck.Id % 2 ? 7.0f : -6.0f;
            model.SetLocalRotation(Rotation({4, glm::degrees(static_cast<float>(wreck.Heading)), lean}));
            rolling_[wreck.Id] = WayBack(wreck, view);
        }
        const auto rolling = rolling_.find(wreck.Id);
        const float depth = 0.2f + DepthOf(wreck, matchTime_) + FallOf(wreck, *view.Bridges);
        model.SetLocalPosition(Vector3(wreck.Position.X, -depth, wreck.Position.Z) +
                               (rolling == rolling_.end() ? Vector3(0) : rolling->second));
    }
    // Also those that were taken apart, or had to make room, don't just vanish.
    models_.Finish([this](Node& model) {
        if (sinking_.size() < Match::SpoilsConfig::MaxWrecks) {
            sinking_.push_back(model);
        } else {
            model.Destroy();
        }
    });
}

Vector3 WreckView::WayBack(const WreckSnapshot& wreck, const Match::ViewProjection& view) const {
    for (const Match::ProjectedReadout& event : *view.Readouts) {
        const bool isLoss = event.Kind == Match::CombatReadoutKind::Destroyed && event.Target && event.Position;
        const EntityVisual* vehicle = isLoss && Match::GroundDistance(*event.Position, wreck.Position) < SamePlace
                                          ? entities_.Find(*event.Target)
                                          : nullptr;
        if (vehicle) {
            const Vector3 way = vehicle->Place() - Vector3(wreck.Position.X, vehicle->Place().y, wreck.Position.Z);
            return glm::length(way) < LongestRoll ? way : Vector3(0);
        }
    }
    return Vector3(0);
}

void WreckView::RollOut(float seconds) {
    for (auto& [id, way] : rolling_) {
        const Vector3 before = way;
        way = glm::length(way) > Imperceptible ? way * std::exp(-RollPace * seconds) : Vector3(0);
        if (Node* model = models_.Find(id)) {
            model->SetLocalPosition(model->LocalPosition() + way - before);
        }
    }
    std::erase_if(rolling_, [](const auto& entry) { return entry.second == Vector3(0); });
}

void WreckView::Update() {
    RollOut(static_cast<float>(GetScene().Time().Delta));
    for (const auto& model : sinking_) {
        const Vector3 at = model->LocalPosition();
        if (at.y < -SinkDepth) {
            model->Destroy();
        } else {
            const auto seconds = static_cast<float>(GetScene().Time().Delta);
            model->SetLocalPosition(at - Vector3(0, seconds * SinkDepth / static_cast<float>(SinkSeconds), 0));
        }
    }
    std::erase_if(sinking_, [](const auto& model) { return !model; });
    if (!rhythm_.Beats(GetScene().Time().Now)) {
        return;
    }
    const auto [most, seconds] = BlazeOf(CurrentTier(GetScene()));
    // The newest are last.
    for (std::size_t i = wrecks_->size() - std::min(wrecks_->size(), most); i < wrecks_->size(); ++i) {
        const WreckSnapshot& wreck = (*wrecks_)[i];
        const Vector3 at = models_.Find(wreck.Id)->LocalPosition() + Vector3(0, HullTop, 0);
        const auto left = static_cast<float>(1 - (matchTime_ - wreck.CreatedAt) / std::max(seconds, 1.0));
        kit_.Burn(at, 0.35f + 0.25f * std::max(left, 0.0f), seconds > 0 ? left : 0, rhythm_.Round() + wreck.Id);
    }
}

}  // namespace Ordovan::Presentation
