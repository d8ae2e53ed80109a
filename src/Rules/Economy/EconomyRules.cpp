#include "Rules/Economy/EconomyRules.h"

#include <algorithm>
#include <cmath>

#include "Definitions/ModeDefinitions.h"
#include "Rules/State/FactionCatalog.h"

namespace Ordovan::Rules {

EconomyRulesOptions EconomyRulesOptions::FromMode(MatchKind kind, std::string aiDifficulty,
                                                  std::optional<std::uint32_t> seed,
                                                  std::optional<std::int64_t> sandboxOwner) {
    EconomyRulesOptions options{.AiDifficulty = std::move(aiDifficulty), .Seed = seed};
    if (kind == MatchKind::Sandbox) {
        options.FreeCredits = ModeDefinitions::Sandbox.Options.FreeCredits;
        options.FreeCreditsOwner = sandboxOwner;
    } else if (kind == MatchKind::Blitz) {
        options.StartingCredits = ModeDefinitions::Blitz.StartingCredits;
        options.StartingMaxStorage = ModeDefinitions::Blitz.StartingMaxStorage;
        options.IncomeMultiplier = ModeDefinitions::Blitz.IncomeMultiplier;
    }
    return options;
}

EconomyRules::EconomyRules(MatchAuthority& authority, OccupancyGrid& grid, const EconomyRulesOptions& options)
    : authority_(authority),
      grid_(grid),
      options_(options),
      crystal_(grid, options.ResourceConfig, options.Seed.value_or(CrystalField::SeedOf(authority.State().Stamp())),
               options.CrystalPlenty) {
    for (const RosterEntry& player : authority.State().Roster()) {
        accounts_.push_back({.Player = player,
                             .Credits = std::min(options_.StartingCredits, options_.StartingMaxStorage),
                             .MaxStorage = options_.StartingMaxStorage});
    }
}

const EconomyRules::Account* EconomyRules::Find(std::int64_t owner) const {
    const auto found = std::ranges::find(accounts_, owner, [](const Account& account) { return account.Player.Owner; });
    return found == accounts_.end() ? nullptr : &*found;
}

EconomyRules::Account* EconomyRules::Find(std::int64_t owner) {
    return const_cast<Account*>(std::as_const(*this).Find(owner));
}

bool EconomyRules::IsFree(const Account& account) const {
    return options_.FreeCredits && options_.FreeCreditsOwner == account.Player.Owner;
}

double EconomyRules::Spendable(const Account& account) const {
    return IsFree(account) ? account.MaxStorage : account.Credits;
}

void EconomyRules::Deposit(Account& account, double amount) {
    account.Credits = std::min(account.MaxStorage, Spendable(account) + amount);
}

bool EconomyRules::HasCredits(std::int64_t owner, double amount) const {
    return Find(owner) && amount <= GetCredits(owner);
}

double EconomyRules::GetCredits(std::int64_t owner) const {
    // Many small amounts may add up to a little less than they should: nobody lacks a credit for that.
    constexpr double Parts = 1e6;
    const Account* account = Find(owner);
    return account ? std::round(Spendable(*account) * Parts) / Parts : 0;
}

double EconomyRules::GetEnergyProduced(std::int64_t owner) const {
    const Account* account = Find(owner);
    return account ? account->EnergyProduced : 0;
}

double EconomyRules::GetEnergyConsumed(std::int64_t owner) const {
    const Account* account = Find(owner);
    return account ? account->EnergyConsumed : 0;
}

double EconomyRules::GetEnergyMultiplier(std::int64_t owner) const {
    const Account* account = Find(owner);
    return account && account->EnergyConsumed > account->EnergyProduced
               ? account->EnergyProduced / account->EnergyConsumed
               : 1;
}

std::optional<PlayerEconomySnapshot> EconomyRules::GetSnapshot(std::int64_t owner) const {
    const Account* account = Find(owner);
    return account ? std::optional(Describe(*account)) : std::nullopt;
}

PlayerEconomySnapshot EconomyRules::Describe(const Account& account) const {
    return {.Owner = account.Player.Owner,
            .Team = account.Player.Team,
            .Credits = GetCredits(account.Player.Owner),
            .MaxStorage = account.MaxStorage,
            .EnergyProduced = account.EnergyProduced,
            .EnergyConsumed = account.EnergyConsumed,
            .Earned = account.Earned};
}

void EconomyRules::AddCredits(std::int64_t owner, double amount) {
    if (Account* account = Find(owner)) {
        const double before = Spendable(*account);
        Deposit(*account, amount);
        account->Earned += std::max(0.0, account->Credits - before);
    }
}

void EconomyRules::Refund(std::int64_t owner, double amount) {
    if (Account* account = Find(owner)) {
        Deposit(*account, amount);
    }
}

bool EconomyRules::RemoveCredits(std::int64_t owner, double amount) {
    if (!HasCredits(owner, amount)) {
        return false;
    }
    Account& account = *Find(owner);
    account.Credits = std::max(0.0, account.Credits - amount);
    return true;
}

bool EconomyRules::HasCrystal(CellCoordinate cell) const {
    const auto crystal = TryGetResource(cell);
    return crystal && crystal->Amount > 0;
}

void EconomyRules::SetFreeCredits(bool isFree) {
    Account& account = *Find(*options_.FreeCreditsOwner);
    account.Credits = Spendable(account);
    options_.FreeCredits = isFree;
}

void EconomyRules::EconomyTick(double dt, const std::vector<BuildingSnapshot>& buildings) {
    RecalculatePowerAndStorage(buildings);
    crystal_.Grow(dt);
    PayComputerCommanders(dt);
    PayDerrickOwners(buildings, dt);
}

void EconomyRules::RecalculatePowerAndStorage(const std::vector<BuildingSnapshot>& buildings) {
    for (Account& account : accounts_) {
        account.EnergyProduced = 0;
        account.EnergyConsumed = 0;
        account.MaxStorage = options_.StartingMaxStorage;
    }
    for (const BuildingSnapshot& building : buildings) {
        Account* account = building.IsBuilt ? Find(building.Owner) : nullptr;
        if (!account) {
            continue;
        }
        if (const auto* definition = FactionDefinitions::TryBuilding(account->Player.Faction, building.DefinitionId)) {
            account->EnergyProduced += definition->EnergyProduction;
            account->EnergyConsumed += definition->EnergyConsumption;
            account->MaxStorage += definition->ProvidesStorage;
        }
    }
    for (Account& account : accounts_) {
        account.Credits = std::min(account.MaxStorage, Spendable(account));
    }
}

void EconomyRules::PayComputerCommanders(double dt) {
    const AIHandicap* handicap = GameDefinition::Default.TryHandicap(options_.AiDifficulty);
    const double bonus = handicap ? handicap->BonusIncome : options_.DefaultAiBonusIncome;
    for (Account& account : accounts_) {
        if (account.Player.Namespace == ActorNamespace::Ai && account.Player.Participating) {
            Deposit(account, bonus * dt * options_.IncomeMultiplier);
        }
    }
}

void EconomyRules::PayDerrickOwners(const std::vector<BuildingSnapshot>& buildings, double dt) {
    for (const BuildingSnapshot& building : buildings) {
        const BuildingDefinition* definition = BuildingDefinitions::TryGet(building.DefinitionId);
        if (definition && definition->NeutralIncome > 0) {
            AddCredits(building.Owner, definition->NeutralIncome * dt * options_.IncomeMultiplier);
        }
    }
}

}  // namespace Ordovan::Rules
