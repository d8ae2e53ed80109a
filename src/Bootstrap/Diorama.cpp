#include "Bootstrap/Diorama.h"

#include <algorithm>

#include "Base/Log.h"
#include "Engine/Scene/Scene.h"

namespace Ordovan::Bootstrap {

namespace {

constexpr std::int32_t Seed = 11;
/// By then the base has a few buildings, and its first tanks.
constexpr double HeadStart = 150;
constexpr double Step = 0.2;
constexpr float Distance = 92;
constexpr float DegreesPerSecond = 1.6f;
constexpr float FirstYaw = 205;

std::unique_ptr<Hosting::WatchedMatch> PlayAhead(const std::atomic<bool>& isDropped) {
    Core::MatchOptions options;
    options.AiDifficulty = "easy";
    options.IonStorms = false;
    auto match = std::make_unique<Hosting::WatchedMatch>("temperate", Seed, options);
    for (double played = 0; played < HeadStart && !isDropped; played += Step) {
        match->Advance(Step);
    }
    return match;
}

}  // namespace

Diorama::Diorama(Engine::Node& node, const Stage& stage)
    : Component(node),
      stage_(stage),
      coming_(Beside([isDropped = isDropped_] { return PlayAhead(*isDropped); })),
      building_(Build()) {}

Diorama::~Diorama() {
    *isDropped_ = true;
}

Gradual Diorama::Build() {
    while (!IsReady(coming_)) {
        co_yield 0.0f;
    }
    match_ = coming_.get();
    const Core::PlayerPicture& picture = *match_->Picture();
    Engine::Node& node = GetNode().AddChild("Scene");
    node.SetActive(false);
    scene_.emplace(node, stage_.Graphics, match_->Map(), picture.Player);
    for (Gradual map = scene_->Build(); !map.Advance();) {
        co_yield map.Share();
    }
    const auto own = std::ranges::find(match_->Map()->BaseSites(), picture.Player.Team, &Core::BaseSite::TeamId);
    scene_->Camera.SetTarget(own->Position);
    scene_->Fog.SetVisible(false);
    scene_->Markers.GetNode().SetActive(false);
    scene_->Present(picture);
    node.SetActive(true);
    scene_->Camera.SetZoom(Distance);
    scene_->Camera.ApplyRotation(FirstYaw);
}

void Diorama::Update() {
    if (building_) {
        ContinueBuilding();
        return;
    }
    const Engine::Clock& time = GetScene().Time();
    match_->Advance(std::min(time.Delta, Step));
    scene_->Present(*match_->Picture());
    scene_->Camera.ApplyRotation(DegreesPerSecond * static_cast<float>(time.UnscaledDelta));
}

void Diorama::ContinueBuilding() {
    try {
        if (building_->Advance()) {
            building_.reset();
        }
    } catch (const std::exception& error) {
        Log::Warning("OV Lobby", std::string("There is no view behind the lobby: ") + error.what());
        GetNode().Destroy();
    }
}

}  // namespace Ordovan::Bootstrap
