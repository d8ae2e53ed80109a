#pragma once

#include "Content/Buildings/Construction.h"
#include "Engine/Scene/Node.h"
#include "Match/Picture/ViewRecords.h"

namespace Ordovan::Presentation {

/// Stands in place of a building's model until that is finished, and grows in stages. It belongs to the building's node
/// and goes with it.
class ConstructionSite {
public:
    /// `finished` is what it will be.
    ConstructionSite(Engine::Node& building, const Content::Model& finished)
        : building_(building), finished_(finished) {}

    /// True when something new stands there, which nobody has painted yet.
    bool Show(const Match::ViewEntity& entity);
    /// From one corner of the site to the other, with a rest at each.
    void TurnCrane(double now);
    /// How much of the building stands.
    float Share() const { return static_cast<float>(stage_) / Content::ConstructionStages; }

private:
    Engine::Node& building_;
    const Content::Model& finished_;
    /// None when the building is finished.
    Engine::Handle<Engine::Node> site_;
    Engine::Handle<Engine::Node> crane_;
    int stage_ = Content::ConstructionStages;
};

}  // namespace Ordovan::Presentation
