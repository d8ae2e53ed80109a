#include "UI/Battle/Base/Sidebar.h"

#include <algorithm>

#include "UI/Look/HudLayout.h"

namespace Ordovan::UI {

using namespace Match;
using namespace Engine;

namespace {

struct Tab {
    Glyph Sign;
    std::string_view Word;
};
/// In the order of Menu.
constexpr std::array<Tab, MenuCount> Tabs{{{Glyph::Buildings, "tabBuildings"},
                                           {Glyph::Defenses, "tabDefenses"},
                                           {Glyph::Infantry, "tabInfantry"},
                                           {Glyph::Vehicles, "tabVehicles"},
                                           {Glyph::Aircraft, "tabAircraft"}}};

/// Around the cards.
constexpr float TouchPadding = 6;
constexpr float Gap = 4;

/// Of the queue, so many are seen at once.
constexpr float MostRows = 4;
constexpr float LeastRows = 3;
/// One card and one row of the queue. In lessons, the smallest phones have room for a card only.
constexpr float LeastHeight = 140;
/// What else needs room beside the cards and the queue.
constexpr float TouchRest = 40;
constexpr float MouseRest = 140;

/// On a phone or in a small window, the cards need most of the room.
bool IsTight(const HudLayout& layout) {
    return layout.SidebarHeight() < 480;
}

/// Whether two pictures offer the same.
bool OfferTheSame(const PlayerPicture& a, const PlayerPicture& b) {
    return a.Buildings == b.Buildings && a.Queues == b.Queues && a.Economy == b.Economy &&
           a.View->Entities == b.View->Entities && a.IsTechUnlocked == b.IsTechUnlocked;
}

}  // namespace

Sidebar::Sidebar(const BattleDesk& desk)
    : desk_(desk),
      note_(desk.Look),
      placement_(desk, note_),
      target_(desk, note_),
      placeButtons_(desk, placement_, target_),
      canvas_(desk.Look.AddCanvas("Sidebar", Layer::Hud)),
      panel_(desk.Look.AddPanel(canvas_->SafeArea(), Placement::Fill())),
      tabRow_(desk.Look.Touch ? AddRoom(&HudLayout::Rail) : desk.Look.AddRow(panel_)),
      cards_(desk.Look, panel_),
      works_(desk.Look.AddColumn(panel_)),
      lowPower_(desk.Look.AddPhrase(works_, Type::Heading, "lowPower")),
      queueTitle_(desk.Look.AddPhrase(works_, Type::Heading, "queue")),
      queueList_(desk.Look.AddList(works_)),
      queue_(desk, queueList_.Content()),
      actions_(desk, AddRoom(&HudLayout::Actions), target_),
      superweapons_(desk, AddRoom(&HudLayout::Weapons), note_, target_),
      handle_(desk.Look.AddButton(canvas_->SafeArea(), Glyph::Right, "foldHint", [this] { Fold(!isFolded_); })),
      menu_(desk.Memory.OpenMenu),
      isFolded_(desk.Memory.IsFolded) {
    handle_.SetActive(!desk.Look.Touch);
    tabRow_.SetPointerTarget(true);
    for (std::size_t i = 0; i < Tabs.size(); ++i) {
        const auto menu = static_cast<Menu>(i);
        tabs_[i] = &desk.Look.AddButton(tabRow_, Tabs[i].Sign, TabOf(menu), [this, menu] { Toggle(menu); });
        tabs_[i]->SetKeyBelow(Tabs[i].Word);
        tabs_[i]->Share();
    }
    if (desk.Look.Touch) {
        panel_.SetLayout(StackLayout{
            .Spacing = Gap, .Padding = {TouchPadding, TouchPadding, TouchPadding, TouchPadding}, .ExpandWidth = true});
        tabRow_.SetLayout(StackLayout{.Spacing = 4, .Padding = {4, 4, 0, 0}, .ExpandWidth = true});
    } else {
        tabRow_.SetLayout(StackLayout{.Direction = Axis::Horizontal, .Spacing = 3});
    }
    works_.SetLayout(StackLayout{.Spacing = Gap, .ExpandWidth = true});
    lowPower_.SetColor(Palette::Bad);
    cards_.Ordered = [this](const Offer& offer) { Order(offer); };
    cards_.TakenBack = [this](const Offer& offer) { queue_.TakeBackLast(offer.Id); };
    canvas_->OnKey = [this](Key key) { return Hear(key); };
    answers_ = desk.Match.Answered.Subscribe([this](const CommandAnswer& answer) {
        // What is still being placed says itself why it can't stand where it is held, which may be elsewhere by now.
        const bool isHeld = answer.Kind == CommandKind::PlaceBuilding && placement_.Armed() != Name();
        if (answer.Result.Reason != SafeRefusal::None && !isHeld) {
            Explain(Text(desk_.Look.ForHands(RefusalKey(answer.Result.Reason, answer.Kind))));
        }
    });
    canvas_->KeepPlaced([this] { Place(); });
    Open(menu_);
    AskForPictures();
    // On phones, they cover the battle. A lesson tells where to tap to see them.
    Fold(isFolded_ || desk.LayoutOn(*canvas_).IsPhone() || (desk.Look.Touch && desk.Match.Lesson()));
}

void Sidebar::AskForPictures() const {
    for (int menu = 0; menu < MenuCount; ++menu) {
        for (const Offer& offer : OffersOf(*desk_.Match.Picture(), static_cast<Menu>(menu))) {
            desk_.Look.Icons.For(offer.Id, desk_.Look.Side);
        }
    }
}

Element& Sidebar::AddRoom(Placement (HudLayout::*place)() const) {
    if (!desk_.Look.Touch) {
        return panel_;
    }
    Element& room = canvas_->SafeArea().Add("Room");
    room.SetLayout(StackLayout{.Spacing = 4, .Padding = {4, 4, 4, 4}, .ExpandWidth = true});
    rooms_.push_back({&room, place});
    return room;
}

void Sidebar::Place() {
    const HudLayout layout = desk_.LayoutOn(*canvas_);
    const float width = layout.SidebarWidth() - 2 * TouchPadding;
    const float cards = cards_.HeightIn(width);
    // The same however much is in the works: the card that somebody clicks several times must stay where it is.
    const float row = QueueRows::RowHeight(desk_.Look) + Gap;
    const float free = layout.SidebarHeight() - cards - (desk_.Look.Touch ? TouchRest : MouseRest);
    const bool isTight = IsTight(layout);
    const float rows = (isTight ? row : std::clamp(free, LeastRows * row, MostRows * row)) - Gap;
    queueList_.SetSizeHint({.PreferredHeight = rows});
    // There, the title stands where the first row will be.
    queueTitle_.SetSizeHint({.MinHeight = isTight ? rows : 0});
    queueTitle_.SetActive(!isTight || queue_.IsEmpty());
    queueList_.SetActive(!isTight || !queue_.IsEmpty());
    works_.SetActive(IsForUnits(menu_) && layout.SidebarHeight() >= LeastHeight);
    const float works = works_.IsSelfActive() ? Gap + works_.PreferredHeight(width) : 0;
    panel_.SetPlacement(layout.Sidebar(cards + works + 2 * TouchPadding));
    handle_.SetPlacement(layout.SidebarHandle(isFolded_));
    actions_.Stack(layout.AreActionsStacked());
    for (const auto& [room, place] : rooms_) {
        const Placement placement = (layout.*place)();
        room->SetPlacement(placement);
        room->SetFit(placement.Size.x <= 0, placement.Size.y <= 0);
    }
}

void Sidebar::Fold(bool folded) {
    isFolded_ = folded;
    panel_.SetActive(!folded);
    handle_.SetGlyph(folded ? Glyph::Left : Glyph::Right);
    Place();
}

void Sidebar::Present(const PlayerPicture& picture) {
    if (!OfferTheSame(picture, *shown_)) {
        ShowOffers();
    }
    ShowActions(picture);
    superweapons_.Show(picture);
}

void Sidebar::ShowActions(const PlayerPicture& picture) {
    actions_.Show(Selected() ? OwnBuilding::Find(picture, *Selected()) : std::nullopt);
}

void Sidebar::Update() {
    FollowSelection();
    actions_.Update();
    placement_.Update();
    cards_.Choose(placement_.Armed());
    superweapons_.Update();
    placeButtons_.Update();
    panel_.SetActive(!isFolded_ && !desk_.IsFingerPlacing());
    MarkTab();
    if (refused_ && desk_.Look.Ui.Explained() != &*refused_) {
        // The hint of the next card appears there.
        refused_ = {};
        note_.Hush();
    }
    note_.Update(NotePlace(), desk_.Now(), TakenFromNote());
}

Vector2 Sidebar::TakenFromNote() const {
    if (desk_.Look.Touch) {
        return Vector2(0);
    }
    const HudLayout layout = desk_.LayoutOn(*canvas_);
    // Below, it is told what is placed.
    const Placement below = layout.Selection();
    const Placement menu = layout.PauseMenu();
    const float side = isFolded_ ? 0 : layout.Right;
    return {desk_.IsMenuOpen() ? menu.Size.x - menu.Position.x : side,
            desk_.Controls.Tool() ? below.Position.y + below.Size.y : 0};
}

Vector2 Sidebar::NotePlace() const {
    constexpr float Above = 48;
    const Look& look = desk_.Look;
    const Selectable* pressed = look.Ui.Focused();
    if (!pressed || desk_.Controls.Tool() || !(look.Touch || look.Ui.GamepadInUse())) {
        const Vector2 pointer = desk_.Controls.PointerPosition();
        // On the field, it is told below the pointer what that is on; above it, for a finger.
        const bool hasHint = !desk_.Controls.Tool() && !look.Touch && !look.Ui.IsOverInterface(pointer);
        return pointer + Vector2(0, hasHint ? Above : 0) * canvas_->Scale();
    }
    const Rectangle card = pressed->ScreenBounds();
    return Vector2(card.X, card.Y + card.Height) + Vector2(-20, Above) * canvas_->Scale();
}

void Sidebar::FollowSelection() {
    const bool commands = !desk_.Controls.Selection.SelectedUnits().empty();
    if (std::exchange(commands_, commands) != commands) {
        if (!commands) {
            GuideGamepad();
        } else if (desk_.LayoutOn(*canvas_).IsPhone()) {
            Fold(true);
        }
    }
    if (followed_ == Selected()) {
        return;
    }
    followed_ = Selected();
    ShowActions(*desk_.Match.Picture());
    const auto own = std::ranges::find(*shown_->Buildings, followed_, &BuildingSnapshot::Key);
    if (const auto menu = own == shown_->Buildings->end() ? std::nullopt : MenuOf(own->DefinitionId)) {
        Open(*menu);
        Fold(isFolded_ && !desk_.Look.Touch);
        GuideGamepad();
    } else {
        ShowOffers();
    }
}

void Sidebar::GuideGamepad() const {
    desk_.Look.Ui.GuideGamepad(*tabs_[static_cast<std::size_t>(menu_)]);
}

void Sidebar::Toggle(Menu menu) {
    // It had made room for what is placed.
    const bool isSeen = !isFolded_ && !desk_.Controls.Tool();
    if (desk_.Look.Touch) {
        desk_.Controls.DropTool();
    }
    Fold(desk_.Look.Touch && menu == menu_ && isSeen);
    Open(menu);
}

void Sidebar::Open(Menu menu) {
    menu_ = menu;
    ShowOffers();
}

void Sidebar::MarkTab() {
    for (std::size_t i = 0; i < tabs_.size(); ++i) {
        tabs_[i]->SetChosen(!isFolded_ && i == static_cast<std::size_t>(menu_));
    }
}

void Sidebar::ShowOffers() {
    shown_ = desk_.Match.Picture();
    const bool trains = IsForUnits(menu_);
    std::vector<Offer> offers = OffersOf(*shown_, menu_, Selected());
    if (trains ? !desk_.HasRoomForUnits() : !desk_.HasRoomForBuildings()) {
        for (Offer& offer : offers) {
            offer.Refusal = trains ? SafeRefusal::UnitLimit : SafeRefusal::BuildingLimit;
        }
    }
    cards_.Show(std::move(offers));
    if (trains) {
        const float width = desk_.LayoutOn(*canvas_).SidebarWidth() - 2 * TouchPadding;
        queue_.Show(WorksOf(*shown_, menu_, Selected()), width);
        lowPower_.SetActive(shown_->Economy.EnergyProduced < shown_->Economy.EnergyConsumed);
    }
    Place();
}

bool Sidebar::Hear(Key key) {
    const int menu = static_cast<int>(key) - static_cast<int>(Key::F1);
    const bool isMenu = menu >= 0 && menu < MenuCount;
    if (!isMenu && key != Key::B) {
        return false;
    }
    if (key == Key::B) {
        desk_.Controls.DropTool();
    }
    Fold(false);
    Open(isMenu ? static_cast<Menu>(menu) : Menu::Buildings);
    return true;
}

void Sidebar::Explain(const std::string& refusal) {
    refused_ = desk_.Look.Ui.Explained();
    note_.Tell(refusal, desk_.Now());
}

void Sidebar::Order(const Offer& offer) {
    // What was placed or refused until now has nothing more to say.
    desk_.Controls.DropTool();
    note_.Hush();
    if (offer.Refusal != SafeRefusal::None && offer.Refusal != SafeRefusal::InsufficientCredits) {
        desk_.Audio.PlayCue("UiDenied");
        Explain(WhyNot(offer, desk_.Look.Side));
    } else if (!IsForUnits(menu_)) {
        // What the list has covered is free ground from now on.
        panel_.SetActive(!desk_.Look.Touch);
        placement_.Arm(offer.Id);
    } else if (const auto* queue = QueueOf(*shown_, menu_, Selected())) {
        desk_.Match.Submit(CommandKind::ProduceUnit, Payload::Production{queue->BuildingKey, offer.Id.ToString()});
    }
}

}  // namespace Ordovan::UI
