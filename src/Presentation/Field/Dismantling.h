#pragma once

#include <unordered_map>
#include <vector>

#include "Engine/Scene/Component.h"
#include "Match/Picture/ViewProjection.h"

namespace Ordovan::Presentation {

class EffectKit;

/// What a player sells is taken down the way it was built, in a second or two.
///
///     auto& dismantling = node.Add<Dismantling>(kit);
///     dismantling.Present(view);
class Dismantling : public Engine::Component {
public:
    /// `kit` must outlive it.
    Dismantling(Engine::Node& node, EffectKit& kit) : Component(node), kit_(kit) {}

    void Present(const Match::ViewProjection& view);

    void Update() override;

private:
    using Building = std::shared_ptr<const Match::ViewEntity>;

    struct Site {
        Building Of;
        double Start = 0;
        int Stage = -1;
        Engine::Handle<Engine::Node> Shown{};
    };

    void Show(Site& site, int stage);

    EffectKit& kit_;
    /// In sight.
    std::unordered_map<Match::EntityKey, Building> standing_;
    std::vector<Site> sites_;
    int viewerTeam_ = 0;
    /// In seconds of the match.
    double seenAt_ = 0;
};

}  // namespace Ordovan::Presentation
