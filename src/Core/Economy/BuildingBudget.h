#pragma once

// How a building is paid: credits are held back first and taken only when the building stands.

#include <cstdint>
#include <memory>

#include "Core/Match/Roster.h"

namespace Ordovan::Core {

/// Credits held back for one purchase. Letting go of it without a commit releases them.
class IBuildingReservation {
public:
    virtual ~IBuildingReservation() = default;
    virtual const MatchStamp& Stamp() const = 0;
    virtual std::int64_t Owner() const = 0;
    virtual double Amount() const = 0;
    /// Held back, and neither taken nor released.
    virtual bool IsActive() const = 0;
    virtual bool IsCommitted() const = 0;
    /// Takes the credits; once.
    virtual bool TryCommit() = 0;
    virtual void Cancel() = 0;
    /// Gives back what was taken; once.
    virtual void Rollback() = 0;
};

class IBuildingBudget {
public:
    virtual ~IBuildingBudget() = default;
    /// Counts what is already held back for that owner.
    virtual bool HasCredits(std::int64_t owner, double amount) const = 0;
    /// Null when it cannot be done.
    virtual std::unique_ptr<IBuildingReservation> TryReserve(const MatchStamp& stamp, std::int64_t owner,
                                                             double amount) = 0;
};

}  // namespace Ordovan::Core
