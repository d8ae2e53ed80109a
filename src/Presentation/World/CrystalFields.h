#pragma once

#include <array>
#include <functional>
#include <vector>

#include "Content/Landscape/Crystal.h"
#include "Core/Economy/CrystalField.h"
#include "Engine/Render/Components/InstancedRenderer.h"
#include "Engine/Render/Resources/AssetSet.h"

namespace Ordovan::Presentation {

/// The crystal that is left, as clusters on stained, glowing ground. They shrink while they are harvested and grow
/// again.
class CrystalFields {
public:
    CrystalFields(Engine::Node& root, Engine::AssetSet& assets, const Core::MapBlueprint& blueprint);

    /// All cells that still have some.
    void Update(const SharedList<Core::ResourceCellSnapshot>& cells);
    /// `darkness` goes from 0, day, to 1, when it shines most.
    void Shine(float darkness);
    /// Shows only cells for which `test` is true.
    void Reveal(const std::function<bool(Core::CellCoordinate)>& test);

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
        Engine::Material* Skin = nullptr;
        Engine::Color Glow{};
        Shapes Clusters{};
        /// On the ground below them.
        Copies Stain{};
        Copies Light{};
    };

    Kind MakeKind(Engine::Node& root, Engine::AssetSet& assets, bool isBlue) const;
    void Place();
    void Grow(Kind& kind, const Core::ResourceCellSnapshot& cell);
    bool HasCrystal(int x, int z) const;
    std::vector<Copies*> All();

    const Core::MapBlueprint& blueprint_;
    /// Worth more, and explosive.
    std::vector<Core::CellCoordinate> blueCells_;
    Kind toxic_;
    Kind blue_;
    Shapes beds_;
    SharedList<Core::ResourceCellSnapshot> cells_ = EmptyList<Core::ResourceCellSnapshot>();
    /// By cell, whether some is left.
    std::vector<bool> grown_;
    std::function<bool(Core::CellCoordinate)> isRevealed_ = [](Core::CellCoordinate) { return true; };
};

}  // namespace Ordovan::Presentation
