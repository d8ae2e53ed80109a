/*
 * Cuts texts between whole UTF-8 characters and puts an ellipsis at the end, with FitToWidth
 * searching for the longest cut that still measures narrow enough.
 */
#include "Engine/Ui/Text/LabelFit.h"

#include "Base/Text.h"

namespace Ordovan::Engine::LabelFit {

std::string Ellipsize(std::string_view text, std::size_t maxChars) {
    if (maxChars == 0 || Utf16Length(text) <= maxChars) {
        return std::string(maxChars == 0 ? "" : text);
    }
    std::size_t end = 0;
    // Staying below the limit leaves one place for the ellipsis: "abcdef" at 4 becomes "abc…".
    for (std::size_t next = 0; DecodeUtf8(text, next) && Utf16Length(text.substr(0, next)) < maxChars;) {
        end = next;
    }
    return std::string(text.substr(0, end)) + std::string(Ellipsis);
}

std::string FitToWidth(std::string_view text, float maxWidth, const std::function<float(const std::string&)>& measure) {
    std::string best(text);
    if (measure(best) <= maxWidth) {
        return best;
    }
    best.clear();
    // The search by halves relies on longer cuts never being narrower. Starting at 1 keeps high
    // from wrapping below 0.
    std::size_t low = 1;
    for (std::size_t high = Utf16Length(text); low <= high;) {
        const std::size_t middle = (low + high) / 2;
        std::string shorter = Ellipsize(text, middle);
        if (measure(shorter) <= maxWidth) {
            best = std::move(shorter);
            low = middle + 1;
        } else {
            high = middle - 1;
        }
    }
    return best;
}

}  // namespace Ordovan::Engine::LabelFit
