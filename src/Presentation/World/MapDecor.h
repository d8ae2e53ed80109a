#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "Content/Model.h"
#include "Engine/Render/Components/InstancedRenderer.h"
#include "Engine/Render/RenderSettings.h"
#include "Presentation/World/BaseGround.h"

namespace Ordovan::Presentation {

struct DecorHabit {
    /// The lowest quality at which it is drawn.
    Engine::RenderQuality From = Engine::RenderQuality::Low;
    bool Shadows = true;
    /// A great blast fells or burns it.
    bool IsPlant = false;
};

/// Draws all that stands about on a map by the thousand, without a node for each: one call for each part of a model,
/// with what the camera can see of it.
///
///     auto& decor = node.Add<MapDecor>(area);
///     decor.Add(*FindModel("Pine_0"), {120, 0, 80}, 45, Vector3(1.2f));
///     decor.Seal();
class MapDecor : public Engine::Component {
public:
    /// After whatever places the camera.
    static constexpr int Order = 110;

    MapDecor(Engine::Node& node, const Engine::Rectangle& area);

    /// Not any more once it is sealed.
    void Add(const Content::Model& model, const Engine::Vector3& position, float yaw, const Engine::Vector3& scale,
             const DecorHabit& habit = {});
    void Seal();

    /// Hides what stands in cells that are false; none shows everything. Cells are rows of `width`.
    void SetRevealed(std::vector<bool> cells, int width, float cellSize);

    /// Nothing grows any more under a building or the like.
    void SetOccupied(std::vector<Lot> lots);

    /// From an eye down there to what it follows: whatever grows in between would be all that it sees.
    struct Sight {
        Engine::Vector3 From;
        Engine::Vector3 To;
    };
    void KeepClear(const std::optional<Sight>& sight);

    /// Burns plants near the middle, and lays the trees around it on the ground.
    void Fell(const Engine::Vector2& center, float radius);

    void LateUpdate() override;

private:
    struct Item {
        Engine::Matrix4 Pose;
        int Chunk;
        Engine::RenderQuality From;
        /// Not worth drawing from far away.
        bool IsSmall;
        float Radius;
        float Height;
        bool IsPlant;
        bool IsBuiltOver = false;
        bool IsBurnt = false;
        bool IsInSight = false;

        bool Hides(const Sight& sight) const;
    };
    struct Kind {
        const Content::Model* Model = nullptr;
        bool Shadows = false;
        std::vector<Item> Items{};
        Engine::InstancedRenderer* Shown = nullptr;
    };
    struct Chunk {
        Engine::Bounds Box;
        bool Seen = false;
        bool Near = false;
        bool operator==(const Chunk& other) const { return Seen == other.Seen && Near == other.Near; }
    };

    Kind& KindOf(const Content::Model& model);
    int ChunkAt(float x, float z) const;
    bool IsRevealed(const Engine::Vector3& position) const;
    bool LookAround();
    void Select(Engine::RenderQuality quality);

    Engine::Rectangle area_;
    int columns_;
    std::vector<Chunk> chunks_;
    std::vector<Kind> kinds_;
    std::vector<Lot> occupied_;
    std::optional<Sight> sight_;
    std::vector<bool> revealed_;
    int revealedWidth_ = 0;
    float cellSize_ = 1;
    Engine::RenderQuality quality_{};
    bool sealed_ = false;
    bool dirty_ = true;
};

}  // namespace Ordovan::Presentation
