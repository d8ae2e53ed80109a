/*
 * Builds the sandbox tools once, in the constructor, and refreshes their numbers and the reset
 * button in Update. Under touch they sit in a window that a button opens, otherwise in a list
 * inside a panel; both fill the same body_, and later code tells the two apart by whether window_
 * or list_ is set. The chosen unit and amount are kept in the desk's Spawning, and a unit is known
 * by its index in Units(), which is also that of its button in units_.
 */
#include "UI/Battle/Modes/SandboxPanel.h"

#include <algorithm>
#include <tuple>

#include "Base/Text.h"
#include "Definitions/UnitDefinitions.h"
#include "UI/Look/Pieces/ChoiceRow.h"

namespace Ordovan::UI {

using namespace Engine;
using Match::SandboxSpawnSide;

namespace {

constexpr int Few = 1;
constexpr int Many = 5;
/// From one reset to the next.
constexpr double SecondsToReset = 3;
/// For eight units in a row, and buttons that say all in letters of one size. The smallest screens have less.
constexpr float Width = 302;

// Each text key goes with the member that its switch reads and writes; AddOptions makes one switch
// for each entry, in this order.
constexpr std::pair<std::string_view, bool SandboxOptionsDefinition::*> Options[] = {
    {"sandbox_freeCredits", &SandboxOptionsDefinition::FreeCredits},
    {"sandbox_unlockTech", &SandboxOptionsDefinition::UnlockTech},
    {"sandbox_revealFog", &SandboxOptionsDefinition::RevealFog},
    {"sandbox_instant", &SandboxOptionsDefinition::Instant}};

/// Soldiers, vehicles and aircraft as the sidebar has them, then what nobody trains.
std::vector<Name> ListUnits() {
    std::vector<Name> units;
    const auto add = [&](Name unit) {
        // A unit that is already listed keeps its first position, so the final pass over all units
        // adds just those that no producer has brought.
        if (std::ranges::find(units, unit) == units.end()) {
            units.push_back(unit);
        }
    };
    for (const std::string_view producer : {"Barracks", "WarFactory", "Airfield"}) {
        std::ranges::for_each(UnitDefinitions::ProducedAt(producer), add);
    }
    std::ranges::for_each(UnitDefinitions::All(), add, &UnitDefinition::Id);
    return units;
}

const std::vector<Name>& Units() {
    // Made on first use and never destroyed, so the references and indices handed out stay valid
    // until the program ends.
    static const auto& units = *new std::vector(ListUnits());
    return units;
}

}  // namespace

SandboxPanel::SandboxPanel(const BattleDesk& desk)
    : desk_(desk), tools_(desk.Match.Sandbox()), canvas_(desk.Look.AddCanvas("Sandbox", Layer::Hud)) {
    // Without tools nothing is built and the pointers to the elements stay null, which is why
    // Update asks for tools_ first.
    if (!tools_) {
        return;
    }
    Element* placed = nullptr;
    if (desk.Look.Touch) {
        // Phones have no room for all of them beside the battle.
        window_.emplace(desk.Look, "sandbox_tools");
        body_ = &window_->Body();
        PushButton& button = desk.Look.AddButton(canvas_->SafeArea(), Glyph::Settings, "sandbox_tools",
                                                 [this] { window_->OpenAgain(); });
        button.SetKey("act_tools");
        placed = &button;
    } else {
        Image& panel = desk.Look.AddPanel(canvas_->SafeArea(), {});
        desk.Look.AddButton(
            panel, "sandbox_tools",
            [this] {
                // This is kept in the desk's memory and read again by the constructor, so a new
                // panel comes up as the last one was left.
                bool& isShown = desk_.Memory.ShowsTools;
                isShown = !isShown;
                list_->SetActive(isShown);
            },
            ButtonKind::Quiet);
        list_ = &desk.Look.AddList(panel);
        list_->SetActive(desk.Memory.ShowsTools);
        body_ = &desk.Look.AddColumn(list_->Content());
        body_->SetLayout(StackLayout{.Spacing = 5, .ExpandWidth = true});
        placed = &panel;
    }
    counts_ = &desk.Look.AddLabel(*body_, Type::Caption);
    AddSpawning(*body_);
    desk.Look.AddDivider(*body_);
    AddOptions(*body_);
    desk.Look.AddDivider(*body_);
    desk.Look.AddPhrase(*body_, Type::Caption, "sandbox_limits");
    // Has to exist before the two buttons are added to it and before KeepPlaced, which sets its
    // layout.
    farewells_ = &body_->Add("Farewells");
    reset_ = &AddFarewell("sandbox_reset", desk.Restart);
    AddFarewell("sandbox_exit", desk.Leave);
    KeepPlaced(*placed, desk.Look.Touch ? FingerSize + 6 : Width);
}

PushButton& SandboxPanel::AddFarewell(std::string_view key, const std::function<void()>& act) {
    // `act` is captured by reference and has to outlive the button. The click just opens the
    // question; the action is tied to yes, and no does nothing.
    PushButton& button = desk_.Look.AddButton(*farewells_, key, [this, key, &act] {
        question_.emplace(desk_.Look, Text("sandbox_confirm", {Text(key)}),
                          std::vector<Question::Answer>{{"sandbox_no", {}}, {"sandbox_yes", act}});
    });
    button.Share();
    return button;
}

void SandboxPanel::KeepPlaced(Element& element, float width) {
    // Where the layout grants less than the wanted width, the two buttons at the end go below each
    // other: 280 instead of 302 makes them vertical.
    canvas_->KeepPlaced([this, &element, width] {
        const Placement place = desk_.LayoutOn(*canvas_).Mode(width);
        element.SetPlacement(place);
        element.SetFit(false, true);
        farewells_->SetLayout(StackLayout{
            .Direction = place.Size.x < width ? Axis::Vertical : Axis::Horizontal, .Spacing = 8, .ExpandWidth = true});
    });
}

void SandboxPanel::FitList() {
    // The panel's margin, and some space.
    constexpr float Below = 18;
    const Rectangle now = list_->BoundsIn(canvas_->SafeArea());
    // Measured from the top edge of the list down to the minimap. With the top at 700 and the
    // minimap's at 250, there is room for 700 - 250 - 18 = 432: content of 500 scrolls, content of
    // 300 gets its 300.
    const float room = now.Y + now.Height - desk_.LayoutOn(*canvas_).MinimapTop - Below;
    list_->SetSizeHint({.PreferredHeight = std::min(room, body_->PreferredHeight(now.Width))});
}

void SandboxPanel::AddSpawning(Element& parent) {
    const Look& look = desk_.Look;
    look.AddPhrase(parent, Type::Caption, "sandbox_spawn");
    AddUnits(parent);
    Element& row = look.AddRow(parent);
    unit_ = &look.AddLabel(row, Type::Body);
    unit_->SetSizeHint({.FlexibleWidth = 1});
    auto& amount =
        ChoiceRow::AddTo(row, look, {"", ""}, [this](int choice) { desk_.Spawning.Amount = choice == 0 ? Few : Many; });
    amount.SetSizeHint({.MinWidth = 2.7f * look.ControlHeight});
    amount.ButtonOf(0).SetCaption("×" + ToText(Few));
    amount.ButtonOf(1).SetCaption("×" + ToText(Many));
    // Shows the amount that the desk remembers; any but Few marks the second button.
    amount.SetChosen(desk_.Spawning.Amount == Few ? 0 : 1);
    Element& sides = look.AddRow(parent);
    for (const auto& [key, hint, side] : {std::tuple("sandbox_spawnOwn", "sandbox_own", SandboxSpawnSide::Own),
                                          {"sandbox_spawnTarget", "sandbox_target", SandboxSpawnSide::Target}}) {
        PushButton& button = look.AddButton(sides, key, [this, side = side] { Spawn(side); });
        button.SetHint(hint);
        button.Share();
    }
    answer_ = &look.AddLabel(parent, Type::Caption);
    answer_->SetColor(Palette::Warning);
    // Hidden until a spawn brings nobody.
    answer_->SetActive(false);
    // Comes last, as it needs the buttons in units_ and the label unit_.
    Choose(desk_.Spawning.Unit);
}

void SandboxPanel::AddUnits(Element& parent) {
    const Look& look = desk_.Look;
    Element& grid = parent.Add("Units");
    grid.SetLayout(GridLayout{.Cell = Vector2(look.Touch ? FingerSize : 32), .Spacing = Vector2(3), .Columns = 0});
    for (const Name unit : Units()) {
        const std::string id = unit.ToString();
        auto& button = grid.Add<Button>(id, {}, Palette::Raised);
        button.SetHint(NameOf(look.Side, id));
        // The size before this button is added is its own index: 0 for the first, 1 for the next.
        // Taken after push_back, it would choose the unit that follows.
        button.OnClick = [this, place = units_.size()] { Choose(place); };
        button
            .Add<Image>("Picture", Placement::Fill(2), look.Icons.For(unit, look.Side), Color{}, ImageMode::KeepAspect)
            .SetPointerTarget(false);
        units_.push_back(&button);
    }
}

void SandboxPanel::AddOptions(Element& parent) {
    for (const auto& [key, option] : Options) {
        desk_.Look.AddSwitch(parent, key, tools_->Options().*option, [this, option = option](bool on) {
            // Read afresh at each click, so that changing one option keeps what the other switches
            // have set since the panel was built.
            SandboxOptionsDefinition options = tools_->Options();
            options.*option = on;
            tools_->TrySetOptions(options);
        });
    }
}

void SandboxPanel::Choose(std::size_t unit) {
    desk_.Spawning.Unit = unit;
    // All outlines are set anew, so the one chosen before loses its accent without being
    // remembered. The index must be one of Units(), as it is used below without a check.
    for (std::size_t i = 0; i < units_.size(); ++i) {
        units_[i]->SetShape({.Radius = 4, .Line = i == unit ? desk_.Look.Accent : Palette::Line});
    }
    unit_->SetText(NameOf(desk_.Look.Side, Units()[unit].ToString()));
}

void SandboxPanel::Spawn(SandboxSpawnSide side) {
    // The units appear around the point on the ground that the camera looks at, so the player sees
    // them come.
    const Vector3& middle = desk_.Scene.Camera.GroundTarget();
    const auto result =
        tools_->TrySpawn(Units()[desk_.Spawning.Unit], side, desk_.Spawning.Amount, {middle.x, 0, middle.z});
    answer_->SetText(Text("unavailable") + " (" + std::string(result.Reason) + ")");
    // Goes by the number spawned alone: as soon as one has come, the message is hidden, also one
    // left from an earlier try.
    answer_->SetActive(result.Spawned == 0);
    if (window_ && result.Spawned > 0) {
        window_->Close();
    }
}

void SandboxPanel::Update() {
    if (tools_) {
        // Counted in the match's own time: at 2.9 seconds the button is still disabled, from 3 on
        // it can be pressed.
        reset_->SetInteractable(desk_.Match.Picture()->ElapsedSeconds >= SecondsToReset);
        // Done in each frame, since the layout and the height of the content may change; the
        // window under touch has no list to fit.
        if (list_) {
            FitList();
        }
        constexpr const SandboxDefinition& limits = ModeDefinitions::Sandbox;
        counts_->SetText(Text("sandbox_counts", {ToText(tools_->UnitCount()), ToText(limits.UnitLimit),
                                                 ToText(tools_->BuildingCount()), ToText(limits.BuildingLimit)}));
    }
}

}  // namespace Ordovan::UI
