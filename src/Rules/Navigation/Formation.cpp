#include "Rules/Navigation/Formation.h"

#include <algorithm>
#include <cmath>

#include "Base/Errors.h"
#include "Base/Trigonometry.h"
#include "Rules/Navigation/SpatialIndex.h"

namespace Ordovan::Rules {

namespace {

constexpr double MaxSpacing = 256;

std::vector<EntityKey> SortedKeys(std::span<const EntityKey> keys) {
    std::vector<EntityKey> sorted(keys.begin(), keys.end());
    std::sort(sorted.begin(), sorted.end());
    for (const EntityKey& key : sorted) {
        if (!key.IsValid() || key.MatchUid != sorted.front().MatchUid) {
            throw ArgumentError("Invalid formation key.");
        }
    }
    if (std::adjacent_find(sorted.begin(), sorted.end()) != sorted.end()) {
        throw ArgumentError("Duplicate formation key.");
    }
    return sorted;
}

}  // namespace

std::vector<FormationSlot> CreateFormation(std::span<const EntityKey> keys, const WorldPosition& center, double spacing,
                                           double headingRadians) {
    if (keys.empty() || keys.size() > CoreLimits::MaxSelection || !center.IsInWorld() ||
        !(spacing > 0 && spacing <= MaxSpacing) || !std::isfinite(headingRadians)) {
        throw ArgumentError("Invalid formation.");
    }
    const std::vector<EntityKey> sorted = SortedKeys(keys);
    const int count = static_cast<int>(sorted.size());
    const int columns = static_cast<int>(std::ceil(std::sqrt(count)));

    // An incomplete last row shifts the block, so that its centre of mass stands on `center`.
    double columnSum = 0;
    double rowSum = 0;
    for (int slot = 0; slot < count; ++slot) {
        columnSum += slot % columns;
        rowSum += slot / columns;
    }
    const double cosine = Cos(headingRadians);
    const double sine = Sin(headingRadians);
    std::vector<FormationSlot> slots;
    slots.reserve(sorted.size());
    for (int slot = 0; slot < count; ++slot) {
        const double across = (slot % columns - columnSum / count) * spacing;
        const double along = (slot / columns - rowSum / count) * spacing;
        const WorldPosition goal{center.X + cosine * across - sine * along, center.Y,
                                 center.Z + sine * across + cosine * along};
        if (!goal.IsInWorld()) {
            throw ArgumentError("Formation exceeds finite world bounds.");
        }
        slots.push_back({sorted[static_cast<std::size_t>(slot)], goal});
    }
    return slots;
}

}  // namespace Ordovan::Rules
