#include "UI/Battle/NewsList.h"

#include <algorithm>
#include <utility>

#include "Base/Text.h"
#include "Match/Economy/BuildingPrices.h"
#include "Presentation/Field/CrateView.h"
#include "Presentation/Units/Recruits.h"

namespace Ordovan::UI {

namespace {

constexpr std::size_t MostLines = 3;
constexpr double Seconds = 5;

}  // namespace

NewsList::NewsList(const BattleDesk& desk)
    : desk_(desk),
      canvas_(desk.Look.AddCanvas("News", Layer::Notices)),
      lines_(desk.Look.AddColumn(canvas_->SafeArea())),
      salvaged_(
          desk.Match.Salvaged.Subscribe([this](double credits) { Tell(Text("salvaged", {CreditsText(credits)})); })) {
    lines_.SetFit(false, true);
    // Each as wide as its words: they lie over the battle.
    lines_.SetLayout(
        Engine::StackLayout{.Spacing = 4, .Align = desk.Look.Touch ? Engine::Anchor::TopLeft : Engine::Anchor::Top});
    const auto addCard = [&]() -> Engine::Image& {
        Engine::Image& card = desk.Look.AddPanel(lines_, {});
        card.SetPointerTarget(false);
        card.SetLayout(Engine::StackLayout{.Padding = {8, 8, 4, 4}, .ExpandWidth = true});
        return card;
    };
    saving_ = &desk.Look.AddPhrase(addCard(), Type::Caption, "");
    saving_->SetColor(Palette::Warning);
    saving_->SetAlign(Engine::Anchor::Center);
    for (std::size_t i = 0; i < MostLines; ++i) {
        Engine::Image& card = addCard();
        labels_.push_back(&desk.Look.AddLabel(card, Type::Caption));
        labels_.back()->SetColor(Palette::Bright);
        labels_.back()->SetAlign(Engine::Anchor::Center);
        card.SetActive(false);
    }
}

double NewsList::Now() const {
    return desk_.Scene.Camera.GetScene().Time().Now;
}

HudLayout::NewsPlace NewsList::FindPlace() const {
    if (desk_.FirstPerson.Seat()) {
        return HudLayout::NewsPlace::AtTop;
    }
    // The buttons of a gamepad, a notice on the connection, and one line too many.
    const bool isAnybodyAway =
        desk_.Match.Connection() != Match::ConnectionState::Connected || !desk_.Match.Picture()->Missing->empty();
    const bool isTaken = desk_.Look.Ui.GamepadInUse() || isAnybodyAway || !desk_.SaveTrouble().empty();
    return isTaken ? HudLayout::NewsPlace::BelowAlerts : HudLayout::NewsPlace::BelowCredits;
}

void NewsList::Tell(const std::string& text) {
    const auto same = std::ranges::find(news_, text, &News::Text);
    if (same != news_.end()) {
        ++same->Count;
        same->Until = Now() + Seconds;
        return;
    }
    news_.push_back({.Text = text, .Until = Now() + Seconds});
    if (news_.size() > MostLines) {
        news_.pop_front();
    }
}

void NewsList::Present(const Match::PlayerPicture& picture) {
    const auto before = std::exchange(before_, picture.View);
    if (before) {
        for (const auto& recruit : Presentation::FindRecruits(*picture.View, *before, picture.Player.Owner)) {
            Tell(Text("unitReady", {NameOf(recruit->Faction, recruit->DefinitionId)}));
        }
        TellOfCrates(picture, *before);
    }
    TellOfStorm(*picture.View);
    TellOfStrikes(picture);
}

void NewsList::TellOfStorm(const Match::ViewProjection& view) {
    const bool isStormy = view.Storm && view.Storm->Active;
    if (std::exchange(isStormy_, isStormy) != isStormy) {
        Tell(Text(isStormy ? "stormBegins" : "stormEnds"));
    }
}

void NewsList::TellOfCrates(const Match::PlayerPicture& picture, const Match::ViewProjection& before) {
    for (const Match::CrateSnapshot& crate : *before.Crates) {
        const auto taker = Presentation::FindTaker(crate, *picture.View);
        if (taker && taker->Owner == picture.Player.Owner) {
            Tell(crate.Kind == Match::CrateKind::Credits ? Text("crateCredits", {CreditsText(Match::CreditsInCrate)})
                                                         : Text("crateRepair"));
        }
    }
}

void NewsList::TellOfStrikes(const Match::PlayerPicture& picture) {
    const Match::ViewProjection& view = *picture.View;
    const bool hasLanded = std::ranges::any_of(*view.AbilityReadouts, [&](const Match::AbilityReadout& strike) {
        // It is reported twice: when it is launched and, together with the harm, when it lands.
        return strike.Kind == Match::CommandKind::IonStrike && strike.Owner == picture.Player.Owner &&
               strike.ImpactAt <= view.ServerTime;
    });
    const auto destroyed = std::ranges::count_if(*view.Readouts, [](const Match::ProjectedReadout& event) {
        return event.Kind == Match::CombatReadoutKind::Destroyed &&
               (event.Cause == Match::DamageCause::IonStrike || event.Cause == Match::DamageCause::Nuke);
    });
    // Into the fog, nobody sees what it does.
    if (hasLanded && destroyed > 0) {
        Tell(Text("strikeHit", {ToText(destroyed)}));
    }
}

void NewsList::Update() {
    lines_.SetPlacement(desk_.LayoutOn(*canvas_).News(FindPlace()));
    // The menu stands there.
    lines_.SetActive(!desk_.IsMenuOpen() && !desk_.IsFingerPlacing());
    const std::string_view trouble = desk_.SaveTrouble();
    saving_->Parent()->SetActive(!trouble.empty());
    if (!trouble.empty()) {
        saving_->SetText(SaveText(trouble));
    }
    // Not only the first ones: what happens again and again stays longer than what came after it.
    std::erase_if(news_, [now = Now()](const News& news) { return now >= news.Until; });
    for (std::size_t i = 0; i < labels_.size(); ++i) {
        const bool isShown = i < news_.size();
        labels_[i]->Parent()->SetActive(isShown);
        if (isShown) {
            const News& news = news_[i];
            labels_[i]->SetText(news.Count > 1 ? ToText(news.Count) + " × " + news.Text : news.Text);
        }
    }
}

}  // namespace Ordovan::UI
