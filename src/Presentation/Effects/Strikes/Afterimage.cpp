/*
 * Brightens the picture after a blast, then darkens it, and tints it toward orange, all by one
 * look of its own in the shared render settings. Dazzle and Redden only set the state; Update lets
 * it run down in scene time, and Show builds the look from it. Once both effects are over, the
 * look is gone and Update does nothing.
 */
#include "Presentation/Effects/Strikes/Afterimage.h"

#include <algorithm>

#include "Engine/Geometry.h"
#include "Engine/Scene/Scene.h"

namespace Ordovan::Presentation {

using namespace Engine;

namespace {

/// Above biomes and tiers of quality.
constexpr int Priority = 30;

// After the white, the picture is darker than before by this share of the flash.
constexpr float DarkFrom = 0.18f;
constexpr float DarkUntil = 0.45f;
constexpr float DazzleSeconds = 1;
constexpr float DarkShare = 0.4f;
constexpr float DarkestStops = 1.1f;

}  // namespace

void Afterimage::Dazzle(float stops) {
    // Where blasts follow each other, the picture doesn't flicker.
    if (dazzle_ == 0) {
        dazzle_ = stops;
        dazzledFor_ = 0;
    }
}

void Afterimage::Redden(float seconds) {
    glow_ = 1;
    glowPerSecond_ = 1 / seconds;
}

void Afterimage::Update() {
    if (dazzle_ > 0 || glow_ > 0) {
        const auto seconds = static_cast<float>(GetScene().Time().Delta);
        dazzledFor_ += seconds;
        dazzle_ = dazzledFor_ < DazzleSeconds ? dazzle_ : 0;
        glow_ = std::max(glow_ - glowPerSecond_ * seconds, 0.0f);
        Show();
    }
}

void Afterimage::Show() {
    // Its own look goes first: ResolvedLook would otherwise count it in, and each frame's flash
    // would pile onto the last.
    settings_.Looks.erase(Priority);
    if (dazzle_ > 0 || glow_ > 0) {
        const Look look = settings_.ResolvedLook();
        const float sees = Smooth(WhiteSeconds, DarkFrom, dazzledFor_);
        const float white = dazzle_ * (1 - sees);
        // Dazzle(8) would darken by 3.2 stops and is held at 1.1; Dazzle(1.1) darkens by 0.44.
        const float dark =
            std::min(DarkShare * dazzle_, DarkestStops) * sees * (1 - Smooth(DarkUntil, DazzleSeconds, dazzledFor_));
        const Color& filter = *look.Filter;
        settings_.Looks[Priority] = {
            .Exposure = *look.Exposure + white - dark,
            .Saturation = *look.Saturation / (1 + white),
            .Filter = Color(filter.R, filter.G * (1 - 0.16f * glow_), filter.B * (1 - 0.38f * glow_))};
    }
}

void Afterimage::Destroyed() {
    settings_.Looks.erase(Priority);
}

}  // namespace Ordovan::Presentation
