/*
 * Keeps one account per roster player and moves credits in and out of it. Reads go through
 * Spendable and income through Deposit, so free credits and the storage limit are each handled in
 * one place. Paying for a building takes two steps: TryReserve raises Reserved, then the
 * reservation charges the account or lets the hold go. EconomyTick first rebuilds power and
 * storage from the buildings, then grows crystal, then pays income. Invalidate cuts the
 * reservations off before it empties the accounts.
 */
#include "Core/Economy/EconomyRules.h"

#include <algorithm>
#include <cmath>

#include "Base/Errors.h"
#include "Core/Economy/FactionCatalog.h"
#include "Definitions/ModeDefinitions.h"

namespace Ordovan::Core {
namespace {

constexpr int MaxReservations = 256;
/// Sums of credits are compared with this much grace.
constexpr double Grace = 1e-9;

bool IsAmount(double value) {
    // NaN and infinity fail as well as negatives, which keeps a single bad number from spreading
    // through an account's sums.
    return std::isfinite(value) && value >= 0;
}

}  // namespace

EconomyRulesOptions EconomyRulesOptions::FromMode(MatchKind kind, std::string aiDifficulty,
                                                  std::optional<std::uint32_t> seed,
                                                  std::optional<std::int64_t> sandboxOwner) {
    // Kinds other than Sandbox and Blitz keep the default numbers, and sandboxOwner is ignored
    // outside a sandbox.
    EconomyRulesOptions options{.AiDifficulty = std::move(aiDifficulty), .Seed = seed};
    if (kind == MatchKind::Sandbox) {
        options.FreeCredits = ModeDefinitions::Sandbox.Options.FreeCredits;
        options.FreeCreditsOwner = sandboxOwner;
    } else if (kind == MatchKind::Blitz) {
        options.StartingCredits = ModeDefinitions::Blitz.StartingCredits;
        options.StartingMaxStorage = ModeDefinitions::Blitz.StartingMaxStorage;
        options.IncomeMultiplier = ModeDefinitions::Blitz.IncomeMultiplier;
    }
    // A sandbox whose mode grants free credits throws here when no sandboxOwner was given.
    options.Check();
    return options;
}

void EconomyRulesOptions::Check() const {
    if (FreeCredits && !FreeCreditsOwner) {
        throw ArgumentError("Free credits require the explicit sandbox owner.", "freeCreditsOwner");
    }
    const auto require = [](bool holds, const char* parameter) {
        if (!holds) {
            throw ArgumentRangeError(parameter);
        }
    };
    require(IsAmount(StartingCredits), "startingCredits");
    require(IsAmount(StartingMaxStorage), "startingMaxStorage");
    // IsAmount lets zero through, so the multiplier needs the second test: 0 is refused, 0.5 is
    // accepted.
    require(IsAmount(IncomeMultiplier) && IncomeMultiplier > 0, "incomeMultiplier");
    require(IsAmount(DefaultAiBonusIncome), "defaultAiBonusIncome");
}

// A hold on part of one account. It starts as Held; TryCommit turns it into Taken, and Cancel into
// Over. Only a Taken one can be rolled back, which also ends in Over, so no amount is released,
// charged or given back twice.
class EconomyRules::Reservation final : public IBuildingReservation {
public:
    Reservation(std::weak_ptr<EconomyRules> economy, const MatchStamp& stamp, std::int64_t owner, double amount)
        : economy_(std::move(economy)), stamp_(stamp), owner_(owner), amount_(amount) {}
    // Dropping a held reservation frees its amount. A committed one stays paid, because Cancel
    // acts on Held alone.
    ~Reservation() override { Cancel(); }

    const MatchStamp& Stamp() const override { return stamp_; }
    std::int64_t Owner() const override { return owner_; }
    double Amount() const override { return amount_; }
    bool IsActive() const override { return stage_ == Stage::Held; }
    bool IsCommitted() const override { return stage_ == Stage::Taken; }

