/*
 * Keeps one match going while the page is shown. Showing it starts a coroutine that waits for a
 * match made in the background and then builds the battle in steps. Update advances that coroutine
 * once a frame and passes its share to the loading screen. Hiding the page drops the coroutine,
 * the screen and the battle, whichever of them exist. A restart goes the same way: the battle
 * raises a flag, and the next Update ends it and begins anew.
 */
#include "Skirmish.h"

#include "Base/Beside.h"
#include "Base/Enums.h"
#include "Engine/System/Folders.h"
#include "Hosting/Start/MatchRequest.h"

namespace Ordovan::Gallery {

using namespace Engine;

namespace {

constexpr std::string_view Biome = "desert";
constexpr std::int32_t Seed = 7;

}  // namespace

Skirmish::Skirmish(Application& application, StoredSettings& stored, UI::InterfaceKit& kit)
    : Page(application.Scene, "Skirmish"),
      stage_(Bootstrap::Stage::Of(application, stored)),
      kit_(kit),
      quality_(Root.AddChild("Quality").Add<Presentation::RenderQualityController>(stage_.Graphics)),
      audio_(Root.AddChild("Sound").Add<Presentation::AudioManager>(AssetFolder())) {}

void Skirmish::Show(bool shown, Faction side) {
    Root.SetActive(shown);
    // Kept even while a match is running, but it counts only from the next Begin.
    side_ = side;
    if (!shown) {
        End();
    } else if (!battle_ && !loading_) {
        Begin();
    }
}

void Skirmish::Begin() {
    // As the visitor has chosen it on the other pages.
    constexpr EnumTable<RenderQuality, Presentation::GraphicsQuality> Tiers{{Presentation::GraphicsQuality::Low,
                                                                             Presentation::GraphicsQuality::Medium,
                                                                             Presentation::GraphicsQuality::High}};
    quality_.SetTier(Tiers[stage_.Graphics.Settings.Quality], false);
    screen_.emplace(kit_.LookOf(side_), UI::LoadingScreen::Subject{.Biome = Biome});
    loading_ = Load();
}

void Skirmish::End() {
    // The coroutine goes before the battle's node, because it may still hold a half-done Build of
    // that battle.
    restarts_.End();
    loading_.reset();
    screen_.reset();
    if (battle_) {
        battle_->GetNode().Destroy();
    }
}

Gradual Skirmish::Load() {
    auto coming = Beside(Hosting::CreateMatch, Hosting::MatchRequest{.Kind = Match::MatchKind::Blitz,
                                                                     .Biome = std::string(Biome),
                                                                     .Seed = Seed,
                                                                     .Difficulty = "easy",
                                                                     .HumanFaction = side_});
    while (!IsReady(coming)) {
        co_yield 0.0f;
    }
    Node& node = Root.AddChild("Battle");
    // Stays inactive until Build is through, so that no half-built battle runs or shows.
    node.SetActive(false);
    battle_ = node.Add<Bootstrap::Battle>(stage_, kit_, audio_, coming.get(), UI::AddCompactPanels);
    battle_->CanRestart = true;
    // Only sets a flag, because End would destroy the battle while it is still in the middle of
    // this call.
    restarts_ = battle_->RestartWanted.Subscribe([this] { isOver_ = true; });
    for (Gradual building = battle_->Build(); !building.Advance();) {
        co_yield building.Share();
    }
    node.SetActive(true);
}

void Skirmish::Update(double, float) {
    if (std::exchange(isOver_, false)) {
        End();
        Begin();
    }
    if (!loading_) {
        return;
    }
    if (loading_->Advance()) {
        loading_.reset();
        screen_.reset();
    } else {
        screen_->SetShare(loading_->Share());
    }
}

}  // namespace Ordovan::Gallery
