#include "Content/Model.h"

#include <algorithm>
#include <array>
#include <unordered_map>

#include "Base/Errors.h"
#include "Content/Grain.h"
#include "Engine/Render/Components/MeshRenderer.h"

namespace Ordovan::Content {

using namespace Engine;

namespace {

/// What is no higher, such as the cleats of a track, casts no shadow that anybody sees.
constexpr float FlatPart = 0.2f;

int IndexOf(const std::vector<Model::Piece>& pieces, const std::string& name) {
    const auto found = std::ranges::find(pieces, name, &Model::Piece::Name);
    if (found == pieces.end()) {
        throw ArgumentError("A part of a model hangs on one that is not listed before it: " + name, "parts");
    }
    return static_cast<int>(found - pieces.begin());
}

bool IsAlike(const MeshData& a, const MeshData& b) {
    return a.Indices == b.Indices && std::ranges::equal(a.Vertices, b.Vertices, [](const auto& v, const auto& w) {
               return v.Position == w.Position && v.Normal == w.Normal && v.Color == w.Color && v.Uv == w.Uv;
           });
}

/// What is alike is drawn together, whoever it belongs to: all soldiers have the same boots.
std::shared_ptr<Mesh> Share(std::string name, MeshData shape) {
    static auto& known = *new std::unordered_multimap<std::size_t, std::weak_ptr<Mesh>>();
    const auto [first, last] = known.equal_range(shape.Vertices.size());
    for (auto entry = first; entry != last; ++entry) {
        if (auto twin = entry->second.lock(); twin && IsAlike(twin->Data(), shape)) {
            return twin;
        }
    }
    const std::size_t size = shape.Vertices.size();
    auto mesh = std::make_shared<Mesh>(std::move(name), std::move(shape));
    known.emplace(size, mesh);
    return mesh;
}

Surface SurfaceOf(ModelFinish finish) {
    Surface surface(finish == ModelFinish::Glow ? MaterialRole::Unlit : MaterialRole::Lit);
    surface.Smoothness = 0.35f;
    if (finish == ModelFinish::Foliage) {
        surface.Smoothness = 0.1f;
        surface.Highlights = false;
        surface.TwoSided = true;
    } else if (finish == ModelFinish::Glass) {
        surface.BaseColor = Color::Hex(0x38414A);
        surface.Smoothness = 0.9f;
    }
    if (finish == ModelFinish::Solid || finish == ModelFinish::Team) {
        surface.DetailMap = GrainPicture();
    }
    return surface;
}

}  // namespace

Model::Model(std::string name, std::vector<ModelPart> parts) : name_(std::move(name)) {
    for (ModelPart& part : parts) {
        Piece piece{.Name = part.Name,
                    .Parent = part.Parent.empty() ? -1 : IndexOf(pieces_, part.Parent),
                    .Position = part.Position,
                    .Rotation = Rotation(part.Angles),
                    .Finish = part.Finish,
                    .Shape = nullptr};
        const Matrix4 parent = piece.Parent < 0 ? Matrix4(1) : pieces_[piece.Parent].Pose;
        piece.Pose = parent * Pose(piece.Position, piece.Rotation);
        if (!part.Shape.Indices.empty()) {
            piece.Shape = Share(name_ + "/" + part.Name, std::move(part.Shape));
            bounds_.Grow(piece.Shape->LocalBounds().Transformed(piece.Pose));
        }
        pieces_.push_back(std::move(piece));
    }
}

Node& Model::Place(Node& parent) const {
    Node& root = parent.AddChild(name_);
    std::vector<Node*> nodes;
    for (const Piece& piece : pieces_) {
        Node& node = (piece.Parent < 0 ? root : *nodes[piece.Parent]).AddChild(piece.Name);
        node.SetLocalPose(piece.Position, piece.Rotation);
        if (piece.Shape) {
            auto& part = node.Add<MeshRenderer>(*piece.Shape, MaterialOf(piece.Finish));
            if (piece.Finish == ModelFinish::Glow || piece.Shape->LocalBounds().Size().y < FlatPart) {
                part.Shadows = ShadowCasting::Off;
            }
        }
        nodes.push_back(&node);
    }
    return root;
}

void PaintTeam(Node& model, const Color& color) {
    for (MeshRenderer* part : model.FindAll<MeshRenderer>()) {
        if (part->Materials[0].Get() == &MaterialOf(ModelFinish::Team)) {
            part->SetTint(color);
        }
    }
}

Material& MaterialOf(ModelFinish finish) {
    static constexpr std::array<const char*, static_cast<std::size_t>(ModelFinish::Count)> Names{
        "Solid", "Team", "Foliage", "Glass", "Glow"};
    static const auto& materials = *[] {
        auto* all = new std::vector<std::unique_ptr<Material>>;
        for (std::size_t i = 0; i < Names.size(); ++i) {
            all->push_back(std::make_unique<Material>(Names[i], SurfaceOf(static_cast<ModelFinish>(i))));
        }
        return all;
    }();
    return *materials[static_cast<std::size_t>(finish)];
}

}  // namespace Ordovan::Content
