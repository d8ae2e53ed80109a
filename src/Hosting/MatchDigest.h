#pragma once

#include <string>

#include "Rules/MatchRules.h"

namespace Ordovan::Hosting {

/// One hash over every entity, all credits and what each team sees and has seen. Two matches with the same digest went
/// the same way.
std::string DigestOf(const Rules::MatchRules& rules);

}  // namespace Ordovan::Hosting
