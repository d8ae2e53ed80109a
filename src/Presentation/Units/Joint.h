#pragma once

#include <cmath>

#include "Engine/Scene/Node.h"

namespace Ordovan::Presentation {

/// A part of a model that moves, and how it rests. Angles are degrees from there.
struct Joint {
    Engine::Node* Node = nullptr;
    Engine::Vector3 Position{0};
    Engine::Quaternion Rotation{1, 0, 0, 0};

    explicit operator bool() const { return Node != nullptr; }

    void TurnAboutX(float degrees) const {
        const float half = glm::radians(degrees) / 2;
        Node->SetLocalRotation(Rotation * Engine::Quaternion(std::cos(half), std::sin(half), 0, 0));
    }
    void TurnAboutY(float degrees) const {
        const float half = glm::radians(degrees) / 2;
        Node->SetLocalRotation(Rotation * Engine::Quaternion(std::cos(half), 0, std::sin(half), 0));
    }
    /// About y, and about its own x then.
    void Turn(float yaw, float pitch) const { Node->SetLocalRotation(Rotation * Engine::Rotation({pitch, yaw, 0})); }
    /// Along its own axes.
    void Shift(const Engine::Vector3& by) const { Node->SetLocalPosition(Position + Node->LocalRotation() * by); }
    /// Up or down, whichever way it turns.
    void Lift(float by) const { Node->SetLocalPosition(Position + Engine::Vector3(0, by, 0)); }
};

}  // namespace Ordovan::Presentation
