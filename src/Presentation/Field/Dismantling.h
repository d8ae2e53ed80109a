#pragma once

#include <unordered_map>
#include <vector>

#include "Engine/Scene/Component.h"
#include "Match/Picture/ViewProjection.h"
#include "Presentation/Units/PlayerColors.h"

namespace Ordovan::Presentation {

class EffectKit;

/// What a player sells is taken down the way it was built, in a second or two.
///
///     auto& dismantling = node.Add<Dismantling>(kit, colors);
///     dismantling.Present(view);
class Dismantling : public Engine::Component {
public:
    /// Both must outlive it.
    Dismantling(Engine::Node& node, EffectKit& kit, const PlayerColors& colors)
        : Component(node), kit_(kit), colors_(colors) {}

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
    const PlayerColors& colors_;
    /// Of the player's side.
    std::unordered_map<Match::EntityKey, Building> standing_;
    std::vector<Site> sites_;
    int viewerTeam_ = 0;
};

}  // namespace Ordovan::Presentation
