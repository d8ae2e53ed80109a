/*
 * Turns a model into loose pieces that can fall. The constructor copies the opaque meshes into
 * one, in the pose they stand in (Take), sorts the vertices so that each solid is one unbroken
 * range (Separate), picks where and when it comes to rest (Loosen) and adds stones that start
 * inside the walls (AddStones). These steps build on each other and must keep their order. Fall
 * then works out the whole mesh for a given time, and Sink lowers the node.
 */
#include "Presentation/Effects/Solids.h"

#include <numeric>

#include "Content/Model.h"
#include "Content/Shaping.h"

namespace Ordovan::Presentation {

using namespace Engine;

namespace {

/// Slower than in truth, since buildings are larger than they look.
constexpr float Gravity = 14;
/// Seconds from the fall of the first solid to that of the last.
constexpr float Ripple = 1.1f;
/// What is no higher stays as it is.
constexpr float FoundationTop = 0.9f;
/// What is thicker doesn't topple, and what is longer breaks.
constexpr float ThickWall = 1.3f;
constexpr float LongSlab = 3.2f;
constexpr float UnitsForEachStone = 3.2f;
constexpr int MostStones = 180;

/// Soot covers most of the colour.
std::uint32_t Blackened(std::uint32_t vertex, std::uint32_t paint) {
    // Each channel is multiplied with the paint, then squeezed into 20 to 173: white gives 0.6 *
    // 255 + 20 = 173, black 20. So none spills into the next channel.
    const auto channel = [&](int shift) {
        const float tone = static_cast<float>((vertex >> shift & 255) * (paint >> shift & 255)) / 255;
        return static_cast<std::uint32_t>(0.6f * tone + 20) << shift;
    };
    return channel(0) | channel(8) | channel(16) | 0xFF000000;
}

}  // namespace

Solids::Solids(Node& parent, const Node& model, std::uint32_t seed)
    : chance_(seed * 2654435761u | 1), node_(parent.AddChild("Rubble")) {
    for (const MeshRenderer* part : model.FindAll<MeshRenderer>(Among::Active)) {
        // Only opaque parts become rubble; those that blend are left out.
        if (part->Shape && part->Surface && part->Surface->Blend == BlendMode::Opaque) {
            Take(*part);
        }
    }
    Separate();
    Loosen();
    // Made before the stones are added, so they first appear with an upload by Fall.
    mesh_ = std::make_unique<Mesh>("Rubble", whole_);
    AddStones();
    node_->Add<MeshRenderer>(*mesh_, Content::ModelMaterial());
}

Solids::~Solids() {
    if (node_) {
        node_->Destroy();
    }
}

// Bakes the pose of each bone into the vertices, so the rubble no longer needs the model.
void Solids::Take(const MeshRenderer& part) {
    std::vector<std::pair<Matrix4, glm::mat3>> poses;
    for (std::size_t bone = 0; bone <= part.BoneCount(); ++bone) {
        Matrix4 pose = part.PoseOf(bone);
        if (pose[3].w == 0) {
            // It is switched off, as a lamp that blinks, and has no place: it stays in the ground.
            pose[3] = part.PoseOf(0)[3];
        }
        // The inverse transpose keeps normals square to their faces when a pose scales unevenly.
        poses.emplace_back(pose, glm::transpose(glm::inverse(glm::mat3(pose))));
    }
    // Indices count from the start of their own mesh, so they move on by the vertices already
    // taken.
    const auto first = static_cast<std::uint32_t>(whole_.Vertices.size());
    for (const MeshVertex& vertex : part.Shape->Data().Vertices) {
        const auto& [pose, turn] = poses[vertex.Bone];
        // Only the team's finish takes the paint of this instance; white leaves other colours as
        // they are.
        const bool isPainted = vertex.Finish == ModelFinish::Team;
        whole_.Vertices.push_back({Vector3(pose * Vector4(vertex.Position, 1)), glm::normalize(turn * vertex.Normal),
                                   vertex.Uv, Blackened(vertex.Color, isPainted ? part.Instance().Paint : 0xFFFFFFFF)});
    }
    for (const std::uint32_t index : part.Shape->Data().Indices) {
        whole_.Indices.push_back(first + index);
    }
}

// Vertices with the same leader belong to one solid. With leaders 0, 1, 0, 1 the order becomes 0,
// 2, 1, 3, and the solids cover 0 to 2 and 2 to 4, the end not included.
void Solids::Separate() {
    const std::vector<std::uint32_t> leader = Content::SolidsOf(whole_);
    std::vector<std::uint32_t> order(leader.size());
    std::iota(order.begin(), order.end(), 0);
    std::ranges::stable_sort(order, {}, [&](std::uint32_t corner) { return leader[corner]; });
    std::vector<MeshVertex> sorted;
    std::vector<std::uint32_t> moved(order.size());
    sorted.reserve(order.size());
    for (const std::uint32_t corner : order) {
        const auto at = static_cast<std::uint32_t>(sorted.size());
        if (at == 0 || leader[corner] != leader[order[at - 1]]) {
            solids_.push_back({.First = at});
        }
        solids_.back().Last = at + 1;
        // From old place to new, to put the indices right below.
        moved[corner] = at;
        sorted.push_back(whole_.Vertices[corner]);
    }
    whole_.Vertices = std::move(sorted);
    for (std::uint32_t& index : whole_.Indices) {
        index = moved[index];
    }
}

float Solids::Chance(float low, float high) {
    return glm::mix(low, high, static_cast<float>(chance_.Fraction()));
}

void Solids::Loosen() {
    for (Solid& solid : solids_) {
        Bounds size;
        for (std::uint32_t i = solid.First; i < solid.Last; ++i) {
            size.Grow(whole_.Vertices[i].Position);
        }
        solid.Middle = solid.Rest = size.Center();
        solid.Half = size.Size() * 0.5f;
        // The size of the whole must be known before the second loop, which measures from its
        // middle.
        size_.Grow(size);
    }
    const Vector3 middle = size_.Center();
    const float radius = std::max(size_.Size().x, size_.Size().z) / 2;
    // It gives way on one side, and the rest follows.
    const Vector3 weak = middle + Rotation({0, Chance(0, 360), 0}) * Vector3(radius, 0, 0);
    for (Solid& solid : solids_) {
        // Rest stays equal to Middle, so Fall leaves it where it is.
        if (solid.Middle.y + solid.Half.y < FoundationTop) {
            continue;
        }
        Vector3 out = solid.Middle - middle;
        out.y = 0;
        const float distance = glm::length(out);
        out = distance > 0.1f ? out / distance : Vector3(1, 0, 0);
        // From the weak side across: a solid in the middle is half the width away and starts after
        // 0.55 seconds, plus up to 0.25 by chance.
        solid.Start = Ripple * std::min(glm::distance(solid.Middle, weak) / (2 * radius), 1.0f) + Chance(0, 0.25f);
        // Level and square to the way out, so that a positive angle tips the top outward.
        solid.Axis = Vector3(out.z, 0, -out.x);
        const float thickness = std::min(solid.Half.x, solid.Half.z);
        const float length = std::max(solid.Half.x, solid.Half.z);
        // A big block goes down nearly upright until its top is 0.2 to 0.9 above the ground. As in
        // the other cases, the minimum keeps a solid from rising.
        if (thickness > ThickWall && length > LongSlab) {
            // A corner of it may show.
            solid.Rest.y = std::min(solid.Middle.y, Chance(0.2f, 0.9f) - solid.Half.y);
            solid.Angle = Chance(-9, 9);
        } else if (solid.Half.y > 1.5f * thickness) {
            // Tall and thin: it topples to about a right angle and lies on its flat side, so its
            // thickness sets the height.
            solid.Rest.y = std::min(solid.Middle.y, thickness + Chance(0.2f, 0.8f));
            solid.Angle = Chance(65, 95);
        } else {
            // The rest slides a little, mostly outward, and lies tilted on the heap.
            solid.Rest += out * Chance(-0.1f, 0.15f) * radius;
            solid.Rest.y = std::min(solid.Middle.y, solid.Half.y + Chance(0.3f, 1.8f));
            solid.Angle = Chance(-40, 40);
        }
    }
}

void Solids::AddStones() {
    // Only thick or tall parts break into stones, the largest into most of them: not the fences of the yard.
    std::vector<float> volumes;
    float volume = 0;
    for (const Solid& solid : solids_) {
        const bool breaks = solid.Half.y > 1 && std::max(solid.Half.x, solid.Half.z) > 1;
        // A running sum, in which solids that don't break add nothing. A start above zero marks
        // what falls.
        volume += breaks && solid.Start > 0 ? solid.Half.x * solid.Half.y * solid.Half.z : 0;
        volumes.push_back(volume);
    }
    // Set before the early return, since Fall tells walls from stones by it.
    firstStone_ = solids_.size();
    if (volume == 0) {
        return;
    }
    const Vector3 middle = size_.Center();
    const Vector3 half = size_.Size() * 0.42f;
    const float height = std::min(0.4f * size_.Size().y, 3.4f);
    // One stone for 3.2 units of ground, over 84% of each side: a building 20 by 20 gets 282 /
    // 3.2, so 88.
    const int count = std::min(static_cast<int>(4 * half.x * half.z / UnitsForEachStone), MostStones);
    for (int i = 0; i < count; ++i) {
        // The first sum above the draw wins, so a wall's chance grows with its volume. With sums
        // 8, 8, 20 a draw of 5 picks the first and one of 8 the third, never the second. Staying
        // below the total keeps it off the end.
        const auto place = std::ranges::upper_bound(volumes, Chance(0, 0.999f) * volume);
        // A copy, since adding stones to the same vector may move its contents.
        const Solid wall = solids_[static_cast<std::size_t>(place - volumes.begin())];
        const Vector3 at =
            wall.Middle + wall.Half * Vector3(Chance(-0.8f, 0.8f), Chance(-0.8f, 0.8f), Chance(-0.8f, 0.8f));
        // They lie higher toward the middle.
        const float way =
            std::min(glm::length((Vector2(at.x, at.z) - Vector2(middle.x, middle.z)) / Vector2(half.x, half.z)), 1.0f);
        const float large = Chance(0.5f, 1) * Chance(0.6f, 2);
        Solid stone{.First = static_cast<std::uint32_t>(whole_.Vertices.size()),
                    .Middle = at,
                    .Start = wall.Start + Chance(0.05f, 0.35f),
                    .Rest = {at.x, std::min(at.y, 0.2f + height * (1 - way) * Chance(0.4f, 1)), at.z},
                    .Axis = glm::normalize(Vector3(Chance(-1, 1), Chance(-1, 1), Chance(0.1f, 1))),
                    .Angle = Chance(0, 200)};
        // Already blackened by Take, so it goes on as it is.
        const std::uint32_t color = whole_.Vertices[wall.First].Color;
        MeshData shape = MeshData::BeveledCube({large * 1.5f, large * Chance(0.3f, 0.9f), large}, 0.08f);
        for (MeshVertex& vertex : shape.Vertices) {
            vertex.Color = color;
        }
        whole_.Append(shape, Pose(stone.Middle));
        stone.Last = static_cast<std::uint32_t>(whole_.Vertices.size());
        solids_.push_back(stone);
    }
}

// Starts from the untouched mesh and the full time since the fall began, so no error builds up
// between frames. The result is true while any solid is above its rest, also one that hasn't
// started.
bool Solids::Fall(float seconds) {
    MeshData now = whole_;
    bool falls = false;
    for (std::size_t number = 0; number < solids_.size(); ++number) {
        const Solid& solid = solids_[number];
        const float loose = std::max(seconds - solid.Start, 0.0f);
        const float depth = solid.Middle.y - solid.Rest.y;
        // Free fall, stopped at the rest: a depth of 7 takes one second.
        const float fallen = std::min(Gravity / 2 * loose * loose, depth);
        falls = falls || fallen < depth;
        // The turn keeps pace with the fall. With hardly any depth the division would fail, so it
        // takes a second instead.
        const float share = depth > 0.01f ? fallen / depth : std::min(loose, 1.0f);
        const Quaternion turn = glm::angleAxis(glm::radians(solid.Angle * share), solid.Axis);
        const Vector3 at = glm::mix(solid.Middle, solid.Rest, share);
        // Until it breaks off, a stone is part of its wall.
        const float size = number < firstStone_ || loose > 0 ? 1 : 0;
        for (std::uint32_t i = solid.First; i < solid.Last; ++i) {
            MeshVertex& vertex = now.Vertices[i];
            vertex.Position = at + turn * (vertex.Position - solid.Middle) * size;
            vertex.Normal = turn * vertex.Normal;
        }
    }
    mesh_->Upload(std::move(now));
    return falls;
}

// The depth counts from the ground, not from the last call, and only the node moves, so no mesh is
// uploaded.
void Solids::Sink(float depth) {
    node_->SetLocalPosition({0, -depth, 0});
}

}  // namespace Ordovan::Presentation
