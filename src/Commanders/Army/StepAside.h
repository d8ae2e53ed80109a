#pragma once

// Soldiers get out of the way of harvesters, which would drive over them: three once went through a whole guard. From
// tanks nobody runs, or nobody would shoot at them.

#include "Commanders/Mind/AiBlackboard.h"

namespace Ordovan::Commanders {

/// Easy commanders' soldiers stay where they are.
void StepAside(AiBlackboard& board);

}  // namespace Ordovan::Commanders
