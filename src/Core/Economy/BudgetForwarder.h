#pragma once

#include "Core/Economy/BuildingBudget.h"

namespace Ordovan::Core {

/// Buildings need a budget before there is an economy, which in turn is built on them: this one pays with whatever
/// Target is set to later. Without one nobody can pay for anything.
class BudgetForwarder final : public IBuildingBudget {
public:
    bool HasCredits(std::int64_t owner, double amount) const override {
        return Target && Target->HasCredits(owner, amount);
    }
    std::unique_ptr<IBuildingReservation> TryReserve(const MatchStamp& stamp, std::int64_t owner,
                                                     double amount) override {
        return Target ? Target->TryReserve(stamp, owner, amount) : nullptr;
    }

    IBuildingBudget* Target = nullptr;
};

}  // namespace Ordovan::Core
