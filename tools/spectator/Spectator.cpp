/*
 * Shows a match between computers and lets the viewer steer the camera and change maps. BeginMatch
 * builds everything that belongs to one match: the match itself, the scene under its own node, and
 * the insight, which refers to both. Update then repeats the same path each frame: keys, match,
 * scene, insight, camera. The seat is the Spectator's own copy, changed by the keys and read again
 * by the next BeginMatch.
 */
#include "Spectator.h"

#include <algorithm>
#include <chrono>
#include <cmath>

#include "Definitions/BiomeDefinitions.h"
#include "Input/CameraSteering.h"

namespace Ordovan::Watch {

using Engine::Key;

namespace {

constexpr double StepSeconds = 1.0 / 30;
constexpr double LongestFrame = 0.2;

// Wraps from the last biome to the first. The given one must be among them, since the search
// result is used unchecked.
std::string NextBiome(std::string_view biome) {
    const auto& all = BiomeDefinitions::All();
    const auto now = std::ranges::find(all, Name(biome), &BiomeDefinition::Id);
    return (now + 1 == all.end() ? all.front() : now[1]).Id.ToString();
}

}  // namespace

Spectator::Spectator(Engine::Node& node, const Bootstrap::Stage& stage, const Seat& seat)
    : Component(node),
      stage_(stage),
      seat_(seat),
      quality_(node.AddChild("Quality").Add<Presentation::RenderQualityController>(stage.Graphics)),
      follows_(!seat.Focus) {
    // Auto leaves the choice of tier to the controller.
    if (seat.Quality != Presentation::GraphicsQuality::Auto) {
        quality_.SetTier(seat.Quality, false);
    }
    BeginMatch();
}

void Spectator::BeginMatch() {
    if (stand_) {
        stand_->Destroy();
    }
    match_ = std::make_unique<Hosting::WatchedMatch>(seat_.Biome, seat_.Seed);
    // Plays in fixed steps before anything is drawn: one minute is about 1800 steps. This is
    // repeated for each new map.
    for (double played = 0; played < seat_.Minutes * 60; played += StepSeconds) {
        match_->Advance(StepSeconds);
    }
    // Started after those minutes, so the time shown is that of building the scene alone.
    const auto start = std::chrono::steady_clock::now();
    stand_ = GetNode().AddChild("Battle");
    battle_ = std::make_unique<Presentation::BattleScene>(*stand_, stage_.Graphics, match_->Map(),
                                                          match_->Picture()->Player, [this] { return Select(); });
    battle_->Build().Finish();
    buildSeconds_ = std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();

    battle_->Fog.SetVisible(false);
    battle_->Camera.ApplyRotation(seat_.Yaw);
    battle_->Camera.SetZoom(seat_.Zoom);
    const Engine::Vector2 focus = seat_.Focus.value_or(Engine::Vector2(384));
    battle_->Camera.SetTarget({focus.x, 0, focus.y});
    // Made anew with each match, because the old one refers to a session and a node that are gone.
    insight_.emplace(stand_->AddChild("Insight"), match_->Session());
}

void Spectator::Update() {
    // Comes first, since a key may replace the match and the scene that the rest of the frame
    // uses.
    ReadKeys();
    // After a frame of one second the match moves on by just 0.2, so it slows down instead of
    // leaping.
    match_->Advance(std::min(GetScene().Time().Delta, LongestFrame));
    battle_->Present(*match_->Picture());
    if (showsInsight_) {
        insight_->Draw(battle_->Camera.GroundTarget());
    }
    FollowFight();
}

void Spectator::ReadKeys() {
    const auto frame = Input::InputFrame::FromDevices(stage_.Input, stage_.Ui.FreeKeys());
    // Unscaled, so the camera's speed does not depend on the time scale of the scene.
    const auto seconds = static_cast<float>(GetScene().Time().UnscaledDelta);
    Input::SteerCamera(battle_->Camera, frame, seconds);
    Input::ZoomCamera(battle_->Camera, frame.Wheel);
    const auto pressed = [this](Key key) { return stage_.Input.Keyboard.WentDown(key); };
    // Space starts following, and any panning ends it until Space is pressed again.
    follows_ = pressed(Key::Space) || (follows_ && frame.Pan == Engine::Vector2(0));
    if (pressed(Key::F)) {
        battle_->Fog.SetVisible(!battle_->Fog.IsShown());
    }
    if (pressed(Key::I)) {
        showsInsight_ = !showsInsight_;
        // Needed when switching off, as Draw is then no longer called and its last lines would
        // stay.
        insight_->Hide();
    }
    if (pressed(Key::N) || pressed(Key::B)) {
        // The key adds 1 or 0. With N and B in the same frame both change, and one new match
        // begins.
        seat_.Seed += pressed(Key::N);
        seat_.Biome = pressed(Key::B) ? NextBiome(seat_.Biome) : seat_.Biome;
        BeginMatch();
    }
}

void Spectator::FollowFight() {
    if (!follows_) {
        return;
    }
    for (const Match::ProjectedReadout& event : *battle_->CurrentView()->Readouts) {
        if (event.Position) {
            const Engine::Vector3& focus = battle_->Camera.GroundTarget();
            const Engine::Vector3 place(event.Position->X, 0, event.Position->Z);
            // Beyond 150 the camera jumps; nearer, it covers 2% of the gap per event, so from 100
            // away it moves 2. Several events in a frame pull in turn, each from where the last
            // left it.
            const auto next = glm::mix(focus, place, glm::distance(focus, place) > 150 ? 1.0f : 0.02f);
            battle_->Camera.SetTarget({next.x, 0, next.z});
        }
    }
}

// Nobody clicks here, so the scene is given a selection made up from what is visible of the
// picture's player: units up to the limit of one order, and the yard.
Presentation::PlayerSelection Spectator::Select() const {
    Presentation::PlayerSelection selection{.Owner = match_->Picture()->Player.Owner, .Team = 1};
    for (const Input::VisibleEntity& entity : battle_->Entities.GetVisibleEntities()) {
        if (entity.Owner == selection.Owner && selection.Units.size() < Match::CoreLimits::MaxSelection) {
            if (entity.Key.Kind == Match::EntityKind::Unit) {
                selection.Units.push_back(entity.Key);
            } else if (entity.DefinitionId == "ConstructionYard") {
                selection.Building = entity.Key;
            }
        }
    }
    return selection;
}

void Spectator::DrawOverlay() {
    const auto milliseconds = [](double seconds) { return std::to_string(std::lround(seconds * 1000)) + " ms"; };
    stage_.Ui.Immediate().Label(
        {12, 8, 800, 54},
        seat_.Biome + " " + std::to_string(seat_.Seed) + " · built in " + milliseconds(buildSeconds_) + " · " +
            std::to_string(battle_->Entities.RenderedCount()) + " shown · " +
            milliseconds(GetScene().Time().UnscaledDelta) + " a frame" + (showsInsight_ ? insight_->Deeds() : ""),
        {.Size = 12});
}

}  // namespace Ordovan::Watch
