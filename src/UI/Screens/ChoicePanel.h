#pragma once

#include <string>
#include <vector>

#include "UI/Look/Pieces/ChoiceRow.h"
#include "UI/Screens/MatchChoice.h"

namespace Ordovan::UI {

/// The lobby's right panel: what the chosen kind of match lets the player choose, and the button that begins it.
class ChoicePanel {
public:
    /// Writes what the player chooses into `choice`, which outlives the panel.
    ChoicePanel(const Look& look, Engine::Element& parent, MatchChoice& choice, std::function<void()> play);
    ChoicePanel(const ChoicePanel&) = delete;

    /// The texts are about the chosen kind of match.
    void Show(std::string_view title, std::string_view notice, std::string_view start);
    /// A text that stays until the player chooses something else.
    void Tell(std::string_view key);
    /// Each frame.
    void Update();
    /// `width` is that of the panel, on a screen of this height.
    void Place(const Engine::Placement& place, float width, float height);

private:
    struct MapCard {
        std::string Biome;
        Engine::Button* Card;
    };

    Engine::Element& AddGroup(Engine::Element& parent, std::string_view key);
    /// What the player will learn.
    void AddLesson(Engine::Element& parent);
    void AddMaps(Engine::Element& parent);
    void AddSides(Engine::Element& parent);
    void ShowChoice();

    const Look& look_;
    MatchChoice& choice_;
    MatchChoice shown_;
    Engine::Image& panel_;
    Phrase* title_ = nullptr;
    Phrase* notice_ = nullptr;
    Phrase* news_ = nullptr;
    PushButton* start_ = nullptr;
    // What only some kinds of match let the player choose.
    Engine::Element* lessonGroup_ = nullptr;
    std::vector<Engine::Image*> lessonPictures_;
    std::vector<Phrase*> lessonWords_;
    Engine::Element* mapGroup_ = nullptr;
    Engine::Element* mapGrid_ = nullptr;
    std::vector<MapCard> maps_;
    Engine::Element* difficultyGroup_ = nullptr;
    ChoiceRow* difficulty_ = nullptr;
    Engine::Element* ownGroup_ = nullptr;
    ChoiceRow* own_ = nullptr;
    Phrase* sideDetail_ = nullptr;
    Engine::Element* opponentGroup_ = nullptr;
    ChoiceRow* opponent_ = nullptr;
    Phrase* opponentDetail_ = nullptr;
    Engine::Element* stormGroup_ = nullptr;
};

}  // namespace Ordovan::UI
