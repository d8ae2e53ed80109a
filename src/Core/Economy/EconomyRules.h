#pragma once

// Credits, storage and power of every player in one match, and the crystal that the credits come from.
//
//     BudgetForwarder budget;
//     BuildingRules buildings(authority, grid, budget, ...);
//     EconomyRules economy(buildings, EconomyRulesOptions::FromMode(kind, "normal"));
//     budget.Target = &economy;
//
//     economy.EconomyTick(1);
//     if (economy.RemoveCredits(owner, 800)) ...

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "Core/Economy/BuildingBudget.h"
#include "Core/Economy/BuildingRules.h"
#include "Core/Economy/CrystalField.h"
#include "Core/Match/MatchBinding.h"
#include "Definitions/GameDefinition.h"

namespace Ordovan::Core {

struct EconomyRulesOptions {
    double StartingCredits = GameDefinition::Default.StartingCredits;
    /// Before buildings add to it.
    double StartingMaxStorage = GameDefinition::Default.StartingMaxStorage;
    /// Of all income: crystal, derricks and what computer commanders get for nothing.
    double IncomeMultiplier = 1;
    /// The owner of a sandbox match always has as much as the store holds.
    bool FreeCredits = false;
    std::optional<std::int64_t> FreeCreditsOwner{};
    std::string AiDifficulty = "normal";
    /// Credits a second for each computer commander when the game knows no such difficulty.
    double DefaultAiBonusIncome = 120;
    ResourceDefinition ResourceConfig{};
    /// Of the chance with which crystal spreads; from the match's identity when there is none.
    std::optional<std::uint32_t> Seed{};

    static EconomyRulesOptions FromMode(MatchKind kind, std::string aiDifficulty = "normal",
                                        std::optional<std::uint32_t> seed = {},
                                        std::optional<std::int64_t> sandboxOwner = {});
    /// Throws ArgumentError for free credits that are nobody's, ArgumentRangeError for numbers out of bounds.
    void Check() const;
};

struct PlayerEconomySnapshot {
    std::int64_t Owner = 0;
    int Team = 0;
    double Credits = 0;
    double MaxStorage = 0;
    double EnergyProduced = 0;
    double EnergyConsumed = 0;
    /// All income of the match so far, as much of it as found storage.
    double Earned = 0;
    MatchStamp Stamp;

    bool operator==(const PlayerEconomySnapshot&) const = default;
};

class EconomyRules final : public IBuildingBudget {
public:
    explicit EconomyRules(BuildingRules& buildings, const EconomyRulesOptions& options = {});

    MatchAuthority& Authority() const { return match_.Authority(); }
    const MatchStamp& Stamp() const { return match_.Stamp(); }
    BuildingRules& Buildings() const { return buildings_; }
    OccupancyGrid& Occupancy() const { return buildings_.Occupancy(); }
    const EconomyRulesOptions& Options() const { return options_; }
    bool IsValid() const { return match_.IsValid() && buildings_.IsValid(); }

    bool HasCredits(std::int64_t owner, double amount) const override;
    /// At most 256 at a time. A reservation may outlive the economy; it can then only be let go.
    std::unique_ptr<IBuildingReservation> TryReserve(const MatchStamp& stamp, std::int64_t owner,
                                                     double amount) override;

    /// These four answer 0 credits, 0 power and full speed for somebody who doesn't play.
    double GetCredits(std::int64_t owner) const;
    double GetEnergyProduced(std::int64_t owner) const;
    double GetEnergyConsumed(std::int64_t owner) const;
    /// How fast things work with the power there is: 1, or less when there is too little.
    double GetEnergyMultiplier(std::int64_t owner) const;
    std::optional<PlayerEconomySnapshot> GetSnapshot(std::int64_t owner) const;
    /// By owner.
    std::vector<PlayerEconomySnapshot> SnapshotAll() const;

    /// Income. What finds no storage is lost.
    void AddCredits(std::int64_t owner, double amount);
    /// Gives back what was paid.
    void Refund(std::int64_t owner, double amount);
    /// All or nothing; also takes what is held back for a building.
    bool RemoveCredits(std::int64_t owner, double amount);

    std::optional<ResourceCellSnapshot> TryGetResource(CellCoordinate cell) const;
    bool HasCrystal(CellCoordinate cell) const;
    /// By Z, then X; the same list while nothing changes.
    SharedList<ResourceCellSnapshot> SnapshotResources() const { return crystal_.Snapshot(); }
    /// Takes up to `requested` crystal out of a cell and answers how much it was; 0 when there is none.
    double TryHarvest(CellCoordinate cell, double requested);
    bool TryRemoveResourceCell(CellCoordinate cell);

    bool HasFreeCredits(std::int64_t owner) const;
    bool CanSetSandboxPolicy(const MatchStamp& expected, std::int64_t owner) const;
    bool TrySetSandboxPolicy(const MatchStamp& expected, std::int64_t owner, bool freeCredits);

    /// Power, storage, crystal and income. With 0 seconds it brings power and storage up to date, and crystal may
    /// still spread.
    bool EconomyTick(double dt);

    void Invalidate();

private:
    class Reservation;
    struct Account {
        RosterEntry Player;
        /// Ask Spendable, not this, for what there is: with free credits it means nothing.
        double Credits = 0;
        double MaxStorage = 0;
        double EnergyProduced = 0;
        double EnergyConsumed = 0;
        double Earned = 0;
        /// Held back for buildings.
        double Reserved = 0;
    };

    const Account* Find(std::int64_t owner) const;
    Account* Find(std::int64_t owner);
    bool IsFree(const Account& account) const;
    double Spendable(const Account& account) const;
    void Deposit(Account& account, double amount);
    PlayerEconomySnapshot Describe(const Account& account) const;

    void RecalculatePowerAndStorage(const std::vector<BuildingSnapshot>& buildings);
    void PayComputerCommanders(double dt);
    void PayDerrickOwners(const std::vector<BuildingSnapshot>& buildings, double dt);

    MatchBinding match_;
    BuildingRules& buildings_;
    EconomyRulesOptions options_;
    CrystalField crystal_;
    std::vector<Account> accounts_;
    int activeReservations_ = 0;
    /// Held until invalidated: how reservations learn that their economy is gone.
    std::shared_ptr<EconomyRules> self_;
};

}  // namespace Ordovan::Core
