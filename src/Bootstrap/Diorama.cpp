#include "Bootstrap/Diorama.h"

#include <algorithm>
#include <cmath>

#include "Base/Log.h"
#include "Commanders/ComputerCommanders.h"
#include "Engine/Scene/Scene.h"

namespace Ordovan::Bootstrap {

namespace {

constexpr std::int32_t Seed = 11;
/// By then the base has a few buildings, and its first tanks.
constexpr double HeadStart = 150;
constexpr double Step = 0.2;
/// Then they rest, before the crystal that nobody needs covers the base.
constexpr double WorkingSeconds = 1800;
constexpr float Distance = 92;
/// One for each Framing.
constexpr float Zooms[] = {1, 1.35f, 0.75f};
constexpr float ZoomSeconds = 0.24f;
constexpr float DegreesPerSecond = 1.6f;
constexpr float FirstYaw = 205;

constexpr double Hour = 16;

/// Of each frame, until the view is there.
constexpr double BuildingSeconds = 0.005;

/// Builds a base and then leaves it to those who work there: nobody goes to war.
class Founder final : public Rules::IHostAiDriver {
public:
    explicit Founder(std::unique_ptr<Rules::IHostAiDriver> commander) : commander_(std::move(commander)) {}

    void Tick(double dt, double now) override {
        if (now < HeadStart) {
            commander_->Tick(dt, now);
        }
    }

private:
    std::unique_ptr<Rules::IHostAiDriver> commander_;
};

GradualOf<std::unique_ptr<Hosting::WatchedMatch>> PlayAhead(std::shared_ptr<const std::atomic<bool>> isDropped) {
    Rules::MatchOptions options;
    options.AiDifficulty = "easy";
    options.IonStorms = false;
    options.AiFactory = [](const Rules::HostAiContext& seat) -> std::unique_ptr<Rules::IHostAiDriver> {
        const bool isWatched = seat.Actor->Owner() == Hosting::WatchedMatch::Watched;
        return isWatched ? std::make_unique<Founder>(Commanders::ComputerCommanders()(seat)) : nullptr;
    };
    auto match = std::make_unique<Hosting::WatchedMatch>("desert", Seed, options);
    for (double played = 0; played < HeadStart && !*isDropped; played += Step) {
        match->Advance(Step);
        co_yield 0;
    }
    co_return match;
}

}  // namespace

Diorama::Diorama(Engine::Node& node, const Stage& stage)
    : Component(node), stage_(stage), coming_(Beside(PlayAhead(isDropped_))), building_(Build()) {}

Diorama::~Diorama() {
    *isDropped_ = true;
}

Gradual Diorama::Build() {
    while (!IsReady(coming_)) {
        co_yield 0.0f;
    }
    match_ = coming_.get();
    const Match::PlayerPicture& picture = *match_->Picture();
    Engine::Node& node = GetNode().AddChild("Scene");
    node.SetActive(false);
    scene_.emplace(node, stage_.Graphics, match_->Map(), picture.Player);
    for (Gradual map = scene_->Build(); !map.Advance();) {
        co_yield map.Share();
    }
    const auto own = std::ranges::find(match_->Map()->BaseSites(), picture.Player.Team, &Match::BaseSite::TeamId);
    scene_->Camera.SetTarget(own->Position);
    scene_->Fog.SetVisible(false);
    scene_->Markers.GetNode().SetActive(false);
    scene_->Environment.Hold(Presentation::WeatherKind::Clear, false);
    scene_->Environment.HoldHour(Hour);
    Present();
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
    MoveCamera(static_cast<float>(time.UnscaledDelta));
    if (Presentation::CurrentTier(GetScene()) != Engine::RenderQuality::Low) {
        if (match_->Session().Rules().Clock.Now < WorkingSeconds) {
            match_->Advance(std::min(time.Delta, Step));
        }
        scene_->Camera.ApplyRotation(DegreesPerSecond * static_cast<float>(time.UnscaledDelta));
    }
    Present();
}

void Diorama::MoveCamera(float seconds) {
    const float wanted = Distance * Zooms[static_cast<std::size_t>(framing_)];
    const float zoom = scene_->Camera.Zoom();
    if (std::abs(wanted - zoom) > 0.05f) {
        scene_->Camera.SetZoom(glm::mix(wanted, zoom, std::exp(-seconds / ZoomSeconds)));
    }
}

void Diorama::Present() {
    const auto now = match_->Picture();
    if (std::exchange(shown_, now) == now && shownSide_ == side_) {
        return;
    }
    shownSide_ = side_;
    // Both sides build the same things, each in its own way.
    std::vector<std::shared_ptr<const Match::ViewEntity>> entities = *now->View->Entities;
    for (auto& entity : entities) {
        if (entity->Team == now->View->ViewerTeam && entity->Faction != side_) {
            Match::ViewEntity other = *entity;
            other.Faction = side_;
            entity = std::make_shared<const Match::ViewEntity>(std::move(other));
        }
    }
    Match::ViewProjection view = *now->View;
    view.Entities = Share(std::move(entities));
    Match::PlayerPicture picture = *now;
    picture.View = std::make_shared<const Match::ViewProjection>(std::move(view));
    scene_->Present(picture);
}

void Diorama::ContinueBuilding() {
    try {
        // Before there is a match, it only waits.
        if (building_->AdvanceFor(match_ ? BuildingSeconds : 0)) {
            building_.reset();
        }
    } catch (const std::exception& error) {
        Log::Warning("OV Lobby", std::string("There is no view behind the lobby: ") + error.what());
        GetNode().Destroy();
    }
}

}  // namespace Ordovan::Bootstrap
