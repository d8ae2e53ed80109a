/*
 * Gathers what the effects share and runs whatever lasts longer than a frame. Explode plays a
 * blast's recipe through smoke, lights, pieces and marks, and puts later steps into the list of
 * cues. Cues, fires, waves and melted ground wait in lists with a limit each, and Update works
 * through them once a frame on the scene's clock. It takes the camera's place first, because the
 * tests of what can be seen rely on it until the next frame.
 */
#include "Presentation/Effects/Kit/EffectKit.h"

#include <algorithm>
#include <utility>

#include "Engine/Render/Components/Camera.h"
#include "Engine/Scene/Scene.h"
#include "Presentation/Effects/Kit/EffectPictures.h"
#include "Presentation/World/Ground/GroundLevels.h"

namespace Ordovan::Presentation {

using namespace Engine;

namespace {

/// Whatever a server may send, no more waits than this.
constexpr std::size_t MostCues = 512;
/// Of waves, and of places that glow.
constexpr std::size_t MostOnGround = 64;
constexpr std::size_t MostFires = 64;
/// From farther away nobody sees dust and exhaust.
constexpr float DetailDistance = 190;

constexpr Color Embers = Color::Hex(0xFF6A1C);

}  // namespace

EffectKit::EffectKit(Node& node)
    : Component(node),
      Smoke(node, assets_),
      Guns(node, assets_),
      Lights(node),
      Marks(node, assets_),
      rings_(node.AddChild("Waves").Add<QuadRenderer>(Handle<Material>())),
      cracks_(node.AddChild("Cracks").Add<QuadRenderer>(Handle<Material>())) {
    // Waves get the later queue of the two, one above that of the cracks.
    Surface air(MaterialRole::Particle);
    air.BaseMap = MarkPictures();
    air.Queue = RenderQueue::Decal + 5;
    rings_.Surface = assets_.Keep("Wave", air);
    Surface embers(MaterialRole::Particle);
    embers.SetBlend(BlendMode::Additive);
    embers.BaseMap = EmbersPicture();
    embers.DetailMap = CracksPicture();
    embers.DetailTiling = Vector2(15);
    embers.BaseColor = {2.2f, 2.2f, 2.2f};
    embers.Queue = RenderQueue::Decal + 4;
    cracks_.Surface = assets_.Keep("Cracks", embers);
}

void EffectKit::SetEarth(const Color& earth) {
    Smoke.SetEarth(earth);
    Marks.SetEarth(earth);
}

// Size scales the puffs, their height, the crater, the wave and the shake directly.
void EffectKit::Explode(Blast blast, const Vector3& at, float size, const Vector3& drift) {
    const BlastLook& look = LookOf(blast);
    for (const BlastLook::Step& step : look.Steps) {
        // The step is held by reference, which works because it lies in the constant table. Place
        // and size are copied, as the caller's are gone when a later step runs.
        const auto burst = [this, &step, at, size] {
            Smoke.Burst(step.Kind, at + Vector3(0, step.Height * size, 0), step.Count, step.Size * size);
        };
        if (step.After > 0) {
            After(step.After, burst);
        } else {
            burst();
        }
    }
    if (look.Light.Intensity > 0) {
        // A copy, as the table must stay as it is. Size 4 doubles the range but makes the light
        // four times as strong.
        FlashLights::Flare light = look.Light;
        light.Range *= std::sqrt(size);
        light.Intensity *= size;
        Lights.Flash(at + Vector3(0, 2.5f * size, 0), light);
    }
    if (look.Cinders > 0 && SeesDetail(at, 20)) {
        Pieces.Throw(at, look.Cinders, size, drift);
    }
    // What bursts in the air leaves the ground alone.
    if (at.y < 6) {
        if (look.Crater > 0) {
            Marks.Crater(at, look.Crater * size);
        }
        if (look.Wave > 0) {
            // A fuel blast of size 1.1 sends its ring from 5.28 out to 26.4 units in about 0.37
            // seconds.
            Send({.At = at,
                  .From = 0.2f * look.Wave * size,
                  .To = look.Wave * size,
                  .Seconds = 0.35f * std::sqrt(size)});
        }
    }
    if (look.Shake > 0) {
        Shake(at, look.Shake * size);
    }
}

void EffectKit::Ignite(const Vector3& at, float size, float seconds) {
    // New fires are added at the end, so the first one is the oldest and makes room.
    if (fires_.size() == MostFires) {
        fires_.erase(fires_.begin());
    }
    fires_.push_back({at, size, GetScene().Time().Now, seconds});
}

void EffectKit::FeedFires(double now) {
    // The rhythm isn't asked while nothing burns, so its rounds only count with fires about.
    if (fires_.empty() || !rhythm_.Beats(now)) {
        return;
    }
    // Must come before the loop, which needs some time left in each fire.
    std::erase_if(fires_, [now](const Fire& fire) { return now - fire.Start >= fire.Seconds; });
    for (std::size_t i = 0; i < fires_.size(); ++i) {
        const Fire& fire = fires_[i];
        const float rest = 1 - static_cast<float>(now - fire.Start) / fire.Seconds;
        // A fire shrinks to 0.4 of its size. For the last 40 percent heat is 0 and it only smokes:
        // one of 14 seconds has flames for 8.4. The index shifts the round, so that neighbours
        // don't flare together.
        Burn(fire.At, fire.Size * (0.4f + 0.6f * rest), rest > 0.4f ? rest : 0,
             rhythm_.Round() + static_cast<std::int64_t>(i));
    }
}

void EffectKit::Burn(const Vector3& at, float size, float heat, std::int64_t round) {
    // Small fires have small, close puffs: more of them look like one column.
    Smoke.Burst(Puff::Plume, at + Vector3(0, size, 0), size < 0.5f ? 2 : 1, 0.9f * size);
    if (heat <= 0) {
        return;
    }
    Smoke.Burst(Puff::Blaze, at, 2, size * (0.6f + 0.6f * heat));
    if (round % 5 == 0) {
        Smoke.Burst(Puff::Embers, at, 1, size);
    }
    if (round % 3 == 0 && SeesDetail(at)) {
        // Runs through five steps from 0.7 to 1 in mixed order. In round 3 it is 0.775.
        const float flicker = 0.7f + 0.3f * static_cast<float>(round * 7 % 5) / 4;
        Lights.Flash(at + Vector3(0, 2 * size, 0),
                     {.Range = 18 * size, .Intensity = 26 * size * heat * flicker, .Seconds = 0.9f});
    }
}

void EffectKit::Send(const Wave& wave) {
    // When the list is full the new wave is dropped, and those already running go on.
    if (waves_.size() < MostOnGround) {
        waves_.push_back({wave, GetScene().Time().Now});
    }
}

void EffectKit::Melt(const Vector3& at, float radius, float seconds, const Color& tint) {
    if (melted_.size() < MostOnGround) {
        melted_.push_back({at, radius, seconds, tint, GetScene().Time().Now});
    }
}

// The action runs in a later Update, so it has to own or outlive what it uses. With the list full
// it is dropped and doesn't run.
void EffectKit::After(double seconds, std::function<void()> action) {
    if (cues_.size() < MostCues) {
        cues_.push_back({GetScene().Time().Now + seconds, std::move(action)});
    }
}

bool EffectKit::SeesDetail(const Vector3& at, float radius) const {
    const Vector3 way = at - eye_;
    // The distance along the view. At 100 units ahead a point may lie 85 to the side, and radius
    // widens that for things with some extent.
    const float depth = glm::dot(way, ahead_);
    // A wide cone is near enough to what the picture shows.
    return depth > -radius && depth < DetailDistance && glm::length(way - ahead_ * depth) < 0.85f * depth + radius;
}

// Measures from where the middle of the view meets the ground, not from the eye. An eye 40 high
// that looks down with a slope of 0.8 has that point 50 units ahead.
float EffectKit::DistanceFromView(const Vector3& at) const {
    // Level views reach the ground too far ahead.
    const float ahead = ahead_.y < -0.3f ? eye_.y / -ahead_.y : 30;
    return glm::distance(at, eye_ + ahead_ * ahead);
}

void EffectKit::Update() {
    if (const Camera* camera = Camera::Main(GetScene())) {
        eye_ = camera->GetNode().Position();
        ahead_ = camera->GetNode().Forward();
    }
    const double now = GetScene().Time().Now;
    // Cues go first, so the waves and pieces they start are already shown in this frame.
    RunCues(now);
    FeedFires(now);
    ShowWaves(now);
    ShowMelted(now);
    Pieces.Fly(static_cast<float>(GetScene().Time().Delta));
    Guns.Show();
    Lights.Fade();
    Marks.Fade();
}

void EffectKit::RunCues(double now) {
    if (cues_.empty()) {
        return;
    }
    // A cue may add others, which wait for the next frame.
    const auto waits = std::ranges::stable_partition(cues_, [now](const Cue& cue) { return cue.At <= now; });
    const std::vector<Cue> due(std::make_move_iterator(cues_.begin()), std::make_move_iterator(waits.begin()));
    // The due cues are out of the list before any runs, since an action that calls After may move
    // the list.
    cues_.erase(cues_.begin(), waits.begin());
    for (const Cue& cue : due) {
        cue.Action();
    }
}

void EffectKit::ShowWaves(double now) {
    rings_.Clear();
    std::erase_if(waves_, [&](const RunningWave& wave) { return now - wave.Start >= wave.Of.Seconds; });
    for (const auto& [wave, start] : waves_) {
        const float share = static_cast<float>(now - start) / wave.Seconds;
        // Fast at first, then slower: halfway through its time the ring has covered three quarters
        // of its way.
        const float radius = glm::mix(wave.From, wave.To, 1 - (1 - share) * (1 - share));
        rings_.Add(Quad::Around({wave.At.x, GroundLevels::Markers, wave.At.z}, {radius, 0, 0}, {0, 0, radius},
                                wave.Tint.WithAlpha(wave.Tint.A * (1 - share)), RingPicture));
    }
}

void EffectKit::ShowMelted(double now) {
    cracks_.Clear();
    std::erase_if(melted_, [now](const Melted& melted) { return now - melted.Start >= melted.Seconds; });
    for (const Melted& melted : melted_) {
        // Falls from 1 to 0. The tint reaches the red of embers at 0.875, after an eighth of the
        // time, and from there only fades.
        const float rest = 1 - static_cast<float>(now - melted.Start) / melted.Seconds;
        // Cold spots come and go while it cools.
        const float flicker = 0.9f + 0.1f * static_cast<float>(std::sin(now * 5 + melted.At.x));
        // Whatever melted it, it is red before it is cold.
        const Color tint = Mix(Embers, melted.Tint, std::clamp(8 * rest - 7, 0.0f, 1.0f));
        cracks_.Add(Quad::Around({melted.At.x, GroundLevels::Embers, melted.At.z}, {melted.Radius, 0, 0},
                                 {0, 0, melted.Radius}, tint.WithAlpha(rest * rest * flicker)));
    }
}

}  // namespace Ordovan::Presentation
