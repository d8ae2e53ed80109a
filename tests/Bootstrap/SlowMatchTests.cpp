#include <gtest/gtest.h>

#include "Bootstrap/Recruit.h"
#include "Bootstrap/WindowlessGame.h"
#include "Definitions/BuildingDefinitions.h"
#include "Server/RunningServer.h"

namespace Ordovan::Bootstrap {
namespace {

/// A match far away: four pictures a second come, whatever is asked of it, and it waits for nobody.
class SlowMatch final : public Match::PlayedMatch {
public:
    explicit SlowMatch(std::unique_ptr<Match::PlayedMatch> match) : match_(std::move(match)) {
        answers_ = match_->Answered.Subscribe([this](const Match::CommandAnswer& answer) { Answered.Raise(answer); });
        refusals_ = match_->SteeringRefused.Subscribe(
            [this](Match::PossessionRefusal refusal) { SteeringRefused.Raise(refusal); });
    }

    std::shared_ptr<const Match::MapBlueprint> Map() const override { return match_->Map(); }
    std::shared_ptr<const Match::PlayerPicture> Picture() const override { return shown_; }
    void Advance(double seconds) override {
        match_->Advance(seconds);
        age_ += seconds;
        if (age_ >= 0.25 && State == Match::ConnectionState::Connected) {
            age_ = 0;
            shown_ = match_->Picture();
        }
    }
    bool IsOnline() const override { return true; }
    Match::ConnectionState Connection() const override { return State; }
    Match::CommandResult Submit(Match::CommandKind kind, Match::CommandPayload payload) override {
        return match_->Submit(kind, std::move(payload));
    }
    void Forfeit() override { match_->Forfeit(); }
    void BeginSteering(const Match::EntityKey& unit) override { match_->BeginSteering(unit); }
    void EndSteering() override { match_->EndSteering(); }
    void Steer(const Match::PossessionInput& input) override { match_->Steer(input); }
    void UseSteeredAbility() override { match_->UseSteeredAbility(); }

    /// In place of what it would tell; for good, if nothing else comes.
    void Tell(const Match::PlayerPicture& picture) {
        shown_ = std::make_shared<const Match::PlayerPicture>(picture);
        age_ = 0;
    }

    Match::ConnectionState State = Match::ConnectionState::Connected;

private:
    std::unique_ptr<Match::PlayedMatch> match_;
    std::shared_ptr<const Match::PlayerPicture> shown_ = match_->Picture();
    Subscription answers_;
    Subscription refusals_;
    double age_ = 0;
};

class SlowMatchTests : public ::testing::Test {
protected:
    SlowMatchTests() { Play(); }

    void Play() {
        Far = new SlowMatch(Hosting::CreateMatch(
            *Hosting::MatchRequest::TryNormalize(Match::MatchKind::Normal, "temperate", 7, "easy")));
        Game.Game.Play([this] { return std::unique_ptr<Match::PlayedMatch>(Far); });
        Game.Frame();
        Game.WaitForBattle();
        Game.Run(1);
        AwaitPicture();
    }

    /// From here on, nothing new comes for a while.
    void AwaitPicture() {
        const auto before = Far->Picture();
        while (Far->Picture() == before) {
            Game.Frame();
        }
    }
    bool Shows(std::string_view text) {
        return std::ranges::any_of(Game.Ui.Canvases(), [&](const Engine::Canvas* canvas) {
            return canvas->IsSelfActive() && HasText(*canvas, text);
        });
    }

