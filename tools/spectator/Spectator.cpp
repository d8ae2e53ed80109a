#include "Spectator.h"

#include <array>
#include <charconv>
#include <chrono>

#include "Core/Map/MapGenerator.h"
#include "Definitions/BiomeDefinitions.h"
#include "Engine/Render/Camera.h"
#include "Hosting/ComputerCommanders.h"
#include "Presentation/Markers/HealthBarRenderer.h"
#include "Presentation/Markers/OrderMarkersRenderer.h"
#include "Presentation/Markers/SelectionRingRenderer.h"
#include "Presentation/Quality/GraphicsQuality.h"
#include "Presentation/World/BiomeLook.h"

namespace Ordovan::Watch {

using namespace Engine;

namespace {

constexpr std::int64_t Viewer = 1001;
constexpr double StepSeconds = 1.0 / 30;

Hosting::MatchSetup SetupOf(const Seat& seat) {
    Hosting::MatchSetup setup{
        .Blueprint = std::make_shared<const Core::MapBlueprint>(Core::MapGenerator::Generate(seat.Biome, seat.Seed)),
        .Roster = {{Viewer, 1, Core::ActorNamespace::Ai}, {2001, 2, Core::ActorNamespace::Ai}},
        .Kind = Core::MatchKind::Normal};
    setup.Options.Seed = static_cast<std::int32_t>(seat.Seed);
    setup.Options.AiFactory = Hosting::ComputerCommanders();
    return setup;
}

}  // namespace

void Seat::Read(std::string_view argument) {
    const auto number = [](std::string_view text, auto& value) {
        return std::from_chars(text.data(), text.data() + text.size(), value).ec == std::errc();
    };
    constexpr std::array Qualities{"low", "medium", "high"};
    for (std::size_t i = 0; i < Qualities.size(); ++i) {
        if (argument == Qualities[i]) {
            Quality = static_cast<RenderQuality>(i);
        }
    }
    if (BiomeDefinitions::TryGet(argument)) {
        Biome = argument;
    }
    const auto named = [&](std::string_view name, auto& value) {
        return argument.starts_with(name) && number(argument.substr(name.size()), value);
    };
    Vector2 focus = Focus.value_or(Vector2(384));
    if (named("x=", focus.x) || named("z=", focus.y)) {
        Focus = focus;
    }
    named("zoom=", Zoom);
    named("yaw=", Yaw);
    named("minutes=", Minutes);
    number(argument, Seed);
}

Spectator::Spectator(Node& node, Application& application, const Seat& seat)
    : Component(node),
      application_(application),
      seat_(seat),
      setup_(SetupOf(seat)),
      match_(setup_),
      eye_(node.AddChild("Eye")),
      sun_(node.AddChild("Sun").Add<Light>(LightKind::Sun)),
      map_(node.AddChild("Map").Add<Presentation::MapView>()),
      entities_(node.AddChild("Entities").Add<Presentation::EntityView>()),
      effects_(node.AddChild("Effects").Add<Presentation::ImpactEffects>(entities_)),
      focus_(seat.Focus.value_or(Vector2(384))),
      follows_(!seat.Focus) {
    eye_.Add<Camera>();
    sun_.GetNode().SetLocalRotation(Rotation({45, -35, 0}));
    const RenderQuality quality =
        seat.Quality.value_or(application.Graphics().DrawsInSoftware() ? RenderQuality::Low : RenderQuality::High);
    application.Settings.Quality = quality;
    application.Settings.Smoothing = static_cast<AntiAliasing>(quality);
    application.Settings.HighDynamicRange = quality != RenderQuality::Low;
    GetScene().Shared<Presentation::GraphicsTier>().Effective = quality;
    match_.Start();
    for (double played = 0; played < seat.Minutes * 60; played += StepSeconds) {
        match_.Advance(StepSeconds);
    }
    const Core::MatchStamp& stamp = match_.Rules().State().Stamp();
    map_.Bind(stamp, setup_.Blueprint);
    map_.UpdateResources(stamp, match_.Rules().Economy.SnapshotResources());
    entities_.SetAirRenderHeight(map_.RecommendedAirRenderHeight());
    entities_.Bind(stamp);
    ShowMarkers();
}

void Spectator::ShowMarkers() {
    const Presentation::SelectionSource selection = [this] { return Select(); };
    const Presentation::ViewSource view = [this] { return view_; };
    Node& markers = GetNode().AddChild("Markers");
    markers.Add<Presentation::SelectionRingRenderer>().Bind(selection, entities_);
    markers.Add<Presentation::OrderMarkersRenderer>().Bind(selection, entities_, view);
    markers.Add<Presentation::HealthBarRenderer>().Bind(view, entities_, selection, {});
}

Presentation::PlayerSelection Spectator::Select() const {
    Presentation::PlayerSelection selection{.Owner = Viewer, .Team = 1};
    for (const Input::VisibleEntity& entity : entities_.GetVisibleEntities()) {
        if (entity.Owner == Viewer && selection.Units.size() < Core::CoreLimits::MaxSelection) {
            if (entity.Key.Kind == Core::EntityKind::Unit) {
                selection.Units.push_back(entity.Key);
            } else if (entity.DefinitionId == "ConstructionYard") {
                selection.Building = entity.Key;
            }
        }
    }
    return selection;
}

void Spectator::Update() {
    match_.Advance(std::min(GetScene().Time().Delta, 0.2));
    view_ = match_.Views().Take(Viewer, view_);
    entities_.Submit(view_);
    effects_.Present(*view_);
    FollowFight();
    MoveCamera();
    SetLight();
}

void Spectator::FollowFight() {
    if (!follows_) {
        return;
    }
    for (const Core::ProjectedReadoutDto& event : *view_->Readouts) {
        if (event.Position) {
            const Vector2 place(event.Position->X, event.Position->Z);
            focus_ = glm::mix(focus_, place, glm::distance(focus_, place) > 150 ? 1.0f : 0.02f);
        }
    }
}

void Spectator::MoveCamera() {
    const InputDevices& input = application_.Input();
    const auto seconds = static_cast<float>(GetScene().Time().UnscaledDelta);
    const auto way = [&](Key more, Key less) {
        return static_cast<float>(input.Keyboard.IsHeld(more)) - static_cast<float>(input.Keyboard.IsHeld(less));
    };
    seat_.Zoom = std::clamp(seat_.Zoom - 6 * input.Mouse.Wheel.y, 20.0f, 220.0f);
    seat_.Yaw += way(Key::E, Key::Q) * 90 * seconds;
    const Vector3 step = Rotation({0, seat_.Yaw, 0}) * Vector3(way(Key::D, Key::A), 0, way(Key::W, Key::S));
    focus_ += Vector2(step.x, step.z) * seat_.Zoom * seconds;
    follows_ = (follows_ && step == Vector3(0)) || input.Keyboard.WentDown(Key::F);
    const float pitch = seat_.Zoom <= 120 ? glm::mix(40.0f, 55.0f, (seat_.Zoom - 20) / 100)
                                          : glm::mix(55.0f, 62.0f, (seat_.Zoom - 120) / 100);
    const Quaternion look = Rotation({pitch, seat_.Yaw, 0});
    eye_.SetLocalPose(Vector3(focus_.x, 0, focus_.y) - look * Vector3(0, 0, seat_.Zoom), look);
}

void Spectator::SetLight() {
    const Presentation::BiomeLook& look = Presentation::LookOf(seat_.Biome);
    RenderSettings& settings = application_.Settings;
    sun_.Tint = look.Sun;
    sun_.Intensity = 1.15f;
    settings.Ambient = {.Sky = Mix(look.Ambient, look.Fog, 0.45f),
                        .Equator = look.Ambient,
                        .Ground = Mix(look.Ambient, {0, 0, 0}, 0.45f)};
    const float start = std::clamp(seat_.Zoom * 1.25f, 110.0f, 640.0f);
    settings.Fog = {.Enabled = true, .Start = start, .End = start + seat_.Zoom * 2.5f, .Tint = look.Fog};
    settings.ShadowDistance = std::clamp(seat_.Zoom * 1.6f, 80.0f, 320.0f);
}

void Spectator::DrawOverlay() {
    application_.Ui.Immediate().Label({12, 8, 600, 18},
                                      std::to_string(entities_.RenderedCount()) + " shown · " +
                                          std::to_string(std::lround(GetScene().Time().UnscaledDelta * 1000)) +
                                          " ms a frame",
                                      {.Size = 12, .Color = Color::Hex(0xFFFFFF)});
}

}  // namespace Ordovan::Watch
