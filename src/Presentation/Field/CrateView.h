#pragma once

#include "Engine/Scene/Component.h"
#include "Match/Picture/ViewProjection.h"
#include "Presentation/Field/StandIns.h"

namespace Ordovan::Presentation {

/// Who has taken a crate that the player's team saw before; null while it is there, or when nobody is near.
std::shared_ptr<const Match::ViewEntity> FindTaker(const Match::CrateSnapshot& crate,
                                                   const Match::ViewProjection& view);

/// Shows the crates that the player's team sees.
class CrateView : public Engine::Component {
public:
    explicit CrateView(Engine::Node& node) : Component(node), models_(node) {}

    void Present(const Match::ViewProjection& view);

private:
    StandIns models_;
    SharedList<Match::CrateSnapshot> crates_ = EmptyList<Match::CrateSnapshot>();
};

}  // namespace Ordovan::Presentation
