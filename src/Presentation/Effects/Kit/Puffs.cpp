/*
 * Owns one emitter for each kind of puff, at the index of its enum value, and two materials, one
 * for light and one for billows. A burst moves the emitter of its kind to the place, turns and
 * scales it, and emits there at once.
 */
#include "Presentation/Effects/Kit/Puffs.h"

#include "Engine/Scene/Scene.h"
#include "Presentation/Effects/Kit/PuffSettings.h"
#include "Presentation/Effects/Kit/SmokePictures.h"
#include "Presentation/Quality/GraphicsQuality.h"

namespace Ordovan::Presentation {

using namespace Engine;

namespace {

/// How strongly sparks and flashes shine: beyond white, so that they bloom.
constexpr float Shine = 2.6f;

}  // namespace

Puffs::Puffs(Node& node, AssetSet& assets) {
    Surface billows(MaterialRole::Smoke);
    billows.BaseMap = SmokePictures();
    billows.Tiling = Vector2(SmokeSheet);
    Surface light(MaterialRole::Particle);
    light.SetBlend(BlendMode::Additive);
    light.Queue = RenderQueue::Transparent + 50;
    light.BaseColor = {Shine, Shine, Shine};
    smoke_ = assets.Keep("Smoke", billows);
    Material& sparks = assets.Keep("Sparks", light);
    for (std::size_t i = 0; i < emitters_.size(); ++i) {
        const auto kind = static_cast<Puff>(i);
        ParticleSettings settings = SettingsOf(kind);
        // Needed because emitters are shared: otherwise each burst would drag along the puffs of
        // the one before.
        settings.InWorldSpace = true;
        settings.Surface = IsLight(kind) ? sparks : *smoke_;
        settings.Sheet = IsLight(kind) ? 1 : SmokeSheet;
        emitters_[i] = &node.AddChild("Puffs").Add<ParticleEmitter>(std::move(settings));
    }
    // Only after the loop, as it reaches into the emitters of Dust and Gust.
    SetEarth(Color::Hex(0xA9916C));
}

void Puffs::SetEarth(const Color& earth) {
    // In the air it is brighter than where it lay.
    const Between<Color> tint{Mix(earth, {1, 1, 1}, 0.15f).WithAlpha(0.6f),
                              Mix(earth, {1, 1, 1}, 0.4f).WithAlpha(0.45f)};
    // Earth() reads the lower tint of Dust, so it returns the brightened colour, not the one given
    // here.
    Emitter(Puff::Dust).Tint = tint;
    Emitter(Puff::Gust).Tint = tint;
}

void Puffs::Burst(Puff kind, const Vector3& at, int count, float size, const Vector3& way) {
    ParticleEmitter& emitter = Emitter(kind);
    // Looking along `up` has no defined turn, so within about 8 degrees of the vertical another
    // axis is taken. The default way needs this. A way of zero length is not allowed.
    const Vector3 up = std::abs(way.y) > 0.99f * glm::length(way) ? Vector3(0, 0, 1) : Vector3(0, 1, 0);
    emitter.GetNode().SetLocalPose(at, glm::quatLookAtLH(glm::normalize(way), up));
    emitter.GetNode().SetLocalScale(Vector3(size));
    if (CurrentTier(emitter.GetScene()) == RenderQuality::Low) {
        // Rounded up, so that a single puff remains.
        count = (count + 1) / 2;
    }
    // In the thick of a battle nobody misses every second puff.
    if (emitter.LiveCount() > emitter.MaxCount / 4) {
        isOdd_ = !isOdd_;
        // Rounds up and down in turn: of 5 puffs 3 come, then 2; of single ones every second.
        count = (count + (isOdd_ ? 1 : 0)) / 2;
    }
    emitter.Emit(count);
}

float Puffs::ThicknessAt(const Vector3& place) const {
    float sum = 0;
    for (std::size_t i = 0; i < emitters_.size(); ++i) {
        sum += IsLight(static_cast<Puff>(i)) ? 0 : emitters_[i]->ThicknessAt(place);
    }
    // Approaches 1 without passing it: a sum of 1 gives 0.63, a sum of 3 gives 0.95.
    return 1 - std::exp(-sum);
}

int Puffs::LiveCount() const {
    int count = 0;
    for (const ParticleEmitter* emitter : emitters_) {
        count += emitter->LiveCount();
    }
    return count;
}

}  // namespace Ordovan::Presentation
