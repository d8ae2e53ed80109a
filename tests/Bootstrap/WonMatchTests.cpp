#include "Bootstrap/RealGame.h"

namespace Ordovan::Bootstrap {
namespace {

using Engine::Vector2;
using Match::MatchPhase;
using Match::WorldPosition;

/// Someone who plays a whole match: they build factories, gather tanks, and storm the enemy's base. The match waits
/// for their hands: on a slow machine the opponent would get more time.
class WonMatchTests : public RealGame {
protected:
    void PlayOn(double seconds) {
        application->Scene.Time().Scale = 1;
        Skip(seconds);
        application->Scene.Time().Scale = 0;
    }

    /// Where on the screen something shows; none when a panel or the edge hides it.
    std::optional<Vector2> Seen(const WorldPosition& place) const {
        constexpr float Edge = 20;
        const auto pixel = battle->Scene.Camera.TryWorldToScreen(place);
        const bool isSeen = pixel && pixel->x > Edge && pixel->x < Size.Width - Edge && pixel->y > Edge &&
                            pixel->y < Size.Height - Edge && !application->Ui.IsOverInterface(*pixel);
        return isSeen ? pixel : std::nullopt;
    }

    /// Near the yard, where it can be seen.
    void Build(std::string_view building) {
        Use("key h");
        Use("key F1");
        ClickControl(building);
        ASSERT_TRUE(battle->Controls.Tool()) << building;
        const auto before = Picture().Buildings->size();
        const auto yard = FindBuilding(battle->Match(), "ConstructionYard")->Footprint;
        const auto& definition = BuildingDefinitions::Get(building);
        const auto middleOf = [&](Match::CellCoordinate cell) {
            const Match::CellRectangle cells{cell.X, cell.Z, definition.FootprintX, definition.FootprintZ};
            return cells.Centre(battle->Match().Map()->GridSize());
        };
        Match::PlacementPreview sites(battle->Match().Map());
        const auto site = Match::FindAround({yard.X, yard.Z}, 0, 12, [&](Match::CellCoordinate cell) {
            return sites.Check(Picture(), building, cell) == Match::SafeRefusal::None && Seen(middleOf(cell));
        });
        ASSERT_TRUE(site) << building;
        PointAt(*Seen(middleOf(*site)));
        Use("click 1");
        const auto isDone = [&] {
            const auto& buildings = *Picture().Buildings;
            return buildings.size() > before && std::ranges::all_of(buildings, &Match::BuildingSnapshot::IsBuilt);
        };
        for (int second = 0; second < 60 && !isDone(); ++second) {
            PlayOn(1);
        }
        ASSERT_TRUE(isDone()) << building;
    }

    std::vector<WorldPosition> Tanks() const {
        std::vector<WorldPosition> places;
        for (const auto& entity : *Picture().View->Entities) {
            if (entity->DefinitionId == "MediumTank" && entity->Owner == Picture().Player.Owner && entity->IsAlive) {
                places.push_back(entity->Position);
            }
        }
        return places;
    }

    /// All tanks, by a double click on one.
    void SelectTanks() {
        for (const WorldPosition& place : Tanks()) {
            LookAt(place);
            if (const auto pixel = Seen(place)) {
                PointAt(*pixel);
                Use("click 1");
                Use("click 1");
                // It may stand behind its factory.
                if (!battle->Controls.Selection.SelectedUnits().empty()) {
                    return;
                }
            }
        }
    }

    /// Holds a key until the camera is there.
    template <typename Condition>
    void Pan(const std::string& key, const Condition& isThere) {
        Use("keydown " + key);
        for (int frame = 0; frame < 1000 && !isThere(); ++frame) {
            application->Scene.RunFrame(0.05);
        }
        Use("keyup " + key);
    }
    void LookAt(const WorldPosition& place) {
        const Engine::Vector3& eye = battle->Scene.Camera.GroundTarget();
        const bool isEast = eye.x < place.X;
        Pan(isEast ? "d" : "a", [&] { return isEast ? eye.x > place.X - 5 : eye.x < place.X + 5; });
        const bool isNorth = eye.z < place.Z;
        Pan(isNorth ? "w" : "s", [&] { return isNorth ? eye.z > place.Z - 5 : eye.z < place.Z + 5; });
    }

    void PlayToTheEnd() {
        constexpr std::size_t Wave = 5;
        constexpr double LongestMatch = 30 * 60;
        // Frames take long where no graphics card draws them.
        battle->Controls.Selecting.DoubleClickSeconds = 10;
        application->Scene.Time().Scale = 0;
        Build("PowerPlant");
        Build("WarFactory");
        Build("WarFactory");
        const WorldPosition enemy =
            std::ranges::find(battle->Match().Map()->BaseSites(), 2, &Match::BaseSite::TeamId)->Position;
        while (!HasFailure() && Picture().Phase == MatchPhase::Running && Picture().ElapsedSeconds < LongestMatch) {
            Use("key F4");
            for (int tank = 0; tank < 2; ++tank) {
                ClickControl("MediumTank");
            }
            PlayOn(12);
            // Once it is won, a click would press the buttons of the result.
            if (Picture().Phase == MatchPhase::Running && Tanks().size() >= Wave) {
                SelectTanks();
                LookAt(enemy);
                PointAt(enemy);
                Use("key f");
                Use("click 1");
                PlayOn(25);
                // By now they see it.
                PointAt(enemy);
                Use("click 3");
                PlayOn(15);
            }
        }
    }
};

TEST_F(WonMatchTests, MouseAndKeysAloneLeadToVictory) {
    Play("easy");
    PlayToTheEnd();
    ASSERT_TRUE(Picture().Verdict);
    EXPECT_EQ(Picture().Verdict->Outcome, Match::MatchOutcome::Victory);
    application->RunFrame();
    EXPECT_GT(Platform::LocalStore(folder.Path()).Progress().TotalXp, 0) << "also for those who close the game now";

    ClickControl("hub_return");
    WaitUntil([&] { return game->CurrentBattle() == nullptr; });
    EXPECT_EQ(application->Scene.FaultCount(), 0);
}

}  // namespace
}  // namespace Ordovan::Bootstrap
