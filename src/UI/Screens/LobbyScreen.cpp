#include "UI/Screens/LobbyScreen.h"

#include <algorithm>
#include <array>

#include "Base/Text.h"
#include "UI/Look/HudLayout.h"

namespace Ordovan::UI {

using namespace Engine;
using Match::MatchKind;

namespace {

constexpr float Edge = 12;
constexpr float CardGap = 6;
/// On narrow screens.
constexpr float CardHeight = 74;
constexpr float LeastChoices = 200;
constexpr float LeastForHeading = 400;
/// Until the view behind it is seen.
constexpr float FadeSeconds = 1.2f;
constexpr std::string_view GameTitle = "ORDOVAN";

}  // namespace

/// A row of the left panel.
struct LobbyScreen::Operation {
    /// None for what takes other players: they meet in a window of their own.
    std::optional<MatchKind> Kind;
    std::string_view Title;
    std::string_view Detail;
    /// The model that stands for it.
    std::string_view Model;
    std::string_view Start;
    /// A line each.
    std::array<std::string_view, 2> Notices{};
    /// With other players, not against them.
    bool AsAllies = false;

    static const std::array<Operation, 6> All;
};

constexpr std::array<LobbyScreen::Operation, 6> LobbyScreen::Operation::All{{
    {MatchKind::Training, "hub_training", "hub_training_detail", "Minigunner", "hub_start_training", {"lobby_noXp"}},
    {MatchKind::Normal, "hub_ai", "hub_ai_detail", "HeavyTank", "hub_start_ai", {"lobby_localXp"}},
    {MatchKind::Blitz,
     "hub_blitz",
     "hub_blitz_detail",
     "Gunship",
     "hub_start_blitz",
     {"blitz_description", "lobby_localXp"}},
    {MatchKind::Sandbox, "hub_sandbox", "hub_sandbox_detail", "Engineer", "hub_start_sandbox", {"sandbox_noXP"}},
    {{}, "lobby_coop", "lobby_coop_detail", "APC", "", {}, true},
    {{}, "lobby_pvp", "lobby_pvp_detail", "Artillery", "", {}},
}};

LobbyScreen::LobbyScreen(const Look& look, MatchChoice& choice, Actions actions)
    : look_(look),
      choice_(choice),
      actions_(std::move(actions)),
      canvas_(look.AddCanvas("Lobby", Layer::Screens)),
      ground_(canvas_->Add<Image>("Ground", Placement::Fill(), Palette::Dark)),
      operations_(AddOperations()),
      choices_(look, canvas_->SafeArea(), choice, [this] { actions_.Play(); }),
      listening_(LanguageChanged().Subscribe([this] { Refresh(); })) {
    canvas_->SetModal(true);
    ground_.SetPointerTarget(false);
    Update();
    canvas_->KeepPlaced([this] { Place(); });
    canvas_->OnKey = [this](Key key) {
        const bool isMeant = key == Key::Enter || key == Key::PadEnter;
        if (isMeant) {
            actions_.Play();
        }
        return isMeant;
    };
    Refresh();
    const auto chosen = std::ranges::find_if(cards_, &ItemCard::IsChosen);
    look_.Ui.BringGamepad(**chosen);
}

void LobbyScreen::Update() {
    const std::string_view trouble = actions_.Trouble();
    warning_->SetActive(!trouble.empty());
    if (!trouble.empty()) {
        warning_->SetText(SaveText(trouble));
    }
    for (std::size_t i = 0; i < cards_.size(); ++i) {
        const Operation& operation = Operation::All[i];
        const std::string room = operation.Kind ? std::string() : actions_.RoomOfFriends(operation.AsAllies);
        cards_[i]->SetDetail(room.empty() ? Text(operation.Detail) : room);
    }
    choices_.Update();
}

void LobbyScreen::ShowView(bool isReady, float seconds) {
    if (!isReady || groundShare_ <= 0) {
        return;
    }
    // The first frame with the view takes long.
    groundShare_ -= std::min(seconds, 0.1f) / FadeSeconds;
    ground_.SetActive(groundShare_ > 0);
    ground_.SetColor(Palette::Dark.WithAlpha(groundShare_));
}

void LobbyScreen::TellLeftOnline() {
    isProfileOnline_ = true;
    Refresh();
    choices_.Tell("lobby_leftOnline");
}

void LobbyScreen::RevealFriends() {
    look_.Ui.Show(*cards_.back());
}

Image& LobbyScreen::AddOperations() {
    Image& panel = look_.AddPanel(canvas_->SafeArea(), Placement::Fill());
    heading_ = &look_.AddColumn(panel);
    Label& name = look_.AddLabel(*heading_, Type::Title);
    name.SetText(GameTitle);
    name.SetAlign(Anchor::Center);
    look_.AddPhrase(*heading_, Type::Caption, "lobby_subtitle").SetAlign(Anchor::Center);
    look_.AddDivider(*heading_);
    list_ = &look_.AddList(panel).Content();
    for (const Operation& operation : Operation::All) {
        const auto choose = [this, &operation] {
            if (operation.Kind) {
                choice_.Kind = *operation.Kind;
                Refresh();
            } else {
                isProfileOnline_ = false;
                Refresh();
                actions_.MeetFriends(operation.AsAllies);
            }
        };
        ItemCard& card = look_.AddCard(*list_, operation.Title, look_.Icons.For(operation.Model), choose);
        card.SetDetailIsSentence();
        cards_.push_back(&card);
    }
    look_.AddDivider(panel);
    warning_ = &look_.AddPhrase(panel, Type::Caption, "");
    warning_->SetColor(Palette::Warning);
    Element& row = look_.AddRow(panel);
    profile_ =
        &look_.AddButton(row, "", [this] { (isProfileOnline_ ? actions_.OpenProgress : actions_.OpenProfile)(); });
    profile_->SetHint("hub_profile");
    profile_->Share();
    look_.AddButton(row, Glyph::Help, "help_title", [this] { help_.emplace(look_); });
    look_.AddButton(row, Glyph::Settings, "hub_settings", [this] { actions_.OpenSettings(); });
    if (actions_.Quit) {
        look_.AddButton(row, Glyph::Leave, "lobby_quit", [this] { actions_.Quit(); });
    }
    return panel;
}

void LobbyScreen::Refresh() {
    profile_->SetCaption(isProfileOnline_ ? Text("lobby_onlineProfile") : Text("lobby_profile", {ToText(level_)}));
    for (std::size_t i = 0; i < cards_.size(); ++i) {
        const Operation& operation = Operation::All[i];
        const bool chosen = operation.Kind == choice_.Kind;
        cards_[i]->SetName(Text(operation.Title));
        cards_[i]->SetState(ItemCard::State::Available);
        cards_[i]->SetChosen(chosen);
        if (chosen) {
            std::string notice;
            for (const std::string_view key : operation.Notices) {
                notice += (notice.empty() || key.empty() ? "" : "\n") + Text(key);
            }
            choices_.Show(operation.Title, notice, operation.Start);
        }
    }
}

void LobbyScreen::Place() {
    const Vector2 room = canvas_->SafeArea().Size();
    const Padding inner = std::get<StackLayout>(operations_.GetLayout()).Padding;
    const float whole = room.x - 2 * Edge;
    heading_->SetActive(false);
    const float operations = operations_.PreferredHeight(whole) + 3 * CardHeight + 2 * CardGap;
    // A phone that is held upright; lying, it has no room for two panels below each other.
    const bool isNarrow = MenuSizeFor(room) == MenuSize::Narrow && room.y >= Edge + operations + LeastChoices;
    if (isNarrow) {
        // Two cards side by side, and the choices below them.
        const float card = (whole - inner.Left - inner.Right - CardGap) / 2;
        const float top = Edge + operations;
        list_->SetLayout(GridLayout{.Cell = {card, CardHeight}, .Spacing = Vector2(CardGap), .Columns = 2});
        operations_.SetPlacement(Placement::Between({0, 1}, {1, 1}, {Edge, -top}, {-Edge, -Edge}));
        choices_.Place(Placement::Between({0, 0}, {1, 1}, {Edge, Edge}, {-Edge, -top - CardGap}), whole, room.y);
    } else {
        // The buttons at its lower end need their room, the first one for its words.
        constexpr float Words = 80;
        const float buttons = Words + 3 * (look_.ControlHeight + 8) + inner.Left + inner.Right;
        const float left = std::max(buttons, std::min(290.0f, 0.42f * room.x));
        const float right = std::min(400.0f, whole - left - Edge);
        list_->SetLayout(StackLayout{.Spacing = CardGap, .ExpandWidth = true});
        operations_.SetPlacement(Placement::Between({0, 0}, {0, 1}, {Edge, Edge}, {Edge + left, -Edge}));
        choices_.Place(Placement::Between({1, 0}, {1, 1}, {-Edge - right, Edge}, {-Edge, -Edge}), right, room.y);
    }
    heading_->SetActive(!isNarrow && room.y >= LeastForHeading);
}

}  // namespace Ordovan::UI
