#pragma once

#include "UI/Battle/BattlePanel.h"
#include "UI/Battle/Selection/SelectionFacts.h"

namespace Ordovan::UI {

/// What is selected, and a button for everything that it can be told. It appears with a selection.
class SelectionPanel final : public BattlePanel {
public:
    explicit SelectionPanel(const BattleDesk& desk);

    void Update() override;

private:
    struct Portrait {
        Engine::Element* Frame = nullptr;
        Engine::Image* Icon = nullptr;
        Engine::Label* Count = nullptr;
        Meter* Health = nullptr;
    };

    /// For fingers, a line holds both panels, each in a list of its own that scrolls.
    Engine::Image& AddStrip();
    Engine::ScrollView& AddList();
    Engine::Image& AddPart(Engine::ScrollView* list);
    /// What Shift is to a mouse.
    PushButton& AddPlus(Engine::Element& parent) const;
    void AddPortraits(Engine::Element& parent);
    /// Lets go of all that is selected.
    PushButton& AddClose(Engine::Element& parent) const;
    void AddOrders();
    /// `word` stands below the sign where there is no hint for a finger.
    PushButton& AddOrder(Glyph glyph, std::string_view hint, std::string_view word, std::function<void()> give);
    PushButton& AddOrder(Glyph glyph, std::string_view hint, std::string_view word, Input::PlayerIntent intent);
    /// What they need most comes first.
    void SortForFingers();
    void Place();
    /// Of as many buttons as have room: none is cut in half.
    float WidthOfOrders(float room) const;
    void PlaceStrip(Engine::Placement place);

    /// Compares what is selected with what is shown.
    void Follow();
    void Show(const SelectionFacts& facts);
    void ShowPortraits(const SelectionFacts& facts);
    std::string HintOf(const SelectionFacts& facts, const SelectionFacts::Kind& kind) const;
    /// Lets go of all units but those of one kind, by its portrait.
    void KeepOnly(std::size_t kind);
    void ShowPower(const SelectionFacts& facts);
    void ShowSpecial(const SelectionFacts& facts);
    void ShowDetail(const std::string& text, Engine::Color color = Palette::Muted);
    /// The button says which one the units have.
    void ShowStance();

    const BattleDesk& desk_;
    OwnedCanvas canvas_;
    // Null where there is a mouse.
    Engine::Image* strip_ = nullptr;
    Engine::ScrollView* kindList_ = nullptr;
    Engine::ScrollView* orderList_ = nullptr;
    Engine::Image* panel_;
    Engine::Label* title_ = nullptr;
    Engine::Label* detail_ = nullptr;
    PushButton* add_ = nullptr;
    std::vector<Portrait> portraits_;
    /// How many kinds there are besides.
    Engine::Label* more_ = nullptr;
    Engine::Image* orders_;
    PushButton* attackMove_ = nullptr;
    PushButton* reverse_ = nullptr;
    PushButton* scatter_ = nullptr;
    PushButton* stanceButton_ = nullptr;
    PushButton* power_ = nullptr;
    PushButton* unload_ = nullptr;
    PushButton* special_ = nullptr;
    PushButton* steer_ = nullptr;
    /// What the facts were made of.
    std::shared_ptr<const Match::PlayerPicture> picture_;
    std::vector<Match::EntityKey> units_;
    std::optional<Match::EntityKey> building_;
    /// None while nothing is selected.
    std::optional<SelectionFacts> facts_;
    std::optional<Match::UnitStance> stance_{};
};

}  // namespace Ordovan::UI
