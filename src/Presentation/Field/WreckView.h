#pragma once

#include <map>

#include "Engine/Scene/Component.h"
#include "Match/Picture/ViewProjection.h"
#include "Presentation/Effects/Kit/BurnRhythm.h"
#include "Presentation/Field/StandIns.h"

namespace Ordovan::Presentation {

class EffectKit;
class EntityView;

/// Shows every wreck that lies in the way: burnt out, smoking, and sinking into the ground while it is reclaimed or
/// when its time is up.
///
///     auto& wrecks = node.Add<WreckView>(entities, kit);
///     wrecks.Present(projection);                 // in the frame in which the units get it
class WreckView : public Engine::Component {
public:
    /// After the units have moved.
    static constexpr int Order = 20;

    /// Both must outlive the view.
    WreckView(Engine::Node& node, const EntityView& entities, EffectKit& kit)
        : Component(node), models_(node), entities_(entities), kit_(kit) {}

    void Present(const Match::ViewProjection& view);

    void Update() override;

private:
    /// From where a new wreck lies to where its vehicle was drawn last: that was still on its way there.
    Engine::Vector3 WayBack(const Match::WreckSnapshot& wreck, const Match::ViewProjection& view) const;
    void RollOut(float seconds);

    StandIns models_;
    /// By the wrecks' ids.
    std::map<std::int64_t, Engine::Vector3> rolling_;
    /// The match has no such wrecks any more.
    std::vector<Engine::Handle<Engine::Node>> sinking_;
    const EntityView& entities_;
    EffectKit& kit_;
    SharedList<Match::WreckSnapshot> wrecks_ = EmptyList<Match::WreckSnapshot>();
    double matchTime_ = 0;
    BurnRhythm rhythm_;
};

}  // namespace Ordovan::Presentation
