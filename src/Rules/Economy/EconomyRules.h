#pragma once

// Credits, storage and power of every player in one match, and the crystal that the credits come from.
//
//     EconomyRules economy(authority, grid, EconomyRulesOptions::FromMode(kind, "normal"));
//     economy.EconomyTick(1, buildings.SnapshotBuildings());
//     if (economy.RemoveCredits(owner, 800)) ...

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "Definitions/GameDefinition.h"
#include "Match/Picture/BuildingSnapshot.h"
#include "Match/Picture/EconomySnapshot.h"
#include "Rules/Economy/CrystalField.h"
#include "Rules/State/MatchAuthority.h"

namespace Ordovan::Rules {

using namespace Match;

struct EconomyRulesOptions {
    double StartingCredits = GameDefinition::Default.StartingCredits;
    /// Credits that a player can store before buildings add to it.
    double StartingMaxStorage = GameDefinition::Default.StartingMaxStorage;
    /// What all income is multiplied by: crystal, derricks and what computer commanders get for nothing.
    double IncomeMultiplier = 1;
    /// The owner of a sandbox match always has as much as the store holds.
    bool FreeCredits = false;
    std::optional<std::int64_t> FreeCreditsOwner{};
    std::string AiDifficulty = "normal";
    /// Credits a second for each computer commander when the game knows no such difficulty.
    double DefaultAiBonusIncome = 120;
    ResourceDefinition ResourceConfig{};
    /// How many times the map's crystal there is. It also grows as many times as fast.
    double CrystalPlenty = 1;
    /// The seed of the chance with which crystal spreads; made from the match's identity when there is none.
    std::optional<std::uint32_t> Seed{};

    static EconomyRulesOptions FromMode(MatchKind kind, std::string aiDifficulty = "normal",
                                        std::optional<std::uint32_t> seed = {},
                                        std::optional<std::int64_t> sandboxOwner = {});
};

class EconomyRules {
public:
    EconomyRules(MatchAuthority& authority, OccupancyGrid& grid, const EconomyRulesOptions& options = {});

    MatchAuthority& Authority() const { return authority_; }
    OccupancyGrid& Occupancy() const { return grid_; }
    const EconomyRulesOptions& Options() const { return options_; }

    /// These five answer 0 credits, 0 power and full speed for somebody who doesn't play.
    bool HasCredits(std::int64_t owner, double amount) const;
    double GetCredits(std::int64_t owner) const;
    double GetEnergyProduced(std::int64_t owner) const;
    double GetEnergyConsumed(std::int64_t owner) const;
    /// How fast the owner's buildings work with the power that there is: 1, or less when there is too little.
    double GetEnergyMultiplier(std::int64_t owner) const;
    std::optional<PlayerEconomySnapshot> GetSnapshot(std::int64_t owner) const;

    /// Counts credits as income. Those that find no storage are lost.
    void AddCredits(std::int64_t owner, double amount);
    /// Gives back what was paid.
    void Refund(std::int64_t owner, double amount);
    /// Takes the whole amount, or nothing and answers false.
    bool RemoveCredits(std::int64_t owner, double amount);

    std::optional<ResourceCellSnapshot> TryGetResource(CellCoordinate cell) const { return crystal_.TryGet(cell); }
    bool HasCrystal(CellCoordinate cell) const;
    /// All cells with crystal, by Z, then X; the same list while nothing changes.
    SharedList<ResourceCellSnapshot> SnapshotResources() const { return crystal_.Snapshot(); }
    /// Takes up to `requested` crystal out of a cell and answers how much it was; 0 when there is none.
    double TryHarvest(CellCoordinate cell, double requested) { return crystal_.Harvest(cell, requested); }
    bool TryRemoveResourceCell(CellCoordinate cell) { return crystal_.Remove(cell); }

    /// The owner of a sandbox match changes what they have. Whoever loses the privilege keeps a full store.
    void SetFreeCredits(bool isFree);

    /// Power, storage, crystal and income, as all buildings of the match make them. With 0 seconds it brings power and
    /// storage up to date, and crystal may still spread.
    void EconomyTick(double dt, const std::vector<BuildingSnapshot>& buildings);
    void RecalculatePowerAndStorage(const std::vector<BuildingSnapshot>& buildings);

private:
    struct Account {
        RosterEntry Player;
        /// Ask Spendable, not this, for what there is: with free credits it means nothing.
        double Credits = 0;
        double MaxStorage = 0;
        double EnergyProduced = 0;
        double EnergyConsumed = 0;
        double Earned = 0;
    };

    const Account* Find(std::int64_t owner) const;
    Account* Find(std::int64_t owner);
    bool IsFree(const Account& account) const;
    double Spendable(const Account& account) const;
    void Deposit(Account& account, double amount);
    PlayerEconomySnapshot Describe(const Account& account) const;

    void PayComputerCommanders(double dt);
    void PayDerrickOwners(const std::vector<BuildingSnapshot>& buildings, double dt);

    MatchAuthority& authority_;
    OccupancyGrid& grid_;
    EconomyRulesOptions options_;
    CrystalField crystal_;
    std::vector<Account> accounts_;
};

}  // namespace Ordovan::Rules
