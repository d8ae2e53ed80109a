#include "UI/Screens/ChoicePanel.h"

#include <algorithm>
#include <array>

#include "Base/Text.h"
#include "Definitions/BiomeDefinitions.h"
#include "Definitions/FactionDefinitions.h"
#include "UI/Look/Pictures/MapPicture.h"

namespace Ordovan::UI {

using namespace Engine;
using Match::MatchKind;

namespace {

constexpr int MapColumns = 3;
constexpr float MapGap = 6;
/// What each step of the lesson is about, and whether that is an enemy's.
constexpr std::pair<std::string_view, bool> Lesson[] = {{"Minigunner", false}, {"Minigunner", true},
                                                        {"Barracks", false},   {"Harvester", false},
                                                        {"Minigunner", false}, {"PowerPlant", true}};
constexpr std::array<std::string_view, 3> Difficulties{"easy", "normal", "hard"};

std::string LessonKey(std::size_t step) {
    return "training_step" + ToText(step + 1);
}

}  // namespace

ChoicePanel::ChoicePanel(const Look& look, Element& parent, MatchChoice& choice, std::function<void()> play)
    : look_(look), choice_(choice), panel_(look.AddPanel(parent, Placement::Fill())) {
    title_ = &look.AddPhrase(panel_, Type::Title, "");
    title_->SetFontSize(22);
    ScrollView& view = look.AddList(panel_);
    Element& list = view.Content();
    list.SetLayout(StackLayout{.Spacing = 14, .ExpandWidth = true});
    // Phones need the room for what can be chosen.
    notice_ = &look.AddPhrase(look.Touch ? list : panel_, Type::Caption, "");
    look.AddDivider(panel_);
    view.MoveToFront();
    AddLesson(list);
    AddMaps(list);
    difficultyGroup_ = &AddGroup(list, "hub_difficulty");
    difficulty_ =
        &ChoiceRow::AddTo(*difficultyGroup_, look, {"lobby_easy", "lobby_normal", "lobby_hard"},
                          [this](int level) { choice_.Difficulty = Difficulties[static_cast<std::size_t>(level)]; });
    AddSides(list);
    stormGroup_ = &look.AddColumn(list);
    look.AddSwitch(*stormGroup_, "lobby_storms", choice.IonStorms, [this](bool on) { choice_.IonStorms = on; });
    look.AddPhrase(*stormGroup_, Type::Caption, "lobby_storms_detail");
    news_ = &look.AddPhrase(panel_, Type::Caption, "");
    news_->SetColor(Palette::Warning);
    start_ = &look.AddButton(panel_, "hub_start_ai", std::move(play), ButtonKind::Primary);
    start_->SetSizeHint({.MinHeight = std::max(46.0f, look.ControlHeight)});
}

Element& ChoicePanel::AddGroup(Element& parent, std::string_view key) {
    Element& group = look_.AddColumn(parent);
    look_.AddPhrase(group, Type::Heading, key);
    return group;
}

void ChoicePanel::AddLesson(Element& parent) {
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

void ChoicePanel::AddMaps(Element& parent) {
    mapGroup_ = &AddGroup(parent, "hub_map");
    mapGrid_ = &mapGroup_->Add("Maps");
    std::vector<std::string> biomes{"random"};
    for (const BiomeDefinition& biome : BiomeDefinitions::All()) {
        biomes.push_back(biome.Id.ToString());
    }
    for (const std::string& biome : biomes) {
        auto& card = mapGrid_->Add<Button>(biome, {}, Palette::Sunken);
        card.OnClick = [this, biome] { choice_.Biome = biome; };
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

void ChoicePanel::AddSides(Element& parent) {
    ownGroup_ = &AddGroup(parent, "lobby_side");
    own_ =
        &ChoiceRow::AddTo(*ownGroup_, look_, {"", ""}, [this](int side) { choice_.Own = static_cast<Faction>(side); });
    sideDetail_ = &look_.AddPhrase(*ownGroup_, Type::Caption, "");
    opponentGroup_ = &AddGroup(parent, "lobby_opponent");
    opponent_ = &ChoiceRow::AddTo(*opponentGroup_, look_, {"lobby_anySide", "", ""}, [this](int side) {
        choice_.Opponent = side == 0 ? std::nullopt : std::optional(static_cast<Faction>(side - 1));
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

void ChoicePanel::Show(std::string_view title, std::string_view notice, std::string_view start) {
    title_->SetKey(title);
    notice_->SetText(notice);
    start_->SetKey(start);
    ShowChoice();
}

void ChoicePanel::Tell(std::string_view key) {
    news_->SetKey(key);
    news_->SetActive(true);
}

void ChoicePanel::ShowChoice() {
    shown_ = choice_;
    news_->SetActive(false);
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
    difficulty_->SetChosen(
        static_cast<int>(std::ranges::find(Difficulties, choice_.Difficulty) - Difficulties.begin()));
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

void ChoicePanel::Update() {
    // In a room with friends, the player chooses a side, too.
    if (shown_ != choice_) {
        ShowChoice();
    }
    // The player may take up a gamepad at any time, or put it away.
    for (std::size_t i = 0; i < lessonWords_.size(); ++i) {
        lessonWords_[i]->SetKey(look_.ForHands(LessonKey(i)));
    }
}

void ChoicePanel::Place(const Placement& place, float width, float height) {
    panel_.SetPlacement(place);
    // So large that the lesson fills its panel, beside the title and the button.
    constexpr float Others = 250;
    const float lesson = std::clamp((height - Others) / static_cast<float>(std::size(Lesson)) - 8, 44.0f, 104.0f);
    for (Image* picture : lessonPictures_) {
        picture->SetSizeHint({.MinWidth = lesson, .PreferredWidth = lesson, .PreferredHeight = lesson});
    }
    const Padding inner = std::get<StackLayout>(panel_.GetLayout()).Padding;
    const float cell = (width - inner.Left - inner.Right - (MapColumns - 1) * MapGap) / MapColumns;
    mapGrid_->SetLayout(GridLayout{.Cell = {cell, cell / 2 + 20}, .Spacing = Vector2(MapGap), .Columns = MapColumns});
}

}  // namespace Ordovan::UI
