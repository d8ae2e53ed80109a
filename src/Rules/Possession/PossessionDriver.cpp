#include "Rules/Possession/PossessionDriver.h"

#include <algorithm>
#include <cmath>

#include "Base/Angles.h"
#include "Match/Steering/PossessionVehicleConfig.h"
#include "Rules/Harvesting/HarvesterRules.h"
#include "Rules/State/FactionCatalog.h"

namespace Ordovan::Rules {

namespace {

constexpr double MaxAxis = 1'000'000;
constexpr double MaxPitchRadians = 1.45;

bool IsSound(const PossessionInput& input) {
    return std::fabs(input.MoveX) <= MaxAxis && std::fabs(input.MoveZ) <= MaxAxis &&
           std::fabs(input.YawRadians) <= MaxAxis && std::isfinite(input.PitchRadians);
}

}  // namespace

PossessionDriver::PossessionDriver(const SteeringRules& rules, const EntityKey& unit)
    : rules_(rules), unit_(unit), surroundings_(rules) {
    OrderBook& book = rules_.Orders.Book;
    const UnitOrder* order = book.OrderOf(unit_);
    if (order && order->As<Task::Move>()) {
        errand_ = *order;
        // Only the beginning of a way is driven backwards, and that lies behind it.
        errand_->As<Task::Move>()->Reverse = false;
    }
    book.End(unit_);
}

std::optional<PossessionDriver::Body> PossessionDriver::TryBody() const {
    const MatchState& state = rules_.State();
    const auto unit = state.TryGetLiving(unit_);
    const UnitDefinition* definition = FactionCatalog::TryUnitFor(state, unit);
    return definition ? std::optional(Body{*unit, *definition}) : std::nullopt;
}

bool PossessionDriver::Submit(const PossessionInput& input) {
    const auto body = TryBody();
    if (!body || input.Unit != unit_ || !IsSound(input) || (lastSeq_ && input.Seq <= *lastSeq_)) {
        return false;
    }
    lastSeq_ = input.Seq;
    inputSeconds_ = 0;
    isPullNew_ |= input.Fire && (!input_ || !input_->Fire);
    isTriggerPulled_ = isPullNew_ || (input.Fire && isTriggerPulled_);
    input_ = input;
    input_->YawRadians = NormalizeAngle(input.YawRadians);
    input_->PitchRadians = Clamp(input.PitchRadians, -MaxPitchRadians, MaxPitchRadians);

    const bool hasThrottle = body->Definition.Category == UnitCategory::Vehicle && !body->Definition.Hovers;
    const double length = GroundVector{input.MoveX, input.MoveZ}.Length();
    if (hasThrottle) {
        input_->MoveX = Clamp(input.MoveX, -1, 1);
        input_->MoveZ = Clamp(input.MoveZ, -1, 1);
    } else if (length > 1) {
        input_->MoveX /= length;
        input_->MoveZ /= length;
    }
    return true;
}

double PossessionDriver::Speed() const {
    // Whoever steers them: decoys and trucks that have unfolded stand where they are, and so do aircraft in a storm.
    const OrderHooks& hooks = rules_.Orders.Hooks;
    const auto body = TryBody();
    const bool stands =
        !body || hooks.IsImmobile(unit_) || (body->Definition.IsAir && rules_.Orders.Movement.AirGrounded);
    return stands ? 0 : body->Definition.Speed * hooks.SpeedMultiplier(unit_);
}

bool PossessionDriver::Put(Body& body, const EntityState& moved) {
    return moved == body.Unit ||
           rules_.Orders.Steps.Place(body.Unit, body.Definition, moved.Position, moved.HeadingRadians);
}

void PossessionDriver::Step(double dt) {
    inputSeconds_ += dt;
    auto body = input_ ? TryBody() : std::nullopt;
    if (!body) {
        return StopFiring();
    }
    EntityState moved = body->Unit;
    motion_.Advance(moved, {body->Definition, Speed()}, *input_, dt);
    Put(*body, moved);
    TurnTurret(*body, dt);
    Act(*body);
}

std::optional<WorldPosition> PossessionDriver::PlaceIn(double seconds) const {
    auto body = input_ ? TryBody() : std::nullopt;
    if (!body) {
        return std::nullopt;
    }
    PossessionMotion(motion_).Advance(body->Unit, {body->Definition, Speed()}, *input_, seconds);
    return body->Unit.Position;
}

void PossessionDriver::ReleaseIntent() {
    input_.reset();
    isTriggerPulled_ = false;
    isPullNew_ = false;
    healFocus_.reset();
    StopFiring();
}

void PossessionDriver::Leave() {
    StopFiring();
    auto body = TryBody();
    if (!body) {
        return;
    }
    if (!body->Definition.IsAir) {
        EntityState settled = body->Unit;
        motion_.Ground.Settle(settled, body->Definition);
        Put(*body, settled);
    }
    HarvesterRules& harvesters = *rules_.Orders.Hooks.Harvesters;
    const auto harvester = harvesters.TryGetSnapshot(unit_);
    // One that flees, or is full by now, goes home first.
    if (errand_ && harvester && harvester->State < HarvesterState::ReturningToRefinery) {
        harvesters.NotifyManualMove(unit_);
        rules_.Orders.Book.Give(unit_, *errand_);
    }
}

}  // namespace Ordovan::Rules
