#pragma once

#include "Engine/Math.h"
#include "Engine/Scene/Component.h"
#include "Engine/System/StoredSettings.h"

namespace Ordovan::Presentation {

class RtsCamera;

/// Lets the commander's view feel what is heavy and near: small things hardly move it, the end of a base does. Players
/// may switch it off, which is stored.
///
///     auto& shake = node.Add<CameraShake>(camera, stored);
///     shake.AddTrauma(0.3f, blast);
class CameraShake : public Engine::Component {
public:
    /// After whatever moves the camera, and before all that is turned toward it.
    static constexpr int Order = 75;

    /// Both must outlive it.
    CameraShake(Engine::Node& node, RtsCamera& camera, const Engine::StoredSettings& stored);

    /// Up to 1, less where it is far from what the player looks at.
    void AddTrauma(float amount, const Engine::Vector3& at);
    /// How shaken the view is, from 0 to 1.
    float Trauma() const { return trauma_; }

    static bool IsAllowed(const Engine::StoredSettings& stored);
    /// Counts at once, also for a view that is just shaken.
    static void Allow(Engine::StoredSettings& stored, bool isAllowed);

    void LateUpdate() override;

private:
    RtsCamera& camera_;
    const Engine::StoredSettings& stored_;
    bool isApplied_ = false;
    float trauma_ = 0;
};

}  // namespace Ordovan::Presentation
