/*
 * Runs the gallery: it builds all pages up front, shows one at a time and feeds it with the time
 * and the hour. Indices below the size of pages_ are pages in the scene; the next three are the
 * interface sample, the panels and the skirmish. Each frame Update reads the keys, then moves the
 * camera, then sets light and fog, which depend on the camera's distance. The skirmish leaves this
 * path early, because it brings its own camera and light.
 */
#include "GalleryView.h"

#include <array>

#include "Base/PerlinNoise.h"
#include "Battlefield.h"
#include "Effects.h"
#include "Engine/Render/Components/Camera.h"
#include "Materials.h"
#include "Parade.h"
#include "Pilot.h"

namespace Ordovan::Gallery {

using namespace Engine;

namespace {

// Indexed by the value of RenderQuality, so the order must follow that enum.
constexpr std::array QualityNames{"low", "medium", "high"};

/// The shadows of clouds: the same on all sides, so that they repeat without a seam.
Texture& Clouds() {
    constexpr int Size = 256;
    // Static, so the returned reference stays valid for the sun that uses it as a cookie.
    static Texture clouds("Clouds", {.Width = Size, .Height = Size, .Format = TextureFormat::R8, .Repeat = true});
    std::vector<std::uint8_t> pixels;
    for (int i = 0; i < Size * Size; ++i) {
        const Vector2 at = Vector2(i % Size, i / Size) / static_cast<float>(Size);
        const auto noise = [](const Vector2& place) {
            return 0.65f * PerlinNoise(place.x * 4, place.y * 4) + 0.35f * PerlinNoise(place.x * 11, place.y * 11);
        };
        // Blends the noise with a copy shifted by one whole tile. At the left edge the first
        // counts alone, at the right edge the second, which there reads the same place as the left
        // edge. The next lines do this for the vertical too.
        const float across = glm::mix(noise(at), noise(at - Vector2(1, 0)), at.x);
        const float below = glm::mix(noise(at - Vector2(0, 1)), noise(at - Vector2(1, 1)), at.x);
        // Noise up to 0.5 is clear sky and from about 0.61 full cloud, so the edges are fairly
        // crisp. Full cloud still lets 45 percent of the light through, stored as 114.
        const float cover = std::clamp((glm::mix(across, below, at.y) - 0.5f) * 9, 0.0f, 1.0f);
        pixels.push_back(static_cast<std::uint8_t>(255 * (1 - 0.55f * cover)));
    }
    clouds.Upload(pixels);
    return clouds;
}

}  // namespace

// Members are built in the order of their declaration, not of this list: stored_ must stay ahead
// of kit_, and kit_ ahead of panels_ and skirmish_, which use it.
GalleryView::GalleryView(Node& node, Application& application, const Entrance& entrance)
    : Component(node),
      application_(application),
      interface_(application.Ui),
      stored_({}),
      kit_(application.Ui, application.Graphics(), stored_, PlatformKind::Desktop, entrance.Touch),
      panels_(UI::Look(application.Ui, kit_.Pictures, entrance.Side, entrance.Touch)),
      skirmish_(application, stored_, kit_),
      side_(entrance.Side),
      eye_(node.AddChild("Eye")),
      sun_(node.AddChild("Sun").Add<Light>(LightKind::Sun)),
      wantsNight_(entrance.Night),
      night_(entrance.Night ? 1 : 0) {
    eye_.Add<Camera>();
    sun_.GetNode().SetLocalRotation(Rotation({45, -35, 0}));
    sun_.Cookie = Clouds();
    // The order gives the pages their number keys, and ShowPage counts on the battlefield being at
    // index 0.
    pages_.push_back(std::make_unique<Battlefield>(GetScene()));
    pages_.push_back(std::make_unique<Materials>(GetScene()));
    pages_.push_back(std::make_unique<Effects>(GetScene()));
    pages_.push_back(std::make_unique<Parade>(GetScene()));
    pages_.push_back(std::make_unique<Pilot>(application));
    SetQuality(
        entrance.Quality.value_or(application.Graphics().DrawsInSoftware() ? RenderQuality::Low : RenderQuality::High));
    ShowPage(static_cast<std::size_t>(entrance.Page - 1));
    // Comes after ShowPage, which resets the focus and the distance to those of the page.
    focus_ = {entrance.Focus.x, 0, entrance.Focus.y};
    distance_ = entrance.Distance > 0 ? entrance.Distance : distance_;
}

void GalleryView::ShowPage(std::size_t index) {
    // Clamps to the skirmish, the last of the three views behind the pages. With five pages these
    // are the indices 5, 6 and 7.
    shown_ = std::min(index, pages_.size() + 2);
    for (std::size_t i = 0; i < pages_.size(); ++i) {
        pages_[i]->Root.SetActive(i == shown_);
    }
    interface_.Show(shown_ == pages_.size());
    // The game's panels stand before a battle, as players see them.
    const bool showsPanels = shown_ == pages_.size() + 1;
    panels_.Show(showsPanels);
    eye_.SetActive(!ShowsSkirmish());
    sun_.GetNode().SetActive(!ShowsSkirmish());
    skirmish_.Show(ShowsSkirmish(), side_);
    // The battlefield is also the backdrop of the panels. This must follow the loop, which has
    // just switched it off for them.
    pages_[0]->Root.SetActive(shown_ == 0 || showsPanels);
    if (shown_ < pages_.size()) {
        focus_ = Vector3(0);
        distance_ = pages_[shown_]->Distance;
    }
}

void GalleryView::SetQuality(RenderQuality quality) {
    RenderSettings& settings = application_.Settings;
    settings.Quality = quality;
    // Relies on both enums giving matching levels the same numbers.
    settings.Smoothing = static_cast<AntiAliasing>(quality);
    settings.HighDynamicRange = quality != RenderQuality::Low;
}

void GalleryView::ReadKeys() {
    const KeyboardState& keys = application_.Input().Keyboard;
    // Letters and digits typed into a field must not switch pages or quit.
    if (application_.Ui.IsTyping()) {
        return;
    }
    if (ShowsSkirmish()) {
        if (application_.Ui.FreeKeys().WentDown(Key::Escape)) {
            ShowPage(0);
        }
        return;
    }
    constexpr std::array Digits{Key::Digit1, Key::Digit2, Key::Digit3, Key::Digit4,
                                Key::Digit5, Key::Digit6, Key::Digit7, Key::Digit8};
    for (std::size_t i = 0; i < Digits.size(); ++i) {
        if (keys.WentDown(Digits[i])) {
            ShowPage(i);
        }
    }
    if (keys.WentDown(Key::N)) {
        wantsNight_ = !wantsNight_;
    }
    if (keys.WentDown(Key::Q)) {
        // Steps through the values 0, 1 and 2 and wraps from high back to low.
        SetQuality(static_cast<RenderQuality>((static_cast<int>(application_.Settings.Quality) + 1) % 3));
    }
    if (keys.WentDown(Key::H)) {
        showsHelp_ = !showsHelp_;
    }
    if (keys.WentDown(Key::Escape)) {
        application_.Quit();
    }
}

void GalleryView::MoveCamera() {
    const InputDevices& input = application_.Input();
    // Unscaled, so the camera keeps its pace when the scene's time is slowed or stopped.
    const auto seconds = static_cast<float>(GetScene().Time().UnscaledDelta);
    if (!application_.Ui.IsOverInterface(input.Mouse.Position)) {
        if (input.Mouse.IsHeld(MouseButton::Left)) {
            yaw_ += input.Mouse.Movement.x * 0.25f;
            // Keeps the view above the horizon and short of straight down.
            pitch_ = std::clamp(pitch_ - input.Mouse.Movement.y * 0.25f, 4.0f, 88.0f);
        }
        // Each notch scales the distance, so 40 becomes 35.2 and a notch back restores it, except
        // at the limits.
        distance_ = std::clamp(distance_ * std::pow(0.88f, input.Mouse.Wheel.y), 4.0f, 220.0f);
    }
    const auto way = [&](Key more, Key less) {
        return static_cast<float>(input.Keyboard.IsHeld(more)) - static_cast<float>(input.Keyboard.IsHeld(less));
    };
    if (!application_.Ui.IsTyping()) {
        // Turned by the yaw alone, so the focus stays at its height however steep the view is.
        // Speed grows with distance: from 40 away, a key held for a second moves 40 units.
        focus_ += Rotation({0, yaw_, 0}) * Vector3(way(Key::D, Key::A), 0, way(Key::W, Key::S)) * distance_ * seconds;
    }
    const Quaternion look = Rotation({pitch_, yaw_, 0});
    // Steps back from the focus along the line of sight. A pitch of 48 at distance 40 puts the eye
    // about 29.7 above it.
    eye_.SetLocalPose(focus_ - look * Vector3(0, 0, distance_), look);
}

void GalleryView::SetHour() {
    const auto seconds = static_cast<float>(GetScene().Time().Delta);
    // Slides to the wanted end within 2 seconds of scene time; everything below blends by this
    // value.
    night_ = std::clamp(night_ + (wantsNight_ ? seconds : -seconds) / 2, 0.0f, 1.0f);
    sun_.Tint = Mix(Color{1, 0.96f, 0.9f}, Color{0.35f, 0.45f, 0.65f}, night_);
    sun_.Intensity = 1.15f - 0.83f * night_;
    sun_.CookieOffset = Vector2(2.6f, 1.1f) * static_cast<float>(GetScene().Time().Now);

    RenderSettings& settings = application_.Settings;
    const Color air = Color::Hex(0xAFC3BE);
    const Color ground = Color::Hex(0x464B46);
    settings.Ambient = {.Sky = Mix(Mix(ground, air, 0.45f), Color::Hex(0x333D57), night_),
                        .Equator = Mix(ground, Color::Hex(0x2D3750), night_),
                        .Ground = Mix(Color::Hex(0x262926), Color::Hex(0x181E2C), night_)};
    // Fog begins beyond the focus at any zoom. At distance 40 it runs from 110 to 370, and at 220
    // from 275 to 825.
    settings.Fog = {.Enabled = true,
                    .Start = std::max(110.0f, distance_ * 1.25f),
                    .End = std::max(110.0f, distance_ * 1.25f) + std::max(distance_ * 2.5f, 260.0f),
                    .Tint = Mix(air, Color::Hex(0x0E101A), night_ * 0.85f)};
    settings.Background = Mix(Color::Hex(0x86AFC9), Color::Hex(0x0A0E1C), night_);
    // Distance 40 gives 100; the limits hold below 32 and above 128.
    settings.ShadowDistance = std::clamp(distance_ * 2.5f, 80.0f, 320.0f);
}

void GalleryView::Update() {
    ReadKeys();
    kit_.Update(application_.Window, static_cast<float>(GetScene().Time().UnscaledDelta));
    const double now = GetScene().Time().Now;
    if (ShowsSkirmish()) {
        skirmish_.Update(now, night_);
        return;
    }
    MoveCamera();
    SetHour();
    if (shown_ < pages_.size()) {
        pages_[shown_]->Update(now, night_);
    } else if (shown_ == pages_.size()) {
        interface_.Update(now);
    }
}

void GalleryView::DrawOverlay() {
    // A running average that takes in 5 percent of each new frame to steady the number. It starts
    // at zero and is updated even while the help is hidden.
    frameTime_ = glm::mix(frameTime_, static_cast<float>(GetScene().Time().UnscaledDelta), 0.05f);
    if (!showsHelp_ || shown_ >= pages_.size()) {
        return;
    }
    ImmediateLayer& gui = application_.Ui.Immediate();
    const std::string quality = QualityNames[static_cast<std::size_t>(application_.Settings.Quality)];
    gui.Box({16, 16, 352, 92}, Color::Hex(0x0E1317, 0.72f));
    gui.Label({30, 22, 300, 26}, pages_[shown_]->Title, {.Size = 18, .Bold = true, .Color = Color::Hex(0xF2B13C)});
    gui.Label({30, 48, 330, 18}, "1 to 8 pages · N night · Q quality (" + quality + ") · H hide",
              {.Size = 12, .Color = Color::Hex(0xE9EEF0)});
    gui.Label({30, 66, 330, 18}, "drag to turn · wheel to zoom · W A S D to move",
              {.Size = 12, .Color = Color::Hex(0xE9EEF0)});
    gui.Label({30, 84, 300, 18}, std::to_string(std::lround(frameTime_ * 1000)) + " ms a frame",
              {.Size = 12, .Color = Color::Hex(0x8B979C)});
}

}  // namespace Ordovan::Gallery
