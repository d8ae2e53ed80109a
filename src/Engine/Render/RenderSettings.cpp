/*
 * Folds the looks into one, starting from the engine's own values.
 */
#include "Engine/Render/RenderSettings.h"

namespace Ordovan::Engine {

Look RenderSettings::ResolvedLook() const {
    Look all{
        .Bloom = 0.5f, .Vignette = 0.2f, .Exposure = 0.3f, .Contrast = 1.12f, .Saturation = 1.08f, .Filter = Color{}};
    // Asks whether a value is set, not what it is: a Bloom of 0 still replaces 0.5.
    const auto take = [](auto& value, const auto& newer) {
        if (newer) {
            value = newer;
        }
    };
    // The map runs by rising key, so 10 overwrites 5.
    for (const auto& [priority, look] : Looks) {
        take(all.Bloom, look.Bloom);
        take(all.Vignette, look.Vignette);
        take(all.Exposure, look.Exposure);
        take(all.Contrast, look.Contrast);
        take(all.Saturation, look.Saturation);
        take(all.Filter, look.Filter);
    }
    return all;
}

}  // namespace Ordovan::Engine
