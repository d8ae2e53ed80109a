#include <gtest/gtest.h>

#include "Base/TemporaryFolder.h"
#include "Engine/System/StoredSettings.h"
#include "Engine/Ui/Text/TextBlock.h"
#include "UI/Battle/Base/OfferCards.h"
#include "UI/Look/HudLayout.h"
#include "UI/Look/InterfaceKit.h"
#include "UI/Look/LookFixture.h"

namespace Ordovan::UI {
namespace {

using namespace Engine;

class OfferCardsTests : public LookFixture {
protected:
    OfferCardsTests() { kit.UseTouch(look); }
    ~OfferCardsTests() override { SetLanguage(UiLocale::En); }

    /// Nothing stands yet, so each card names all that it requires.
    static std::vector<Offer> OffersToBeginner(Menu menu, Faction faction) {
        return OffersOf({.Player = {.Faction = faction},
                         .View = std::make_shared<const Match::ViewProjection>(),
                         .Buildings = std::make_shared<const std::vector<Match::BuildingSnapshot>>(),
                         .Queues = std::make_shared<const std::vector<Match::ProductionQueueSnapshot>>()},
                        menu);
    }
    void ExpectWhole(const std::vector<Offer>& offers) {
        for (const Offer& offer : offers) {
            const Element* card = ui.FindControl(offer.Id.Text());
            ASSERT_TRUE(card) << offer.Id.Text();
            ExpectWhole(dynamic_cast<const Label&>(*card->Find("Name")));
            ExpectWhole(dynamic_cast<const Label&>(*card->Find("Detail")));
        }
    }
    void ExpectWhole(const Label& label) {
        const float scale = canvas.Scale();
        const TextBlock text = Typeset(ui.Fonts(), label.GetText(), label.Style(), scale, label.Size() * scale);
        EXPECT_FALSE(text.Text.BrokeWord) << label.GetText();
        EXPECT_EQ(text.ShownLines, text.Text.Lines.size()) << label.GetText();
    }

    TemporaryFolder folder;
    StoredSettings stored{folder.Path()};
    InterfaceKit kit{ui, backend, stored, PlatformKind::Mobile, false};
};

TEST_F(OfferCardsTests, APhoneShowsEachNameAndAllThatItRequires) {
    const float width = HudLayout({667, 375}, true).SidebarWidth();
    for (const UiLocale language : {UiLocale::En, UiLocale::Ro}) {
        SetLanguage(language);
        for (const Faction faction : {Faction::Vanguard, Faction::Syndicate}) {
            const Look touch = kit.LookOf(faction);
            Image& panel = touch.AddPanel(canvas, Placement::At(Anchor::Center, {}, {width, 375}));
            panel.SetLayout(StackLayout{.Padding = {6, 6, 6, 6}, .ExpandWidth = true});
            OfferCards cards(touch, panel);
            for (int menu = 0; menu < MenuCount; ++menu) {
                auto offers = OffersToBeginner(static_cast<Menu>(menu), faction);
                cards.Show(offers);
                ExpectWhole(offers);
                for (Offer& offer : offers) {
                    offer.Refusal = Match::SafeRefusal::None;
                    offer.Missing.clear();
                }
                cards.Show(offers);
                ExpectWhole(offers);
            }
            panel.Destroy();
        }
    }
}

}  // namespace
}  // namespace Ordovan::UI