    bool TryCommit() override {
        const auto economy = economy_.lock();
        // The lock fails once Invalidate has reset self_. The stage is left as it was, so a
        // refused commit can still be cancelled.
        if (stage_ != Stage::Held || !economy || !economy->IsValid()) {
            return false;
        }
        // The hold is lifted and the charge made together. With 1000 credits and 300 held,
        // Reserved drops to 0 and Credits to 700, so what is available stays 700 throughout.
        Account& account = Release(*economy);
        // Credits may have shrunk since the hold was made, through RemoveCredits or a smaller
        // store, so the charge stops at zero.
        account.Credits = std::max(0.0, account.Credits - amount_);
        stage_ = Stage::Taken;
        return true;
    }

    void Cancel() override {
        if (stage_ == Stage::Held) {
            if (const auto economy = economy_.lock()) {
                Release(*economy);
            }
            stage_ = Stage::Over;
        }
    }

    void Rollback() override {
        if (stage_ == Stage::Taken) {
            if (const auto economy = economy_.lock()) {
                // Goes through Deposit and not AddCredits, so returned money does not count as
                // earned. The storage limit still applies.
                economy->Deposit(*economy->Find(owner_), amount_);
            }
            stage_ = Stage::Over;
        }
    }

private:
    enum class Stage { Held, Taken, Over };

    // Undoes exactly what TryReserve did: the amount in Reserved and one place in the count.
    // Callers must hold a successful lock; accounts are cleared only after self_ is reset, so the
    // owner is still found here.
    Account& Release(EconomyRules& economy) const {
        Account& account = *economy.Find(owner_);
        account.Reserved = std::max(0.0, account.Reserved - amount_);
        --economy.activeReservations_;
        return account;
    }

