#pragma once

#include "Core/View/ViewProjection.h"
#include "Engine/Scene/Component.h"
#include "Presentation/Effects/Puffs.h"
#include "Presentation/Field/StandIns.h"

namespace Ordovan::Presentation {

/// Shows every wreck that lies in the way: burnt out, smoking, and sinking into the ground while it is reclaimed or
/// when its time is up.
///
///     auto& wrecks = node.Add<WreckView>(effects.Smoke());
///     wrecks.Present(projection);
class WreckView : public Engine::Component {
public:
    /// After the units have moved.
    static constexpr int Order = 20;

    /// `smoke` must outlive the view.
    WreckView(Engine::Node& node, Puffs& smoke) : Component(node), models_(node), smoke_(smoke) {}

    void Present(const Core::ViewProjection& view);
    void ResetMatchLifecycle();

    void Update() override;

private:
    StandIns models_;
    Puffs& smoke_;
    SharedList<Core::WreckSnapshot> wrecks_ = EmptyList<Core::WreckSnapshot>();
    double matchTime_ = 0;
    double nextPuff_ = 0;
};

}  // namespace Ordovan::Presentation
