#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "Content/Model.h"
#include "Engine/Render/Components/InstancedRenderer.h"
#include "Engine/Render/RenderSettings.h"
#include "Presentation/World/Ground/Lot.h"

namespace Ordovan::Presentation {

struct DecorHabit {
    /// The lowest quality at which it is drawn.
    Engine::RenderQuality From = Engine::RenderQuality::Low;
    bool Shadows = true;
    /// A great blast fells or burns it.
    bool IsPlant = false;
    /// Pieces with the same number, such as those of a trench, go together when one of them is built over. 0 stands
    /// alone.
    int Whole = 0;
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

    /// Something heavy is here on its way: grass and bushes are pressed down, and trees fall.
    void Trample(const Engine::Vector2& at, float radius, const Engine::Vector2& way);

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
        int Whole;
        bool IsBuiltOver = false;
        bool IsBurnt = false;
        bool IsInSight = false;
        bool IsTrampled = false;

        bool Hides(const Sight& sight) const;
    };
    struct Kind {
        const Content::Model* Model = nullptr;
        bool Shadows = false;
        std::vector<Item> Items{};
        Engine::InstancedRenderer* Shown = nullptr;
        /// Something of it has changed.
        bool IsStale = false;
    };
    /// Indices of a kind and of one of its items.
    using Place = std::pair<std::size_t, std::size_t>;
    struct Chunk {
        Engine::Bounds Box;
        bool Seen = false;
        bool Near = false;
        std::vector<Place> Plants{};
    };
    struct Falling {
        Place Tree;
        Engine::Matrix4 Upright;
        Engine::Vector3 Axis;
        float Seconds = 0;
    };

    Kind& KindOf(const Content::Model& model);
    int ChunkAt(float x, float z) const;
    bool IsRevealed(const Engine::Vector3& position) const;
    bool LookAround();
    void LetFall(float seconds);
    void Select(Kind& kind) const;

    Engine::Rectangle area_;
    int columns_;
    std::vector<Chunk> chunks_;
    std::vector<Kind> kinds_;
    std::vector<Falling> falling_;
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
