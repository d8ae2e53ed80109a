#pragma once

#include <memory>
#include <optional>

#include "Content/Landscape/Crystal.h"
#include "Engine/Scene/Clock.h"
#include "Engine/Scene/Node.h"
#include "Match/Picture/ViewRecords.h"
#include "Presentation/Units/BuildingLamps.h"
#include "Presentation/Units/ConstructionSite.h"
#include "Presentation/Units/Course.h"
#include "Presentation/Units/Lean.h"
#include "Presentation/Units/MovingParts.h"
#include "Presentation/Units/VehicleLamps.h"

namespace Ordovan::Engine {
class MeshRenderer;
}

namespace Ordovan::Presentation {

/// One unit or building on the battlefield. Its model leaves the scene with it.
class EntityVisual {
public:
    EntityVisual(Engine::Node& parent, const Match::ViewEntity& entity, const Engine::Vector3& place, double matchTime);
    ~EntityVisual();

    /// Where each new picture has it.
    void MoveTo(const Engine::Vector3& place, double matchTime) { course_.MoveTo(place, matchTime); }
    /// What a new picture says of it that the one before didn't, in the colour of its owner.
    void Show(const Match::ViewEntity& entity, const Engine::Color& paint);
    /// One frame further. `aim` is where its target is drawn; `held` is null unless the player steers it.
    void Animate(const Match::ViewEntity& entity, const Engine::Clock& time, const std::optional<Engine::Vector3>& aim,
                 const HeldUnit* held = nullptr);
    /// The same where nobody looks: it only gets on.
    void Pass(const Match::ViewEntity& entity, const Engine::Clock& time);
    /// Whether it was animated in this frame: it is in the picture, or nearly.
    bool IsInSight() const { return isInSight_; }
    /// `darkness` goes from 0, day, to 1, night.
    void ShowNight(const Match::ViewEntity& entity, float darkness);
    /// What it digs just now, if any. It carries what it dug last.
    void ShowHarvest(std::optional<Content::CrystalKind> digs, bool hasCargo);
    void Fire(double now);
    /// Shows a soldier so many times as large as life.
    void Enlarge(float scale);

    Engine::Node& Root() const { return *root_; }
    Engine::Node* Turret() const { return parts_.Turret(); }
    const std::vector<Engine::Node*>& Chimneys() const { return parts_.Chimneys(); }
    const std::vector<Joint>& Gates() const { return parts_.Gates(); }
    void OpenGates(bool open) { parts_.OpenGates(open); }
    const Engine::Vector3& Place() const { return course_.Place(); }
    // See Anchor.
    Engine::Vector3 Middle() const;
    Engine::Vector3 Muzzle() const;
    Engine::Vector3 Top() const { return Place() + Engine::Vector3(0, scale_ * (height_ + 0.6f), 0); }
    /// Radius of the circle that a player sees it fill.
    float Radius() const { return radius_; }
    float Height() const { return height_; }
    /// Of what stands of it: less than its height only for a building under construction.
    float Risen() const { return height_ * (site_ ? site_->Share() : 1); }

    /// Null for a building.
    const UnitDefinition* Unit() const { return unit_; }
    /// As its model stands, before it turns.
    const Engine::Bounds& Size() const { return size_; }
    /// Of a vehicle that drives.
    const VehicleLamps& Lamps() const { return vehicleLamps_; }
    /// Degrees; 0 looks along -z.
    float Heading() const { return course_.Heading(); }
    /// The eye is too near to see it: only its shadow shows.
    bool IsHidden() const { return shape_.Shadows == Engine::ShadowCasting::Only; }
    /// Units a second over the ground.
    float Speed() const { return course_.Speed(); }
    /// When it last lost health, and when it last gained a rank.
    double HitAt() const { return hitAt_; }
    double PromotedAt() const { return promotedAt_; }

private:
    Engine::Color PaintOf(const Match::ViewEntity& entity, const Engine::Color& team) const;
    void Paint(const Engine::Color& color, float soot);

    Engine::Handle<Engine::Node> root_;
    const UnitDefinition* unit_;
    const Content::Model& model_;
    Engine::MeshRenderer& shape_;
    const Engine::Bounds& size_;
    MovingParts parts_;
    Course course_;
    Lean lean_;
    // Of a building.
    std::optional<ConstructionSite> site_;
    std::optional<BuildingLamps> lamps_;
    bool isLitAtNight_;
    VehicleLamps vehicleLamps_;
    /// Above a decoy; null for all others.
    Engine::Node* badge_ = nullptr;
    std::optional<Engine::Color> painted_;
    float soot_ = 0;
    /// Pitch, heading and roll as they are shown.
    Engine::Vector3 angles_{0};
    float height_;
    float radius_;
    float scale_ = 1;
    bool wasBuilt_;
    bool digs_ = false;
    Content::CrystalKind dug_ = Content::CrystalKind::Toxic;
    bool isInSight_ = true;
    float health_;
    double hitAt_ = -100;
    int rank_;
    double promotedAt_ = -100;
};

}  // namespace Ordovan::Presentation
