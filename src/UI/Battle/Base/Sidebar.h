#pragma once

#include <array>

#include "UI/Battle/Base/BuildingActions.h"
#include "UI/Battle/Base/OfferCards.h"
#include "UI/Battle/Base/PlaceButtons.h"
#include "UI/Battle/Base/PlacementTool.h"
#include "UI/Battle/Base/QueueRows.h"
#include "UI/Battle/Base/Superweapons.h"
#include "UI/Look/HudLayout.h"

namespace Ordovan::UI {

/// Where the player builds a base and trains an army: menus with cards, what the selected building can do, and the
/// superweapons. B and F1 to F5 open the menus.
class Sidebar final : public BattlePanel {
public:
    explicit Sidebar(const BattleDesk& desk);

    void Present(const Match::PlayerPicture& picture) override;
    void Update() override;

private:
    /// A room of its own at the edge for fingers; else the sidebar itself.
    Engine::Element& AddRoom(Engine::Placement (HudLayout::*place)() const);
    void Place();
    /// Now, while the battle is still being made: then no menu opens with blank pictures.
    void AskForPictures() const;
    void Open(Menu menu);
    /// A finger on the menu that is open puts the drawer away, and brings it back.
    void Toggle(Menu menu);
    void MarkTab();
    void ShowOffers();
    void ShowActions(const Match::PlayerPicture& picture);
    void Fold(bool folded);
    /// A factory that was just selected opens its menu. On a phone, the menu makes room for those who are commanded.
    void FollowSelection();
    /// Start then brings it to the open menu.
    void GuideGamepad() const;
    bool Hear(Engine::Key key);

    /// Where the player looks: the pointer, or what they have pressed without one.
    Engine::Vector2 NotePlace() const;
    /// What the note has to leave to panels, at the right and below.
    Engine::Vector2 TakenFromNote() const;
    /// Why something was refused.
    void Explain(const std::string& refusal);
    void Order(const Offer& offer);
    const std::optional<Match::EntityKey>& Selected() const { return desk_.Controls.Selection.SelectedBuilding(); }

    const BattleDesk& desk_;
    PointerNote note_;
    PlacementTool placement_;
    TargetTool target_;
    PlaceButtons placeButtons_;
    OwnedCanvas canvas_;
    Engine::Image& panel_;
    struct Room {
        Engine::Element* Space;
        Engine::Placement (HudLayout::*Place)() const;
    };
    std::vector<Room> rooms_;
    Engine::Element& tabRow_;
    std::array<PushButton*, MenuCount> tabs_{};
    OfferCards cards_;
    // Below the cards of units: what is in the works where they are trained.
    Engine::Element& works_;
    Phrase& lowPower_;
    Phrase& queueTitle_;
    Engine::ScrollView& queueList_;
    QueueRows queue_;
    // Below the cards, which stay where they are when these come and go.
    BuildingActions actions_;
    Superweapons superweapons_;
    PushButton& handle_;
    Subscription answers_;
    /// What the mouse was on when something was refused.
    Engine::Handle<const Engine::Element> refused_;

    /// What is open, if it isn't put away to show more of the battle.
    Menu& menu_;
    bool& isFolded_;
    /// What the cards show.
    std::shared_ptr<const Match::PlayerPicture> shown_;
    std::optional<Match::EntityKey> followed_;
    /// Units were selected in the last frame. None before the first look.
    std::optional<bool> commands_;
};

}  // namespace Ordovan::UI
