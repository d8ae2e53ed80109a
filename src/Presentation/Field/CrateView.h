#pragma once

#include "Core/View/ViewProjection.h"
#include "Engine/Scene/Component.h"
#include "Presentation/Field/StandIns.h"

namespace Ordovan::Presentation {

/// Who has taken a crate that the player's team saw before; null while it is there, or when nobody is near.
std::shared_ptr<const Core::ViewEntity> FindTaker(const Core::CrateSnapshot& crate, const Core::ViewProjection& view);

/// Shows the crates that the player's team sees.
class CrateView : public Engine::Component {
public:
    explicit CrateView(Engine::Node& node) : Component(node), models_(node) {}

    void Present(const Core::ViewProjection& view);

private:
    StandIns models_;
    SharedList<Core::CrateSnapshot> crates_ = EmptyList<Core::CrateSnapshot>();
};

}  // namespace Ordovan::Presentation
