#pragma once

#include "UI/Battle/BattlePanel.h"

namespace Ordovan::UI {

/// What is drawn over the view from within a unit: the crosshair or the scope, where the gun points while it comes
/// round, what a shot did, from where the unit is hit, and who is near.
class FpsSights {
public:
    explicit FpsSights(const BattleDesk& desk);

    /// Pixels from the left edge that the radar takes, with the space around it.
    float RadarEnd() const;

    void Present(const Match::PlayerPicture& picture);

    /// Of the unit that was steered last, once it is no more: it has fallen, or has done what it came for.
    const std::string& EndText() const { return endText_; }

private:
    void Draw();
    void HearEnd(const Match::PlayerPicture& picture, const Presentation::FpsSeat& seat);
    void DrawCrosshair(Presentation::CrosshairStyle style);
    void DrawTicks(float length, float gap, float width, const Engine::Color& tint);
    /// Marks whether shots get as far as the player aims.
    void DrawReach();
    void DrawGunMark();
    void DrawHit();
    void DrawHarm();
    void DrawRadar();
    void DrawDeath(float share);
    void DrawResume();
    /// A rectangle around the middle of the screen.
    void Bar(float x, float y, float width, float height, const Engine::Color& color);
    void Ring(const Engine::Vector2& center, float radius, float width, const Engine::Color& color);
    std::optional<Engine::Vector3> SourceOf(const Match::ProjectedReadout& hit) const;

    const BattleDesk& desk_;
    Engine::ImmediateLayer& gui_;
    /// Panels and buttons lie over it.
    OwnedCanvas scope_;
    /// Pixels per unit.
    float scale_ = 1;
    Engine::Vector2 middle_{0};
    double hitUntil_ = 0;
    double killUntil_ = 0;
    /// Where the last harm came from.
    Engine::Vector3 harmFrom_{0};
    double harmUntil_ = 0;
    /// When the unit was still there: an engineer stays in the building that they take.
    std::shared_ptr<const Match::ViewProjection> lastAlive_;
    std::string endText_;
    Subscription placed_;
};

}  // namespace Ordovan::UI
