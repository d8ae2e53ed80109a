#include "UI/Battle/FirstPerson/FpsSights.h"

#include <algorithm>
#include <utility>

#include "Engine/Ui/Painter.h"
#include "UI/Language/Language.h"

namespace Ordovan::UI {

using namespace Engine;
using Presentation::CrosshairStyle;
using Presentation::FpsSeat;

namespace {

constexpr double HitSeconds = 0.25;
constexpr double KillSeconds = 0.5;
constexpr double HarmSeconds = 1.1;
/// World units that the radar reaches, and its size on the screen.
constexpr float RadarReach = 60;
constexpr float RadarRadius = 66;
constexpr float RadarMargin = 18;
constexpr Color Blood{0.32f, 0, 0};
constexpr Color Black{0, 0, 0};
constexpr Color Shade{0, 0, 0, 0.45f};
/// Around what must stay in sight over snow.
constexpr Color Edge{0, 0, 0, 0.8f};

float ScaleFor(const Vector2& screen) {
    return std::max(screen.y / 1080, 0.75f);
}

/// The black around what a scope shows, and its lines.
class Scope final : public Element {
    void Draw(Painter& painter) const override {
        const float radius = 0.48f * std::min(Size().x, Size().y);
        const Transform2D upright = painter.GetTransform();
        const Transform2D middle = upright * Transform2D::Move(Size() / 2.0f);
        // Strips that touch the circle, all the way round.
        constexpr int Strips = 90;
        const float length = glm::length(Size());
        const float width = 2 * glm::pi<float>() * length / Strips;
        for (int i = 0; i < Strips; ++i) {
            painter.SetTransform(middle * Transform2D::Rotate(360.0f / Strips * static_cast<float>(i)));
            painter.Box({-width / 2, radius, width, length}, Black);
        }
        painter.SetTransform(middle);
        constexpr float Gap = 6;
        for (const float start : {-radius, Gap}) {
            painter.Box({start, -0.5f, radius - Gap, 1}, Black);
            painter.Box({-0.5f, start, 1, radius - Gap}, Black);
        }
        painter.Box({-1, -1, 2, 2}, Palette::Bad);
        painter.SetTransform(upright);
    }
};

}  // namespace

FpsSights::FpsSights(const BattleDesk& desk)
    : desk_(desk),
      gui_(desk.Look.Ui.Immediate()),
      scope_(desk.Look.AddCanvas("Scope", Layer::Weather)),
      placed_(desk.FirstPerson.Placed.Subscribe([this] { Draw(); })) {
    scope_->Add<Scope>("Scope", Placement::Fill());
    scope_->SetActive(false);
}

float FpsSights::RadarEnd() const {
    return 2 * (RadarRadius + RadarMargin) * ScaleFor(desk_.Look.Ui.ScreenSize());
}

void FpsSights::Present(const Match::PlayerPicture& picture) {
    const FpsSeat* seat = desk_.FirstPerson.Seat();
    if (!seat) {
        return;
    }
    HearEnd(picture, *seat);
    const auto shots = Presentation::FpsShotFeedback::Collect(*picture.View->Readouts, seat->Key());
    if (shots.Kills > 0) {
        killUntil_ = desk_.Now() + KillSeconds;
    }
    if (shots.Hits > 0) {
        hitUntil_ = desk_.Now() + HitSeconds;
    }
    for (const Match::ProjectedReadout& event : *picture.View->Readouts) {
        const bool hurts =
            event.Kind == Match::CombatReadoutKind::Hit && event.Target == seat->Key() && event.Damage > 0;
        if (const auto source = hurts ? SourceOf(event) : std::nullopt) {
            harmFrom_ = *source;
            harmUntil_ = desk_.Now() + HarmSeconds;
        }
    }
}

std::optional<Vector3> FpsSights::SourceOf(const Match::ProjectedReadout& hit) const {
    if (hit.Origin) {
        return Vector3(hit.Origin->X, 0, hit.Origin->Z);
    }
    return hit.Attacker ? desk_.Scene.Entities.TryGetAnchor(*hit.Attacker) : std::nullopt;
}

void FpsSights::HearEnd(const Match::PlayerPicture& picture, const FpsSeat& seat) {
    const auto unit = picture.View->Find(seat.Key());
    if (unit && unit->IsAlive) {
        lastAlive_ = picture.View;
        endText_ = Text("fpsLost");
        return;
    }
    const auto before = std::exchange(lastAlive_, nullptr);
    if (!before || !seat.Unit().IsEngineer) {
        return;
    }
    for (const auto& building : *picture.View->Entities) {
        const auto former = building->Owner == picture.Player.Owner ? before->Find(building->Key) : nullptr;
        if (former && former->Owner != picture.Player.Owner) {
            endText_ = Text("fpsTaken", {NameOf(picture.Player.Faction, building->DefinitionId)});
        }
    }
}

void FpsSights::Draw() {
    const FpsSeat* seat = desk_.FirstPerson.Seat();
    scope_->SetActive(seat && seat->IsScoped());
    if (!seat || desk_.Look.Ui.HasModal()) {
        return;
    }
    const Vector2 screen = desk_.Look.Ui.ScreenSize();
    middle_ = screen / 2.0f;
    scale_ = ScaleFor(screen);
    if (desk_.FirstPerson.IsPointerFree()) {
        DrawResume();
        return;
    }
    const float death = desk_.FirstPerson.DeathShare();
    if (death > 0) {
        DrawDeath(death);
        return;
    }
    if (!seat->IsScoped()) {
        DrawCrosshair(seat->Profile().Crosshair);
        DrawGunMark();
    }
    DrawReach();
    DrawHit();
    DrawHarm();
    DrawRadar();
}

void FpsSights::Bar(float x, float y, float width, float height, const Color& color) {
    // Rounded from the middle outwards: on the screen's pixels, an edge would be missing on one side.
    const Vector2 from = glm::round(scale_ * Vector2(x, y));
    const Vector2 size = glm::max(glm::round(scale_ * Vector2(x + width, y + height)) - from, Vector2(1));
    const Vector2 corner = glm::floor(middle_) + from;
    gui_.Box({corner.x, corner.y, size.x, size.y}, color);
}

void FpsSights::Ring(const Vector2& center, float radius, float width, const Color& color) {
    const float reach = (radius + width / 2) * scale_;
    gui_.Box({center.x - reach, center.y - reach, 2 * reach, 2 * reach},
             {.Radius = reach, .Line = color, .LineWidth = width * scale_}, color.WithAlpha(0));
}

void FpsSights::DrawTicks(float length, float gap, float width, const Color& tint) {
    for (const auto& [edge, color] : {std::pair(1.0f, Edge), std::pair(0.0f, tint)}) {
        const float thick = width + 2 * edge;
        const float reach = length + 2 * edge;
        Bar(-gap - length - edge, -thick / 2, reach, thick, color);
        Bar(gap - edge, -thick / 2, reach, thick, color);
        Bar(-thick / 2, -gap - length - edge, thick, reach, color);
        Bar(-thick / 2, gap - edge, thick, reach, color);
    }
}

void FpsSights::DrawCrosshair(CrosshairStyle style) {
    const bool canHit = desk_.FirstPerson.Seat()->ReachOfAim() == FpsSeat::Reach::Good;
    const Color color = canHit ? Palette::Bad : Palette::Bright;
    if (style == CrosshairStyle::Cross) {
        DrawTicks(10, 5, 2, color);
    } else if (style == CrosshairStyle::Circle) {
        Ring(middle_, 14, 4, Edge);
        Ring(middle_, 14, 2, color);
    }
    if (style != CrosshairStyle::None && style != CrosshairStyle::Scope) {
        Bar(-2.5f, -2.5f, 5, 5, Edge);
        Bar(-1.5f, -1.5f, 3, 3, color);
    }
}

void FpsSights::DrawReach() {
    const FpsSeat::Reach reach = desk_.FirstPerson.Seat()->ReachOfAim();
    if (reach == FpsSeat::Reach::TooClose || reach == FpsSeat::Reach::TooFar) {
        // So that it can be read on any ground.
        Bar(-54, 48, 108, 22, Palette::Glass);
        gui_.Label({0, middle_.y + 49 * scale_, 2 * middle_.x, 20 * scale_},
                   Text(reach == FpsSeat::Reach::TooFar ? "fpsOutOfReach" : "fpsTooClose"),
                   {.Size = 14 * scale_, .Bold = true, .Color = Palette::Warning, .Align = Anchor::Center});
    }
}

void FpsSights::DrawGunMark() {
    const auto& mark = desk_.FirstPerson.Seat()->GunMark();
    const auto place = mark ? desk_.Scene.Camera.TryWorldToScreen({mark->x, mark->y, mark->z}) : std::nullopt;
    if (!place) {
        return;
    }
    const float reach = 7 * scale_;
    gui_.Box({place->x - reach, 2 * middle_.y - place->y - reach, 2 * reach, 2 * reach},
             {.Line = Palette::Warning, .LineWidth = 2 * scale_}, Palette::Warning.WithAlpha(0));
    if (!desk_.Look.Touch) {
        gui_.Label(
            {0, middle_.y + 26 * scale_, 2 * middle_.x, 20 * scale_}, Text("fpsLegend"),
            {.Size = 14 * scale_, .Bold = true, .Color = Palette::Bright, .Align = Anchor::Center, .Shadow = Edge});
    }
}

void FpsSights::DrawHit() {
    const bool kills = desk_.Now() < killUntil_;
    if (!kills && desk_.Now() >= hitUntil_) {
        return;
    }
    for (const float angle : {45.0f, 135.0f, 225.0f, 315.0f}) {
        const auto turned = gui_.Rotate(angle, middle_);
        Bar(kills ? 9 : 8, -1.5f, kills ? 14 : 9, 3, kills ? Palette::Bad : Palette::Bright);
    }
}

void FpsSights::DrawHarm() {
    const auto left = static_cast<float>((harmUntil_ - desk_.Now()) / HarmSeconds);
    if (left <= 0) {
        return;
    }
    const Node& eye = desk_.Scene.Camera.Eye().GetNode();
    const Vector3 way = harmFrom_ - desk_.FirstPerson.Seat()->Place();
    const Vector3 ahead = eye.Forward();
    const float angle = glm::degrees(std::atan2(way.x, way.z) - std::atan2(ahead.x, ahead.z));
    constexpr int Pieces = 7;
    constexpr float Step = 8;
    for (int i = 0; i < Pieces; ++i) {
        const auto turned = gui_.Rotate(angle + Step * (static_cast<float>(i) - (Pieces - 1) / 2.0f), middle_);
        Bar(-24, -330, 48, 8 + 10 * left, Palette::Bad.WithAlpha(0.25f + 0.65f * left));
    }
}

void FpsSights::DrawRadar() {
    const float radius = RadarRadius * scale_;
    const float distance = radius + RadarMargin * scale_;
    // The lower corner belongs to the thumb.
    const Vector2 center(distance, desk_.Look.Touch ? distance : 2 * middle_.y - distance);
    // Marks at its edge are still on it.
    const float perUnit = 0.9f * radius / RadarReach;
    const auto& entities = desk_.Scene.Entities;
    const Vector3 own = desk_.FirstPerson.Seat()->Place();
    const auto mark = [&](const Vector2& way, float size, const Color& color) {
        const float edge = size * scale_;
        gui_.Box({center.x + way.x * perUnit - edge / 2, center.y - way.y * perUnit - edge / 2, edge, edge}, color);
    };
    gui_.Box({center.x - radius, center.y - radius, 2 * radius, 2 * radius},
             {.Radius = radius, .Line = Palette::StrongLine}, Palette::Glass);
    for (const Input::VisibleEntity& entity : entities.GetVisibleEntities()) {
        const Vector2 way(entity.Position.X - own.x, entity.Position.Z - own.z);
        const bool isOwn = entity.Key == desk_.FirstPerson.Seat()->Key();
        if (entity.IsAlive && !isOwn && glm::length(way) <= RadarReach) {
            mark(way, entity.Key.Kind == Match::EntityKind::Building ? 7 : 5,
                 entity.Team == entities.ViewerTeam() ? Palette::Good
                 : entity.Team > 0                    ? Palette::Bad
                                                      : Palette::Muted);
        }
    }
    const auto sign = [&](const Vector2& place, Glyph glyph, float size, const Color& color) {
        const float edge = size * scale_;
        gui_.Box({place.x - edge / 2, place.y - edge / 2, edge, edge}, SpriteOf(glyph), color);
    };
    if (const auto home = desk_.Controls.Selecting.HomePosition()) {
        const Vector2 way(home->X - own.x, home->Z - own.z);
        if (glm::length(way) > RadarReach) {
            const Vector2 edge = RadarReach * perUnit * glm::normalize(way);
            sign(center + Vector2(edge.x, -edge.y), Glyph::Home, 20, Palette::Warning);
        }
    }
    const Vector3 ahead = desk_.Scene.Camera.Eye().GetNode().Forward();
    const auto turned = gui_.Rotate(glm::degrees(std::atan2(ahead.x, ahead.z)), center);
    sign(center, Glyph::Heading, 24, Palette::Bright);
}

void FpsSights::DrawDeath(float share) {
    const Vector2 screen = desk_.Look.Ui.ScreenSize();
    gui_.Box({0, 0, screen.x, screen.y}, Blood.WithAlpha(0.9f * share));
    gui_.Label({0, middle_.y - 24, screen.x, 48}, endText_,
               {.Size = 30 * scale_,
                .Bold = true,
                .Tracking = 0.1f,
                .Color = Palette::Bright.WithAlpha(std::min(1.0f, 2 * share)),
                .Align = Anchor::Center});
}

void FpsSights::DrawResume() {
    const Vector2 screen = desk_.Look.Ui.ScreenSize();
    gui_.Box({0, 0, screen.x, screen.y}, Shade);
    gui_.Box({middle_.x - 160 * scale_, middle_.y - 38 * scale_, 320 * scale_, 76 * scale_},
             {.Radius = 6 * scale_, .Line = Palette::StrongLine}, Palette::Glass);
    gui_.Label({0, middle_.y - 28 * scale_, screen.x, 26 * scale_}, Text("fpsPaused"),
               {.Size = 20 * scale_, .Bold = true, .Color = Palette::Bright, .Align = Anchor::Center});
    gui_.Label({0, middle_.y + 4 * scale_, screen.x, 22 * scale_}, Text("fpsResume"),
               {.Size = 16 * scale_, .Bold = true, .Color = Palette::Soft, .Align = Anchor::Center});
}

}  // namespace Ordovan::UI