    WindowlessGame Game;
    SlowMatch* Far = nullptr;

private:
    static bool HasText(const Engine::Element& element, std::string_view text) {
        const auto* label = dynamic_cast<const Engine::Label*>(&element);
        return element.IsSelfActive() &&
               ((label && label->GetText().find(text) != std::string::npos) ||
                std::ranges::any_of(element.Children(), [&](const auto& child) { return HasText(*child, text); }));
    }
};

TEST_F(SlowMatchTests, PanelsShowAtOnceWhatThePlayerHasDone) {
    const auto picture = Far->Picture();
    const auto yard = *Game.FindOwn("ConstructionYard");
    const std::string name = UI::NameOf(Faction::Vanguard, "ConstructionYard");
    const std::string soldier = UI::NameOf(Faction::Vanguard, "Minigunner");
    Game.Click(Engine::MouseButton::Left, yard.Position);
    EXPECT_TRUE(Shows("+") || Shows(name)) << "what a building can do";
    Game.Press(Engine::Key::F3);
    EXPECT_TRUE(Shows(soldier)) << "another menu";
    const Input::VisibleEntity* harvester = Game.FindOwn("Harvester");
    ASSERT_TRUE(harvester);
    Game.Fight().Controls.Selection.SelectUnits({harvester->Key}, false);
    Game.Frame();
    EXPECT_TRUE(Shows(UI::NameOf(Faction::Vanguard, "Harvester"))) << "what is selected";
    Game.Fight().Controls.Selection.Clear();
    Game.Frame();
    EXPECT_FALSE(Shows(UI::NameOf(Faction::Vanguard, "Harvester"))) << "and that nothing is";
    EXPECT_EQ(Far->Picture(), picture) << "without any news from the match";
}

TEST_F(SlowMatchTests, ABuildingHoldsItsPlaceUntilItsSiteIsThere) {
    const auto site = FindSite(*Far, "Barracks");
    ASSERT_TRUE(site);
    const auto& barracks = BuildingDefinitions::Get("Barracks");
    const Match::CellRectangle cells{site->X, site->Z, barracks.FootprintX, barracks.FootprintZ};
    const Match::WorldPosition place = cells.Centre(Far->Map()->GridSize());
    Game.Fight().Scene.Camera.SetTarget(place);
    Game.Ui.FindControl("Barracks")->Submit();
    Game.Run(0.5);
    AwaitPicture();
    const auto before = Far->Picture();
    Game.Click(Engine::MouseButton::Left, place);
    const Engine::Node& shape = *Game.Fight().Scene.Cursor.GetNode().FindChild("Site");
    EXPECT_FALSE(Game.Fight().Controls.Tool());
    EXPECT_TRUE(shape.IsActive()) << "ordered";
    ASSERT_EQ(Far->Picture(), before) << "without any news from the match";
    AwaitPicture();
    Game.Frame();
    EXPECT_EQ(Far->Picture()->Buildings->size(), before->Buildings->size() + 1);
    EXPECT_FALSE(shape.IsActive()) << "begun";
}

TEST_F(SlowMatchTests, WhoeverHurriesFromUnitToUnitGetsOneAndKeepsIt) {
    Presentation::FpsCameraRig& rig = Game.Fight().FirstPerson;
    for (int i = 0; i < 60 && !Game.FindOwn("Minigunner"); ++i) {
        Recruit(*Far);
        Game.Run(1);
    }
    const Match::EntityKey soldier = Game.FindOwn("Minigunner")->Key;
    const Match::EntityKey harvester = Game.FindOwn("Harvester")->Key;
    AwaitPicture();
    rig.Enter(soldier);
    Game.Frame();
    rig.Enter(harvester);
    Game.Run(2);
    ASSERT_TRUE(rig.Seat());
    EXPECT_EQ(rig.Seat()->Key(), soldier) << "the first that the match gave";

    for (const Match::EntityKey& next : {soldier, harvester}) {
        Far->State = Match::ConnectionState::Silent;
        rig.Leave();
        Game.Run(0.1);
        rig.Enter(next);
        Far->Tell(*Far->Picture());
        Game.Frame();
        EXPECT_FALSE(rig.Seat()) << "the match still tells of the last time";
        Far->State = Match::ConnectionState::Connected;
        Game.Run(2);
        ASSERT_TRUE(rig.Seat());
        EXPECT_EQ(rig.Seat()->Key(), next);
    }
}

TEST_F(SlowMatchTests, AMatchThatCannotPauseGoesOnBehindTheMenu) {
    Game.Press(Engine::Key::Escape);
    EXPECT_TRUE(Game.Fight().IsMenuOpen());
    EXPECT_FALSE(Shows(UI::Text("gamePaused")));
    EXPECT_FALSE(Shows(UI::Text("training_menu_restart"))) << "others have made it";
    const double before = Game.Picture().ElapsedSeconds;
    Game.Run(2);
    EXPECT_GT(Game.Picture().ElapsedSeconds, before + 1);
}

TEST_F(SlowMatchTests, AMenuTakesTheHandsOfWhomeverSteers) {
    Presentation::FpsCameraRig& rig = Game.Fight().FirstPerson;
    // The game lets go of the pointer at its end.
    const auto isLocked = std::make_shared<bool>(false);
    rig.LockPointer = [isLocked](bool locked) { *isLocked = locked; };
    rig.Enter(Game.FindOwn("Harvester")->Key);
    Game.Run(1.5);
    ASSERT_TRUE(rig.Seat());
    Game.Push(Engine::PadButton::Start);
    Game.Run(1);
    ASSERT_TRUE(Game.Fight().IsMenuOpen());
    EXPECT_TRUE(*isLocked) << "the gamepad needs no pointer, and would lose its place to one";
    const Engine::Vector3 place = rig.Seat()->Place();
    Game.Devices.Gamepad.LeftStick = {0, -1};
    Game.Run(2);
    EXPECT_LT(glm::distance(rig.Seat()->Place(), place), 0.1f) << "the stick walks through the menu";
    Game.Devices.Gamepad.LeftStick = {0, 0};
    Game.Devices.InUse = Engine::Device::Mouse;
    Game.Frame();
    EXPECT_FALSE(*isLocked) << "a mouse has to click there";
    Game.Fight().OpenMenu(false);
    Game.Frame();
    EXPECT_TRUE(*isLocked);
}

TEST_F(SlowMatchTests, WhoeverLeavesIsToldThatTheMatchIsLostOnlyWhenItIs) {
    Match::PlayerPicture picture = *Far->Picture();
    const auto isWarned = [&] {
        Far->Tell(picture);
        Game.Fight().OpenMenu(true);
        Game.Frame();
        Game.Ui.FindControl("hub_leave_match")->Submit();
        const bool warns = Shows(UI::Text("hub_leave_confirm_forfeit"));
        EXPECT_NE(Shows(UI::Text("hub_leave_confirm")), warns);
        Game.Ui.FindControl("training_confirm_no")->Submit();
        Game.Frame();
        return warns;
    };
    EXPECT_FALSE(isWarned()) << "too short to count";
    picture.ElapsedSeconds = 300;
    EXPECT_TRUE(isWarned());

    Match::ViewProjection view = *picture.View;
    auto entities = *view.Entities;
    std::erase_if(entities, [](const auto& entity) { return entity->Key.Kind == Match::EntityKind::Building; });
    view.Entities = std::make_shared<const decltype(entities)>(std::move(entities));
    picture.View = std::make_shared<const Match::ViewProjection>(std::move(view));
    EXPECT_FALSE(isWarned()) << "beaten, they share the result of their team";
}

TEST_F(SlowMatchTests, ThePlayerIsToldOfABrokenConnectionAndSeesWhatComesAfterIt) {
    Far->State = Match::ConnectionState::Reconnecting;
    Game.Frame();
    const std::string notice = UI::Text("connectionReconnecting", {"0:00"});
    EXPECT_TRUE(Shows(notice));
    Game.Run(5);
    Far->State = Match::ConnectionState::Connected;
    Game.Run(0.5);
    EXPECT_FALSE(Shows(notice));
    EXPECT_EQ(Game.Fight().Scene.CurrentView(), Far->Picture()->View);
    Far->State = Match::ConnectionState::Lost;
    Game.Frame();
    EXPECT_TRUE(Shows(UI::Text("connectionLost")));
}

TEST_F(SlowMatchTests, HoweverManyFriendsAreAwayTheCreditsAreInSight) {
    Match::PlayerPicture picture = *Far->Picture();
    std::vector<Match::MatchPlayer> players = *picture.Players;
    std::vector<Match::MissingPlayer> missing;
    for (const char* name : {"Wilhelmina", "Alexandru", "Bartholomew"}) {
        const std::int64_t owner = 9001 + static_cast<std::int64_t>(missing.size());
        players.push_back({.Seat = {.Owner = owner, .Team = 1}, .Name = name});
        missing.push_back({.Owner = owner, .SecondsLeft = 110});
    }
    picture.Players = Share(std::move(players));
    picture.Missing = Share(std::move(missing));
    const auto placeOf = [&](std::string_view canvas) {
        return Game.CanvasOf(canvas).SafeArea().Children().front()->ScreenBounds();
    };
    for (const UiLocale language : {UiLocale::En, UiLocale::Ro}) {
        UI::SetLanguage(language);
        Far->Tell(picture);
        Game.Frame();
        Game.Frame();
        ASSERT_TRUE(Shows("Bartholomew"));
        const Engine::Rectangle notice = placeOf("Connection");
        EXPECT_LE(notice.Y + notice.Height, placeOf("Economy").Y);
    }
    UI::SetLanguage(UiLocale::En);
}

TEST_F(SlowMatchTests, OnANarrowPhoneTheCreditsOfTheRichStayOnTheScreen) {
    Game.Devices.InUse = Engine::Device::Touchscreen;
    Game.Size = {360, 640};
    Game.Run(0.5);
    Far->State = Match::ConnectionState::Silent;
    Match::PlayerPicture picture = *Far->Picture();
    picture.ElapsedSeconds += 5;
    picture.Economy.Credits = 45200;
    picture.Economy.MaxStorage = 61000;
    picture.Economy.Earned += 3600;
    Far->Tell(picture);
    Game.Run(2);
    ASSERT_TRUE(Shows("45,200"));
    const Engine::Rectangle credits = Game.CanvasOf("Economy").SafeArea().Children().front()->ScreenBounds();
    EXPECT_LE(credits.X + credits.Width, 360);
}

TEST_F(SlowMatchTests, WhoeverLeavesAMatchOnAServerReadsInTheLobbyWhereToFindWhatItBrought) {
    Game.Fight().LeaveWanted.Raise();
    Game.Frame();
    EXPECT_TRUE(Shows(UI::Text("lobby_leftOnline")));
    EXPECT_TRUE(Shows(UI::Text("lobby_onlineProfile")));
    Game.Ui.FindControl("hub_blitz")->Submit();
    Game.Frame();
    EXPECT_FALSE(Shows(UI::Text("lobby_leftOnline"))) << "they have gone on";
}

TEST_F(SlowMatchTests, WhoHasLostTheirServerIsLedBackOnceItTellsThatTheMatchIsOn) {
    Server::RunningServer server;
    const Networking::SessionGrant anna = server.Register("anna");
    const Networking::SessionGrant ben = server.Register("ben");
    server.StartMatch("coop", anna, ben);
    const auto room = server.Ask("/v1/matches/room", {}, ben.Access);
    Game.SignIn(server.Address().ToString(), "ben", "secret");
    Play();
    Match::PlayerPicture last = *Far->Picture();
    Match::ViewProjection view = *last.View;
    view.Stamp = Networking::ReadRoom(room.Body.View(), ben.Who.Owner).Match->Stamp;
    last.View = std::make_shared<const Match::ViewProjection>(std::move(view));
    last.Phase = Match::MatchPhase::Ended;
    Far->State = Match::ConnectionState::Reconnecting;
    Far->Tell(last);
    Game.Frame();
    EXPECT_TRUE(Shows(UI::Text("result_away")));
    EXPECT_TRUE(WaitUntil([this] { return Shows(UI::Text("room_state")); }, [this] { Game.Frame(); }));
    EXPECT_FALSE(Game.Game.CurrentBattle()) << "it is for the player to say whether they go on here";
}

TEST_F(SlowMatchTests, NobodyPlacesABuildingThatTheServerWouldNotHearOf) {
    Game.Ui.FindControl("PowerPlant")->Submit();
    Game.Frame();
    EXPECT_TRUE(Game.Fight().Controls.Tool());
    Far->State = Match::ConnectionState::Reconnecting;
    Game.Frame();
    EXPECT_FALSE(Game.Fight().Controls.Tool());
}

}  // namespace
}  // namespace Ordovan::Bootstrap
