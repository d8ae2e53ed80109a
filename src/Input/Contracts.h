#pragma once

// What the player's controls ask of the rest of the game: a camera to steer, entities to point at, and the match that
// takes the orders. Screen positions are pixels from the lower left corner, y up.

#include <cstdint>
#include <optional>
#include <vector>

#include "Engine/Math.h"
#include "Match/PlayedMatch.h"

namespace Ordovan::Input {

class IRtsCamera {
public:
    virtual ~IRtsCamera() = default;
    /// The ground point (height 0) under the pixel; none when the ray meets no ground, or while the view isn't the
    /// commander's.
    virtual std::optional<Match::WorldPosition> TryScreenToGround(const Engine::Vector2& screen) const = 0;
    /// None for what lies behind the camera.
    virtual std::optional<Engine::Vector2> TryWorldToScreen(const Match::WorldPosition& world) const = 0;
    /// x to the right and y forward as the camera looks, at its own speed.
    virtual void ApplyPan(const Engine::Vector2& direction, float seconds) = 0;
    virtual void ApplyRotation(float yawDegrees) = 0;
    /// Positive comes closer.
    virtual void ApplyZoom(float steps) = 0;
    virtual void SetTarget(const Match::WorldPosition& ground) = 0;
    /// Moves until a point of the ground lies below the pixel.
    virtual void HoldBelow(const Match::WorldPosition& ground, const Engine::Vector2& screen) = 0;
    /// Comes so many times nearer.
    virtual void Approach(float times) = 0;
};

/// One entity as it is drawn now.
struct VisibleEntity {
    Match::EntityKey Key;
    std::int64_t Owner = 0;
    int Team = 0;
    /// Flying units at their drawn height.
    Match::WorldPosition Position;
    double SelectionRadius = 0;
    bool IsAlive = false;
    Name DefinitionId;
    /// Height of what stands on Position.
    double Height = 0;
    /// Inside a building of the landscape.
    bool IsGarrisoned = false;
    /// Another's or a neutral building out of sight, which may be gone by now.
    bool IsRemembered = false;
};

class IVisibleEntityProvider {
public:
    virtual ~IVisibleEntityProvider() = default;
    /// All that the local player is shown, in a stable order: whoever comes first wins a tie.
    virtual const std::vector<VisibleEntity>& GetVisibleEntities() const = 0;
};

/// For whom the controls work.
struct PlayerBinding {
    Match::PlayerSeat Player;
    Match::PlayedMatch& Match;
    const IVisibleEntityProvider& Entities;
    IRtsCamera& Camera;
};

}  // namespace Ordovan::Input
