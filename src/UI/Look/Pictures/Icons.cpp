/*
 * Takes pictures of models in a small scene of its own and keeps one texture for each pair of id
 * and faction. For hands out the texture at once and puts its key in a queue; Update takes keys
 * from the front and has the Studio draw into those same textures. When the backend reports
 * Renewed, every known picture is queued again.
 */
#include "UI/Look/Pictures/Icons.h"

#include "Engine/Render/Components/Camera.h"
#include "Engine/Render/Components/Light.h"
#include "Engine/Render/Renderer.h"
#include "Engine/Scene/Scene.h"
#include "Presentation/Units/FactionModel.h"
#include "Presentation/Units/TeamColors.h"

namespace Ordovan::UI {

using namespace Engine;

namespace {

constexpr int Size = 192;
constexpr int PicturesPerFrame = 2;
constexpr float FieldOfView = 18;

}  // namespace

/// A little scene with one model, a lamp and a camera.
class Icons::Studio {
public:
    explicit Studio(IGraphicsBackend& backend)
        : renderer_(backend),
          camera_(scene_.Root().AddChild("Camera").Add<Camera>()),
          stage_(scene_.Root().AddChild("Stage")) {
        auto& sun = scene_.Root().AddChild("Sun").Add<Light>(LightKind::Sun);
        sun.GetNode().SetLocalRotation(Rotation({48, 65, 0}));
        sun.Intensity = 1.15f;
        camera_.FieldOfView = FieldOfView;
        camera_.GetNode().SetLocalRotation(Rotation({24, 35, 0}));
        settings_.Quality = RenderQuality::Medium;
        settings_.Ambient = {Color::Hex(0xA9B8C6), Color::Hex(0x76808A), Color::Hex(0x4A5056)};
    }

    void Draw(const Content::Model& model, Color paint, Texture& picture) {
        scene_.BeginFrame(0);
        Node& node = model.Place(stage_);
        Content::PaintTeam(node, paint);
        Aim(model);
        scene_.Update();
        scene_.LateUpdate();
        renderer_.DrawInto(picture, scene_, settings_);
        // The stage is emptied after each picture, or the next one would show this model too.
        node.Destroy();
        scene_.EndFrame();
    }

private:
    /// The camera goes back until the whole model fills the picture.
    void Aim(const Content::Model& model) {
        Node& eye = camera_.GetNode();
        // Only the rotation is undone, so the bounds lie along the camera's own axes and its last
        // position doesn't matter.
        const Matrix4 toEye = glm::mat4_cast(glm::inverse(eye.LocalRotation()));
        Bounds seen;
        for (const MeshVertex& vertex : model.Shape().Data().Vertices) {
            seen.Grow(Vector3(toEye * Vector4(vertex.Position, 1)));
        }
        const Vector3 half = seen.Size() * 0.5f;
        // Half the model's larger side must fit in half the angle of view, and the part for depth
        // allows for a front that looks larger by being nearer. With half sizes (2, 1, 2) this is
        // 2 / tan 9° + 1.2, about 13.8, which puts Near at 9.8 and Far at 18.8.
        const float distance = std::max(half.x, half.y) / std::tan(glm::radians(FieldOfView / 2)) + half.z * 0.6f;
        eye.SetLocalPosition(eye.LocalRotation() * (seen.Center() - Vector3(0, 0, distance)));
        camera_.Near = std::max(0.1f, distance - 2 * half.z);
        camera_.Far = distance + 2 * half.z + 1;
        settings_.ShadowDistance = camera_.Far;
    }

    // Declared before camera_ and stage_, which refer to nodes in it: members are built in the
    // order of declaration.
    Scene scene_;
    Renderer renderer_;
    RenderSettings settings_;
    Camera& camera_;
    Node& stage_;
};

Icons::Icons(IGraphicsBackend& backend)
    : studio_(std::make_unique<Studio>(backend)), renewing_(backend.Renewed.Subscribe([this] {
          // Emptied first, so that a key that was still waiting isn't queued twice.
          waiting_.clear();
          for (const auto& [key, picture] : pictures_) {
              waiting_.push_back(key);
          }
      })) {}

Icons::~Icons() = default;

Sprite Icons::For(std::string_view definitionId, Faction faction) {
    const Key key(definitionId, faction);
    auto known = pictures_.find(key);
    if (known == pictures_.end()) {
        // Nothing is stored for a name without a model, so only keys whose model was found reach
        // the queue. Update relies on that when it dereferences FindModel.
        if (!Presentation::FindModel(key.first, faction)) {
            return {};
        }
        auto picture = std::make_unique<Texture>(
            "[Icon " + key.first + ']',
            TextureDescription{
                .Width = Size, .Height = Size, .Filter = TextureFilter::Trilinear, .Srgb = false, .Mipmaps = true});
        known = pictures_.emplace(key, std::move(picture)).first;
        waiting_.push_back(key);
    }
    return {.Picture = *known->second};
}

void Icons::Update() {
    for (int i = 0; i < PicturesPerFrame && !waiting_.empty(); ++i) {
        // A copy, because the erase moves the other keys down and a reference would then name the
        // next one.
        const Key key = waiting_.front();
        waiting_.erase(waiting_.begin());
        studio_->Draw(*Presentation::FindModel(key.first, key.second), Presentation::PaintOfTeam(1, 1),
                      *pictures_.at(key));
    }
}

}  // namespace Ordovan::UI
