#pragma once

// How players are told of those whom they play with and against.

#include <cstdint>
#include <string>
#include <vector>

#include "Match/Picture/PlayerPicture.h"

namespace Ordovan::UI {

/// One name after the other.
std::string Listed(const std::vector<std::string>& names);
/// What they call themselves.
std::string NameOf(const Match::PlayerPicture& picture, std::int64_t owner);
/// Who is missing, and for how long yet or why: one sentence or two.
std::string AbsenceText(const Match::PlayerPicture& picture, const Match::MissingPlayer& missing);
/// Of all others who are missing, a line each.
std::vector<std::string> AbsenceTexts(const Match::PlayerPicture& picture);

}  // namespace Ordovan::UI
