#pragma once

#include <type_traits>

#include "Base/Errors.h"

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

/// Throws FormatError.
inline void RequireSound(bool holds) {
    if (!holds) {
        throw FormatError("A value is out of its bounds.");
    }
}

}  // namespace Ordovan::Networking
