#pragma once

#include <vector>

#include "Engine/Scene/Component.h"
#include "Engine/Scene/Node.h"
#include "Match/Picture/ViewProjection.h"

namespace Ordovan::Presentation {

class EntityView;

/// Soldiers and dogs who were killed: they fall, or are thrown by a blast, lie there for a while and sink into the
/// ground.
///
///     auto& casualties = node.Add<Casualties>(entities);
///     casualties.Present(view);                   // before `entities` shows it
class Casualties : public Engine::Component {
public:
    static constexpr int Order = 20;

    /// `entities` must outlive it.
    Casualties(Engine::Node& node, const EntityView& entities) : Component(node), entities_(entities) {}

    void Present(const Match::ViewProjection& view);
    int Count() const { return static_cast<int>(bodies_.size()); }

    void Update() override;

private:
    struct Body {
        Engine::Handle<Engine::Node> Shown;
        /// A long one, which would stand upright on who lies.
        Engine::Handle<Engine::Node> Weapon;
        Engine::Vector3 From{0};
        Engine::Vector3 To{0};
        Engine::Quaternion Turn{1, 0, 0, 0};
        /// Degrees: on the face, or on the back.
        float Tilt = 90;
        /// How high a blast throws them.
        float Flight = 0;
        double Start = 0;
        double SinksAt = 0;
    };

    void Fall(const Match::ViewEntity& victim, bool isThrown);

    const EntityView& entities_;
    /// The longest dead first.
    std::vector<Body> bodies_;
};

}  // namespace Ordovan::Presentation
