#include "Hosting/Players/PlayerPictures.h"

#include <algorithm>

#include "Definitions/AbilityDefinitions.h"
#include "Definitions/UnitDefinitions.h"
#include "Hosting/MatchSession.h"
#include "Match/Picture/KnownCrystal.h"
#include "Rules/State/FactionCatalog.h"

namespace Ordovan::Hosting {

using namespace Match;
using namespace Rules;

PlayerPictures::PlayerPictures(MatchSession& match, std::int64_t owner)
    : match_(match),
      owner_(owner),
      watching_(match.Advanced.Subscribe([this] { match_.Views().TellEvents(owner_, witness_); })) {}

const std::shared_ptr<const PlayerPicture>& PlayerPictures::Take() {
    static const PlayerPicture nothing;
    const PlayerPicture& before = last_ ? *last_ : nothing;
    const MatchState& state = match_.Rules().State();
    const MatchReferee& referee = match_.Referee();
    PlayerPicture picture{
        .Player = {.Owner = owner_, .Team = state.TeamOf(owner_), .Faction = FactionCatalog::FactionOf(state, owner_)},
        .Kind = state.Kind(),
        .Phase = state.Phase(),
        .View = match_.Views().Take(owner_, before.View, witness_),
        .ElapsedSeconds = referee.ElapsedSeconds(),
        .Verdict = referee.VerdictFor(state.TeamOf(owner_))};
    // Whoever had nothing left to give up shares the result of their team.
    if (const Departure* departure = referee.DepartureOf(owner_); departure && !departure->WasBeaten) {
        picture.Phase = MatchPhase::Ended;
        picture.ElapsedSeconds = departure->After;
        picture.Verdict = MatchVerdict{MatchOutcome::Defeat, std::string(departure->Reason)};
    }
    if (const auto deadline = state.Deadline()) {
        picture.RemainingSeconds = std::max(0.0, *deadline - match_.Rules().Clock.Now);
    }
    std::vector<MatchPlayer> players;
    for (const RosterEntry& entry : match_.Rules().Setup.Roster) {
        if (entry.Participating) {
            const bool isComputer = entry.Namespace == ActorNamespace::Ai;
            players.push_back({.Seat = {entry.Owner, entry.Team, entry.Faction},
                               .Name = entry.Name,
                               .IsComputer = isComputer,
                               .Difficulty = isComputer ? match_.Rules().Setup.Options.AiDifficulty : ""});
        }
    }
    picture.Players = ShareIfNew(before.Players, std::move(players));
    FillOwnAffairs(picture, before);
    if (before.View && *picture.View == *before.View) {
        picture.View = before.View;
    }
    if (picture != before) {
        last_ = std::make_shared<const PlayerPicture>(std::move(picture));
    }
    return last_;
}

void PlayerPictures::FillOwnAffairs(PlayerPicture& picture, const PlayerPicture& before) const {
    const MatchRules& rules = match_.Rules();
    std::vector<BuildingSnapshot> buildings = rules.Buildings.SnapshotBuildings();
    std::erase_if(buildings, [this](const BuildingSnapshot& building) { return building.Owner != owner_; });
    std::vector<ProductionQueueSnapshot> queues = rules.Production.SnapshotAll();
    std::erase_if(queues, [&](const ProductionQueueSnapshot& queue) {
        return !std::ranges::binary_search(buildings, queue.BuildingKey.Id, {},
                                           [](const BuildingSnapshot& building) { return building.Key.Id; });
    });
    std::vector<HarvesterSnapshot> harvesters = rules.Harvesters.SnapshotHarvesters();
    std::erase_if(harvesters, [this](const HarvesterSnapshot& harvester) { return harvester.Owner != owner_; });

    std::vector<GivenStance> stances;
    for (const auto& [id, record] : rules.Orders.Book.All()) {
        if (record.Stance != UnitStance::Aggressive) {
            const auto unit = rules.State().TryGetEntity(record.Key);
            if (unit && unit->Owner == owner_) {
                stances.push_back({record.Key, record.Stance});
            }
        }
    }

    picture.Economy = rules.Economy.GetSnapshot(owner_).value_or(PlayerEconomySnapshot{});
    picture.Buildings = ShareIfNew(before.Buildings, std::move(buildings));
    picture.Queues = ShareIfNew(before.Queues, std::move(queues));
    picture.Harvesters = ShareIfNew(before.Harvesters, std::move(harvesters));
    picture.Stances = ShareIfNew(before.Stances, std::move(stances));
    const ViewFog& fog = picture.View->Fog;
    picture.Crystal = CrystalAfter(last_ ? before.Crystal : CrystalOf(*rules.Setup.Blueprint),
                                   VisibleCrystal(*rules.Economy.SnapshotResources(), fog), fog);
    picture.IsTechUnlocked = rules.Sandbox && rules.Sandbox->GetOptions().UnlockTech;
    picture.Steered = SteeredUnit();
    picture.Score = rules.Scores.Of(owner_);
}

std::optional<Match::SteeredUnit> PlayerPictures::SteeredUnit() const {
    const PossessionDriver* driver = match_.Rules().Drivers.Find(owner_);
    const auto unit = driver ? match_.Rules().State().TryGetLiving(driver->Unit()) : std::nullopt;
    if (!unit) {
        return std::nullopt;
    }
    return Match::SteeredUnit{.Unit = driver->Unit(),
                              .Position = unit->Position,
                              .HeadingRadians = unit->HeadingRadians,
                              .Speed = driver->Speed(),
                              .LastInput = driver->LastInput(),
                              .InputSeconds = driver->InputSeconds(),
                              .Turret = driver->TryGetTurret(),
                              .Special = AbilityOf(driver->Unit())};
}

std::optional<SteeredUnit::Ability> PlayerPictures::AbilityOf(const EntityKey& unit) const {
    const MatchRules& rules = match_.Rules();
    const auto entity = rules.State().TryGetLiving(unit);
    const UnitDefinition* definition = entity ? UnitDefinitions::TryGet(entity->DefinitionId) : nullptr;
    const AbilityDefinition* known = definition ? AbilityDefinitions::TryGet(definition->Ability) : nullptr;
    if (!known || !known->IsHaste()) {
        return std::nullopt;
    }
    SteeredUnit::Ability ability{.Id = known->Id};
    for (const UnitAbilitySnapshot& used : rules.UnitAbilities.Snapshot()) {
        if (used.Unit == unit) {
            ability.ActiveSeconds = std::max(0.0, used.ActiveUntil - rules.Clock.Now);
            ability.CooldownSeconds = std::max(0.0, used.ReadyAt - rules.Clock.Now);
        }
    }
    return ability;
}

}  // namespace Ordovan::Hosting
