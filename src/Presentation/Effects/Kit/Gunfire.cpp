/*
 * Keeps the flames at muzzles and the streaks of shots, and draws them anew as quads in each call
 * of Show. A flash lives on until its end time; a trail serves one Show and must be handed in
 * again before the next. Show also notes the camera's place and axes, which sizing, thinning and
 * turning rely on, so ThinnessAt answers for the eye of the latest Show.
 */
#include "Presentation/Effects/Kit/Gunfire.h"

#include "Engine/Render/Components/Camera.h"
#include "Engine/Scene/Scene.h"
#include "Presentation/Effects/Kit/EffectPictures.h"

namespace Ordovan::Presentation {

using namespace Engine;

namespace {

// Flashes beyond this number are dropped until Show has removed some that are over.
constexpr std::size_t MostMuzzles = 96;
constexpr double FlashSeconds = 0.1;
/// Within this distance from the eye it has its own size; nearer still, what flies is drawn thinner.
constexpr float OwnSizeWithin = 55;
constexpr float ThinWithin = 16;

constexpr Color Flame = Color::Hex(0xFFA848);

}  // namespace

Gunfire::Gunfire(Node& node, AssetSet& assets)
    : node_(node), light_(node.AddChild("Gunfire").Add<QuadRenderer>(Handle<Material>())) {
    Surface bright(MaterialRole::Particle);
    // It covers what is behind it: added to snow, every flame would be white.
    bright.SetBlend(BlendMode::Alpha);
    bright.BaseMap = FirePictures();
    bright.BaseColor = {3.4f, 3.4f, 3.4f};
    bright.Queue = RenderQueue::Transparent + 55;
    light_.Surface = assets.Keep("Gunfire", bright);
}

// The way must not be zero, as it is brought to length 1 here.
void Gunfire::Flash(const Vector3& at, const Vector3& way, float size) {
    if (muzzles_.size() < MostMuzzles) {
        muzzles_.push_back({at, glm::normalize(way), size, node_.GetScene().Time().Now + FlashSeconds});
    }
}

void Gunfire::Trace(const Vector3& at, const Vector3& way, const Tracer& tracer) {
    trails_.push_back({at, glm::normalize(way), tracer});
}

void Gunfire::Show() {
    light_.Clear();
    if (const Camera* camera = Camera::Main(node_.GetScene())) {
        const Node& eye = camera->GetNode();
        eye_ = eye.Position();
        right_ = eye.Right();
        up_ = eye.Up();
    }
    // The eye is noted before this, so that ThinnessAt stays up to date while nothing is drawn.
    if (muzzles_.empty() && trails_.empty()) {
        return;
    }
    const double now = node_.GetScene().Time().Now;
    // Those that are over go first, so the share of life left below is above 0.
    std::erase_if(muzzles_, [now](const Muzzle& muzzle) { return now >= muzzle.End; });
    for (const Muzzle& muzzle : muzzles_) {
        Show(muzzle, static_cast<float>((muzzle.End - now) / FlashSeconds));
    }
    for (const Trail& trail : trails_) {
        Show(trail);
    }
    trails_.clear();
}

// With half its life left a flame has 0.8 of its size and its full colour; it turns clear only in
// the last third.
void Gunfire::Show(const Muzzle& muzzle, float rest) {
    const float size = muzzle.Size * Growth(muzzle.Place) * (0.6f + 0.4f * rest);
    const Color tint = Flame.WithAlpha(std::min(3 * rest, 1.0f));
    const Vector3 ahead = muzzle.Way * (2.2f * size);
    light_.Add(Quad::Around(muzzle.Place + ahead * 0.9f, ahead, Side(muzzle.Place, muzzle.Way) * (0.95f * size), tint,
                            TonguePicture));
    light_.Add(Quad::Around(muzzle.Place, right_ * (1.5f * size), up_ * (1.5f * size), tint, StarPicture));
}

// Near the eye only the width shrinks: at distance 8 a shell is 0.375 wide but still 6.5 long. At
// 110 both double.
void Gunfire::Show(const Trail& trail) {
    const auto& [head, way, look] = trail;
    const float growth = Growth(head) * ThinnessAt(head);
    const Vector3 half = way * (0.5f * look.Length * std::max(growth, 1.0f));
    light_.Add(
        Quad::Around(head - half, half, Side(head, way) * (0.5f * look.Width * growth), look.Tint, StreakPicture));
}

float Gunfire::ThinnessAt(const Vector3& at) const {
    return std::min(glm::distance(at, eye_) / ThinWithin, 1.0f);
}

float Gunfire::Growth(const Vector3& at) const {
    return std::max(glm::distance(at, eye_) / OwnSizeWithin, 1.0f);
}

// Square to the way and to the line of sight, which turns the quad's face to the camera. Looking
// straight along the way leaves no such direction, and the camera's right stands in.
Vector3 Gunfire::Side(const Vector3& at, const Vector3& way) const {
    const Vector3 side = glm::cross(way, eye_ - at);
    const float length = glm::length(side);
    return length > 1e-4f ? side / length : right_;
}

}  // namespace Ordovan::Presentation
