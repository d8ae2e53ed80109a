/*
 * Shows a generated map with a free camera and, if wanted, a fog of war made up for the occasion.
 * Entrance collects the words of the command line, and MapVisit keeps its own copy as the current
 * state, which the keys then change. A new seed or biome goes through ShowMap, which generates the
 * map, binds it to the views and works out anew what a team would see. Each Update reads the keys
 * first, then places the camera, then fits the shadows to the zoom.
 */
#include "MapVisit.h"

#include <array>
#include <charconv>
#include <chrono>
#include <memory>

#include "Core/Map/MapGenerator.h"
#include "Definitions/BiomeDefinitions.h"
#include "Engine/Render/Camera.h"
#include "Presentation/Quality/GraphicsQuality.h"

namespace Ordovan::MapTour {

using namespace Engine;

namespace {

// Read casts the index to RenderQuality, so the order must be that of the enum.
constexpr std::array QualityNames{"low", "medium", "high"};

}  // namespace

// Tries each meaning on the argument in turn, and what fits none changes nothing. The number
// parser leaves its target alone when the text does not begin with a number, so "zoom=80" sets
// Zoom and does not touch Seed, while "12" sets only Seed.
void Entrance::Read(std::string_view argument) {
    const auto number = [](std::string_view text, auto& value) {
        return std::from_chars(text.data(), text.data() + text.size(), value).ec == std::errc();
    };
    for (std::size_t i = 0; i < QualityNames.size(); ++i) {
        if (argument == QualityNames[i]) {
            Quality = static_cast<RenderQuality>(i);
        }
    }
    if (BiomeDefinitions::TryGet(argument)) {
        Biome = argument;
    }
    const std::pair<std::string_view, float*> values[] = {
        {"x=", &Focus.x}, {"z=", &Focus.y}, {"zoom=", &Zoom}, {"yaw=", &Yaw}};
    for (const auto& [name, value] : values) {
        if (argument.starts_with(name)) {
            number(argument.substr(name.size()), *value);
        }
    }
    HasFog |= argument == "fog";
    number(argument, Seed);
}

MapVisit::MapVisit(Node& node, Application& application, const Entrance& entrance)
    : Component(node),
      application_(application),
      place_(entrance),
      eye_(node.AddChild("Eye")),
      environment_(node.AddChild("Environment").Add<Presentation::EnvironmentController>(application.Settings)),
      map_(node.AddChild("Map").Add<Presentation::MapView>()),
      fog_(node.AddChild("Fog").Add<Presentation::FogView>(application.Settings)) {
    map_.Fog = fog_;
    fog_.SetVisible(place_.HasFog);
    // The fog asks for the view through this call, so ShowMap has only to replace the pointer. It
    // is null until ShowMap runs at the end of this constructor.
    fog_.Bind([this] { return view_; });
    eye_.Add<Camera>();
    // A quality named on the command line wins; otherwise drawing in software gets Low and
    // anything else High.
    const RenderQuality quality =
        entrance.Quality.value_or(application.Graphics().DrawsInSoftware() ? RenderQuality::Low : RenderQuality::High);
    application.Settings.Quality = quality;
    // Takes the number of the quality as the number of the smoothing, so the two enums must stay
    // in step.
    application.Settings.Smoothing = static_cast<AntiAliasing>(quality);
    application.Settings.HighDynamicRange = quality != RenderQuality::Low;
    GetScene().Shared<Presentation::GraphicsTier>().Effective = quality;
    ShowMap();
}

void MapVisit::ShowMap() {
    const auto blueprint =
        std::make_shared<const Core::MapBlueprint>(Core::MapGenerator::Generate(place_.Biome, place_.Seed));
    // Started after the map is generated, so the time reported is that of binding the views and
    // making the fog.
    const auto start = std::chrono::steady_clock::now();
    map_.Bind(*Core::MatchStamp::TryCreate("0123456789abcdef0123456789abcdef", 1, 1), blueprint);
    fog_.SetMapSize(blueprint->MapWidth(), blueprint->MapHeight());
    environment_.SetBiome(place_.Biome);
    // Must follow map_.Bind, because LookFromBase reads the blueprint back from map_.
    view_ = LookFromBase();
    buildMilliseconds_ = std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
    std::printf("%s %u: built in %.0f ms\n", place_.Biome.c_str(), place_.Seed, buildMilliseconds_);
    std::fflush(stdout);
}

std::shared_ptr<const Core::ViewProjection> MapVisit::LookFromBase() const {
    const Core::MapBlueprint& map = *map_.Blueprint();
    std::vector<int> visible;
    std::vector<int> explored;
    // The first base site counts as the team's own. The last one only gives the direction of the
    // scout, who stands halfway between the two.
    const auto& base = map.BaseSites().front().Position;
    const auto& scout = map.BaseSites().back().Position;
    for (int cell = 0; cell < map.GridWidth() * map.GridHeight(); ++cell) {
        // The middle of the cell in world units. In a grid 4 cells wide with cells of 2 units,
        // cell 5 is column 1, row 1, and its middle is at (3, 3).
        const Vector2 at =
            (Vector2(cell % map.GridWidth(), cell / map.GridWidth()) + 0.5f) * static_cast<float>(map.GridSize());
        const float toBase = glm::distance(at, Vector2(base.X, base.Z));
        const float toScout = glm::distance(at, Vector2(base.X + scout.X, base.Z + scout.Z) / 2.0f);
        if (toBase < 90 || toScout < 60) {
            visible.push_back(cell);
        }
        // Both radii are larger than those for sight, so each visible cell is explored as well.
        if (toBase < 150 || toScout < 100) {
            explored.push_back(cell);
        }
    }
    Core::ViewProjection view{.Stamp = *Core::MatchStamp::TryCreate("0123456789abcdef0123456789abcdef", 1, place_.Seed),
                              .ViewerTeam = 1};
    view.Fog = {.Revision = 1,
                .ViewerTeam = 1,
                .GridWidth = map.GridWidth(),
                .GridHeight = map.GridHeight(),
                .VisibleCells = Share(std::move(visible)),
                .ExploredCells = Share(std::move(explored))};
    return std::make_shared<const Core::ViewProjection>(std::move(view));
}

void MapVisit::ReadKeys() {
    const KeyboardState& keys = application_.Input().Keyboard;
    if (keys.WentDown(Key::N)) {
        ++place_.Seed;
        ShowMap();
    }
    if (keys.WentDown(Key::B)) {
        const auto& all = BiomeDefinitions::All();
        // After the last biome the first one follows.
        const auto now = std::ranges::find(all, Name(place_.Biome), &BiomeDefinition::Id);
        place_.Biome = std::string_view((now + 1 == all.end() ? all.front() : now[1]).Id);
        ShowMap();
    }
    if (keys.WentDown(Key::F)) {
        place_.HasFog = !place_.HasFog;
        fog_.SetVisible(place_.HasFog);
    }
    if (keys.WentDown(Key::Escape)) {
        application_.Quit();
    }
}

void MapVisit::MoveCamera() {
    const InputDevices& input = application_.Input();
    const auto seconds = static_cast<float>(GetScene().Time().UnscaledDelta);
    const auto way = [&](Key more, Key less) {
        return static_cast<float>(input.Keyboard.IsHeld(more)) - static_cast<float>(input.Keyboard.IsHeld(less));
    };
    // A notch of 1 on the wheel changes the distance by 6 units, within 20 to 220. The pitch below
    // relies on these bounds.
    place_.Zoom = std::clamp(place_.Zoom - 6 * input.Mouse.Wheel.y, 20.0f, 220.0f);
    place_.Yaw += way(Key::E, Key::Q) * 90 * seconds;
    // Turned by the yaw alone, so that W goes where the camera faces and the pitch does not
    // shorten the step.
    const Vector3 step = Rotation({0, place_.Yaw, 0}) * Vector3(way(Key::D, Key::A), 0, way(Key::W, Key::S));
    // The speed grows with the distance: at a zoom of 120 a held key moves the focus 120 units a
    // second.
    place_.Focus += Vector2(step.x, step.z) * place_.Zoom * seconds;
    // Steeper from farther away, in two ranges that meet at 55 degrees: a zoom of 20 gives 40, 70
    // gives 47.5, 120 gives 55 and 220 gives 62.
    const float pitch = place_.Zoom <= 120 ? glm::mix(40.0f, 55.0f, (place_.Zoom - 20) / 100)
                                           : glm::mix(55.0f, 62.0f, (place_.Zoom - 120) / 100);
    const Quaternion look = Rotation({pitch, place_.Yaw, 0});
    // Backs off from the focus on the ground against the line of sight, so the focus stays in the
    // middle of the picture.
    eye_.SetLocalPose(Vector3(place_.Focus.x, 0, place_.Focus.y) - look * Vector3(0, 0, place_.Zoom), look);
}

void MapVisit::Update() {
    ReadKeys();
    MoveCamera();
    // Comes after MoveCamera to use this frame's zoom. A zoom of 120 gives 192; the bounds are
    // reached at 50 and 200.
    application_.Settings.ShadowDistance = std::clamp(place_.Zoom * 1.6f, 80.0f, 320.0f);
}

void MapVisit::DrawOverlay() {
    // A fifth of the new frame and four fifths of the old mean, to keep the figure readable. It
    // starts at 0, so it climbs over the first frames.
    frameTime_ = glm::mix(frameTime_, static_cast<float>(GetScene().Time().UnscaledDelta), 0.2f);
    application_.Ui.Immediate().Label({12, 8, 600, 18},
                                      place_.Biome + " " + std::to_string(place_.Seed) + " · built in " +
                                          std::to_string(std::lround(buildMilliseconds_)) + " ms · " +
                                          std::to_string(std::lround(frameTime_ * 1000)) + " ms a frame",
                                      {.Size = 12, .Color = Color::Hex(0xFFFFFF)});
}

}  // namespace Ordovan::MapTour
