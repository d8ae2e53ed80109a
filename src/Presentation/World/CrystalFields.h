#pragma once

#include <array>
#include <functional>
#include <vector>

#include "Base/SharedList.h"
#include "Content/Landscape/Crystal.h"
#include "Engine/Render/Components/InstancedRenderer.h"
#include "Engine/Render/Components/LightPools.h"
#include "Engine/Render/Resources/AssetSet.h"
#include "Match/Map/MapBlueprint.h"
#include "Match/Picture/ResourceCellSnapshot.h"

namespace Ordovan::Presentation {

/// The crystal that is left, as clusters on stained, glowing ground. They shrink while they are harvested and grow
/// again.
class CrystalFields {
public:
    CrystalFields(Engine::Node& root, Engine::AssetSet& assets, const Match::MapBlueprint& blueprint);

    /// All cells that still have some.
    void Update(const SharedList<Match::ResourceCellSnapshot>& cells);
    /// Shows only cells for which `test` is true.
    void Reveal(const std::function<bool(Match::CellCoordinate)>& test);
    /// At night, it throws a soft light on whatever is near.
    void Shine(float darkness);

private:
    /// Copies of one shape, and the box around them.
    struct Copies {
        Engine::InstancedRenderer* Shown = nullptr;
        std::vector<Engine::Matrix4> Poses{};
        Engine::Bounds Box{};

        void Add(const Engine::Matrix4& pose);
    };
    using Shapes = std::array<Copies, Content::CrystalShapes>;

    struct Kind {
        Shapes Clusters{};
        /// On the ground below them.
        Copies Stain{};
        Copies Light{};
    };

    Kind MakeKind(Engine::Node& root, Engine::AssetSet& assets, bool isBlue) const;
    void Place();
    void Grow(Kind& kind, const Match::ResourceCellSnapshot& cell);
    bool HasCrystal(int x, int z) const;
    std::vector<Copies*> All();

    const Match::MapBlueprint& blueprint_;
    /// Worth more, and explosive.
    std::vector<Match::CellCoordinate> blueCells_;
    Kind toxic_;
    Kind blue_;
    Shapes beds_;
    Engine::LightPools& light_;
    SharedList<Match::ResourceCellSnapshot> cells_ = EmptyList<Match::ResourceCellSnapshot>();
    /// By cell, whether some is left.
    std::vector<bool> grown_;
    std::function<bool(Match::CellCoordinate)> isRevealed_ = [](Match::CellCoordinate) { return true; };
};

}  // namespace Ordovan::Presentation
