#pragma once

#include <vector>

#include "Engine/Ui/PanelFocusOrder.h"
#include "UI/Battle/Base/OfferCards.h"
#include "UI/Battle/Base/PlaceButtons.h"
#include "UI/Battle/Base/PlacementTool.h"
#include "UI/Battle/Base/QueueRows.h"
#include "UI/Battle/Compact/ToastPresenter.h"
#include "UI/Screens/MatchResult.h"

namespace Ordovan::UI {

/// A whole match in one small panel: credits and power at the top, what to build at the right, and at the left what is
/// being trained and what the selected building could train. It tells what was refused, and how the match has ended.
/// PageUp and PageDown, or the shoulder buttons of a gamepad, go from list to list, and arrows through one.
class SliceHud final : public BattlePanel {
public:
    explicit SliceHud(const BattleDesk& desk);

    void Present(const Match::PlayerPicture& picture) override;
    void Update() override;

private:
    /// Where one can be walked to.
    void RegisterList(std::string id, Engine::Element& list);
    std::vector<Engine::Selectable*> ControlsIn(const Engine::Element& list) const;
    bool Hear(Engine::Key key);

    void Place();
    void ShowLists(const Match::PlayerPicture& picture);

    void RequestPlaceBuilding(const Offer& offer);
    void RequestProduceUnit(const Offer& offer);
    /// False when it can't be had: then the player is told why.
    bool Grants(const Offer& offer, Match::CommandKind order);
    const std::optional<Match::EntityKey>& Selected() const { return desk_.Controls.Selection.SelectedBuilding(); }

    const BattleDesk& desk_;
    PointerNote note_;
    PlacementTool placement_;
    TargetTool target_;
    PlaceButtons placeButtons_;
    OwnedCanvas canvas_;
    Engine::Image& pill_;
    Engine::Label& credits_;
    Engine::Label& power_;
    Engine::Image& toastBox_;
    Engine::Label& toastText_;
    Engine::Image& buildMenu_;
    OfferCards buildCards_;
    Engine::Element& queueColumn_;
    QueueRows queue_;
    Engine::Image& trainMenu_;
    Phrase& trainTitle_;
    OfferCards trainCards_;
    MatchResult result_;

    ToastPresenter toast_{3, 1, 0.5};
    Subscription answers_;
    Engine::PanelFocusOrder order_;
    int lists_ = 0;
    std::optional<Match::EntityKey> followed_;
};

}  // namespace Ordovan::UI
