/*
 * Draws timed columns of light as additive quads that turn toward the main camera. Beams wait in a
 * list until their start. Update drops those that are over, builds the quads anew and hands Draw
 * each running beam with the share of its time that has passed.
 */
#include "Presentation/Effects/Strikes/SkyBeams.h"

#include <cmath>

#include "Engine/Render/Components/Camera.h"
#include "Engine/Scene/Scene.h"
#include "Presentation/Effects/Kit/EffectPictures.h"
#include "Presentation/World/Ground/GroundLevels.h"

namespace Ordovan::Presentation {

using namespace Engine;

namespace {

constexpr float SkyHeight = 260;

}  // namespace

SkyBeams::SkyBeams(Node& node) : Component(node), light_(node.Add<QuadRenderer>(Handle<Material>())) {
    Surface bright(MaterialRole::Particle);
    bright.SetBlend(BlendMode::Additive);
    bright.BaseMap = GlowPicture();
    bright.BaseColor = {3, 3, 3};
    bright.Queue = RenderQueue::Transparent + 60;
    light_.Surface = assets_.Keep("Beam", bright);
}

void SkyBeams::Update() {
    const double now = GetScene().Time().Now;
    light_.Clear();
    std::erase_if(beams_, [now](const Beam& beam) { return now >= beam.End; });
    const Camera* camera = beams_.empty() ? nullptr : Camera::Main(GetScene());
    for (const Beam& beam : beams_) {
        // Beams that are over were erased above, so End lies after now, and a beam that has
        // started divides by more than zero.
        if (camera && now >= beam.Start) {
            Draw(beam, static_cast<float>((now - beam.Start) / (beam.End - beam.Start)), camera->GetNode().Position());
        }
    }
}

void SkyBeams::Draw(const Beam& beam, float share, const Vector3& eye) {
    // The orbit shrinks from its full radius through 0.375 of it at half time to nothing, while
    // the turn grows with the square of the share.
    const float closes = (1 - share) * (1 - share * share);
    const Vector3 foot =
        beam.Foot + Rotation({0, beam.Angle + 300 * share * share, 0}) * Vector3(0, 0, beam.Orbit * closes);
    Vector3 toEye = eye - foot;
    // Without the height, the column stays upright and turns only about the vertical.
    toEye.y = 0;
    const float half = glm::mix(beam.FromWidth, beam.ToWidth, std::sqrt(share)) / 2;
    const Vector3 side = glm::normalize(glm::cross(toEye, Vector3(0, 1, 0)) + Vector3(1e-4f, 0, 0)) * half;
    const Vector3 up(0, SkyHeight / 2, 0);
    const Color tint = Mix(beam.FromTint, beam.ToTint, share);
    // Across the middle of the spot of light, and half of the spot itself on the ground before it.
    light_.Add(Quad::Around(foot + up, side, up, tint, {0, 0.5f, 1, 0}));
    const Vector3 before = glm::normalize(toEye) * (half / 2);
    light_.Add(
        Quad::Around(foot + before + Vector3(0, GroundLevels::Markers, 0), side, -before, tint, {0, 0, 1, 0.5f}));
}

}  // namespace Ordovan::Presentation
