#include "Networking/Wire/ViewFields.h"

#include "Networking/Wire/JsonFields.h"

namespace Ordovan::Networking {

using namespace Match;
namespace {

constexpr std::size_t MaxEvents = 512;
constexpr std::size_t MaxItems = 4096;
constexpr int MaxSeats = 256;

constexpr EnumTable<StrikeEvent, std::string_view> StrikeNames{
    {"IonBeacon", "IonStrike", "NukeLaunch", "Nuke", "AirdropDrop", "AirdropLanded"}};

template <Way W>
void Describe(JsonFields<W>& fields, RecordFor<W, ProjectedReadout>& readout) {
    fields.Choice("kind", readout.Kind);
    fields.Value("attacker", readout.Attacker);
    fields.Value("target", readout.Target);
    fields.Value("origin", readout.Origin);
    fields.Value("position", readout.Position);
    auto weapon = readout.Weapon.Empty() ? std::nullopt : std::optional(readout.Weapon);
    if (fields.HasSome("weapon", weapon)) {
        fields.Known("weapon", *weapon, KnownWeapon);
    }
    fields.Fill(readout.Weapon, weapon.value_or(Name()));
    fields.Value("damage", readout.Damage);
    fields.Value("impactAt", readout.ImpactAt);
    fields.Same("hasAttacker", readout.Attacker.has_value());
    fields.Same("hasTarget", readout.Target.has_value());
    fields.Same("hasOrigin", readout.Origin.has_value());
    fields.Same("hasPosition", readout.Position.has_value());
}

template <Way W>
void Describe(JsonFields<W>& fields, RecordFor<W, AbilityReadout>& strike, std::int64_t owner) {
    fields.Choice("kind", strike.Kind);
    fields.Word("cueId", strike.Event, [](StrikeEvent event) { return StrikeNames[event]; });
    bool isOwn = strike.Owner == owner;
    fields.Value("isOwn", isOwn);
    fields.Fill(strike.Owner, isOwn ? owner : 0);
    fields.Value("position", strike.Position);
    fields.Value("launchOrigin", strike.LaunchOrigin);
    fields.Value("startedAt", strike.StartedAt);
    fields.Value("impactAt", strike.ImpactAt);
    fields.Same("hasLaunchOrigin", strike.LaunchOrigin.has_value());
    if (fields.Has("faction")) {
        fields.Word("faction", strike.Faction, ToWire);
    }
}

template <Way W>
void Describe(JsonFields<W>& fields, RecordFor<W, CrateSnapshot>& crate) {
    fields.Id("id", crate.Id);
    fields.Choice("kind", crate.Kind);
    fields.Value("position", crate.Position);
}

template <Way W>
void Describe(JsonFields<W>& fields, RecordFor<W, SupportSnapshot>& support, std::int64_t owner) {
    fields.Fill(support.Owner, owner);
    fields.Value("recipient", support.Recipient);
    fields.Value("provider", support.Provider);
    fields.Value("isHealing", support.IsHealing);
    fields.Same("isRepairing", support.IsRepairing());
    fields.Value("remainingSeconds", support.RemainingSeconds);
}

template <Way W>
void Describe(JsonFields<W>& fields, RecordFor<W, NeutralCaptureSnapshot>& capture, std::int64_t owner) {
    fields.Fill(capture.Owner, owner);
    fields.Value("engineer", capture.Engineer);
    fields.Value("target", capture.Target);
    fields.Fraction("progress", capture.Progress);
}

template <Way W>
void Describe(JsonFields<W>& fields, RecordFor<W, TransportSnapshot>& transport, std::int64_t owner) {
    fields.Fill(transport.Owner, owner);
    fields.Value("transport", transport.Transport);
    fields.Integer("capacity", transport.Capacity, 1, MaxSeats);
    fields.Objects("passengers", transport.Passengers, static_cast<std::size_t>(transport.Capacity),
                   [](JsonFields<W>& inner, auto& passenger) {
                       inner.Known("definitionId", passenger.DefinitionId, KnownUnit);
                       inner.Value("maxHitPoints", passenger.MaxHitPoints);
                       inner.Number("hitPoints", passenger.HitPoints, 0, passenger.MaxHitPoints);
                   });
}

template <Way W>
void Describe(JsonFields<W>& fields, RecordFor<W, UnitAbilitySnapshot>& ability, std::int64_t /*owner*/) {
    fields.Value("unit", ability.Unit);
    fields.Haste("kind", ability.Ability);
    fields.Value("activeUntil", ability.ActiveUntil);
    fields.Value("readyAt", ability.ReadyAt);
    fields.Number("speedMultiplier", ability.SpeedMultiplier, 1, 100);
    fields.Same("isActive", ability.SpeedMultiplier > 1);
}

template <Way W>
void Describe(JsonFields<W>& fields, RecordFor<W, AbilitySnapshot>& ability, std::int64_t owner) {
    fields.Fill(ability.Owner, owner);
    fields.Choice("kind", ability.Kind);
    fields.Value("ability", ability.Ability);
    fields.Value("readyAt", ability.ReadyAt);
    fields.Value("available", ability.Available);
    fields.Choice("reason", ability.Reason);
    fields.Value("initialized", ability.Initialized);
    fields.Value("unlocked", ability.Unlocked);
}

template <Way W>
void Describe(JsonFields<W>& fields, RecordFor<W, ToxicZoneSnapshot>& zone) {
    fields.Value("center", zone.Center);
    fields.Length("radius", zone.Radius);
    fields.Value("endsAt", zone.EndsAt);
}

template <Way W>
void Describe(JsonFields<W>& fields, RecordFor<W, WreckSnapshot>& wreck) {
    fields.Id("id", wreck.Id);
    fields.Known("definitionId", wreck.DefinitionId, KnownUnit);
    fields.Word("faction", wreck.Faction, ToWire);
    fields.Value("position", wreck.Position);
    fields.Angle("heading", wreck.Heading);
    fields.Value("createdAt", wreck.CreatedAt);
    fields.Value("expiresAt", wreck.ExpiresAt);
    fields.Fraction("reclaimProgress", wreck.ReclaimProgress);
    fields.Value("blocksVehicles", wreck.BlocksVehicles);
}

template <Way W>
void Describe(JsonFields<W>& fields, RecordFor<W, GarrisonStructureSnapshot>& structure) {
    fields.Index("index", structure.Index);
    fields.Choice("role", structure.Role);
    fields.Value("center", structure.Center);
    fields.Length("sizeX", structure.SizeX);
    fields.Length("sizeZ", structure.SizeZ);
    fields.Length("height", structure.Height);
    fields.Choice("state", structure.State);
    fields.Value("hitPoints", structure.HitPoints);
    fields.Value("maxHitPoints", structure.MaxHitPoints);
    fields.Owner("occupantOwner", structure.OccupantOwner);
    fields.Team("occupantTeam", structure.OccupantTeam);
    fields.Objects("occupants", structure.Occupants, MaxSeats, [](JsonFields<W>& inner, auto& key) { inner.Key(key); });
    fields.Integer("slots", structure.Slots, 0, MaxSeats);
}

template <Way W>
void Describe(JsonFields<W>& fields, RecordFor<W, ControlPointSnapshot>& point) {
    fields.Index("index", point.Index);
    fields.Choice("kind", point.Kind);
    fields.Value("center", point.Center);
    fields.Team("ownerTeam", point.OwnerTeam);
    fields.Owner("owner", point.Owner);
    fields.Fraction("progress", point.Progress);
    fields.Team("progressTeam", point.ProgressTeam);
    fields.Team("capturingTeam", point.CapturingTeam);
    fields.Value("contested", point.Contested);
}

template <Way W>
void Describe(JsonFields<W>& fields, RecordFor<W, BridgeSnapshot>& bridge) {
    fields.Index("index", bridge.Index);
    fields.Value("center", bridge.Center);
    fields.Length("sizeX", bridge.SizeX);
    fields.Length("sizeZ", bridge.SizeZ);
    fields.Value("hitPoints", bridge.HitPoints);
    fields.Value("maxHitPoints", bridge.MaxHitPoints);
    fields.Value("destroyed", bridge.Destroyed);
    fields.Objects("anchors", bridge.Anchors, MaxSeats, [](JsonFields<W>& inner, auto& place) { inner.Place(place); });
}

template <Way W>
void Describe(JsonFields<W>& fields, RecordFor<W, SupplyTruckSnapshot>& truck) {
    fields.Value("truck", truck.Truck);
    fields.Owner("owner", truck.Owner);
    fields.Choice("state", truck.State);
    fields.Value("transitionEndsAt", truck.TransitionEndsAt);
    fields.Value("pool", truck.Pool);
    fields.Value("cargo", truck.Cargo);
    fields.Value("chargeEndsAt", truck.ChargeEndsAt);
    fields.Length("radius", truck.Radius);
}

template <Way W>
void Describe(JsonFields<W>& fields, RecordFor<W, OwnOrderSnapshot>& order) {
    fields.Unit("unit", order.Unit);
    fields.Choice("kind", order.Kind);
    fields.Value("goal", order.Goal);
    fields.Value("target", order.Target);
    fields.Value("structurePoint", order.StructurePoint);
    fields.Objects("waypoints", order.Waypoints, MaxSeats,
                   [](JsonFields<W>& inner, auto& place) { inner.Place(place); });
}

}  // namespace

template <Way W>
void DescribeGameplay(JsonFields<W>& fields, RecordFor<W, ViewProjection>& view, std::int64_t owner) {
    const auto each = [](JsonFields<W>& inner, auto& item) { Describe<W>(inner, item); };
    const auto own = [owner](JsonFields<W>& inner, auto& item) { Describe<W>(inner, item, owner); };
    fields.Objects("readouts", view.Readouts, MaxEvents, each);
    fields.Objects("abilityReadouts", view.AbilityReadouts, MaxEvents, own);
    fields.Objects("crates", view.Crates, MaxItems, each);
    fields.Objects("ownSupport", view.OwnSupport, MaxItems, own);
    fields.Objects("ownCaptures", view.OwnCaptures, MaxItems, own);
    fields.Objects("ownTransports", view.OwnTransports, MaxItems, own);
    fields.Objects("ownUnitAbilities", view.OwnUnitAbilities, MaxItems, own);
    fields.Objects("ownAbilities", view.OwnAbilities, 16, own);
}

template <Way W>
void DescribeBattlefield(JsonFields<W>& fields, RecordFor<W, ViewProjection>& view) {
    const auto each = [](JsonFields<W>& inner, auto& item) { Describe<W>(inner, item); };
    fields.OptionalObject("storm", view.Storm, [](JsonFields<W>& inner, auto& storm) {
        inner.Value("active", storm.Active);
        inner.Value("startedAt", storm.StartedAt);
        inner.Value("endsAt", storm.EndsAt);
    });
    fields.Objects("wrecks", view.Wrecks, MaxItems, each);
    if (fields.Has("toxicZones")) {
        fields.Objects("toxicZones", view.ToxicZones, MaxItems, each);
    }
    fields.Objects("garrisons", view.Garrisons, MaxItems, each);
    fields.Objects("controlPoints", view.ControlPoints, MaxItems, each);
    fields.Objects("bridges", view.Bridges, MaxItems, each);
    fields.Objects("supplyTrucks", view.SupplyTrucks, MaxItems, each);
}

template <Way W>
void DescribeOrders(JsonFields<W>& fields, RecordFor<W, ViewProjection>& view) {
    fields.Objects("orders", view.OwnOrders, MaxItems,
                   [](JsonFields<W>& inner, auto& order) { Describe<W>(inner, order); });
    fields.Objects("reclaimers", view.OwnReclaimArmed, MaxItems,
                   [](JsonFields<W>& inner, auto& unit) { inner.Key(unit); });
}

template void DescribeGameplay(JsonFields<Way::Write>&, const ViewProjection&, std::int64_t);
template void DescribeGameplay(JsonFields<Way::Read>&, ViewProjection&, std::int64_t);
template void DescribeBattlefield(JsonFields<Way::Write>&, const ViewProjection&);
template void DescribeBattlefield(JsonFields<Way::Read>&, ViewProjection&);
template void DescribeOrders(JsonFields<Way::Write>&, const ViewProjection&);
template void DescribeOrders(JsonFields<Way::Read>&, ViewProjection&);

}  // namespace Ordovan::Networking
