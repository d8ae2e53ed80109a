#include "UI/Battle/AlertBanner.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "Base/Text.h"
#include "UI/Language/Players.h"

namespace Ordovan::UI {

using Engine::Placement;
namespace Anchor = Engine::Anchor;

namespace {

constexpr double GoalSeconds = 9;
/// Blows that come sooner after each other belong together.
constexpr double OneFight = 12;
/// Of their pictures, for which the banner grows.
constexpr float YardSize = PicturedAlert - 4;

}  // namespace

AlertBanner::AlertBanner(const BattleDesk& desk)
    : desk_(desk),
      canvas_(desk.Look.AddCanvas("Alerts", Layer::Alarms)),
      banner_(desk.Look.AddPanel(canvas_->SafeArea(), Placement::Fill())),
      text_(desk.Look.AddLabel(banner_, Type::Heading)),
      yards_(desk.Look.AddRow(banner_)),
      news_(desk) {
    banner_.SetLayout(Engine::StackLayout{
        .Direction = Engine::Axis::Horizontal, .Spacing = 10, .Padding = {12, 12, 2, 2}, .Align = Anchor::Center});
    text_.SetAlign(Anchor::Center);
    text_.SetColor(Palette::Bright);
    banner_.OnPointer().Click = [this](const Engine::PointerEvent&) {
        if (place_) {
            desk_.Scene.Camera.SetTarget(*place_);
            hideAt_ = desk_.Now();
        }
    };
    banner_.SetActive(false);
    yards_.SetActive(false);
    canvas_->KeepPlaced([this] { Place(); });
    listening_ = desk.Scene.Alerted.Subscribe([this](const Presentation::BaseAlert& alert) { Warn(alert); });
}

void AlertBanner::Present(const Match::PlayerPicture& picture) {
    if (!isGoalTold_) {
        isGoalTold_ = true;
        // Another language makes the panels anew in the middle of a match.
        const bool isNew = picture.View->ServerTime < GoalSeconds;
        if (isNew && Match::IsContest(picture.Kind) && picture.Phase == Match::MatchPhase::Running) {
            Show(Text("goalHint", {YardsOfEnemies(picture)}), desk_.Controls.Selecting.HomePosition(),
                 desk_.Look.Accent, GoalSeconds);
            ShowYards(picture);
        }
    }
    for (const BattleNews::Item& item : news_.Read(picture)) {
        if (item.IsUrgent) {
            ShowWayTo(*item.Place, item.Text);
        } else {
            Show(item.Text, item.Place, item.Tone, item.Seconds);
        }
    }
}

std::optional<std::string> AlertBanner::CountLosses(const Presentation::BaseAlert& alert) {
    if (IsInView(alert.Place)) {
        return std::nullopt;
    }
    losses_ = alert.Count + (desk_.Now() < lostAt_ + OneFight ? losses_ : 0);
    lostAt_ = desk_.Now();
    return Text("unitsLost", {ToText(losses_)});
}

bool AlertBanner::IsInView(const Match::WorldPosition& place) const {
    const auto pixel = desk_.Scene.Camera.TryWorldToScreen(place);
    const Engine::Vector2 screen = desk_.Look.Ui.ScreenSize();
    // Behind the minimap or the menus, an army would fall unseen.
    return pixel && Engine::Rectangle{0, 0, screen.x, screen.y}.Contains(*pixel) &&
           std::ranges::all_of(desk_.Look.Ui.HitsAt(*pixel),
                               [this](const Engine::Element* panel) { return panel->IsWithin(banner_); });
}

void AlertBanner::Place() {
    Engine::Placement place = desk_.LayoutOn(*canvas_).Alert(isBesideMenu_);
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
    const bool isThere = IsInView(place);
    // Whoever steers a unit can't look there before they step out.
    const bool canGo = !isThere && !desk_.FirstPerson.Seat();
    Show(canGo ? text + " — " + Text(desk_.Look.ForHands("alertJump")) : text, place);
    isElsewhere_ = !isThere;
}

void AlertBanner::Warn(const Presentation::BaseAlert& alert) {
    using Victim = Presentation::BaseAlert::Victim;
    if (alert.Of != Victim::Army && alert.Of != Victim::Taken) {
        const bool isKnown = desk_.Now() < std::exchange(fightEndsAt_, desk_.Now() + OneFight);
        if (isKnown && IsInView(alert.Place)) {
            // Told of each blow, the banner would cover the fight from its beginning to its end.
            return;
        }
    }
    // A harvester that is hit as well must not hide that the base falls, nor a shot that somebody has a building of it.
    const int weight = alert.Of == Victim::Taken ? 2 : alert.Of == Victim::Base ? 1 : 0;
    if (weight < weight_ && desk_.Now() < hideAt_) {
        return;
    }
    if (const auto warning = Describe(alert)) {
        ShowWayTo(alert.Place, *warning);
        weight_ = weight;
    }
}

std::optional<std::string> AlertBanner::Describe(const Presentation::BaseAlert& alert) {
    using Victim = Presentation::BaseAlert::Victim;
    switch (alert.Of) {
        case Victim::Base:
            return Text("baseUnderAttack");
        case Victim::Harvester:
            return Text(desk_.Look.Side == Faction::Syndicate ? "harvesterUnderAttack_syndicate"
                                                              : "harvesterUnderAttack");
        case Victim::Ally: {
            const std::string name = NameOf(*desk_.Match.Picture(), alert.Owner);
            return Text("allyUnderAttack") + (name.empty() ? "" : " (" + name + ")");
        }
        case Victim::Taken:
            return Text("buildingTaken");
        case Victim::Army:
            return CountLosses(alert);
    }
    return std::nullopt;
}

void AlertBanner::Show(std::string_view text, const std::optional<Match::WorldPosition>& place, Engine::Color tone,
                       double seconds) {
    text_.SetText(text);
    yards_.DestroyChildren();
    yards_.SetActive(false);
    Place();
    place_ = place;
    isElsewhere_ = false;
    weight_ = 0;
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
    if (isElsewhere_ && IsInView(*place_)) {
        // The player has gone there.
        hideAt_ = desk_.Now();
    }
    banner_.SetActive(desk_.Now() < hideAt_);
    // It lies over the fight that it tells of: whoever is there already gives orders through it.
    banner_.SetPointerTarget(place_ && !IsInView(*place_));
    // A phone has no room for it beside the menu or what is placed, and nobody has for it beside the result.
    const bool isOver = desk_.Match.Picture()->Phase == Match::MatchPhase::Ended;
    const bool hasRoom = !isOver && !desk_.IsFingerPlacing() && !(desk_.Look.Touch && desk_.IsMenuOpen());
    canvas_->SetActive(hasRoom && !waits);
    if (!isAlarm_) {
        return;
    }
    const double beat = std::sin(desk_.Now() * 6) * 0.2 + 0.2;
    banner_.SetColor(Mix(Palette::Glass, tone_.WithAlpha(0.9f), static_cast<float>(beat)));
}

}  // namespace Ordovan::UI
