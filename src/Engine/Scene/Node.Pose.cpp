#include "Engine/Scene/Node.h"

namespace Ordovan::Engine {

namespace {

/// What is left of a matrix once its rotation is taken out.
Vector3 ScaleAlong(const Quaternion& rotation, const Matrix4& matrix) {
    const glm::mat3 axes = glm::mat3_cast(rotation);
    return {glm::dot(axes[0], Vector3(matrix[0])), glm::dot(axes[1], Vector3(matrix[1])),
            glm::dot(axes[2], Vector3(matrix[2]))};
}

}  // namespace

void Node::MarkMoved() {
    if (moved_) {
        return;
    }
    moved_ = true;
    TellWatch();
    if (hasChildren_) {
        for (const auto& child : children_) {
            child->MarkMoved();
        }
    }
}

void Node::RefreshWorldMatrix() const {
    moved_ = false;
    // Half of a model's parts lie just where the part above them does.
    if (parent_ && position_ == Vector3(0) && rotation_ == Quaternion(1, 0, 0, 0) && !isScaled_) {
        world_ = parent_->WorldMatrix();
        return;
    }
    world_ = isScaled_ ? Pose(position_, rotation_, scale_) : Pose(position_, rotation_);
    if (parent_) {
        // Every node of a battle that moves comes by here: the last row is always the same, and so left out.
        const Matrix4& above = parent_->WorldMatrix();
        for (int axis = 0; axis < 4; ++axis) {
            const Vector3 way(world_[axis]);
            world_[axis] = above[0] * way.x + above[1] * way.y + above[2] * way.z;
        }
        world_[3] += above[3];
    }
}

void Node::SetLocalPosition(const Vector3& position) {
    if (position != position_) {
        position_ = position;
        MarkMoved();
    }
}

void Node::SetLocalRotation(const Quaternion& rotation) {
    if (rotation != rotation_) {
        rotation_ = rotation;
        MarkMoved();
    }
}

void Node::SetLocalScale(const Vector3& scale) {
    if (scale != scale_) {
        scale_ = scale;
        isScaled_ = scale != Vector3(1);
        MarkMoved();
    }
}

void Node::SetLocalPose(const Vector3& position, const Quaternion& rotation) {
    SetLocalPosition(position);
    SetLocalRotation(rotation);
}

Quaternion Node::Rotation() const {
    return parent_ ? parent_->Rotation() * rotation_ : rotation_;
}

Vector3 Node::Scale() const {
    return ScaleAlong(Rotation(), WorldMatrix());
}

void Node::SetPosition(const Vector3& position) {
    SetLocalPosition(parent_ ? parent_->ToLocal(position) : position);
}

void Node::SetRotation(const Quaternion& rotation) {
    SetLocalRotation(parent_ ? glm::inverse(parent_->Rotation()) * rotation : rotation);
}

void Node::SetPose(const Vector3& position, const Quaternion& rotation) {
    SetPosition(position);
    SetRotation(rotation);
}

Vector3 Node::ToLocal(const Vector3& world) const {
    return glm::inverse(WorldMatrix()) * Vector4(world, 1);
}

}  // namespace Ordovan::Engine
