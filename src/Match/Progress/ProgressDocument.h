#pragma once

// The player's progress as a text that lasts: JSON of one fixed shape, read strictly.
//
//     file.Write(WriteProgress(progress));
//     const ProgressReading reading = ReadProgress(file.Read());
//     if (reading.State == DocumentState::Intact) Use(reading.Progress);

#include <string>
#include <string_view>

#include "Match/Progress/LocalProgress.h"

namespace Ordovan::Match {

enum class DocumentState {
    Intact,
    /// A document of another version, or something else altogether: it must stay as it is.
    Foreign,
    /// Cut off or spoiled.
    Damaged
};

struct ProgressReading {
    DocumentState State{};
    /// As at the first start, unless the document is intact.
    LocalProgress Progress{};
};

constexpr std::size_t MaxDocumentSize = 65'536;

/// Throws ArgumentError for a progress that isn't valid.
std::string WriteProgress(const LocalProgress& progress);
ProgressReading ReadProgress(std::string_view text);

}  // namespace Ordovan::Match
