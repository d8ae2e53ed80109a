/*
 * Decides which keys and definition ids are well formed, without asking whether what they name
 * exists.
 */
#include "Match/Entities/Entity.h"

#include <algorithm>

#include "Base/Enums.h"

namespace Ordovan::Match {
namespace {

// Not std::isalpha and its kin: those follow the machine's language.
constexpr bool IsLetter(char character) {
    return (character >= 'A' && character <= 'Z') || (character >= 'a' && character <= 'z');
}

constexpr bool IsWordCharacter(char character) {
    return IsLetter(character) || (character >= '0' && character <= '9') || character == '_';
}

}  // namespace

bool EntityKey::IsValid() const {
    return !MatchUid.IsNone() && IsDefined(Kind) && CoreLimits::PositiveId(Id);
}

bool CoreLimits::DefinitionId(std::string_view id) {
    // The empty test has to precede front(), which an empty view does not have. Tank_2 passes,
    // 2Tank fails on its first character.
    return !id.empty() && id.size() <= 64 && IsLetter(id.front()) && std::ranges::all_of(id, IsWordCharacter);
}

}  // namespace Ordovan::Match
