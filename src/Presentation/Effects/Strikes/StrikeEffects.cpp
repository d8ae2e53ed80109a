/*
 * Turns the strikes that a match reports into light, smoke, marks and flying models. Present picks
 * a show for each strike that it accepts. The show plays its first moments at once, hands later
 * ones to the kit as small functions with a delay, and gives moving models to Send; Update then
 * flies these from their start to their end. Delays count in scene time from the call of Present,
 * so a show that leads up to an impact is given the seconds left until then. Present and Update
 * share a short list of times that limits how many strikes are shown close together.
 */
#include "Presentation/Effects/Strikes/StrikeEffects.h"

#include <algorithm>

#include "Content/ModelLibrary.h"
#include "Definitions/GameDefinition.h"
#include "Engine/Scene/Scene.h"
#include "Presentation/Effects/Kit/EffectKit.h"
#include "Presentation/Effects/Strikes/Afterimage.h"
#include "Presentation/Effects/Strikes/MushroomCloud.h"
#include "Presentation/Effects/Strikes/SkyBeams.h"
#include "Presentation/Units/FactionModel.h"

namespace Ordovan::Presentation {

using namespace Engine;

namespace {

/// As many as all players of a match together could ask for within these seconds.
constexpr std::size_t MostStrikes = 16;
// After so long Update forgets a strike, which makes room for another under MostStrikes.
constexpr double StrikeSeconds = 5;

constexpr Color IonBlue = Color::Hex(0x58C8FF);
constexpr Color IonWhite = Color::Hex(0xE6FBFF);
constexpr Color IonMelt = Color::Hex(0x8FB8FF);
constexpr Color NukeFire = Color::Hex(0xFFA040);

// The missile's way up and down.
constexpr double ClimbSeconds = 2.2;
constexpr double DropSeconds = 1.7;
constexpr float MissileHeight = 240;
// This comes on top of the 12 above the ground where the fall ends, so the fall begins at 182.
constexpr float DropHeight = 170;
constexpr float SiloFloor = 3.9f;
/// Between what it leaves in the air, however often it is drawn.
constexpr float SecondsBetweenPuffs = 1.0f / 60;

constexpr float PlaneHeight = 46;
constexpr float PlaneWay = 420;
constexpr double PlaneSeconds = 4.4;
// The first soldier leaps 0.08 seconds later, at 0.38; by the curve in FlyPast, the first plane is
// overhead at about 0.36.
constexpr double OverheadSeconds = 0.3;

// Zero degrees points along +Z, just as for the Angle of a beam, so a place found here matches the
// one where SkyBeams draws a ray.
Vector3 OnRing(const Vector3& middle, float degrees, float radius) {
    return middle + Rotation({0, degrees, 0}) * Vector3(0, 0, radius);
}

}  // namespace

StrikeEffects::StrikeEffects(Node& node, EffectKit& kit, RenderSettings& settings)
    : Component(node),
      kit_(kit),
      eye_(node.AddChild("Eye").Add<Afterimage>(settings)),
      beams_(node.AddChild("Beams").Add<SkyBeams>()),
      clouds_(node.AddChild("Clouds").Add<MushroomCloud>(kit.Smoke.Billows())) {}

// A strike without a finite place, or one that comes while MostStrikes are still counted, is
// passed over and not kept for later.
void StrikeEffects::Present(const Match::ViewProjection& view) {
    for (const Match::AbilityReadout& strike : *view.AbilityReadouts) {
        if (!strike.Position.IsFinite() || shownAt_.size() == MostStrikes) {
            continue;
        }
        shownAt_.push_back(GetScene().Time().Now);
        const Vector3 at(strike.Position.X, 0, strike.Position.Z);
        // Only the difference of the two times is used, as the shows count in scene time: an
        // impact at 105 seen at 103 leaves 2 seconds. An impact already past gives 0, so the shows
        // must cope with having no time left.
        const double seconds = std::clamp(strike.ImpactAt - view.ServerTime, 0.0, 20.0);
        switch (strike.Event) {
            case Match::StrikeEvent::IonBeacon:
                AimIonCannon(at, seconds);
                break;
            case Match::StrikeEvent::IonStrike:
                FireIonCannon(at);
                break;
            case Match::StrikeEvent::NukeLaunch:
                // Without a finite origin the climb is left out, but the fall onto the target is
                // still shown.
                if (strike.LaunchOrigin && strike.LaunchOrigin->IsFinite()) {
                    LaunchMissile({strike.LaunchOrigin->X, 0, strike.LaunchOrigin->Z});
                }
                DropMissile(at, seconds);
                break;
            case Match::StrikeEvent::Nuke:
                Detonate(at);
                break;
            case Match::StrikeEvent::AirdropDrop:
                DropSoldiers(at, seconds, strike.Faction);
                break;
            case Match::StrikeEvent::AirdropLanded:
                break;
        }
    }
}

void StrikeEffects::AimIonCannon(const Vector3& at, double seconds) {
    constexpr int Rays = 7;
    const double now = GetScene().Time().Now;
    // They come down one after the other, circle the target and close in on it.
    for (int ray = 0; ray < Rays; ++ray) {
        // The starts are spread over the first 0.4 of the time: with 7 seconds left, the rays come
        // at 0, 0.4, 0.8 and so on up to 2.4. They all end together at the impact.
        const double after = 0.4 * seconds * ray / Rays;
        const float angle = 360.0f * static_cast<float>(ray) / Rays;
        beams_.Add({.Foot = at,
                    .Start = now + after,
                    .End = now + seconds,
                    .FromWidth = 0.8f,
                    .ToWidth = 2.6f,
                    .FromTint = IonBlue.WithAlpha(0.35f),
                    .ToTint = IonWhite,
                    .Orbit = 26,
                    .Angle = angle});
        // The same angle and radius as the beam's own, so the sparks fly where the ray first
        // touches the ground, before it begins to circle.
        kit_.After(after, [this, at, angle] {
            const Vector3 foot = OnRing(at, angle, 26);
            kit_.Smoke.Burst(Puff::Welding, foot, 14, 1.6f);
            kit_.Lights.Flash(foot + Vector3(0, 3, 0),
                              {.Tint = IonBlue, .Range = 24, .Intensity = 90, .Seconds = 0.5f});
        });
    }
    // With no time left the loop doesn't run, so the division by seconds below is never by zero.
    // The rings shrink onto the target, and their flashes grow from 60 toward 300 as the strike
    // comes near.
    for (double after = 0; after < seconds; after += 0.2) {
        kit_.After(after, [this, at, share = static_cast<float>(after / seconds)] {
            kit_.Send({.At = at, .From = 44, .To = 4, .Seconds = 0.45f, .Tint = IonBlue.WithAlpha(0.5f)});
            kit_.Lights.Flash(at + Vector3(0, 8, 0),
                              {.Tint = IonBlue, .Range = 46, .Intensity = 60 + 240 * share, .Seconds = 0.4f});
        });
    }
}

void StrikeEffects::FireIonCannon(const Vector3& at) {
    const double now = GetScene().Time().Now;
    beams_.Add({.Foot = at,
                .Start = now,
                .End = now + 1.5,
                .FromWidth = 46,
                .ToWidth = 24,
                .FromTint = IonBlue,
                .ToTint = IonBlue.WithAlpha(0)});
    // The white core is narrower than the blue column and outlasts it by 0.4 seconds.
    beams_.Add({.Foot = at,
                .Start = now,
                .End = now + 1.9,
                .FromWidth = 18,
                .ToWidth = 8,
                .FromTint = IonWhite,
                .ToTint = IonBlue.WithAlpha(0)});
    eye_.Dazzle(1.1f);
    kit_.Explode(Blast::Fuel, at + Vector3(0, 1, 0), 1.3f);
    kit_.Explode(Blast::Crystal, at + Vector3(0, 1, 0), 1.6f);
    kit_.Marks.Char(at, 34);
    Fell(at, 36);
    kit_.Lights.Flash(at + Vector3(0, 16, 0), {.Tint = IonBlue, .Range = 150, .Intensity = 3200, .Seconds = 1.6f});
    for (int ring = 0; ring < 3; ++ring) {
        kit_.After(0.16 * ring, [this, at] {
            kit_.Send({.At = at, .From = 8, .To = 74, .Seconds = 1.1f, .Tint = IonBlue.WithAlpha(0.8f)});
        });
    }
    // Earth is thrown up, farther and farther out.
    for (int ring = 1; ring <= 4; ++ring) {
        kit_.After(0.07 * ring, [this, at, ring] {
            // Farther rings get more places, 9, 13, 17 and 21, since they are longer. The extra 31
            // degrees for each ring keep the places from lining up in spokes.
            const int places = 5 + 4 * ring;
            for (int i = 0; i < places; ++i) {
                const float angle = 360.0f * static_cast<float>(i) / static_cast<float>(places) + 31.0f * ring;
                const Vector3 place = OnRing(at, angle, 8.5f * static_cast<float>(ring)) + Vector3(0, 0.6f, 0);
                // The ring is never 0, so there is always a direction to normalize. The added
                // height throws the earth up more steeply than outward.
                const Vector3 outward = glm::normalize(place - at) + Vector3(0, 1.5f, 0);
                kit_.Smoke.Burst(Puff::Dust, place, 4, 3.6f, outward);
                kit_.Smoke.Burst(Puff::Debris, place, 2, 1.2f, outward);
                kit_.Smoke.Burst(Puff::Welding, place, 5, 2.4f);
            }
        });
    }
    kit_.Smoke.Burst(Puff::Fire, at + Vector3(0, 2, 0), 34, 3.4f);
    kit_.Melt(at, 34, 16, IonMelt);
    // Steps of 137 degrees with a growing radius make a spiral: the first fire burns in the
    // middle, the last one 16 away, and no two lie in the same direction.
    for (int fire = 0; fire < 5; ++fire) {
        kit_.Ignite(OnRing(at, 137.0f * static_cast<float>(fire), 4.0f * static_cast<float>(fire)), 1.4f,
                    12 + 3.0f * static_cast<float>(fire % 3));
    }
    kit_.Shake(at, 0.8f);
}

void StrikeEffects::LaunchMissile(const Vector3& from) {
    const Vector3 silo = from + Vector3(0, SiloFloor, 1.5f);
    kit_.Smoke.Burst(Puff::Cloud, silo, 26, 2);
    kit_.Smoke.Burst(Puff::Gust, silo, 40, 3);
    kit_.Lights.Flash(silo + Vector3(0, 6, 0), {.Tint = NukeFire, .Range = 70, .Intensity = 700, .Seconds = 1.8f});
    // The power makes it leave slowly and gather speed: at half time it has climbed only about 45
    // of its 240. It takes the silo by value, because it is still called after this method has
    // returned.
    const auto placeAt = [silo](float share) { return silo + Vector3(0, MissileHeight * std::pow(share, 2.4f), 0); };
    Send("Missile", 0, ClimbSeconds, [this, placeAt, puffed = 0.0f](Node& model, float share) mutable {
        model.SetLocalPosition(placeAt(share));
        kit_.Guns.Trace(placeAt(share), Vector3(0, 1, 0), {26, 5, NukeFire});
        // puffed is the share of the way that already has its smoke, and it is kept from frame to
        // frame inside the function. After a long frame the loop catches up, each puff at the
        // place where the missile was then, so the trail has no gaps and is equally dense at any
        // frame rate.
        for (; puffed <= share; puffed += SecondsBetweenPuffs / static_cast<float>(ClimbSeconds)) {
            kit_.Smoke.Burst(Puff::Flame, placeAt(puffed), 5, 2.4f, Vector3(0, -1, 0));
            kit_.Smoke.Burst(Puff::Cloud, placeAt(puffed) - Vector3(0, 6, 0), 2, 1.1f);
        }
    });
    kit_.Shake(from, 0.35f);
}

void StrikeEffects::DropMissile(const Vector3& at, double seconds) {
    for (double after = 0; after < seconds; after += 0.5) {
        kit_.After(after, [this, at] {
            kit_.Send({.At = at, .From = 64, .To = 10, .Seconds = 0.9f, .Tint = Color::Hex(0xFF3A1E, 0.75f)});
            kit_.Lights.Flash(at + Vector3(0, 7, 0),
                              {.Tint = Color::Hex(0xFF3A1E), .Range = 40, .Intensity = 160, .Seconds = 0.45f});
        });
    }
    // The fall ends at the impact. With 5 seconds left it starts after 3.3; with only 1 left it
    // starts at once and takes that one second for the whole way. With none left there is nothing
    // to fly, and the step below would divide by zero.
    const double falls = std::min(DropSeconds, seconds);
    if (falls <= 0) {
        return;
    }
    const auto tailAt = [at](float share) { return at + Vector3(0, 12 + DropHeight * (1 - share), 0); };
    // The time of the fall varies, so the step is worked out from it: that keeps the puffs a
    // sixtieth of a second apart in a shortened fall too.
    const float step = SecondsBetweenPuffs / static_cast<float>(falls);
    Send("Missile", seconds - falls, falls, [this, tailAt, step, puffed = 0.0f](Node& model, float share) mutable {
        // The half turn about X points the nose at the ground.
        model.SetLocalPose(tailAt(share), Rotation({180, 0, 0}));
        kit_.Guns.Trace(tailAt(share), Vector3(0, -1, 0), {70, 5, NukeFire});
        for (; puffed <= share; puffed += step) {
            kit_.Smoke.Burst(Puff::Flame, tailAt(puffed), 3, 1.6f);
            // It burns out before the blast gets there: smoke would stand in the ball of fire.
            kit_.Smoke.Burst(Puff::Trail, tailAt(puffed) + Vector3(0, 4, 0), 2, 0.9f);
        }
    });
}

void StrikeEffects::Detonate(const Vector3& at) {
    // Ignored while an earlier flash still lasts, whereas the red light starts anew with each
    // blast.
    eye_.Dazzle(8);
    eye_.Redden(7);
    clouds_.Rise(at, kit_.Smoke.Earth());
    // When the eye sees again, the land is burnt.
    kit_.After(Afterimage::WhiteSeconds, [this, at] {
        kit_.Marks.Char(at, 58);
        Fell(at, 82);
        kit_.Marks.Crater(at, 17);
        kit_.Melt(at, 46, 26, Color::Hex(0xFF6A1C));
    });
    kit_.Lights.Flash(at + Vector3(0, 30, 0),
                      {.Tint = Color::Hex(0xFFDCB0), .Range = 260, .Intensity = 12000, .Seconds = 2.6f});
    kit_.Smoke.Burst(Puff::Debris, at, 70, 3);
    kit_.Smoke.Burst(Puff::Sparks, at + Vector3(0, 3, 0), 120, 4);
    kit_.Send({.At = at, .From = 12, .To = 150, .Seconds = 1.1f, .Tint = Color::Hex(0xFFF0D8, 0.9f)});
    // The cloud glows from within, weaker and weaker.
    for (int pulse = 0; pulse < 14; ++pulse) {
        // Here rest falls from 1 toward 0, and the light climbs as it fades: the first pulse
        // stands at 20 with 2600, the one halfway at 33 with 650. Each lasts 0.9 seconds but the
        // next comes after 0.4, so they overlap and the glow doesn't blink.
        kit_.After(0.3 + 0.4 * pulse, [this, at, rest = 1 - static_cast<float>(pulse) / 14] {
            kit_.Lights.Flash(at + Vector3(0, 46 - 26 * rest, 0),
                              {.Tint = NukeFire, .Range = 90, .Intensity = 2600 * rest * rest, .Seconds = 0.9f});
        });
    }
    for (int i = 0; i < 5; ++i) {
        // The first shake is the blast itself; the weaker ones let it roll on for 1.4 seconds.
        kit_.After(0.35 * i, [this, at, i] { kit_.Shake(at, i == 0 ? 1.0f : 0.45f); });
    }
    kit_.After(2, [this, at] {
        for (int fire = 0; fire < 12; ++fire) {
            const auto number = static_cast<float>(fire);
            // The same spiral as under the ion cannon, but wider: from 6 out to 55.5.
            kit_.Ignite(OnRing(at, 137 * number, 6 + 4.5f * number), 1.7f, 16 + 5 * static_cast<float>(fire % 4));
        }
    });
    // Glowing ash sinks over the land.
    for (int fall = 0; fall < 24; ++fall) {
        // One fall every half second, from 3 to 14.5 seconds after the blast, each farther out
        // than the one before.
        kit_.After(3 + 0.5 * fall, [this, at, fall] {
            const Vector3 above = OnRing(at, 137.0f * static_cast<float>(fall), 9 + 2.2f * static_cast<float>(fall));
            kit_.Smoke.Burst(Puff::Embers, above + Vector3(0, 26, 0), 5, 2.6f, Vector3(0, -1, 0));
        });
    }
}

void StrikeEffects::DropSoldiers(const Vector3& at, double seconds, Faction faction) {
    constexpr Color Silk = Color::Hex(0x7C8268);
    const GameDefinition& game = GameDefinition::Default;
    const Vector3 overhead = at + Vector3(0, PlaneHeight, 0);
    FlyPast(overhead);
    // A flare shows them the place.
    for (double after = 0; after < seconds; after += 0.12) {
        kit_.After(after, [this, at] {
            kit_.Smoke.Burst(Puff::Sparks, at + Vector3(0, 0.5f, 0), 4, 0.5f);
            kit_.Lights.Flash(at + Vector3(0, 3, 0),
                              {.Tint = Color::Hex(0xFF5A3C), .Range = 26, .Intensity = 90, .Seconds = 0.25f});
        });
    }
    for (int soldier = 1; soldier <= game.AirdropCount; ++soldier) {
        // The soldiers land evenly spaced on a circle around the target. The angle also shifts the
        // phase of the swing below, so that they don't all sway in step.
        const float angle = 360.0f * static_cast<float>(soldier) / static_cast<float>(game.AirdropCount);
        const Vector3 ground = at + Vector3(std::cos(glm::radians(angle)), 0, std::sin(glm::radians(angle))) *
                                        static_cast<float>(game.AirdropRadius);
        const double after = OverheadSeconds + 0.08 * soldier;
        // Whoever leaps later falls faster, so that all land at the impact: with 3 seconds left,
        // the fifth leaps at 0.7 and takes 2.3. When hardly any time is left, the fall still lasts
        // 0.3 seconds and ends after the impact.
        Node& chute = Send("Parachute", after, std::max(seconds - after, 0.3), [=](Node& model, float share) {
            // The root in the mix below spreads them early while they sink steadily: after a
            // quarter of the time they are halfway out, but only a quarter of the way down.
            const float swing = 9 * std::sin(share * 7 + angle);
            model.SetLocalPose(glm::mix(overhead, ground, Vector3(std::sqrt(share), share, std::sqrt(share))),
                               Rotation({swing, angle, 0.6f * swing}));
            // The chute opens from a fifth of its size and is full after a little more than a
            // quarter of the fall.
            model.SetLocalScale(Vector3(std::min(0.2f + 3 * share, 1.0f)));
        });
        // The soldier hangs below the chute's node, and so moves, swings and appears together with
        // it.
        FindModel(game.AirdropUnit, faction)->Place(chute);
        Content::PaintTeam(chute, Silk);
        kit_.After(seconds, [this, ground] { kit_.Smoke.Burst(Puff::Gust, ground + Vector3(0, 0.4f, 0), 10, 0.8f); });
        // The silk sinks down behind them.
        Node& fallen = Send("Parachute", seconds, 2.2, [ground, angle](Node& model, float share) {
            const float rest = std::max(1 - 1.4f * share, 0.05f);
            model.SetLocalPose(ground + Vector3(0, -6.2f * (1 - rest), 0), Rotation({0, angle, 25 * share}));
            // The height stays whole up to 0.75 of the time, where 4 * (1 - share) is just 1, and
            // then shrinks to nothing without a jump.
            model.SetLocalScale({1.1f, share < 0.75f ? 1.0f : 4 * (1 - share), 1.1f});
        });
        Content::PaintTeam(fallen, Silk);
    }
}

void StrikeEffects::FlyPast(const Vector3& overhead) {
    struct Plane {
        std::string_view Model;
        /// Aside, above and behind the first.
        Vector3 Place;
        float Size;
    };
    constexpr Plane Wing[] = {
        {"Bomber", {0, 0, 0}, 1.7f}, {"Fighter", {17, 4, 15}, 1.1f}, {"Fighter", {-17, 2, 19}, 1.1f}};
    // East of 300 they fly toward +X, elsewhere toward -X.
    const float side = overhead.x > 300 ? 1.0f : -1.0f;
    const Vector3 way(side * PlaneWay, 0, 0.35f * PlaneWay);
    // With the added half turn, the model's -Z points along the way. What has a positive Z
    // therefore lies behind: the fighters' places in the wing, and the engines at 5.
    const Quaternion heading = Rotation({0, glm::degrees(std::atan2(way.x, way.z)) + 180, 0});
    for (const Plane& plane : Wing) {
        const Vector3 place = overhead + heading * plane.Place;
        // The exponential term sets the start 0.3 of the way back and dies out quickly. The plane
        // is at its place over the target after about 0.08 of the time, and from then on flies at
        // a nearly even speed.
        Node& body = Send(plane.Model, 0, PlaneSeconds, [=, this](Node& model, float share) {
            // It comes in fast from beyond the picture, and is overhead when they leap.
            model.SetLocalPosition(place + way * (share - 0.3f * std::exp(-16 * share)));
            for (const float engine : {-1.2f, 1.2f}) {
                kit_.Guns.Trace(model.ToWorld({engine, 0, 5}), way, Gunfire::Burner);
            }
        });
        // Set once, since the flight changes only the position.
        body.SetLocalRotation(heading);
        body.SetLocalScale(Vector3(plane.Size));
        Content::PaintTeam(body, Color::Hex(0x7C8268));
    }
}

// Places a model under this node and books its flight: `move` gets the node and the share of
// `seconds` that has passed. The node is returned so that the caller can turn, paint or fill it
// before it is seen.
Node& StrikeEffects::Send(std::string_view model, double after, double seconds,
                          std::function<void(Node&, float)> move) {
    const double now = GetScene().Time().Now;
    Node& node = Content::FindModel(model)->Place(GetNode());
    // Hidden until FlyBodies reaches its start; otherwise it would stand unmoved at the place
    // where it was made.
    node.SetActive(false);
    bodies_.push_back({node, now + after, now + after + seconds, std::move(move)});
    return node;
}

void StrikeEffects::Update() {
    const double now = GetScene().Time().Now;
    // Times are added in the order in which they come, so the oldest is in front and the loop can
    // stop at the first that is recent enough.
    while (!shownAt_.empty() && now - shownAt_.front() > StrikeSeconds) {
        shownAt_.pop_front();
    }
    FlyBodies(now);
}

// The end is tested before the start, so the share runs from 0 to just below 1, and a body without
// any duration is removed before it could divide by zero. After a long frame a flight may be cut
// off short of its last pose.
void StrikeEffects::FlyBodies(double now) {
    for (Body& body : bodies_) {
        if (now >= body.End) {
            body.Model->Destroy();
        } else if (now >= body.Start) {
            body.Model->SetActive(true);
            body.Move(*body.Model, static_cast<float>((now - body.Start) / (body.End - body.Start)));
        }
    }
    // Bodies go when their handle has become empty, not by their time.
    std::erase_if(bodies_, [](const Body& body) { return !body.Model; });
}

}  // namespace Ordovan::Presentation
