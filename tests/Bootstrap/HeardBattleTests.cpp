#include <gmock/gmock.h>
#include <set>

#include "Engine/Render/Components/Camera.h"
#include "Engine/Scene/Scene.h"
#include "Engine/System/Folders.h"
#include "Hosting/WatchedMatch.h"
#include "Presentation/Sound/Battle/BattleSound.h"

namespace Ordovan::Bootstrap {
namespace {

using Engine::AudioSource;
using Engine::Vector3;
using namespace Match;
using namespace Rules;
using namespace Presentation;

/// A real match between computers; the camera follows the fighting.
TEST(HeardBattleTests, ARealBattleSoundsAsItIsSeen) {
    Hosting::WatchedMatch match("temperate", 9);
    Engine::Scene scene;
    auto& audio = scene.Root().AddChild("Sound").Add<AudioManager>(Engine::AssetFolder());
    Engine::Node& eye = scene.Root().AddChild("Camera");
    eye.Add<Engine::Camera>();
    const auto lookAt = [&](const WorldPosition& place) {
        eye.SetPose({place.X, 60, place.Z}, Engine::Rotation({90, 0, 0}));
    };
    lookAt(match.Map()->BaseSites().front().Position);
    auto& sound = scene.Root().AddChild("Battle").Add<BattleSound>(audio, *match.Map(), match.Picture()->Player);

    std::set<std::string> heard;
    std::set<const AudioSource*> before;
    int shotsElsewhere = 0;
    while (match.Picture()->Phase == MatchPhase::Running && match.Picture()->ElapsedSeconds < 1500) {
        match.Advance(0.1);
        const auto picture = match.Picture();
        sound.Present(*picture);
        std::set<std::pair<float, float>> muzzles;
        for (const ProjectedReadout& event : *picture->View->Readouts) {
            if (event.Kind == CombatReadoutKind::Shot && event.Origin) {
                muzzles.emplace(event.Origin->X, event.Origin->Z);
                lookAt(*event.Origin);
            }
        }
        std::set<const AudioSource*> playing;
        for (const AudioSource* source : scene.Root().FindAll<AudioSource>()) {
            if (!source->IsPlaying() || !source->Clip) {
                continue;
            }
            playing.insert(source);
            const std::string cue = source->Clip->Name().substr(0, source->Clip->Name().rfind('_'));
            heard.insert(cue);
            const Vector3 place = source->GetNode().Position();
            const bool isNew = !before.contains(source);
            shotsElsewhere += isNew && cue == "Cannon" && !muzzles.contains({place.x, place.z});
        }
        before = std::move(playing);
        scene.RunFrame(0.1);
    }
    EXPECT_EQ(shotsElsewhere, 0);
    EXPECT_THAT(heard, testing::IsSupersetOf({"GameStart", "BuildStart", "BuildDone", "UnitReady", "BaseAttacked",
                                              "Night", "Crystals", "Tank", "Bullets", "Cannon", "Explosion"}))
        << "After a change of the rules, this match may go another way: take a seed in which all of it happens.";
    EXPECT_EQ(scene.FaultCount(), 0);
}

}  // namespace
}  // namespace Ordovan::Bootstrap
