#pragma once

#include <map>

#include "Engine/Scene/Component.h"
#include "Match/Picture/ViewProjection.h"

namespace Ordovan::Presentation {

class EntityView;

/// A silo whose missile was seen to leave stands empty until the next one is ready.
class MissileSilos : public Engine::Component {
public:
    /// `entities` must outlive it.
    MissileSilos(Engine::Node& node, const EntityView& entities) : Component(node), entities_(entities) {}

    void Present(const Match::ViewProjection& view);

private:
    const EntityView& entities_;
    /// When each of them was left.
    std::map<Match::EntityKey, double> empty_;
};

}  // namespace Ordovan::Presentation
