#include "UI/Battle/Compact/SliceHud.h"

#include <algorithm>

#include "UI/Battle/Compact/SliceHudPresenter.h"

namespace Ordovan::UI {

using namespace Match;
using namespace Engine;

namespace {

constexpr float Edge = 8;
constexpr float ListWidth = 168;
constexpr float Gap = 6;
/// Below what stands at the top of the screen.
constexpr float QueueTop = 72;
constexpr float Padding = 6;
constexpr float TitleHeight = 20;

Image& AddMenu(const Look& look, Element& parent) {
    Image& menu = look.AddPanel(parent, Placement::Fill());
    menu.SetLayout(StackLayout{.Spacing = Gap, .Padding = {Padding, Padding, Padding, Padding}, .ExpandWidth = true});
    return menu;
}

}  // namespace

SliceHud::SliceHud(const BattleDesk& desk)
    : desk_(desk),
      note_(desk.Look),
      placement_(desk, note_),
      target_(desk, note_),
      placeButtons_(desk, placement_, target_),
      canvas_(desk.Look.AddCanvas("SliceHud", Layer::Hud)),
      pill_(desk.Look.AddPanel(canvas_->SafeArea(), Placement::At(Anchor::Top, {0, -Edge}, {0, 36}))),
      credits_(desk.Look.AddLabel(pill_, Type::Figure)),
      power_(desk.Look.AddLabel(pill_, Type::Figure)),
      toastBox_(desk.Look.AddPanel(canvas_->SafeArea(), Placement::At(Anchor::Top, {0, -56}, {360, 0}))),
      toastText_(desk.Look.AddLabel(toastBox_, Type::Body)),
      buildMenu_(AddMenu(desk.Look, canvas_->SafeArea())),
      buildCards_(desk.Look, buildMenu_),
      queueColumn_(
          desk.Look.AddColumn(canvas_->SafeArea(), Placement::At(Anchor::TopLeft, {Edge, -QueueTop}, {ListWidth, 0}))),
      queue_(desk, queueColumn_),
      trainMenu_(AddMenu(desk.Look, canvas_->SafeArea())),
      trainTitle_(desk.Look.AddPhrase(trainMenu_, Type::Heading, "train")),
      trainCards_(desk.Look, trainMenu_),
      result_(desk.Look, [this] { desk_.Restart(); }) {
    pill_.SetFit(true, false);
    pill_.SetLayout(
        StackLayout{.Direction = Axis::Horizontal, .Spacing = 14, .Padding = {14, 14, 0, 0}, .Align = Anchor::Center});
    credits_.SetHint("creditsHint");
    power_.SetHint("powerHint");
    toastText_.SetAlign(Anchor::Center);
    toastText_.SetColor(Palette::Warning);
    toastBox_.SetActive(false);
    queueColumn_.SetFit(false, true);
    trainTitle_.SetAlign(Anchor::Center);
    trainTitle_.SetSizeHint({.PreferredHeight = TitleHeight});

    buildCards_.Ordered = [this](const Offer& offer) { RequestPlaceBuilding(offer); };
    trainCards_.Ordered = [this](const Offer& offer) { RequestProduceUnit(offer); };
    trainCards_.TakenBack = [this](const Offer& offer) { queue_.TakeBackLast(offer.Id); };
    answers_ = desk.Match.Answered.Subscribe(
        [this](const CommandAnswer& answer) { toast_.PushRefusal(answer.Result.Reason, answer.Kind, desk_.Now()); });
    RegisterList("ProductionQueue", queueColumn_);
    RegisterList("TrainMenu", trainMenu_);
    RegisterList("BuildMenu", buildMenu_);
    RegisterList("MatchResult", *result_.RestartButton().Parent());
    canvas_->OnKey = [this](Key key) { return Hear(key); };
    ShowLists(*desk.Match.Picture());
    canvas_->KeepPlaced([this] { Place(); });
}

void SliceHud::RegisterList(std::string id, Element& list) {
    order_.Register(
        std::move(id), lists_++, [this, &list] { return !ControlsIn(list).empty(); },
        [this, &list] {
            const auto controls = ControlsIn(list);
            PanelFocusOrder::ChainVertical(controls);
            desk_.Look.Ui.WalkTo(*controls.front());
        });
}

std::vector<Selectable*> SliceHud::ControlsIn(const Element& list) const {
    std::vector<Selectable*> controls = desk_.Look.Ui.Controls();
    std::erase_if(controls, [&](const Selectable* control) {
        return !control->IsWithin(list) || !control->IsVisible() || !control->IsInteractable();
    });
    return controls;
}

bool SliceHud::Hear(Key key) {
    UserInterface& ui = desk_.Look.Ui;
    if (key == Key::PageDown || key == Key::PageUp) {
        return key == Key::PageDown ? order_.Next() : order_.Previous();
    }
    if (ui.GamepadInUse() || !ui.Walked()) {
        return key == Key::Escape && !ui.GamepadInUse() && desk_.Controls.LetGo();
    }
    switch (key) {
        case Key::Up:
        case Key::Down:
            ui.Navigate(key == Key::Up ? Direction::Up : Direction::Down);
            return true;
        case Key::Left:
        case Key::Right:
            ui.Navigate(key == Key::Left ? Direction::Left : Direction::Right);
            return true;
        case Key::Enter:
            ui.Submit();
            return true;
        case Key::Escape:
            ui.Focus(nullptr);
            return true;
        default:
            return false;
    }
}

void SliceHud::Place() {
    const float room = canvas_->SafeArea().Size().y - 2 * Edge;
    constexpr float Inside = ListWidth - 2 * Padding;
    const float buildHeight = buildCards_.HeightIn(Inside) + 2 * Padding;
    buildMenu_.SetPlacement(Placement::At(Anchor::Right, {-Edge, 0}, {ListWidth, std::min(buildHeight, room)}));
    const float trainHeight = TitleHeight + Gap + trainCards_.HeightIn(Inside) + 2 * Padding;
    trainMenu_.SetPlacement(Placement::At(Anchor::TopLeft, {Edge + ListWidth + Gap, -QueueTop},
                                          {ListWidth, std::min(trainHeight, room + Edge - QueueTop)}));
}

void SliceHud::Present(const PlayerPicture& picture) {
    ShowLists(picture);
    credits_.SetText(SliceHudPresenter::FormatCredits(picture.Economy));
    if (picture.Verdict && !result_.IsShown()) {
        const std::string reason = "blitz_reason_" + picture.Verdict->Reason;
        const bool isOurs = picture.Verdict->Outcome == MatchOutcome::Defeat;
        result_.SetOutcome({.Outcome = picture.Verdict->Outcome,
                            .CanRestart = desk_.CanRestart(),
                            .IsHost = !desk_.Match.IsOnline(),
                            .Reason = HasText(reason) && !isOurs ? reason : "",
                            .WinnerTeam = SliceHudPresenter::WinnerOf(picture)});
        canvas_->SetInteractable(false);
        desk_.Look.Ui.BringGamepad(result_.RestartButton());
    }
}

void SliceHud::ShowLists(const PlayerPicture& picture) {
    followed_ = Selected();
    buildCards_.Show(SliceHudPresenter::BuildEntries(picture));
    std::vector<Offer> trained = SliceHudPresenter::TrainEntries(picture, followed_);
    trainMenu_.SetActive(!trained.empty());
    trainCards_.Show(std::move(trained));
    queue_.Show(SliceHudPresenter::ActiveQueue(picture, followed_), ListWidth);
    Place();
}

void SliceHud::Update() {
    if (followed_ != Selected()) {
        ShowLists(*desk_.Match.Picture());
    }
    placement_.Update();
    placeButtons_.Update();
    buildCards_.Choose(placement_.Armed());
    note_.Update(desk_.Controls.PointerPosition(), desk_.Now(), {ListWidth + Edge, 0});

    const auto power = SliceHudPresenter::FormatPower(desk_.Match.Picture()->Economy, desk_.Now());
    power_.SetText(power.Text);
    power_.SetColor(power.Tone);
    toastBox_.SetActive(toast_.IsVisible(desk_.Now()));
    toastText_.SetText(toast_.CurrentText());
}

bool SliceHud::Grants(const Offer& offer, CommandKind order) {
    desk_.Controls.DropTool();
    toast_.PushRefusal(offer.Refusal, order, desk_.Now());
    return SliceHudPresenter::IsEntryInteractable(offer);
}

void SliceHud::RequestPlaceBuilding(const Offer& offer) {
    if (Grants(offer, CommandKind::PlaceBuilding)) {
        placement_.Arm(offer.Id);
    }
}

void SliceHud::RequestProduceUnit(const Offer& offer) {
    if (Grants(offer, CommandKind::ProduceUnit) && followed_) {
        desk_.Match.Submit(CommandKind::ProduceUnit, Payload::Production{*followed_, offer.Id.ToString()});
    }
}

}  // namespace Ordovan::UI
