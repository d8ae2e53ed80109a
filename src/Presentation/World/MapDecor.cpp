#include "Presentation/World/MapDecor.h"

#include <set>
#include <utility>

#include "Engine/Render/Components/Camera.h"
#include "Engine/Render/Frustum.h"
#include "Presentation/Quality/GraphicsQuality.h"

namespace Ordovan::Presentation {

using namespace Engine;

namespace {

constexpr float ChunkSize = 64;
/// Shadows reach into the picture from as far outside it.
constexpr float ShadowReach = 14;
constexpr float SmallSize = 4;
constexpr float SmallSight = 190;
/// Of its radius: a tree's branches thin out toward their ends.
constexpr float Crown = 0.85f;
/// Of its height: nobody minds a bare trunk.
constexpr float TrunkShare = 0.12f;
constexpr float HalfVehicle = 2.5f;

}  // namespace

MapDecor::MapDecor(Node& node, const Rectangle& area)
    : Component(node),
      area_(area),
      columns_(static_cast<int>(std::ceil(area.Width / ChunkSize))),
      chunks_(static_cast<std::size_t>(columns_) * static_cast<std::size_t>(std::ceil(area.Height / ChunkSize))) {}

MapDecor::Kind& MapDecor::KindOf(const Content::Model& model) {
    const auto known = std::ranges::find(kinds_, &model, &Kind::Model);
    return known != kinds_.end() ? *known : kinds_.emplace_back(Kind{.Model = &model});
}

int MapDecor::ChunkAt(float x, float z) const {
    const int rows = static_cast<int>(chunks_.size()) / columns_;
    const int column = std::clamp(static_cast<int>((x - area_.X) / ChunkSize), 0, columns_ - 1);
    const int row = std::clamp(static_cast<int>((z - area_.Y) / ChunkSize), 0, rows - 1);
    return row * columns_ + column;
}

void MapDecor::Add(const Content::Model& model, const Vector3& position, float yaw, const Vector3& scale,
                   const DecorHabit& habit) {
    if (sealed_) {
        return;
    }
    Kind& kind = KindOf(model);
    kind.Shadows |= habit.Shadows;
    const Matrix4 pose = Pose(position, Rotation({0, yaw, 0}), scale);
    const Bounds box = model.LocalBounds().Transformed(pose);
    const Vector3 size = box.Size();
    const int chunk = ChunkAt(position.x, position.z);
    if (habit.IsPlant) {
        chunks_[chunk].Plants.emplace_back(&kind - kinds_.data(), kind.Items.size());
    }
    kind.Items.push_back({.Pose = pose,
                          .Chunk = chunk,
                          .From = habit.From,
                          .IsSmall = std::max({size.x, size.y, size.z}) <= SmallSize,
                          .Radius = std::max(size.x, size.z) / 2,
                          .Height = size.y,
                          .IsPlant = habit.IsPlant,
                          .Whole = habit.Whole});
    chunks_[chunk].Box.Grow(box);
}

void MapDecor::Seal() {
    for (Kind& kind : kinds_) {
        kind.Shown = &GetNode().Add<InstancedRenderer>(kind.Model->Shape(), kind.Model->Cover());
        kind.Shown->Shadows = kind.Shadows ? ShadowCasting::On : ShadowCasting::Off;
    }
    sealed_ = true;
}

void MapDecor::SetRevealed(std::vector<bool> cells, int width, float cellSize) {
    revealed_ = std::move(cells);
    revealedWidth_ = width;
    cellSize_ = cellSize;
    dirty_ = true;
}

void MapDecor::SetOccupied(std::vector<Lot> lots) {
    if (lots == occupied_) {
        return;
    }
    occupied_ = std::move(lots);
    // Of hundreds of lots, few are near a chunk.
    std::vector<std::vector<Lot>> near(chunks_.size());
    for (std::size_t i = 0; i < chunks_.size(); ++i) {
        const Bounds& box = chunks_[i].Box;
        std::ranges::copy_if(occupied_, std::back_inserter(near[i]), [&](const Lot& lot) {
            const Vector2 off = glm::abs(Vector2(box.Center().x, box.Center().z) - lot.Center) - lot.Half;
            return 2 * off.x < box.Size().x + ChunkSize && 2 * off.y < box.Size().z + ChunkSize;
        });
    }
    std::set<int> broken;
    for (Kind& kind : kinds_) {
        for (Item& item : kind.Items) {
            const Vector2 at(item.Pose[3].x, item.Pose[3].z);
            // A bush beside a wall may stay; no tree grows out of the concrete, and a trench never ends at it.
            const float room = item.Whole != 0 ? item.Radius + PavedMargin
                               : item.IsSmall  ? std::max(0.6f * item.Radius, 1.2f)
                                               : 0.6f * item.Radius + PavedMargin;
            item.IsBuiltOver = std::ranges::any_of(near[item.Chunk], [&](const Lot& lot) {
                const Vector2 off = glm::abs(at - lot.Center) - lot.Half;
                return std::max(off.x, off.y) < room;
            });
            if (item.IsBuiltOver && item.Whole != 0) {
                broken.insert(item.Whole);
            }
        }
    }
    for (Kind& kind : kinds_) {
        for (Item& item : kind.Items) {
            item.IsBuiltOver |= broken.contains(item.Whole);
        }
    }
    dirty_ = true;
}

bool MapDecor::Item::Hides(const Sight& sight) const {
    const Vector3 foot(Pose[3]);
    const Vector2 way(sight.To.x - sight.From.x, sight.To.z - sight.From.z);
    const Vector2 off(foot.x - sight.From.x, foot.z - sight.From.z);
    const float length = std::max(glm::length(way), 0.1f);
    const float along = std::clamp(glm::dot(off, way) / length, 0.0f, length);
    const float aside = glm::distance(off, along / length * way);
    const auto heightAt = [&](float at) {
        return (glm::mix(sight.From.y, sight.To.y, std::min(at / length, 1.0f)) - foot.y) / Height;
    };
    if (IsPlant) {
        return aside < Crown * Radius && heightAt(along) > TrunkShare && heightAt(along) < 1;
    }
    // From beside the line, too, a rock covers half of a vehicle, unless it stands no nearer than that. At its far edge
    // the line is lowest.
    const bool isNearer = along < length - HalfVehicle;
    return aside < (isNearer ? Radius + HalfVehicle : Crown * Radius) && heightAt(along + Radius) < 1;
}

void MapDecor::KeepClear(const std::optional<Sight>& sight) {
    constexpr float Noticeable = 0.4f;
    const bool isAsBefore = sight && sight_ ? glm::distance(sight->From, sight_->From) < Noticeable &&
                                                  glm::distance(sight->To, sight_->To) < Noticeable
                                            : !sight && !sight_;
    if (isAsBefore) {
        return;
    }
    sight_ = sight;
    for (Kind& kind : kinds_) {
        for (Item& item : kind.Items) {
            // Grass and bushes let the eye through; a stone just before it fills the picture.
            const bool isThin = item.IsSmall && item.IsPlant;
            const bool hides = sight && !isThin && item.Hides(*sight);
            dirty_ |= std::exchange(item.IsInSight, hides) != hides;
        }
    }
}

void MapDecor::Fell(const Vector2& center, float radius) {
    for (Kind& kind : kinds_) {
        for (Item& item : kind.Items) {
            const Vector2 way = Vector2(item.Pose[3].x, item.Pose[3].z) - center;
            const float away = glm::length(way) / radius;
            if (!item.IsPlant || away >= 1) {
                continue;
            }
            if (away < 0.45f || item.IsSmall) {
                item.IsBurnt = true;
                continue;
            }
            // Away from the blast, and those at its edge only lean.
            const Vector3 axis = glm::normalize(Vector3(way.y, 0, -way.x));
            const float lean = glm::radians(86 * std::min((1 - away) * 5, 1.0f));
            const Vector4 foot = item.Pose[3];
            item.Pose = glm::mat4_cast(glm::angleAxis(lean, axis)) * item.Pose;
            item.Pose[3] = foot;
        }
    }
    dirty_ = true;
}

void MapDecor::Trample(const Vector2& at, float radius, const Vector2& way) {
    constexpr float Pressed = 0.22f;
    /// Of its radius: what a vehicle only brushes stays up.
    constexpr float Firm = 0.45f;
    constexpr float Widest = 4;
    const int near = ChunkAt(at.x - radius - Widest, at.y - radius - Widest);
    const int far = ChunkAt(at.x + radius + Widest, at.y + radius + Widest);
    for (int row = near / columns_; row <= far / columns_; ++row) {
        for (int column = near % columns_; column <= far % columns_; ++column) {
            for (const Place& place : chunks_[row * columns_ + column].Plants) {
                Kind& kind = kinds_[place.first];
                Item& plant = kind.Items[place.second];
                const Vector2 foot(plant.Pose[3].x, plant.Pose[3].z);
                if (plant.IsTrampled || plant.IsBurnt || glm::distance(foot, at) > radius + Firm * plant.Radius) {
                    continue;
                }
                plant.IsTrampled = true;
                if (plant.IsSmall) {
                    plant.Pose[1] *= Pressed;
                    kind.IsStale = true;
                } else {
                    falling_.push_back({place, plant.Pose, {way.y, 0, -way.x}});
                }
            }
        }
    }
}

void MapDecor::LetFall(float seconds) {
    constexpr float Duration = 0.8f;
    constexpr float Flat = 84;
    /// What is left of its crown in the end.
    constexpr float Crushed = 0.3f;
    for (Falling& fall : falling_) {
        fall.Seconds = std::min(fall.Seconds + seconds, Duration);
        const float share = fall.Seconds / Duration;
        Kind& kind = kinds_[fall.Tree.first];
        Matrix4& pose = kind.Items[fall.Tree.second].Pose;
        const Vector4 foot = fall.Upright[3];
        const Vector3 press(1, glm::mix(1.0f, Crushed, share * share), 1);
        pose = glm::scale(Matrix4(1), press) *
               glm::mat4_cast(glm::angleAxis(glm::radians(Flat * share * share), fall.Axis)) * fall.Upright;
        pose[3] = foot;
        kind.IsStale = true;
    }
    std::erase_if(falling_, [](const Falling& fall) { return fall.Seconds >= Duration; });
}

bool MapDecor::IsRevealed(const Vector3& position) const {
    if (revealed_.empty()) {
        return true;
    }
    const int height = static_cast<int>(revealed_.size()) / revealedWidth_;
    const int x = std::clamp(static_cast<int>(position.x / cellSize_), 0, revealedWidth_ - 1);
    const int z = std::clamp(static_cast<int>(position.z / cellSize_), 0, height - 1);
    return revealed_[static_cast<std::size_t>(z) * revealedWidth_ + x];
}

void MapDecor::LateUpdate() {
    const RenderQuality quality = CurrentTier(GetScene());
    const bool isAllStale = LookAround() || dirty_ || quality != quality_;
    LetFall(static_cast<float>(GetScene().Time().Delta));
    if (!sealed_) {
        return;
    }
    quality_ = quality;
    dirty_ = false;
    for (Kind& kind : kinds_) {
        if (isAllStale || kind.IsStale) {
            Select(kind);
        }
    }
}

/// Whether other chunks are in sight than before.
bool MapDecor::LookAround() {
    const Camera* camera = Camera::Main(GetScene());
    if (!camera) {
        return false;
    }
    const Frustum sight(camera->Projection() * camera->View());
    const Vector3 eye = camera->GetNode().Position();
    bool changed = false;
    for (Chunk& chunk : chunks_) {
        if (chunk.Box.IsEmpty()) {
            continue;
        }
        const Bounds reach{chunk.Box.Min - ShadowReach, chunk.Box.Max + ShadowReach};
        const bool isSeen = sight.Intersects(reach);
        const bool isNear = glm::distance(eye, chunk.Box.Center()) < SmallSight;
        changed |= std::exchange(chunk.Seen, isSeen) != isSeen;
        changed |= std::exchange(chunk.Near, isNear) != isNear;
    }
    return changed;
}

void MapDecor::Select(Kind& kind) const {
    std::vector<Matrix4> poses;
    Bounds box;
    for (const Item& item : kind.Items) {
        const Chunk& chunk = chunks_[item.Chunk];
        if (chunk.Seen && (chunk.Near || !item.IsSmall) && item.From <= quality_ && !item.IsBuiltOver &&
            !item.IsInSight && !item.IsBurnt && IsRevealed(Vector3(item.Pose[3]))) {
            poses.push_back(item.Pose);
            box.Grow(chunk.Box);
        }
    }
    kind.Shown->SetPoses(poses, box);
    kind.IsStale = false;
}

}  // namespace Ordovan::Presentation
