/*
 * Turns a unit that has lost hit points on whoever shot it, if its orders leave room for that. A
 * hit without a landing time is answered at once in Note; a falling bomb waits with the victim's
 * earlier state until Follow finds its time has come. Both ways end in Answer, which compares that
 * state with the present one, so the damage has to be done before it runs.
 */
#include "Rules/Orders/Fighting/Retaliation.h"

#include <algorithm>

#include "Rules/Orders/Tasks/CarrierOrders.h"

namespace Ordovan::Rules {
namespace {

// Once this many bombs are falling, further ones go unanswered, which keeps the queue bounded.
constexpr std::size_t MaxPending = 256;

}  // namespace

void Retaliation::Note(const EntityState& victim, const EntityKey& attacker, std::optional<double> landsAt) {
    if (!landsAt) {
        Answer(victim, attacker);
    } else if (pending_.size() < MaxPending) {
        pending_.push_back({victim, attacker, *landsAt});
    }
}

void Retaliation::Follow() {
    const auto isFalling = [this](const Pending& bomb) { return bomb.LandsAt > state_.Now(); };
    // Bombs still falling move to the front in their old order, so the tail can be answered and
    // cut off. A bomb due at 10 counts as landed when the clock shows 10.
    const auto landed = std::stable_partition(pending_.begin(), pending_.end(), isFalling);
    for (auto bomb = landed; bomb != pending_.end(); ++bomb) {
        Answer(bomb->Victim, bomb->Attacker);
    }
    pending_.erase(landed, pending_.end());
}

void Retaliation::Answer(const EntityState& before, const EntityKey& attackerKey) {
    const auto victim = combat_.TryShooter(before.Key);
    const auto attacker = state_.TryGetLiving(attackerKey);
    const UnitRecord* record = book_.Find(before.Key);
    const UnitStance stance = record ? record->Stance : UnitStance::Aggressive;
    // A unit at 80 that had 80 before wasn't hurt, or has been repaired since, and doesn't answer.
    if (!victim || !attacker || victim->Entity.HitPoints >= before.HitPoints || stance == UnitStance::Standground ||
        UnitDefinitions::Has(before.DefinitionId, &UnitDefinition::IsDecoy) || !hooks_.TakesOrders(before.Key)) {
        return;
    }
    if (!combat_.CouldTarget(*victim, *attacker)) {
        // Perhaps its soldiers can do something about it.
        hooks_.Carriers->SendIntoFight(victim->Entity, *attacker);
    }
    const UnitOrder* order = book_.OrderOf(before.Key);
    auto* attack = book_.Doing<Task::Attack>(before.Key);
    const bool isFree = attack ? attack->IsAutomatic() && IsMoreUrgent(*victim, *attacker, attack->Target)
                               : !order || order->LeavesRoomForFights();
    const bool chases = stance == UnitStance::Aggressive && (!record || state_.Now() >= record->NextChase) &&
                        !book_.Doing<Task::GetRepaired>(before.Key);
    if (!isFree || combat_.UrgencyOf(*victim, *attacker) == Urgency::None || lookout_.IsLeftAlone(*victim, *attacker) ||
        !(chases ? combat_.CanTarget(*victim, *attacker) : combat_.CanAttack(*victim, *attacker))) {
        return;
    }
    // A running attack is redirected in place, so the rest of its task stays.
    if (attack) {
        attack->Target = attackerKey;
        attack->LastSeen = attacker->Position;
    } else {
        book_.Engage(victim->Entity, attackerKey);
    }
}

// The lower urgency value is the more pressing one. A tie keeps the current target, and a dead
// target gives way to anybody.
bool Retaliation::IsMoreUrgent(const Shooter& shooter, const EntityState& enemy, const EntityKey& current) const {
    const auto target = state_.TryGetLiving(current);
    return !target || combat_.UrgencyOf(shooter, enemy) < combat_.UrgencyOf(shooter, *target);
}

}  // namespace Ordovan::Rules
