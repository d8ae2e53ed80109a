#pragma once

#include <type_traits>

#include "Base/Errors.h"
#include "Definitions/GameDefinition.h"

namespace Ordovan::Networking {

/// Whether a description of a record is used to write it, or to read it.
enum class Way { Write, Read };

/// What is written is constant.
template <Way W, typename Record>
using RecordFor = std::conditional_t<W == Way::Write, const Record, Record>;

template <Way W>
class ByteFields;
template <Way W>
class JsonFields;

// The formats allow numbers that no match ever reaches, and that the game couldn't reckon with. What arrives is brought
// back to these.

inline constexpr double MostAmount = 1'000'000'000;
/// Of a place from the map's corner.
inline constexpr double MostDistance = 2.0 * GameDefinition::Default.MapWidth;
/// Units a second. Nothing flies faster.
inline constexpr double MostSpeed = 128;
/// In radians: units that turn round and round don't count from 0 again.
inline constexpr double MostAngle = 1'000'000;

/// Throws FormatError.
inline void RequireSound(bool holds) {
    if (!holds) {
        throw FormatError("A value is out of its bounds.");
    }
}

}  // namespace Ordovan::Networking
