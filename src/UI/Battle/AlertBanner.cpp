#include "UI/Battle/AlertBanner.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "Definitions/GameDefinition.h"
#include "UI/Language/Players.h"

namespace Ordovan::UI {

using Engine::Placement;
namespace Anchor = Engine::Anchor;

namespace {

constexpr double GoalSeconds = 9;
constexpr double StormSeconds = 7;
/// Of their pictures, for which the banner grows.
constexpr float YardSize = PicturedAlert - 4;

/// Whose strike it is, nobody tells; but it spares the team that has sent it.
bool IsThreat(const Match::AbilityReadout& strike, const Match::PlayerPicture& picture) {
    const GameDefinition& game = GameDefinition::Default;
    const double radius = strike.Event == Match::StrikeEvent::NukeLaunch ? game.NukeRadius : game.IonRadius;
    return std::ranges::any_of(*picture.View->Entities, [&](const auto& entity) {
        return entity->Team == picture.Player.Team && entity->IsAlive &&
               Match::GroundDistance(entity->Position, strike.Position) <= radius + entity->SelectionRadius;
    });
}

}  // namespace

AlertBanner::AlertBanner(const BattleDesk& desk)
    : desk_(desk),
      canvas_(desk.Look.AddCanvas("Alerts", Layer::Alarms)),
      banner_(desk.Look.AddPanel(canvas_->SafeArea(), Placement::Fill())),
      text_(desk.Look.AddLabel(banner_, Type::Heading)),
      yards_(desk.Look.AddRow(banner_)) {
    banner_.SetLayout(Engine::StackLayout{
        .Direction = Engine::Axis::Horizontal, .Spacing = 10, .Padding = {12, 12, 2, 2}, .Align = Anchor::Center});
    text_.SetAlign(Anchor::Center);
    text_.SetColor(Palette::Bright);
    banner_.OnPointer().Click = [this](const Engine::PointerEvent&) {
        if (place_) {
            desk_.Scene.Camera.SetTarget(*place_);
        }
    };
    banner_.SetActive(false);
    yards_.SetActive(false);
    canvas_->KeepPlaced([this] { Place(); });
    listening_ = desk.Scene.Alerted.Subscribe([this](const Presentation::BaseAlert& alert) { Warn(alert); });
}

void AlertBanner::Present(const Match::PlayerPicture& picture) {
    if (!std::exchange(isGoalTold_, true)) {
        TellOfGoal(picture);
    }
    TellOfStorm(*picture.View);
    TellOfStrikes(picture);
    TellOfQueues(picture);
}

void AlertBanner::TellOfGoal(const Match::PlayerPicture& picture) {
    // Another language makes the panels anew in the middle of a match.
    const bool isNew = picture.View->ServerTime < GoalSeconds;
    if (isNew && Match::IsContest(picture.Kind) && picture.Phase == Match::MatchPhase::Running) {
        Show(Text("goalHint", {YardsOfEnemies(picture)}), desk_.Controls.Selecting.HomePosition(), desk_.Look.Accent,
             GoalSeconds);
        ShowYards(picture);
    }
}

void AlertBanner::TellOfStorm(const Match::ViewProjection& view) {
    const bool isStormy = view.Storm && view.Storm->Active;
    if (std::exchange(isStormy_, isStormy) != isStormy) {
        Show(Text(isStormy ? "stormBegins" : "stormEnds"), std::nullopt,
             isStormy ? Palette::Warning : desk_.Look.Accent, StormSeconds);
    }
}

void AlertBanner::TellOfStrikes(const Match::PlayerPicture& picture) {
    for (const Match::AbilityReadout& strike : *picture.View->AbilityReadouts) {
        const bool isComing = strike.Kind == Match::CommandKind::IonStrike && strike.Owner != picture.Player.Owner &&
                              strike.ImpactAt > picture.View->ServerTime;
        if (isComing && IsThreat(strike, picture)) {
            ShowWayTo(strike.Position, Text("strikeComing"));
        }
    }
}

void AlertBanner::TellOfQueues(const Match::PlayerPicture& picture) {
    const auto stuck = std::ranges::find_if(*picture.Queues, [](const Match::ProductionQueueSnapshot& queue) {
        return !queue.Items.empty() && queue.Items.front().BlockedByCapacity;
    });
    if (stuck == picture.Queues->end()) {
        stuck_.reset();
    } else if (stuck_ != stuck->BuildingKey) {
        stuck_ = stuck->BuildingKey;
        const auto building = picture.View->Find(stuck->BuildingKey);
        Show(Text("noRoomFor", {NameOf(desk_.Look.Side, stuck->Items.front().UnitType)}),
             building ? std::optional(building->Position) : std::nullopt, Palette::Warning);
    }
}

void AlertBanner::Place() {
    Placement place = desk_.LayoutOn(*canvas_).Alert(isBesideMenu_);
    if (yards_.IsSelfActive()) {
        place.Size.y = std::max(place.Size.y, PicturedAlert);
    }
    banner_.SetPlacement(place);
}

void AlertBanner::ShowYards(const Match::PlayerPicture& picture) {
    yards_.SetActive(true);
    Place();
    for (const Faction faction : FactionsOfEnemies(picture)) {
        Engine::Image& yard = yards_.Add<Engine::Image>("Yard", {}, desk_.Look.Icons.For("ConstructionYard", faction),
                                                        Engine::Color{}, Engine::ImageMode::KeepAspect);
        yard.SetPointerTarget(false);
        yard.SetSizeHint({.MinWidth = YardSize, .PreferredWidth = YardSize, .PreferredHeight = YardSize});
    }
    // On a phone, the words take another line before a picture leaves the banner.
    yards_.SetSizeHint({.MinWidth = yards_.PreferredWidth()});
}

void AlertBanner::ShowWayTo(const Match::WorldPosition& place, const std::string& text) {
    // Whoever steers a unit can't look there before they step out.
    Show(desk_.FirstPerson.Seat() ? text : text + " — " + Text(desk_.Look.ForHands("alertJump")), place);
}

void AlertBanner::Warn(const Presentation::BaseAlert& alert) {
    using Victim = Presentation::BaseAlert::Victim;
    std::string warning = Text("baseUnderAttack");
    if (alert.Of == Victim::Harvester) {
        warning =
            Text(desk_.Look.Side == Faction::Syndicate ? "harvesterUnderAttack_syndicate" : "harvesterUnderAttack");
    } else if (alert.Of == Victim::Ally) {
        const std::string name = NameOf(*desk_.Match.Picture(), alert.Owner);
        warning = Text("allyUnderAttack") + (name.empty() ? "" : " (" + name + ")");
    }
    ShowWayTo(alert.Place, warning);
}

void AlertBanner::Show(std::string_view text, const std::optional<Match::WorldPosition>& place, Engine::Color tone,
                       double seconds) {
    text_.SetText(text);
    yards_.DestroyChildren();
    yards_.SetActive(false);
    Place();
    place_ = place;
    banner_.SetPointerTarget(place.has_value());
    tone_ = tone;
    isAlarm_ = tone != desk_.Look.Accent;
    banner_.SetColor(Palette::Glass);
    banner_.SetShape({.Radius = 6, .Line = tone, .Shadow = 10});
    hideAt_ = desk_.Now() + seconds;
    banner_.SetActive(true);
}

void AlertBanner::Update() {
    if (!banner_.IsSelfActive()) {
        return;
    }
    if (std::exchange(isBesideMenu_, desk_.IsMenuOpen()) != isBesideMenu_) {
        Place();
    }
    // Only an alarm may lie over the settings; news waits, also until the battle is shown.
    const bool waits = !isAlarm_ && (desk_.IsMenuOpen() || desk_.Look.Ui.HasModal());
    // A picture that comes late can't be read earlier; the first ones of a battle may take seconds.
    constexpr double MostOfAPicture = 0.5;
    const double passed = desk_.Scene.Camera.GetScene().Time().UnscaledDelta;
    hideAt_ += waits ? passed : std::max(0.0, passed - MostOfAPicture);
    banner_.SetActive(desk_.Now() < hideAt_);
    // A phone has no room for it beside the menu or what is placed, and nobody has for it beside the result.
    const bool isOver = desk_.Match.Picture()->Phase == Match::MatchPhase::Ended;
    const bool hasRoom = !isOver && !desk_.IsFingerPlacing() && !(desk_.Look.Touch && desk_.IsMenuOpen());
    canvas_->SetActive(hasRoom && !waits);
    if (isAlarm_) {
        const double beat = std::sin(desk_.Now() * 6) * 0.2 + 0.2;
        banner_.SetColor(Mix(Palette::Glass, tone_.WithAlpha(0.9f), static_cast<float>(beat)));
    }
}

}  // namespace Ordovan::UI
