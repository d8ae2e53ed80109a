#pragma once

#include <functional>
#include <vector>

#include "Core/Economy/CrystalField.h"
#include "Engine/Render/Components/InstancedRenderer.h"
#include "Engine/Render/Resources/AssetSet.h"

namespace Ordovan::Presentation {

/// The crystal that is left, as clusters that shrink while they are harvested.
class CrystalFields {
public:
    CrystalFields(Engine::Node& root, Engine::AssetSet& assets, const Core::MapBlueprint& blueprint);

    /// All cells that still have some.
    void Update(const SharedList<Core::ResourceCellSnapshot>& cells);
    /// Shows only cells for which `test` is true.
    void Reveal(const std::function<bool(Core::CellCoordinate)>& test);

private:
    void Place();

    const Core::MapBlueprint& blueprint_;
    /// Worth more, and explosive.
    std::vector<Core::CellCoordinate> blueCells_;
    Engine::InstancedRenderer& green_;
    Engine::InstancedRenderer& blue_;
    Engine::InstancedRenderer& bed_;
    SharedList<Core::ResourceCellSnapshot> cells_ = EmptyList<Core::ResourceCellSnapshot>();
    std::function<bool(Core::CellCoordinate)> isRevealed_ = [](Core::CellCoordinate) { return true; };
};

}  // namespace Ordovan::Presentation
