/*
 * Lays flat quads on the ground for craters, scorches, burnt land and tracks, and lets them fade
 * with age. Each sort has its own renderer and a list of birth times that runs parallel to the
 * renderer's quads, so both must change together. Stamp and Track build a quad, and Lay adds it
 * or, once the sort is full, writes it over an earlier one. Fade has to be called regularly, as it
 * alone sets alpha by age and empties a sort.
 */
#include "Presentation/Effects/Kit/GroundMarks.h"

#include <algorithm>

#include "Engine/Scene/Scene.h"
#include "Presentation/Effects/Kit/EffectPictures.h"
#include "Presentation/Quality/GraphicsQuality.h"
#include "Presentation/World/Ground/GroundNoise.h"

namespace Ordovan::Presentation {

using namespace Engine;

namespace {

/// How many there are at most, by quality.
constexpr std::size_t MostScars[] = {0, 48, 128};
/// What a strike leaves is seen at any quality.
constexpr float GreatRadius = 16;
// This matters at the lowest quality, where it lifts 0 to 8; the other limits are higher already.
constexpr std::size_t MostGreatScars = 8;
constexpr std::size_t MostTracks[] = {0, 300, 900};
constexpr double SecondsBetweenFades = 0.1;

/// Hard ground takes little of a track.
float SoftnessAt(const Vector3& at) {
    // Between 0.12 and 1, and dependent on the place alone, so Track and Fade get the same value
    // for the same corner.
    return 0.12f + 0.88f * GroundNoise::Smooth(0.3f, 0.68f, GroundNoise::Value(at.x / 5, at.z / 5, 811));
}

}  // namespace

GroundMarks::GroundMarks(Node& node, AssetSet& assets)
    : node_(node),
      scars_{.Shown = node.AddChild("Scars").Add<QuadRenderer>(Handle<Material>()),
             .Seconds = 60,
             .FadeSeconds = 10,
             .Strength = 1},
      burns_{.Shown = node.AddChild("Burns").Add<QuadRenderer>(Handle<Material>()),
             .Seconds = 60,
             .FadeSeconds = 10,
             .Strength = 1},
      tracks_{.Shown = node.AddChild("Tracks").Add<QuadRenderer>(Handle<Material>()),
              .Seconds = 12,
              .FadeSeconds = 4,
              .Strength = 0.45f,
              .IsPatchy = true} {
    // The renderers were made with empty material handles, and get their materials here. Scars and
    // tracks share one, as their pictures lie in the same texture.
    Surface ground(MaterialRole::Decal);
    ground.BaseMap = MarkPictures();
    // In ash, too.
    ground.Queue = RenderQueue::Decal + 1;
    scars_.Shown.Surface = tracks_.Shown.Surface = assets.Keep("Marks", ground);
    Surface burnt(MaterialRole::Decal);
    burnt.BaseMap = CharPicture();
    burnt.DetailMap = AshPicture();
    // The ash repeats 17 times over a burn, which works because its tile joins itself.
    burnt.DetailTiling = Vector2(17);
    burns_.Shown.Surface = assets.Keep("Burnt land", burnt);
}

void GroundMarks::Crater(const Vector3& at, float radius) {
    Stamp(scars_, CraterPicture, at, radius, GroundLevels::Decals);
}

void GroundMarks::Scorch(const Vector3& at, float radius, float level) {
    Stamp(scars_, ScorchPicture, at, radius, level);
}

void GroundMarks::Char(const Vector3& at, float radius) {
    Stamp(burns_, {0, 0, 1, 1}, at, radius, GroundLevels::Decals);
}

void GroundMarks::Stamp(Sort& sort, const Rectangle& picture, const Vector3& at, float radius, float level) {
    // The same place always turns it the same way, and no two lie at quite the same height.
    const float turn = std::fmod(std::abs(at.x * 37.7f + at.z * 17.3f), 360.0f);
    const Quaternion rotation = Rotation({0, turn, 0});
    const Vector3 middle(at.x, level + 0.002f * static_cast<float>(sort.Next % 16), at.z);
    const std::size_t most = MostScars[static_cast<std::size_t>(CurrentTier(node_.GetScene()))];
    Lay(sort, Quad::Around(middle, rotation * Vector3(radius, 0, 0), rotation * Vector3(0, 0, radius), {}, picture),
        radius >= GreatRadius ? std::max(most, MostGreatScars) : most);
}

// The left end of `from` has to be the first corner: Fade works out the softness from that corner
// again.
void GroundMarks::Track(const Axle& from, const Axle& to) {
    Lay(tracks_,
        {{from.Left, to.Left, to.Right, from.Right},
         pressed_.WithAlpha(tracks_.Strength * SoftnessAt(from.Left)),
         TrackPicture},
        MostTracks[static_cast<std::size_t>(CurrentTier(node_.GetScene()))]);
}

void GroundMarks::Lay(Sort& sort, const Quad& quad, std::size_t most) {
    const Vector3 at = (quad.Corners[0] + quad.Corners[2]) * 0.5f;
    // A limit of 0 has to leave here, or an empty sort would reach the remainder below and divide
    // by zero.
    if (most == 0 || (StaysClean && StaysClean(at.x, at.z))) {
        return;
    }
    const double now = node_.GetScene().Time().Now;
    if (sort.Born.size() < most) {
        sort.Born.push_back(now);
        sort.Shown.Add(quad);
        return;
    }
    // Next may stand one past the end after the last round: with 48 marks, 48 becomes 0.
    sort.Next %= sort.Born.size();
    sort.Born[sort.Next] = now;
    sort.Shown.Quads()[sort.Next] = quad;
    ++sort.Next;
}

void GroundMarks::Fade(Sort& sort, double now) {
    std::vector<Quad>& quads = sort.Shown.Quads();
    bool isEmpty = true;
    for (std::size_t i = 0; i < quads.size(); ++i) {
        const float rest = sort.Seconds - static_cast<float>(now - sort.Born[i]);
        // Alpha is worked out afresh each time, not reduced step by step. A scar 55 seconds old
        // has 5 of its 10 fading seconds left and shows at half strength; a track of 10 seconds
        // has 2 of 4, so 0.225 times its softness.
        quads[i].Tint.A = sort.Strength * std::clamp(rest / sort.FadeSeconds, 0.0f, 1.0f) *
                          (sort.IsPatchy ? SoftnessAt(quads[i].Corners[0]) : 1);
        isEmpty = isEmpty && rest <= 0;
    }
    // Marks go only when the whole sort has faded. Until then those that are out stay in place at
    // alpha 0, which keeps quads and birth times paired.
    if (isEmpty) {
        sort.Shown.Clear();
        sort.Born.clear();
    }
}

void GroundMarks::Fade() {
    const double now = node_.GetScene().Time().Now;
    // Fading is slow enough for ten steps a second, which spares going through all quads in each
    // frame.
    if (now >= nextFade_) {
        nextFade_ = now + SecondsBetweenFades;
        Fade(scars_, now);
        Fade(burns_, now);
        Fade(tracks_, now);
    }
}

int GroundMarks::Count() const {
    // Marks that have faded out still count until their sort is emptied.
    return static_cast<int>(scars_.Born.size() + burns_.Born.size() + tracks_.Born.size());
}

}  // namespace Ordovan::Presentation
