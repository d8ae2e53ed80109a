/*
 * Lends point lights to short flares. Flash takes a lamp from FreeLamp and lights it, and Fade
 * dims the burning ones and frees those whose time is up. Lamps are made on demand and kept for
 * reuse.
 */
#include "Presentation/Effects/Kit/FlashLights.h"

#include <algorithm>

#include "Base/Enums.h"
#include "Engine/Scene/Scene.h"
#include "Presentation/Quality/GraphicsQuality.h"

namespace Ordovan::Presentation {

using namespace Engine;

namespace {

constexpr EnumTable<RenderQuality, std::size_t> MostLamps{{6, 16, 32}};

}  // namespace

FlashLights::Lamp& FlashLights::FreeLamp() {
    const auto free = std::ranges::find(lamps_, false, &Lamp::Burns);
    if (free != lamps_.end()) {
        return *free;
    }
    // The limit only stops new lamps: those made at a higher quality stay in use.
    if (lamps_.size() < MostLamps[CurrentTier(node_.GetScene())]) {
        return lamps_.emplace_back(Lamp{.Bulb = &node_.AddChild("Flash").Add<Light>(LightKind::Point)});
    }
    return *std::ranges::min_element(lamps_, {}, &Lamp::OutAt);
}

void FlashLights::Flash(const Vector3& at, const Flare& flare) {
    Lamp& lamp = FreeLamp();
    // The lamp keeps its own bulb; everything else starts anew.
    lamp = {lamp.Bulb, flare, node_.GetScene().Time().Now, true};
    lamp.Bulb->GetNode().SetLocalPosition(at);
    lamp.Bulb->Tint = flare.Tint;
    lamp.Bulb->Range = flare.Range;
    lamp.Bulb->Intensity = flare.Intensity;
    lamp.Bulb->SetEnabled(true);
}

void FlashLights::Fade() {
    const double now = node_.GetScene().Time().Now;
    for (Lamp& lamp : lamps_) {
        if (!lamp.Burns) {
            continue;
        }
        // A flare of 0.1 seconds has 0.75 left after 0.025, so intensity 20 drops to 15.
        const float rest = 1 - static_cast<float>((now - lamp.LitAt) / lamp.Of.Seconds);
        lamp.Burns = rest > 0;
        lamp.Bulb->SetEnabled(lamp.Burns);
        lamp.Bulb->Intensity = lamp.Of.Intensity * std::max(rest, 0.0f);
    }
}

}  // namespace Ordovan::Presentation
