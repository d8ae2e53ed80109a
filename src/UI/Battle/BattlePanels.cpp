#include "UI/Battle/BattlePanels.h"

#include "UI/Battle/AlertBanner.h"
#include "UI/Battle/Base/EconomyBar.h"
#include "UI/Battle/Base/Sidebar.h"
#include "UI/Battle/Compact/SliceHud.h"
#include "UI/Battle/ConnectionNotice.h"
#include "UI/Battle/FirstPerson/FpsHud.h"
#include "UI/Battle/FirstPerson/FpsTouch.h"
#include "UI/Battle/GamepadPointer.h"
#include "UI/Battle/HudSwitch.h"
#include "UI/Battle/Map/Minimap.h"
#include "UI/Battle/Modes/BlitzClock.h"
#include "UI/Battle/Modes/SandboxPanel.h"
#include "UI/Battle/Modes/TrainingPanel.h"
#include "UI/Battle/NewsList.h"
#include "UI/Battle/PadLegend.h"
#include "UI/Battle/PauseMenu.h"
#include "UI/Battle/ScorePanel.h"
#include "UI/Battle/Selection/GroupBar.h"
#include "UI/Battle/Selection/OrderHint.h"
#include "UI/Battle/Selection/SelectionBox.h"
#include "UI/Battle/Selection/SelectionPanel.h"
#include "UI/Battle/ViewButtons.h"

namespace Ordovan::UI {
namespace {

template <typename Panel>
std::unique_ptr<BattlePanel> Make(const BattleDesk& desk) {
    return std::make_unique<Panel>(desk);
}

/// A new panel is a line here. Which one lies over which is for its layer to say.
constexpr std::unique_ptr<BattlePanel> (*All[])(const BattleDesk&) = {
    Make<PauseMenu>,   Make<SelectionBox>,   Make<GroupBar>,      Make<Minimap>,     Make<SelectionPanel>,
    Make<BlitzClock>,  Make<SandboxPanel>,   Make<TrainingPanel>, Make<AlertBanner>, Make<OrderHint>,
    Make<FpsHud>,      Make<FpsTouch>,       Make<EconomyBar>,    Make<Sidebar>,     Make<ScorePanel>,
    Make<ViewButtons>, Make<GamepadPointer>, Make<PadLegend>,     Make<HudSwitch>,   Make<ConnectionNotice>,
    Make<NewsList>,
};

constexpr std::unique_ptr<BattlePanel> (*Compact[])(const BattleDesk&) = {
    Make<SliceHud>, Make<BlitzClock>, Make<SelectionBox>, Make<OrderHint>, Make<GamepadPointer>};

template <std::size_t Count>
BattlePanelList MakeAll(std::unique_ptr<BattlePanel> (*const (&list)[Count])(const BattleDesk&),
                        const BattleDesk& desk) {
    BattlePanelList panels;
    for (const auto make : list) {
        panels.push_back(make(desk));
    }
    return panels;
}

}  // namespace

BattlePanelList AddBattlePanels(const BattleDesk& desk) {
    return MakeAll(All, desk);
}

BattlePanelList AddCompactPanels(const BattleDesk& desk) {
    return MakeAll(Compact, desk);
}

}  // namespace Ordovan::UI
