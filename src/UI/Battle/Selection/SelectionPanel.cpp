#include "UI/Battle/Selection/SelectionPanel.h"

#include <algorithm>
#include <ranges>

#include "Base/Enums.h"
#include "Base/Text.h"
#include "Definitions/AbilityDefinitions.h"
#include "Definitions/FactionDefinitions.h"
#include "Engine/Input/KeyNames.h"
#include "Engine/Scene/Scene.h"
#include "Match/Economy/SpoilsConfig.h"
#include "Match/Entities/McvConfig.h"
#include "Match/Entities/SupplyConfig.h"

namespace Ordovan::UI {

using Engine::Image;
using Engine::Placement;
using Input::PlayerIntent;
namespace Anchor = Engine::Anchor;

namespace {

/// What it means, and the word on its button.
constexpr EnumTable<Match::UnitStance, std::pair<std::string_view, std::string_view>> Stances{
    {{"stance_pursue", "act_pursue"}, {"stance_hold", "act_hold"}, {"stance_quiet", "act_quiet"}}};

/// Beside the words.
constexpr std::size_t MostPortraits = 6;
constexpr float PortraitSize = 44;
constexpr float TouchPortraitSize = 50;
/// Of the number of kinds that have no portrait.
constexpr float MoreSize = 26;
constexpr float CloseSize = 36;

/// The sign of a special ability; any other than these has the sign of all abilities.
Glyph GlyphOf(Name ability) {
    return ability == Match::SupplyConfig::LoadDecoyAbility ? Glyph::DecoyAdd
           : ability == Match::McvConfig::DeployAbility     ? Glyph::Buildings
           : ability == Match::SpoilsConfig::ReclaimAbility ? Glyph::Repair
                                                            : Glyph::Ability;
}

/// Below that sign: the price, or a word.
std::string CaptionOf(const AbilityDefinition& ability) {
    return ability.Cost > 0                                    ? "$" + ToText(ability.Cost)
           : ability.Id == Match::McvConfig::DeployAbility     ? Text("act_deploy")
           : ability.Id == Match::SpoilsConfig::ReclaimAbility ? Text("act_reclaim")
                                                               : Text("act_ability");
}

/// "2× Heavy Tank   dmg 85 · rng 60 · spd 12"
std::string StatsOf(const SelectionFacts::Kind& kind) {
    const UnitDefinition& unit = FactionDefinitions::Unit(kind.Faction, kind.DefinitionId);
    return Text("stats", {ToText(kind.Count), NameOf(kind.Faction, kind.DefinitionId), PointsText(unit.Damage),
                          PointsText(unit.Range), PointsText(unit.Speed)});
}

}  // namespace

SelectionPanel::SelectionPanel(const BattleDesk& desk)
    : desk_(desk),
      canvas_(desk.Look.AddCanvas("Selection", Layer::Hud)),
      strip_(desk.Look.Touch ? &AddStrip() : nullptr),
      kindList_(strip_ ? &AddList() : nullptr),
      orderList_(strip_ ? &AddList() : nullptr),
      panel_(&AddPart(kindList_)),
      orders_(&AddPart(orderList_)) {
    const float side = strip_ ? 4 : 10;
    panel_->SetLayout(Engine::StackLayout{
        .Direction = Engine::Axis::Horizontal, .Spacing = 6, .Padding = {side, side, 8, 8}, .Align = Anchor::Left});
    AddPortraits(*panel_);
    more_ = &desk.Look.AddLabel(*panel_, Type::Figure);
    more_->SetSizeHint({.MinWidth = MoreSize});
    Engine::Element& words = desk.Look.AddColumn(*panel_);
    words.SetSizeHint({.MinWidth = 60, .FlexibleWidth = 1});
    words.SetActive(!strip_);
    title_ = &desk.Look.AddLabel(words, Type::Heading);
    detail_ = &desk.Look.AddLabel(words, Type::Caption);
    Engine::TextStyle style = StyleOf(Type::Caption);
    style.SmallestSize = 9;
    detail_->SetStyle(style);
    AddOrders();
    if (strip_) {
        SortForFingers();
    } else {
        AddClose(*panel_).SetSizeHint({.MinWidth = CloseSize, .MinHeight = CloseSize});
    }
    canvas_->KeepPlaced([this] { Place(); });
    canvas_->SetActive(false);
}

PushButton& SelectionPanel::AddPlus(Engine::Element& parent) const {
    bool& adds = desk_.Controls.Touch.Adds;
    PushButton& plus = desk_.Look.AddButton(parent, Glyph::Plus, "order_add", [&adds] { adds = !adds; });
    plus.SetKey("act_add");
    plus.SetKind(ButtonKind::Quiet);
    return plus;
}

PushButton& SelectionPanel::AddClose(Engine::Element& parent) const {
    PushButton& close =
        desk_.Look.AddButton(parent, Glyph::Cancel, "act_cancel", [this] { desk_.Controls.Selection.Clear(); });
    close.SetKind(ButtonKind::Quiet);
    return close;
}

Image& SelectionPanel::AddStrip() {
    auto& strip = canvas_->SafeArea().Add<Image>("Strip", {}, Palette::Glass);
    strip.SetShape({.Radius = 6, .Line = Palette::Line, .Shadow = 10});
    return strip;
}

Engine::ScrollView& SelectionPanel::AddList() {
    auto& list = strip_->Add<Engine::ScrollView>("List", {}, Engine::Axis::Horizontal);
    list.Content().SetLayout(Engine::StackLayout{.Direction = Engine::Axis::Horizontal, .Align = Anchor::Left});
    list.Content().SetFit(true, false);
    list.SetMark(desk_.Look.Accent);
    return list;
}

Image& SelectionPanel::AddPart(Engine::ScrollView* list) {
    return list ? list->Content().Add<Image>("Part", {}, Engine::Color{0, 0, 0, 0})
                : desk_.Look.AddPanel(canvas_->SafeArea(), Placement::Fill());
}

void SelectionPanel::AddPortraits(Engine::Element& parent) {
    const std::size_t most = strip_ ? UnitDefinitions::All().size() : MostPortraits;
    for (std::size_t i = 0; i < most; ++i) {
        auto& frame = parent.Add<Image>("Portrait", {}, Palette::Sunken);
        frame.OnPointer().Click = [this, i](const Engine::PointerEvent& event) {
            // A finger that rests only wants to read.
            if (event.Button == Engine::MouseButton::Left) {
                KeepOnly(i);
            }
        };
        frame.SetShape({.Radius = 4, .Line = Palette::Line});
        const float size = strip_ ? TouchPortraitSize : PortraitSize;
        frame.SetSizeHint({.MinWidth = size, .PreferredWidth = size, .PreferredHeight = size});
        auto& icon = frame.Add<Image>("Icon", Placement::Fill(2), Engine::Sprite{}, Engine::Color{},
                                      Engine::ImageMode::KeepAspect);
        icon.SetPointerTarget(false);
        auto& count = desk_.Look.AddLabel(frame, Type::SmallFigure, Placement::Fill(3));
        count.SetAlign(Anchor::TopRight);
        auto& health = desk_.Look.AddMeter(frame, Placement::Between({0, 0}, {1, 0}, {3, 3}, {-3, 6}));
        portraits_.push_back({&frame, &icon, &count, &health});
    }
}

PushButton& SelectionPanel::AddOrder(Glyph glyph, std::string_view hint, std::string_view word,
                                     std::function<void()> give) {
    PushButton& button = desk_.Look.AddButton(*orders_, glyph, hint, std::move(give));
    if (strip_) {
        button.SetKey(word);
    }
    button.SetKind(ButtonKind::Quiet);
    return button;
}

PushButton& SelectionPanel::AddOrder(Glyph glyph, std::string_view hint, std::string_view word, PlayerIntent intent) {
    return AddOrder(glyph, hint, word, [this, intent] { desk_.Controls.Execute(intent); });
}

void SelectionPanel::AddOrders() {
    orders_->SetLayout(Engine::StackLayout{
        .Direction = Engine::Axis::Horizontal, .Spacing = 2, .Padding = {4, 4, 4, 4}, .Align = Anchor::Left});
    orders_->SetFit(!strip_, !strip_);
    const auto arm = [this](bool Input::OrderModifiers::*kind) {
        return [this, kind] {
            Input::OrderModifiers next;
            next.*kind = !(desk_.Controls.Orders.Next.*kind);
            desk_.Controls.Orders.Next = next;
            // Where to is chosen on the ground.
            desk_.Look.Ui.ReleaseGamepad();
        };
    };
    attackMove_ =
        &AddOrder(Glyph::AttackMove, "order_attackMove", "act_attackMove", arm(&Input::OrderModifiers::AttackMove));
    AddOrder(Glyph::Stop, "order_stop", "act_stop", PlayerIntent::Stop);
    scatter_ = &AddOrder(Glyph::Scatter, "order_scatter", "act_scatter", PlayerIntent::Scatter);
    stanceButton_ = &AddOrder(Glyph::Stance, "order_stance", "act_stance", PlayerIntent::SetStance);
    power_ = &AddOrder(Glyph::Ability, "order_ability", "act_ability", PlayerIntent::Ability);
    unload_ = &AddOrder(Glyph::Unload, "order_unload", "act_unload", PlayerIntent::Unload);
    special_ = &AddOrder(Glyph::Ability, "order_ability", "", [this] {
        if (facts_) {
            desk_.Controls.Orders.UseSpecialAbility(facts_->Special);
        }
    });
    // Behind what soldiers can do: nothing moves when the last vehicle falls.
    reverse_ = &AddOrder(Glyph::Reverse, "order_reverse", "act_reverse", arm(&Input::OrderModifiers::Reverse));
    steer_ = &AddOrder(Glyph::Possess, "order_possess", "act_steer", [this] {
        if (facts_ && facts_->Steerable) {
            desk_.FirstPerson.Enter(*facts_->Steerable);
        }
    });
}

void SelectionPanel::SortForFingers() {
    PushButton& drop = AddClose(orderList_->Content());
    // It has no word, and small phones need the room.
    drop.SetSizeHint({.MinWidth = 44, .MinHeight = FingerSize});
    drop.MoveToBack();
    add_ = &AddPlus(*orders_);
    // Before all that only some can do: it stays where it is when others are added.
    add_->SetSiblingIndex(power_->SiblingIndex());
    // What a small phone has no room for.
    for (PushButton* last : {stanceButton_, scatter_, reverse_}) {
        last->MoveToFront();
    }
}

float SelectionPanel::WidthOfOrders(float room) const {
    const Engine::Element& list = orderList_->Content();
    if (list.PreferredWidth() <= room) {
        return list.PreferredWidth();
    }
    float width = 0;
    for (const auto& button : orders_->Children()) {
        const Engine::Rectangle bounds = button->BoundsIn(list);
        if (button->IsSelfActive() && bounds.X + bounds.Width <= room) {
            width = std::max(width, bounds.X + bounds.Width);
        }
    }
    return width;
}

void SelectionPanel::PlaceStrip(Placement place) {
    // One picture. A mark shows that others follow.
    constexpr float LeastKinds = TouchPortraitSize;
    const float kinds = kindList_->Content().PreferredWidth();
    const float orders = WidthOfOrders(place.Size.x - std::min(kinds, LeastKinds));
    place.Size.x = std::min(place.Size.x, orders + kinds);
    strip_->SetPlacement(place);
    // The orders come first: when units fall, no button slides away under a finger.
    orderList_->SetPlacement(Placement::Between({0, 0}, {0, 1}, {0, 0}, {orders, 0}));
    kindList_->SetPlacement(Placement::Between({0, 0}, {1, 1}, {orders, 0}, {0, 0}));
}

void SelectionPanel::Place() {
    const Placement selection = desk_.LayoutOn(*canvas_).Selection();
    if (strip_) {
        PlaceStrip(selection);
        return;
    }
    panel_->SetPlacement(selection);
    // The orders stand above what they are for, and begin where it does unless they are wider.
    Placement orders = selection;
    orders.Position.x -= selection.Pivot.x * std::max(selection.Size.x, orders_->PreferredWidth());
    orders.Position.y += selection.Size.y + 6;
    orders.Pivot.x = 0;
    orders.Size = {0, 0};
    orders_->SetPlacement(orders);
}

void SelectionPanel::Follow() {
    const Input::SelectionState& selection = desk_.Controls.Selection;
    auto picture = desk_.Match.Picture();
    if (picture == picture_ && selection.SelectedUnits() == units_ && selection.SelectedBuilding() == building_) {
        return;
    }
    const auto living = std::views::filter([&view = *picture->View](const Match::EntityKey& key) {
        const auto unit = view.Find(key);
        return unit && unit->IsAlive;
    });
    // But for the fallen.
    const bool areSame = std::ranges::equal(units_ | living, selection.SelectedUnits() | living);
    picture_ = std::move(picture);
    units_ = selection.SelectedUnits();
    building_ = selection.SelectedBuilding();
    auto facts = SelectionFacts::Of(*picture_, selection);
    if (areSame && facts && facts_) {
        // The first of a kind may have fallen, and somebody may be about to click on its portrait.
        std::ranges::stable_sort(facts->Kinds, {}, [&known = facts_->Kinds](const SelectionFacts::Kind& kind) {
            return std::ranges::find(known, kind.DefinitionId, &SelectionFacts::Kind::DefinitionId) - known.begin();
        });
    }
    if (facts == facts_) {
        return;
    }
    facts_ = std::move(facts);
    if (facts_) {
        Show(*facts_);
        Place();
    }
}

void SelectionPanel::Update() {
    Follow();
    // What is placed or aimed is told in the same place.
    canvas_->SetActive(facts_ && !desk_.Controls.Tool());
    if (facts_ && facts_->TakesOrders) {
        desk_.Look.Ui.GuideGamepad(*attackMove_);
    }
    const Input::OrderModifiers& next = desk_.Controls.Orders.Next;
    attackMove_->SetChosen(next.AttackMove);
    reverse_->SetChosen(next.Reverse);
    if (add_) {
        add_->SetChosen(desk_.Controls.Touch.Adds);
    }
    ShowStance();
}

void SelectionPanel::ShowDetail(const std::string& text, Engine::Color color) {
    detail_->SetText(text);
    detail_->SetColor(color);
    detail_->SetActive(!text.empty());
}

void SelectionPanel::ShowStance() {
    const Match::UnitStance stance = desk_.Controls.Stances.Current();
    if (stance_ != stance) {
        stance_ = stance;
        const auto& [meaning, word] = Stances[stance];
        stanceButton_->SetKey(word);
        // Z lies beside X: who has hit it by accident wonders why nobody fires.
        stanceButton_->SetChosen(stance != Match::UnitStance::Aggressive);
        stanceButton_->SetHint(Text(meaning) + "\n" + Text("order_stance", {Engine::CapOf("Z")}));
        // Each word needs its own room.
        Place();
    }
}

void SelectionPanel::Show(const SelectionFacts& facts) {
    title_->SetText(facts.Title);
    ShowDetail(facts.Detail);
    ShowPortraits(facts);
    orders_->SetActive(facts.TakesOrders);
    stanceButton_->SetActive(facts.HasStance);
    reverse_->SetActive(facts.CanReverse);
    ShowPower(facts);
    unload_->SetActive(facts.CanUnload);
    unload_->SetHint(std::string(facts.UnloadHint));
    ShowSpecial(facts);
    steer_->SetActive(facts.Steerable.has_value());
}

void SelectionPanel::ShowPortraits(const SelectionFacts& facts) {
    // As many as leave room for the words. A strip has none, and scrolls.
    constexpr float Words = 100 + CloseSize;
    const auto fitting = [this](float beside) {
        return std::max<std::size_t>(static_cast<std::size_t>((panel_->Size().x - beside) / (PortraitSize + 6)), 1);
    };
    const bool areFew = facts.Kinds.size() <= fitting(Words);
    const std::size_t most = strip_ ? portraits_.size() : fitting(areFew ? Words : Words + MoreSize);
    for (std::size_t i = 0; i < portraits_.size(); ++i) {
        const Portrait& portrait = portraits_[i];
        const bool isShown = i < std::min(facts.Kinds.size(), most);
        portrait.Frame->SetActive(isShown);
        if (isShown) {
            const SelectionFacts::Kind& kind = facts.Kinds[i];
            portrait.Icon->SetSprite(desk_.Look.Icons.For(kind.DefinitionId, kind.Faction));
            portrait.Frame->SetHint(HintOf(facts, kind));
            const bool isCounted = facts.Kinds.size() > 1 || (strip_ && kind.Count > 1);
            portrait.Count->SetText(isCounted ? ToText(kind.Count) : "");
            portrait.Health->SetShare(static_cast<float>(kind.Health));
            portrait.Health->SetTone(kind.Health > 0.6   ? Palette::Good
                                     : kind.Health > 0.3 ? Palette::Warning
                                                         : Palette::Bad);
        }
    }
    const std::size_t shown = std::min(most, portraits_.size());
    more_->SetActive(facts.Kinds.size() > shown);
    more_->SetText("+" + ToText(facts.Kinds.size() - std::min(facts.Kinds.size(), shown)));
}

std::string SelectionPanel::HintOf(const SelectionFacts& facts, const SelectionFacts::Kind& kind) const {
    const bool isOne = facts.Kinds.size() == 1;
    if (!strip_) {
        return isOne ? "" : StatsOf(kind) + "\n" + Text("portraitHint");
    }
    // Where the words beside it have no room.
    const std::string health = Text("health", {ToText(std::lround(100 * kind.Health))});
    return isOne ? facts.Title + "\n" + health + (facts.Detail.empty() ? "" : "\n" + facts.Detail)
                 : StatsOf(kind) + "\n" + health + "\n" + Text("portraitHint_touch");
}

void SelectionPanel::KeepOnly(std::size_t kind) {
    desk_.Controls.Selection.Reconcile([&, id = facts_->Kinds[kind].DefinitionId](const Match::EntityKey& unit) {
        const auto entity = picture_->View->Find(unit);
        return entity && entity->DefinitionId == id;
    });
}

void SelectionPanel::ShowPower(const SelectionFacts& facts) {
    power_->SetActive(facts.Power.has_value());
    if (facts.Power) {
        power_->SetHint(std::string(facts.Power->Hint));
        power_->SetChosen(facts.Power->Now == SelectionFacts::Ability::State::Active);
        power_->SetInteractable(facts.Power->Now != SelectionFacts::Ability::State::Charging);
        if (facts.Power->Seconds > 0) {
            power_->SetCaption(ToText(facts.Power->Seconds));
        } else {
            power_->SetKey(strip_ ? "act_ability" : "");
        }
    }
}

void SelectionPanel::ShowSpecial(const SelectionFacts& facts) {
    const AbilityDefinition* ability = AbilityDefinitions::TryGet(facts.Special);
    special_->SetActive(ability != nullptr);
    special_->SetChosen(facts.IsSpecialOn);
    special_->SetInteractable(facts.CanUseSpecial);
    if (ability) {
        special_->SetGlyph(GlyphOf(ability->Id));
        if (strip_) {
            special_->SetCaption(CaptionOf(*ability));
        }
        const std::string yard = NameOf(desk_.Look.Side, "ConstructionYard");
        special_->SetHint(facts.CanUseSpecial ? Text(ability->Hint, {ToText(ability->Cost), yard})
                                              : "order_decoysFull");
    }
}

}  // namespace Ordovan::UI
