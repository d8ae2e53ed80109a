#include "Bootstrap/Diorama.h"

#include <algorithm>

#include "Base/Log.h"
#include "Core/Map/MapGenerator.h"
#include "Engine/Scene/Scene.h"
#include "Hosting/Computers/ComputerCommanders.h"
#include "Hosting/MatchSession.h"
#include "Hosting/Players/PlayerPictures.h"

namespace Ordovan::Bootstrap {

namespace {

constexpr std::int32_t Seed = 11;
/// By then the base has a few buildings, and its first tanks.
constexpr double HeadStart = 150;
constexpr double Step = 0.2;
constexpr float Distance = 92;
constexpr float DegreesPerSecond = 1.6f;
constexpr float FirstYaw = 205;

constexpr std::int64_t Viewer = 1001;

Hosting::MatchSetup MakeSetup() {
    Hosting::MatchSetup setup{.Blueprint = std::make_shared<const Core::MapBlueprint>(
                                  Core::MapGenerator::Generate("temperate", Core::MapGenerator::SeedFromNumber(Seed))),
                              .Roster = {{Viewer, 1, Core::ActorNamespace::Ai}, {2001, 2, Core::ActorNamespace::Ai}}};
    setup.Options.AiDifficulty = "easy";
    setup.Options.Seed = Seed;
    setup.Options.AiFactory = Hosting::ComputerCommanders();
    setup.Options.IonStorms = false;
    return setup;
}

}  // namespace

struct Diorama::Contest {
    const Hosting::MatchSetup Setup = MakeSetup();
    Hosting::MatchSession Match{Setup};
    Hosting::PlayerPictures Pictures{Match, Viewer};
};

std::unique_ptr<Diorama::Contest> Diorama::PlayAhead(const std::atomic<bool>& isDropped) {
    auto contest = std::make_unique<Contest>();
    contest->Match.Start();
    for (double played = 0; played < HeadStart && !isDropped; played += Step) {
        contest->Match.Advance(Step);
    }
    return contest;
}

Diorama::Diorama(Engine::Node& node, const Stage& stage)
    : Component(node),
      stage_(stage),
      coming_(std::async(std::launch::async, [isDropped = isDropped_] { return PlayAhead(*isDropped); })),
      building_(Build()) {}

Diorama::~Diorama() {
    *isDropped_ = true;
}

Gradual Diorama::Build() {
    while (!IsReady(coming_)) {
        co_yield 0.0f;
    }
    contest_ = coming_.get();
    const auto picture = contest_->Pictures.Take();
    const Core::MapBlueprint& land = *contest_->Setup.Blueprint;
    Engine::Node& node = GetNode().AddChild("Scene");
    node.SetActive(false);
    scene_.emplace(node, stage_.Graphics, contest_->Setup.Blueprint, picture->Player);
    for (Gradual map = scene_->Build(); !map.Advance();) {
        co_yield map.Share();
    }
    const auto own = std::ranges::find(land.BaseSites(), picture->Player.Team, &Core::BaseSite::TeamId);
    scene_->Camera.SetTarget(own->Position);
    scene_->Fog.SetVisible(false);
    scene_->Markers.GetNode().SetActive(false);
    scene_->Present(*picture);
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
    contest_->Match.Advance(std::min(time.Delta, Step));
    scene_->Present(*contest_->Pictures.Take());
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
