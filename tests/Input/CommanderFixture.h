#pragma once

#include <gtest/gtest.h>

#include "Engine/Scene/Scene.h"
#include "Input/PlayerControls.h"
#include "Match/FakeMatch.h"

namespace Ordovan::Input {

using Engine::Vector2;
using Match::CommandKind;
using Match::EntityKey;
using Match::EntityKind;

constexpr std::int64_t Me = Match::FakeMatch::Me;
constexpr std::int64_t Friend = 1002;
constexpr std::int64_t Enemy = Match::FakeMatch::Enemy;

/// A world unit is a pixel.
class FlatCamera final : public IRtsCamera {
public:
    std::optional<Match::WorldPosition> TryScreenToGround(const Vector2& screen) const override {
        return Match::WorldPosition{screen.x, 0, screen.y / Slant};
    }
    std::optional<Vector2> TryWorldToScreen(const Match::WorldPosition& world) const override {
        return Vector2(world.X, world.Z * Slant);
    }
    void ApplyPan(const Vector2& direction, float) override { Panned += direction; }
    void ApplyRotation(float degrees) override { Turned += degrees; }
    void ApplyZoom(float steps) override { Zoomed += steps; }
    void SetTarget(const Match::WorldPosition& ground) override { Target = ground; }
    void HoldBelow(const Match::WorldPosition& ground, const Vector2& screen) override {
        Panned += Vector2(ground.X, ground.Z) - screen;
    }
    void Approach(float times) override { Zoomed += times; }

    /// 1 looks straight down.
    float Slant = 1;
    Vector2 Panned{0};
    float Turned = 0;
    float Zoomed = 0;
    Match::WorldPosition Target;
};

/// A commander on a flat field of 800 x 600 pixels.
class CommanderFixture : public testing::Test, public IVisibleEntityProvider {
protected:
    CommanderFixture() { ui.Update(devices, {800, 600}, 0); }

    const std::vector<VisibleEntity>& GetVisibleEntities() const override { return entities; }

    EntityKey Add(std::int64_t id, double x, double z, std::int64_t owner = Me, Name type = "Minigunner",
                  EntityKind kind = EntityKind::Unit) {
        const EntityKey key{uid, kind, id};
        entities.push_back({key, owner, owner == Enemy ? 2 : 1, {x, 0, z}, 1, true, type});
        return key;
    }

    void Frame(InputFrame frame, float seconds = 0.02f) { actions.ProcessInputFrame(frame, seconds); }
    /// Too long for a double click.
    void Wait() {
        for (int i = 0; i < 5; ++i) {
            Frame({}, 0.1f);
        }
    }
    void Drag(Vector2 from, Vector2 to, InputFrame keys = {}) {
        keys.Pointer = from;
        keys.Left = {.Down = true, .Held = true};
        Frame(keys);
        keys.Pointer = to;
        keys.Left = {.Held = true};
        Frame(keys);
        keys.Left = {.Up = true};
        Frame(keys);
    }
    void Click(Vector2 at, InputFrame keys = {}) { Drag(at, at, keys); }
    void Order(Vector2 at, InputFrame keys = {}) {
        keys.Pointer = at;
        keys.Right = {.Down = true, .Up = true};
        Frame(keys);
    }
    std::vector<std::int64_t> Selected() const {
        std::vector<std::int64_t> ids;
        for (const EntityKey& unit : actions.Selection.SelectedUnits()) {
            ids.push_back(unit.Id);
        }
        return ids;
    }

    const Uid uid{1, 2};
    std::vector<VisibleEntity> entities;
    Match::FakeMatch match;
    std::vector<Match::FakeMatch::Order>& commands = match.Orders;
    FlatCamera camera;
    Engine::InputDevices devices;
    Engine::UserInterface ui;
    Engine::Scene scene;
    PlayerControls& actions =
        scene.Root().Add<PlayerControls>(devices, ui, PlayerBinding{match.Picture()->Player, match, *this, camera});
};

using Ids = std::vector<std::int64_t>;

}  // namespace Ordovan::Input
