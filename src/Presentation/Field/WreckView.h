#pragma once

#include "Engine/Scene/Component.h"
#include "Match/Picture/ViewProjection.h"
#include "Presentation/Field/StandIns.h"

namespace Ordovan::Presentation {

class EffectKit;

/// Shows every wreck that lies in the way: burnt out, smoking, and sinking into the ground while it is reclaimed or
/// when its time is up.
///
///     auto& wrecks = node.Add<WreckView>(kit);
///     wrecks.Present(projection);
class WreckView : public Engine::Component {
public:
    /// After the units have moved.
    static constexpr int Order = 20;

    /// `kit` must outlive the view.
    WreckView(Engine::Node& node, EffectKit& kit) : Component(node), models_(node), kit_(kit) {}

    void Present(const Match::ViewProjection& view);

    void Update() override;

private:
    StandIns models_;
    /// The match has no such wrecks any more.
    std::vector<Engine::Handle<Engine::Node>> sinking_;
    EffectKit& kit_;
    SharedList<Match::WreckSnapshot> wrecks_ = EmptyList<Match::WreckSnapshot>();
    double matchTime_ = 0;
    double nextPuff_ = 0;
    std::int64_t round_ = 0;
};

}  // namespace Ordovan::Presentation
