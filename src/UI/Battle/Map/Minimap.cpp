#include "UI/Battle/Map/Minimap.h"

#include <algorithm>
#include <cmath>

#include "UI/Battle/Map/ControlPointHint.h"

namespace Ordovan::UI {

using Engine::Image;
using Engine::Placement;
using Engine::Vector2;
using Match::WorldPosition;
namespace Anchor = Engine::Anchor;

namespace {

constexpr double DrawingPeriod = 0.25;
constexpr double AlertSeconds = 4;
constexpr double OrderSeconds = 0.5;
/// Alerts nearer than this to one that is shown are the same.
constexpr double SameAlert = 30;
constexpr int NoiseSize = 48;
constexpr double NoisePeriod = 0.08;
/// The pointer finds a mark within this share of the map's width.
constexpr double ReachOfMark = 0.035;
constexpr std::string_view Center = "CommunicationsCenter";

}  // namespace

Minimap::Minimap(const BattleDesk& desk)
    : desk_(desk),
      map_(desk.Match.Map()),
      picture_(*map_),
      canvas_(desk.Look.AddCanvas("Minimap", Layer::Hud)),
      frame_(&desk.Look.AddPanel(canvas_->SafeArea(), Placement::Fill())),
      view_(&frame_->Add("View", Placement::Fill(4))) {
    frame_->SetLayout({});
    view_->SetClipping(true);
    noise_ = AddSheet(*frame_, "Noise", NoiseSize, NoiseSize);
    noise_.Image->SetPlacement(Placement::Fill(4));
    noise_.Image->SetActive(false);
    land_ = AddSheet(*view_, "Land", picture_.Land().Width(), picture_.Land().Height());
    marks_ = AddSheet(*view_, "Marks", picture_.Marks().Width(), picture_.Marks().Height());
    view_
        ->Add<Image>("Fog", Placement::Fill(), Engine::Sprite{.Picture = desk.Scene.Fog.Picture()},
                     Engine::Color{1, 1, 1, 0.85f}, Engine::ImageMode::Stretched)
        .SetPointerTarget(false);
    AddMarks();
    AddScale();
    note_ = &desk.Look.AddLabel(*frame_, Type::Caption);
    Engine::TextStyle style = note_->Style();
    style.Align = Anchor::Center;
    // The longest word just fits the smallest phone.
    style.SmallestSize = 11;
    note_->SetStyle(style);
    HearPointer();
    canvas_->KeepPlaced([this] { Place(); });
    listening_ = desk.Scene.Alerted.Subscribe([this](const Presentation::BaseAlert& alert) { Warn(alert.Place); });
}

Minimap::Sheet Minimap::AddSheet(Engine::Element& parent, const char* name, int width, int height) const {
    Sheet sheet;
    sheet.Texture =
        std::make_unique<Engine::Texture>(name, Engine::TextureDescription{.Width = width, .Height = height});
    sheet.Image = &parent.Add<Image>(name, Placement::Fill(), Engine::Sprite{.Picture = *sheet.Texture},
                                     Engine::Color{}, Engine::ImageMode::Stretched);
    sheet.Image->SetPointerTarget(false);
    return sheet;
}

void Minimap::AddMarks() {
    for (Image*& side : sight_) {
        side = &view_->Add<Image>("Sight", Placement::At(Anchor::BottomLeft, {0, 0}, {0, 1.5f}), Palette::Bright);
        Placement placement = side->GetPlacement();
        placement.Pivot = Anchor::Left;
        side->SetPlacement(placement);
        // To be seen on snow.
        side->SetOutline(Palette::Dark.WithAlpha(0.7f), {0, 1});
        side->SetPointerTarget(false);
    }
    for (Alert& alert : alerts_) {
        alert.Ring = &AddRing(Palette::Bad);
    }
    order_.Ring = &AddRing(Palette::Warning);
}

void Minimap::AddScale() {
    scale_ = &frame_->Add("Scale", Placement::Fill(4));
    const auto addLine = [this](const Placement& place, const Engine::BoxShape& shape, const Engine::Color& color) {
        Image& line = scale_->Add<Image>("Line", place, color);
        line.SetShape(shape);
        line.SetPointerTarget(false);
    };
    for (const float reach : {0.47f, 0.31f, 0.15f}) {
        // As round as it is large.
        addLine(Placement::Between(Vector2(0.5f - reach), Vector2(0.5f + reach), {0, 0}, {0, 0}),
                {.Radius = 1000, .Line = Palette::Line}, {0, 0, 0, 0});
    }
    addLine(Placement::Between({0.03f, 0.5f}, {0.97f, 0.5f}, {0, 0}, {0, 1}), {}, Palette::Line);
    addLine(Placement::Between({0.5f, 0.03f}, {0.5f, 0.97f}, {0, 0}, {1, 0}), {}, Palette::Line);
    missing_ = &scale_->Add<Image>("Missing", Placement::Between({0.3f, 0.42f}, {0.7f, 0.86f}, {0, 0}, {0, 0}),
                                   Engine::Sprite{}, Engine::Color{}, Engine::ImageMode::KeepAspect);
    missing_->SetPointerTarget(false);
    // Small maps have room for words only.
    missing_->SetActive(!desk_.Look.Touch);
    scale_->SetActive(false);
}

Image& Minimap::AddRing(const Engine::Color& color) {
    Placement placement = Placement::At(Anchor::BottomLeft, {0, 0}, {10, 10});
    placement.Pivot = Anchor::Center;
    Image& ring = view_->Add<Image>("Ring", placement, color.WithAlpha(0.18f));
    ring.SetOutline(color, Vector2(2));
    ring.SetPointerTarget(false);
    ring.SetActive(false);
    return ring;
}

void Minimap::Place() {
    const float side = desk_.LayoutOn(*canvas_).MinimapTop - 8;
    frame_->SetPlacement(Placement::At(Anchor::BottomLeft, {8, 8}, {side, side}));
}

void Minimap::HearPointer() {
    Engine::PointerCalls& pointer = frame_->OnPointer();
    pointer.Down = [this](const Engine::PointerEvent& event) {
        const auto place = PlaceAt(event.Position);
        const bool isLeft = event.Button == Engine::MouseButton::Left;
        // With a tool in hand, a right click only puts it away. A finger that has ordered already only rests.
        const bool isRight =
            event.Button == Engine::MouseButton::Right && !desk_.Controls.Tool() && (event.Touch < 0 || isLooking_);
        const bool isOrder = place && ((isLeft && desk_.Controls.ClickOnMap(*place)) ||
                                       (isRight && desk_.Controls.Orders.SendTo(*place)));
        isLooking_ = place && isLeft && !isOrder;
        if (isLooking_) {
            desk_.Scene.Camera.SetTarget(*place);
        } else if (isOrder) {
            order_.Place = *place;
            order_.Since = desk_.Now();
        }
    };
    pointer.Drag = [this](const Engine::PointerEvent& event) {
        const auto place = PlaceAt(event.Position);
        if (place && isLooking_) {
            desk_.Scene.Camera.SetTarget(*place);
        }
    };
}

std::optional<WorldPosition> Minimap::PlaceAt(const Vector2& pixel) const {
    const Vector2 at = view_->FromScreen(pixel) / view_->Size();
    if (radar_ != Radar::Works || glm::any(glm::lessThan(at, Vector2(0))) ||
        glm::any(glm::greaterThan(at, Vector2(1)))) {
        return std::nullopt;
    }
    return WorldPosition{at.x * map_->MapWidth(), 0, at.y * map_->MapHeight()};
}

Vector2 Minimap::OnMap(const WorldPosition& place) const {
    const Vector2 share(place.X / map_->MapWidth(), place.Z / map_->MapHeight());
    return glm::clamp(share, Vector2(0), Vector2(1)) * view_->Size();
}

Minimap::Radar Minimap::RadarOf(const Match::PlayerPicture& picture) const {
    if (picture.View->Storm && picture.View->Storm->Active) {
        return Radar::Jammed;
    }
    const Match::SandboxTools* sandbox = desk_.Match.Sandbox();
    if (sandbox && sandbox->Options().RevealFog) {
        return Radar::Works;
    }
    const bool hasCenter = std::ranges::any_of(*picture.Buildings, [](const Match::BuildingSnapshot& building) {
        return building.IsBuilt && building.DefinitionId == Center;
    });
    if (!hasCenter) {
        return Radar::NoCenter;
    }
    return picture.Economy.EnergyProduced < picture.Economy.EnergyConsumed ? Radar::NoPower : Radar::Works;
}

void Minimap::ShowRadar(Radar radar) {
    radar_ = radar;
    view_->SetActive(radar == Radar::Works);
    noise_.Image->SetActive(radar == Radar::Jammed);
    const bool isOff = radar == Radar::NoCenter || radar == Radar::NoPower;
    scale_->SetActive(isOff);
    missing_->SetSprite(radar == Radar::NoPower ? SpriteOf(Glyph::Bolt)
                                                : desk_.Look.Icons.For(Center, desk_.Look.Side));
    missing_->SetColor(radar == Radar::NoPower ? Palette::Warning : Engine::Color{}.WithAlpha(0.6f));
    note_->SetColor(radar == Radar::Jammed ? Palette::Bright : Palette::Soft);
    const float margin = desk_.Look.Touch ? 2.0f : 12.0f;
    const float top = isOff && !desk_.Look.Touch ? 0.45f : 1.0f;
    note_->SetPlacement(Placement::Between({0, 0}, {1, top}, Vector2(margin), Vector2(-margin)));
    switch (radar) {
        case Radar::Works:
            note_->SetText("");
            break;
        case Radar::NoCenter:
            note_->SetText(Text("radarMissing", {NameOf(desk_.Look.Side, Center)}));
            break;
        case Radar::NoPower:
            note_->SetText(Text("radarOffline"));
            break;
        case Radar::Jammed:
            note_->SetText(Text("radarJammed"));
            break;
    }
}

void Minimap::Present(const Match::PlayerPicture& picture) {
    if (!isLandDrawn_) {
        isLandDrawn_ = true;
        land_.Texture->Upload(picture_.DrawLand(desk_.Scene.Map).Pixels());
    }
    const Radar radar = RadarOf(picture);
    if (radar != radar_) {
        ShowRadar(radar);
    }
    if (radar == Radar::Works && desk_.Now() >= nextDrawing_) {
        nextDrawing_ = desk_.Now() + DrawingPeriod;
        marks_.Texture->Upload(picture_.Show(picture).Pixels());
    }
}

void Minimap::Update() {
    if (radar_ == Radar::Works) {
        ShowCamera();
        ShowAlerts();
        ExplainMark();
    } else if (radar_ == Radar::Jammed) {
        ShowNoise();
    }
}

void Minimap::ExplainMark() {
    const auto place = PlaceAt(desk_.Controls.PointerPosition());
    const auto& points = *desk_.Match.Picture()->View->ControlPoints;
    const auto point = std::ranges::find_if(points, [&](const Match::ControlPointSnapshot& mark) {
        return place && Match::GroundDistance(mark.Center, *place) < ReachOfMark * map_->MapWidth();
    });
    frame_->SetHint(point == points.end() ? std::string() : std::string(HintOf(point->Kind)));
}

void Minimap::ShowNoise() {
    if (desk_.Now() < nextNoise_) {
        return;
    }
    nextNoise_ = desk_.Now() + NoisePeriod;
    const int band = random_.Inclusive(0, NoiseSize - 1);
    std::vector<std::uint8_t> pixels;
    pixels.reserve(4 * NoiseSize * NoiseSize);
    for (int row = 0; row < NoiseSize; ++row) {
        for (int column = 0; column < NoiseSize; ++column) {
            const int grain = random_.Inclusive(0, 255);
            const int light = std::abs(row - band) < 3 ? grain / 4 + 60 : grain / 5;
            for (const int channel : {light / 3, light, 3 * light / 4, 255}) {
                pixels.push_back(static_cast<std::uint8_t>(channel));
            }
        }
    }
    noise_.Texture->Upload(pixels);
}

void Minimap::ShowCamera() {
    const Vector2 screen = desk_.Look.Ui.ScreenSize();
    const std::array<Vector2, 4> points{Vector2(0), {screen.x, 0}, screen, {0, screen.y}};
    std::array<Vector2, 4> corners{};
    for (std::size_t i = 0; i < points.size(); ++i) {
        const auto ground = desk_.Scene.Camera.TryScreenToGround(points[i]);
        if (!ground) {
            return;
        }
        corners[i] = OnMap(*ground);
    }
    const auto isStill = [](Vector2 a, Vector2 b) { return glm::distance(a, b) < 0.5f; };
    if (std::ranges::equal(corners, corners_, isStill)) {
        return;
    }
    corners_ = corners;
    for (std::size_t i = 0; i < corners.size(); ++i) {
        const Vector2 way = corners[(i + 1) % corners.size()] - corners[i];
        sight_[i]->SetPosition(corners[i]);
        sight_[i]->SetSize({glm::length(way), 1.5f});
        sight_[i]->SetRotation(glm::degrees(std::atan2(way.y, way.x)));
    }
}

void Minimap::Warn(const WorldPosition& place) {
    const auto isSame = [&](const Alert& alert) {
        return desk_.Now() - alert.Since < AlertSeconds &&
               std::hypot(alert.Place.X - place.X, alert.Place.Z - place.Z) <= SameAlert;
    };
    auto alert = std::ranges::find_if(alerts_, isSame);
    if (alert == alerts_.end()) {
        alert = std::ranges::min_element(alerts_, {}, &Alert::Since);
        alert->Place = place;
        alert->Since = desk_.Now();
    } else if (const double beats = std::floor(desk_.Now() - alert->Since); beats > 0) {
        // It pulses on in one place, however often somebody is hit beside it.
        alert->Place = place;
        alert->Since += beats;
    }
}

void Minimap::ShowAlerts() {
    for (const Alert& alert : alerts_) {
        Pulse(alert, AlertSeconds);
    }
    Pulse(order_, OrderSeconds);
}

void Minimap::Pulse(const Alert& alert, double seconds) {
    const double age = desk_.Now() - alert.Since;
    alert.Ring->SetActive(age < seconds);
    if (age < seconds) {
        const double beat = age - std::floor(age);
        alert.Ring->SetPosition(OnMap(alert.Place));
        alert.Ring->SetSize(Vector2(static_cast<float>(10 + 16 * beat)));
    }
}

}  // namespace Ordovan::UI
