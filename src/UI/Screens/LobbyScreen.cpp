#include "UI/Screens/LobbyScreen.h"

#include <algorithm>
#include <array>

#include "Base/Text.h"
#include "Definitions/BiomeDefinitions.h"
#include "Definitions/FactionDefinitions.h"
#include "UI/Look/HudLayout.h"
#include "UI/Look/Pictures/MapPicture.h"

namespace Ordovan::UI {

using namespace Engine;
using Match::MatchKind;

namespace {

constexpr float Edge = 12;
constexpr float CardGap = 6;
/// On narrow screens.
constexpr float CardHeight = 74;
constexpr float LeastBriefing = 200;
constexpr float LeastForHeading = 400;
constexpr int MapColumns = 3;
constexpr float MapGap = 6;
/// What each step of the lesson is about, and whether that is an enemy's.
constexpr std::pair<std::string_view, bool> Lesson[] = {{"Minigunner", false}, {"Minigunner", true},
                                                        {"Barracks", false},   {"Harvester", false},
                                                        {"Minigunner", false}, {"PowerPlant", true}};
/// Until the view behind it is seen.
constexpr float FadeSeconds = 1.2f;
constexpr std::string_view GameTitle = "ORDOVAN";
constexpr std::array<std::string_view, 3> Difficulties{"easy", "normal", "hard"};

std::string LessonKey(std::size_t step) {
    return "training_step" + ToText(step + 1);
}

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
      listening_(LanguageChanged().Subscribe([this] { Refresh(); })) {
    canvas_->SetModal(true);
    ground_.SetPointerTarget(false);
    AddOperations();
    AddBriefing();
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
    // In a room with friends, they choose a side, too.
    if (shownSide_ != choice_.Own) {
        Refresh();
    }
    const std::string_view trouble = actions_.Trouble();
    warning_->SetActive(!trouble.empty());
    if (!trouble.empty()) {
        warning_->SetKey(trouble);
    }
    for (std::size_t i = 0; i < cards_.size(); ++i) {
        const Operation& operation = Operation::All[i];
        const std::string room = operation.Kind ? std::string() : actions_.RoomOfFriends(operation.AsAllies);
        cards_[i]->SetDetail(room.empty() ? Text(operation.Detail) : room);
    }
    // The player may take up a gamepad at any time, or put it away.
    for (std::size_t i = 0; i < lessonWords_.size(); ++i) {
        lessonWords_[i]->SetKey(look_.ForHands(LessonKey(i)));
    }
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

void LobbyScreen::RevealFriends() {
    look_.Ui.Show(*cards_.back());
}

void LobbyScreen::AddOperations() {
    operations_ = &look_.AddPanel(canvas_->SafeArea(), Placement::Fill());
    heading_ = &look_.AddColumn(*operations_);
    Label& name = look_.AddLabel(*heading_, Type::Title);
    name.SetText(GameTitle);
    name.SetAlign(Anchor::Center);
    look_.AddPhrase(*heading_, Type::Caption, "lobby_subtitle").SetAlign(Anchor::Center);
    look_.AddDivider(*heading_);
    list_ = &look_.AddList(*operations_).Content();
    for (const Operation& operation : Operation::All) {
        const auto choose = [this, &operation] {
            if (operation.Kind) {
                Choose([&] { choice_.Kind = *operation.Kind; });
            } else {
                actions_.MeetFriends(operation.AsAllies);
            }
        };
        ItemCard& card = look_.AddCard(*list_, operation.Title, look_.Icons.For(operation.Model), choose);
        card.SetDetailIsSentence();
        cards_.push_back(&card);
    }
    look_.AddDivider(*operations_);
    warning_ = &look_.AddPhrase(*operations_, Type::Caption, "");
    warning_->SetColor(Palette::Warning);
    Update();
    Element& row = look_.AddRow(*operations_);
    profile_ = &look_.AddButton(row, "", [this] { actions_.OpenProfile(); });
    profile_->SetHint("hub_profile");
    profile_->Share();
    look_.AddButton(row, Glyph::Help, "help_title", [this] { help_.emplace(look_); });
    look_.AddButton(row, Glyph::Settings, "hub_settings", [this] { actions_.OpenSettings(); });
    if (actions_.Quit) {
        look_.AddButton(row, Glyph::Leave, "lobby_quit", [this] { actions_.Quit(); });
    }
}

void LobbyScreen::AddBriefing() {
    briefing_ = &look_.AddPanel(canvas_->SafeArea(), Placement::Fill());
    title_ = &look_.AddPhrase(*briefing_, Type::Title, "");
    title_->SetFontSize(22);
    ScrollView& view = look_.AddList(*briefing_);
    Element& list = view.Content();
    list.SetLayout(StackLayout{.Spacing = 14, .ExpandWidth = true});
    // Phones need the room for what can be chosen.
    notice_ = &look_.AddPhrase(look_.Touch ? list : *briefing_, Type::Caption, "");
    look_.AddDivider(*briefing_);
    view.MoveToFront();
    AddLesson(list);
    AddMaps(list);
    difficultyGroup_ = &AddGroup(list, "hub_difficulty");
    difficulty_ =
        &ChoiceRow::AddTo(*difficultyGroup_, look_, {"lobby_easy", "lobby_normal", "lobby_hard"},
                          [this](int choice) { choice_.Difficulty = Difficulties[static_cast<std::size_t>(choice)]; });
    AddSides(list);
    stormGroup_ = &look_.AddColumn(list);
    look_.AddSwitch(*stormGroup_, "lobby_storms", choice_.IonStorms, [this](bool on) { choice_.IonStorms = on; });
    look_.AddPhrase(*stormGroup_, Type::Caption, "lobby_storms_detail");
    start_ = &look_.AddButton(
        *briefing_, "hub_start_ai", [this] { actions_.Play(); }, ButtonKind::Primary);
    start_->SetSizeHint({.MinHeight = std::max(46.0f, look_.ControlHeight)});
}

Element& LobbyScreen::AddGroup(Element& parent, std::string_view key) {
    Element& group = look_.AddColumn(parent);
    look_.AddPhrase(group, Type::Heading, key);
    return group;
}

void LobbyScreen::AddLesson(Element& parent) {
    lessonGroup_ = &AddGroup(parent, "lobby_lesson");
    for (const auto& [model, isEnemy] : Lesson) {
        Element& row = look_.AddRow(*lessonGroup_);
        auto& picture = row.Add<Image>("Picture", {}, Palette::Sunken);
        picture.SetPointerTarget(false);
        picture.SetShape({.Radius = 4, .Line = isEnemy ? Palette::Bad : Palette::Line});
        lessonPictures_.push_back(&picture);
        picture.Add<Image>("Icon", Placement::Fill(2), look_.Icons.For(model), Color{}, ImageMode::KeepAspect)
            .SetPointerTarget(false);
        Element& words = look_.AddColumn(row);
        words.SetLayout(StackLayout{.Spacing = 2, .ExpandWidth = true});
        words.SetSizeHint({.FlexibleWidth = 1});
        look_.AddPhrase(words, Type::Body, LessonKey(lessonWords_.size()) + "_title");
        lessonWords_.push_back(&look_.AddPhrase(words, Type::Caption, ""));
    }
}

void LobbyScreen::AddMaps(Element& parent) {
    mapGroup_ = &AddGroup(parent, "hub_map");
    mapGrid_ = &mapGroup_->Add("Maps");
    std::vector<std::string> biomes{"random"};
    for (const BiomeDefinition& biome : BiomeDefinitions::All()) {
        biomes.push_back(biome.Id.ToString());
    }
    for (const std::string& biome : biomes) {
        auto& card = mapGrid_->Add<Button>(biome, {}, Palette::Sunken);
        card.OnClick = [this, biome] { Choose([&] { choice_.Biome = biome; }); };
        card.Add<Image>("Picture", Placement::Between({0, 0}, {1, 1}, {3, 20}, {-3, -3}), MapPictureOf(biome), Color{},
                        ImageMode::Stretched)
            .SetPointerTarget(false);
        Phrase& name = look_.AddPhrase(card, Type::Caption, biome == "random" ? "hub_random" : "map_" + biome,
                                       Placement::Between({0, 0}, {1, 0}, {0, 1}, {0, 20}));
        name.SetAlign(Anchor::Center);
        name.SetColor(Palette::Soft);
        maps_.push_back({biome, &card});
    }
}

void LobbyScreen::AddSides(Element& parent) {
    ownGroup_ = &AddGroup(parent, "lobby_side");
    own_ = &ChoiceRow::AddTo(*ownGroup_, look_, {"", ""},
                             [this](int choice) { Choose([&] { choice_.Own = static_cast<Faction>(choice); }); });
    sideDetail_ = &look_.AddPhrase(*ownGroup_, Type::Caption, "");
    opponentGroup_ = &AddGroup(parent, "lobby_opponent");
    opponent_ = &ChoiceRow::AddTo(*opponentGroup_, look_, {"lobby_anySide", "", ""}, [this](int choice) {
        Choose(
            [&] { choice_.Opponent = choice == 0 ? std::nullopt : std::optional(static_cast<Faction>(choice - 1)); });
    });
    opponentDetail_ = &look_.AddPhrase(*opponentGroup_, Type::Caption, "");
    for (int faction = 0; faction < 2; ++faction) {
        const Glyph sign = SignOf(static_cast<Faction>(faction));
        own_->ButtonOf(faction).SetGlyph(sign);
        // The longer name has more room, so that both are in type of one size.
        own_->ButtonOf(faction).SetSizeHint({.MinHeight = look_.ControlHeight, .FlexibleWidth = 1});
        opponent_->ButtonOf(faction + 1).SetGlyph(sign);
    }
}

void LobbyScreen::Choose(const std::function<void()>& change) {
    change();
    Refresh();
}

void LobbyScreen::Refresh() {
    for (std::size_t i = 0; i < cards_.size(); ++i) {
        const Operation& operation = Operation::All[i];
        const bool chosen = operation.Kind == choice_.Kind;
        cards_[i]->SetName(Text(operation.Title));
        cards_[i]->SetState(ItemCard::State::Available);
        cards_[i]->SetChosen(chosen);
        if (chosen) {
            title_->SetKey(operation.Title);
            std::string notice;
            for (const std::string_view key : operation.Notices) {
                notice += (notice.empty() || key.empty() ? "" : "\n") + Text(key);
            }
            notice_->SetText(notice);
            start_->SetKey(operation.Start);
        }
    }
    for (const MapCard& map : maps_) {
        const bool chosen = map.Biome == choice_.Biome;
        map.Card->SetColor(chosen ? Mix(Palette::Raised, look_.Accent, 0.4f) : Palette::Sunken);
        map.Card->SetShape({.Radius = 4, .Line = chosen ? look_.Accent : Palette::Line});
    }
    for (int i = 0; i < 2; ++i) {
        const auto name = FactionDefinitions::FactionName(static_cast<Faction>(i), CurrentLanguage());
        own_->ButtonOf(i).SetCaption(name);
        // Three have no room for names.
        opponent_->ButtonOf(i + 1).SetHint(std::string(name));
    }
    profile_->SetCaption(Text("profileLevel", {ToText(level_)}));
    difficulty_->SetChosen(
        static_cast<int>(std::ranges::find(Difficulties, choice_.Difficulty) - Difficulties.begin()));
    shownSide_ = choice_.Own;
    own_->SetChosen(static_cast<int>(choice_.Own));
    sideDetail_->SetKey(choice_.Own == Faction::Vanguard ? "lobby_side_vanguard" : "lobby_side_syndicate");
    opponentDetail_->SetKey(choice_.Opponent ? FactionDefinitions::FactionName(*choice_.Opponent, CurrentLanguage())
                                             : "lobby_anybody");
    opponent_->SetChosen(choice_.Opponent ? static_cast<int>(*choice_.Opponent) + 1 : 0);

    // A lesson has its own map and opponent. In a sandbox, that one is only a target.
    const bool isLesson = choice_.Kind == MatchKind::Training;
    const bool isContest = Match::IsContest(choice_.Kind);
    lessonGroup_->SetActive(isLesson);
    mapGroup_->SetActive(!isLesson);
    ownGroup_->SetActive(!isLesson);
    opponentGroup_->SetActive(!isLesson);
    difficultyGroup_->SetActive(isContest);
    stormGroup_->SetActive(isContest);
}

void LobbyScreen::Place() {
    const Vector2 room = canvas_->SafeArea().Size();
    const Padding inner = std::get<StackLayout>(briefing_->GetLayout()).Padding;
    float right = room.x - 2 * Edge;
    heading_->SetActive(false);
    const float operations = operations_->PreferredHeight(right) + 3 * CardHeight + 2 * CardGap;
    // A phone that is held upright; lying, it has no room for two panels below each other.
    const bool isNarrow = MenuSizeFor(room) == MenuSize::Narrow && room.y >= Edge + operations + LeastBriefing;
    if (isNarrow) {
        // Two cards side by side, and the briefing below them.
        const float card = (right - inner.Left - inner.Right - CardGap) / 2;
        const float top = Edge + operations;
        list_->SetLayout(GridLayout{.Cell = {card, CardHeight}, .Spacing = Vector2(CardGap), .Columns = 2});
        operations_->SetPlacement(Placement::Between({0, 1}, {1, 1}, {Edge, -top}, {-Edge, -Edge}));
        briefing_->SetPlacement(Placement::Between({0, 0}, {1, 1}, {Edge, Edge}, {-Edge, -top - CardGap}));
    } else {
        // The buttons at its lower end need their room, the first one for its words.
        constexpr float Words = 80;
        const float buttons = Words + 3 * (look_.ControlHeight + 8) + inner.Left + inner.Right;
        const float left = std::max(buttons, std::min(290.0f, 0.42f * room.x));
        right = std::min(400.0f, right - left - Edge);
        list_->SetLayout(StackLayout{.Spacing = CardGap, .ExpandWidth = true});
        operations_->SetPlacement(Placement::Between({0, 0}, {0, 1}, {Edge, Edge}, {Edge + left, -Edge}));
        briefing_->SetPlacement(Placement::Between({1, 0}, {1, 1}, {-Edge - right, Edge}, {-Edge, -Edge}));
    }
    heading_->SetActive(!isNarrow && room.y >= LeastForHeading);
    // So large that the lesson fills its panel, beside the title and the button.
    constexpr float Others = 250;
    const float lesson = std::clamp((room.y - Others) / static_cast<float>(std::size(Lesson)) - 8, 44.0f, 104.0f);
    for (Image* picture : lessonPictures_) {
        picture->SetSizeHint({.MinWidth = lesson, .PreferredWidth = lesson, .PreferredHeight = lesson});
    }
    const float cell = (right - inner.Left - inner.Right - (MapColumns - 1) * MapGap) / MapColumns;
    mapGrid_->SetLayout(GridLayout{.Cell = {cell, cell / 2 + 20}, .Spacing = Vector2(MapGap), .Columns = MapColumns});
}

}  // namespace Ordovan::UI
