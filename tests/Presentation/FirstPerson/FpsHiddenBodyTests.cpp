/*
 * Checks that a soldier's body casts nothing but its shadow while an FpsHiddenBody exists, that it
 * gets its former settings back afterwards, and that it may vanish before the object that hides
 * it. Both tests run a frame before they ask for the visual root.
 */
#include <gtest/gtest.h>

#include "Presentation/Battlefield.h"
#include "Presentation/FirstPerson/FpsHiddenBody.h"

namespace Ordovan::Presentation {
namespace {

using namespace Engine;

std::vector<ShadowCasting> ShadowsOf(const Node& body) {
    std::vector<ShadowCasting> shadows;
    for (const Drawable* part : body.FindAll<Drawable>()) {
        shadows.push_back(part->Shadows);
    }
    return shadows;
}

TEST(FpsHiddenBody, LeavesTheShadowAndGivesTheRestBack) {
    Battlefield field;
    const Match::EntityKey soldier = field.Add("Minigunner", {10, 0, 10}).Key;
    field.Frame();
    const Node& body = *field.Entities.VisualRoot(soldier);
    const std::vector<ShadowCasting> before = ShadowsOf(body);
    // Two empty lists would compare equal below and prove nothing.
    ASSERT_FALSE(before.empty());
    {
        const FpsHiddenBody hidden(body);
        EXPECT_EQ(ShadowsOf(body), std::vector(before.size(), ShadowCasting::Only));
    }
    EXPECT_EQ(ShadowsOf(body), before);
}

TEST(FpsHiddenBody, OutlivesASoldierWhoFalls) {
    Battlefield field;
    const Match::EntityKey soldier = field.Add("Minigunner", {10, 0, 10}).Key;
    field.Frame();
    const FpsHiddenBody hidden(*field.Entities.VisualRoot(soldier));
    // With Known emptied, the next frame drops the visual, so the destructor of hidden runs at the
    // end of the test with its drawables gone.
    field.Known.clear();
    field.Frame();
    EXPECT_FALSE(field.Entities.VisualRoot(soldier));
}

}  // namespace
}  // namespace Ordovan::Presentation