    std::weak_ptr<EconomyRules> economy_;
    MatchStamp stamp_;
    std::int64_t owner_;
    double amount_;
    Stage stage_ = Stage::Held;
};

// The deleter of self_ does nothing: the pointer owns no memory and serves only as a handle whose
// weak copies expire. match_ has to be declared before crystal_, because the fallback seed is
// computed from its stamp during initialization.
EconomyRules::EconomyRules(BuildingRules& buildings, const EconomyRulesOptions& options)
    : match_(buildings.Authority(), [this] { Invalidate(); }),
      buildings_(buildings),
      options_(options),
      crystal_(buildings.Occupancy(), options.ResourceConfig,
               options.Seed.value_or(CrystalField::SeedOf(match_.Stamp()))),
      self_(this, [](EconomyRules*) {}) {
    // Options may have been filled in by hand instead of by FromMode, so they are checked here
    // too.
    options_.Check();
    RequireSameMatch(Stamp(), buildings.Stamp(), "BuildingRules", "buildingRules");
    for (const RosterEntry& player : match_.State().Roster()) {
        accounts_.push_back(
            {.Player = player, .Credits = options_.StartingCredits, .MaxStorage = options_.StartingMaxStorage});
    }
}

// Null for an owner outside the roster, and for everybody once Invalidate has cleared the
// accounts. The public methods rely on this to answer strangers without throwing.
const EconomyRules::Account* EconomyRules::Find(std::int64_t owner) const {
    const auto found = std::ranges::find(accounts_, owner, [](const Account& account) { return account.Player.Owner; });
    return found == accounts_.end() ? nullptr : &*found;
}

EconomyRules::Account* EconomyRules::Find(std::int64_t owner) {
    // Reuses the const search. The cast only gives back write access that this non-const object
    // already had.
    return const_cast<Account*>(std::as_const(*this).Find(owner));
}

bool EconomyRules::IsFree(const Account& account) const {
    return options_.FreeCredits && options_.FreeCreditsOwner == account.Player.Owner;
}

double EconomyRules::Spendable(const Account& account) const {
    // A free account reads as a full store whatever Credits holds, so spending never lowers what
    // it shows.
    return IsFree(account) ? account.MaxStorage : account.Credits;
}

void EconomyRules::Deposit(Account& account, double amount) {
    // With 950 credits and room for 1000, a deposit of 100 leaves 1000 and the other 50 are lost.
    // A free account simply ends up full.
    account.Credits = std::min(account.MaxStorage, Spendable(account) + amount);
}

bool EconomyRules::HasCredits(std::int64_t owner, double amount) const {
    const Account* account = Find(owner);
    // Held amounts are subtracted, so two buildings can't be promised the same credits: with 1000
    // credits and 400 held, 600 passes and 601 does not. The grace absorbs rounding left by many
    // small deposits.
    return IsValid() && account && IsAmount(amount) && amount - Grace <= Spendable(*account) - account->Reserved;
}

std::unique_ptr<IBuildingReservation> EconomyRules::TryReserve(const MatchStamp& stamp, std::int64_t owner,
                                                               double amount) {
    // Every refusal comes before the first write, so a null answer leaves the account untouched.
    // HasCredits also proves that the owner has an account, which the dereference below depends
    // on.
    if (match_.IsChanging() || !match_.IsCurrent() || stamp != Stamp() || activeReservations_ >= MaxReservations ||
        !HasCredits(owner, amount)) {
        return nullptr;
    }
    Find(owner)->Reserved += amount;
    ++activeReservations_;
    return std::make_unique<Reservation>(self_, stamp, owner, amount);
}

double EconomyRules::GetCredits(std::int64_t owner) const {
    const Account* account = Find(owner);
    return account ? Spendable(*account) : 0;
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
    // 60 produced against 80 consumed gives 0.75. The strict comparison means that a player
    // without buildings, at 0 against 0, gets 1 and no division by zero.
    const Account* account = Find(owner);
    return account && account->EnergyConsumed > account->EnergyProduced
               ? account->EnergyProduced / account->EnergyConsumed
               : 1;
}

std::optional<PlayerEconomySnapshot> EconomyRules::GetSnapshot(std::int64_t owner) const {
    const Account* account = Find(owner);
    return account ? std::optional(Describe(*account)) : std::nullopt;
}

std::vector<PlayerEconomySnapshot> EconomyRules::SnapshotAll() const {
    std::vector<PlayerEconomySnapshot> snapshots;
    for (const Account& account : accounts_) {
        snapshots.push_back(Describe(account));
    }
    // Accounts stand in roster order, so the order by owner has to be made here.
    std::ranges::sort(snapshots, {}, &PlayerEconomySnapshot::Owner);
    return snapshots;
}

PlayerEconomySnapshot EconomyRules::Describe(const Account& account) const {
    return {.Owner = account.Player.Owner,
            .Team = account.Player.Team,
            .Credits = Spendable(account),
            .MaxStorage = account.MaxStorage,
            .EnergyProduced = account.EnergyProduced,
            .EnergyConsumed = account.EnergyConsumed,
            .Earned = account.Earned,
            .Stamp = Stamp()};
}

void EconomyRules::AddCredits(std::int64_t owner, double amount) {
    Account* account = Find(owner);
    if (IsValid() && account && IsAmount(amount)) {
        const double before = Spendable(*account);
        Deposit(*account, amount);
        // Counts only what found room: 100 added to 950 of 1000 raises Earned by 50. The lower
        // bound matters when starting credits exceed the store, since the deposit then cuts the
        // balance and Earned must not fall.
        account->Earned += std::max(0.0, account->Credits - before);
    }
}

void EconomyRules::Refund(std::int64_t owner, double amount) {
    Account* account = Find(owner);
    if (IsValid() && account && IsAmount(amount)) {
        // Unlike AddCredits, this leaves Earned alone, because returned money is not income.
        Deposit(*account, amount);
    }
}

bool EconomyRules::RemoveCredits(std::int64_t owner, double amount) {
    Account* account = Find(owner);
    // Compared with the whole balance, without subtracting Reserved. The grace can let through an
    // amount a hair above the balance, which is why the subtraction below is bounded at zero.
    if (!IsValid() || !account || !IsAmount(amount) || Spendable(*account) < amount - Grace) {
        return false;
    }
    account->Credits = std::max(0.0, account->Credits - amount);
    return true;
}

std::optional<ResourceCellSnapshot> EconomyRules::TryGetResource(CellCoordinate cell) const {
    return IsValid() ? crystal_.TryGet(cell) : std::nullopt;
}

bool EconomyRules::HasCrystal(CellCoordinate cell) const {
    const auto crystal = TryGetResource(cell);
    return crystal && crystal->Amount > 0;
}

double EconomyRules::TryHarvest(CellCoordinate cell, double requested) {
    return IsValid() && std::isfinite(requested) ? crystal_.Harvest(cell, requested) : 0;
}

bool EconomyRules::TryRemoveResourceCell(CellCoordinate cell) {
    return IsValid() && crystal_.Remove(cell);
}

bool EconomyRules::HasFreeCredits(std::int64_t owner) const {
    const Account* account = Find(owner);
    return IsValid() && account && IsFree(*account);
}

bool EconomyRules::CanSetSandboxPolicy(const MatchStamp& expected, std::int64_t owner) const {
    return IsValid() && match_.CanSetSandboxPolicy(expected, options_.FreeCreditsOwner, owner);
}

bool EconomyRules::TrySetSandboxPolicy(const MatchStamp& expected, std::int64_t owner, bool freeCredits) {
    if (!CanSetSandboxPolicy(expected, owner)) {
        return false;
    }
    // Whoever loses the privilege keeps a full store.
    Account& account = *Find(owner);
    // This must precede the change of FreeCredits, because Spendable reads that flag. A free owner
    // with a store of 2000 gets Credits of 2000; for one who was not free, the line changes
    // nothing.
    account.Credits = Spendable(account);
    options_.FreeCredits = freeCredits;
    return true;
}

bool EconomyRules::EconomyTick(double dt) {
    if (!match_.CanStep(dt) || !IsValid()) {
        return false;
    }
    const auto change = match_.Change();
    // One snapshot serves both storage and derrick income, so both steps work from the same set of
    // buildings.
    const std::vector<BuildingSnapshot> buildings = buildings_.SnapshotBuildings();
    // Comes before the payments, because deposits are cut off at MaxStorage and would otherwise be
    // measured against the previous tick's store.
    RecalculatePowerAndStorage(buildings);
    crystal_.Grow(dt);
    PayComputerCommanders(dt);
    PayDerrickOwners(buildings, dt);
    return true;
}

void EconomyRules::RecalculatePowerAndStorage(const std::vector<BuildingSnapshot>& buildings) {
    // Totals are rebuilt from the base values on each tick, so a destroyed building drops out
    // without any bookkeeping of its own.
    for (Account& account : accounts_) {
        account.EnergyProduced = 0;
        account.EnergyConsumed = 0;
        account.MaxStorage = options_.StartingMaxStorage;
    }
    for (const BuildingSnapshot& building : buildings) {
        // Unfinished buildings, and those whose owner has no account, contribute nothing.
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
        // Runs after all storage is summed, as the limit is not final before that. If the store
        // falls from 3000 to 2000, a balance of 2600 becomes 2000. A free account is filled to the
        // new limit.
        account.Credits = std::min(account.MaxStorage, Spendable(account));
    }
}

void EconomyRules::PayComputerCommanders(double dt) {
    const AIHandicap* handicap = GameDefinition::Default.TryHandicap(options_.AiDifficulty);
    // An unknown difficulty falls back to the option. At 120 a second, a multiplier of 2 and a dt
    // of 0.5, each participating computer commander is paid 120.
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
            // Income from a building whose owner is not in the roster goes to nobody, since
            // AddCredits finds no account.
            AddCredits(building.Owner, definition->NeutralIncome * dt * options_.IncomeMultiplier);
        }
    }
}

void EconomyRules::Invalidate() {
    if (match_.Invalidate()) {
        // The order matters: once self_ is gone, surviving reservations fail to lock and so do not
        // search the emptied accounts.
        self_.reset();
        accounts_.clear();
        crystal_.Clear();
    }
}

}  // namespace Ordovan::Core
