#pragma once

#include "Base/Errors.h"

namespace Ordovan::Rules {

/// What a match needs finds no room on this map: another one may have it.
class NoRoomError : public InvalidOperationError {
public:
    using InvalidOperationError::InvalidOperationError;
};

}  // namespace Ordovan::Rules
