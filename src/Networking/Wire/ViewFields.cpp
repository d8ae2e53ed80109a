/*
 * Describes a player's view of a match as JSON fields in both directions, leaving out entities and
 * fog. Three functions split the view among them: the fighting with the player's own abilities and
 * transports, the state of the battlefield, and the player's orders. They walk through the view's
 * lists, and the type of a record picks its Describe. Where a record of the player's own things
 * has an owner, it isn't sent, and the reader fills in the one that was passed. Flags that follow
 * from other fields go to Same after those, so that a text can't contradict itself.
 */
#include "Networking/Wire/ViewFields.h"

#include "Match/Economy/SpoilsConfig.h"
#include "Match/Picture/ViewLimits.h"
#include "Networking/Wire/JsonFields.h"

namespace Ordovan::Networking {

using namespace Match;
namespace {

// Records are taken apart into all of their fields, in their order: a new one stops the build until it is named, and
// players on other machines only get what is also described.

constexpr EnumTable<DamageCause, std::string_view> CauseNames{
    {"Bullets", "Cannon", "Rockets", "AARockets", "Claws", "Sniper", "Flame", "Grenade", "Bomb", "None", "SupplyBlast",
     "Crush", "Toxin", "Lightning", "BlueBlast", "BridgeCollapse", "IonStrike", "Nuke", "DecoyPop"}};
constexpr EnumTable<StrikeEvent, std::string_view> StrikeNames{
    {"IonBeacon", "IonStrike", "NukeLaunch", "Nuke", "AirdropDrop", "AirdropLanded"}};

template <Way W>
void Describe(JsonFields<W>& fields, RecordFor<W, ProjectedReadout>& readout) {
    auto& [kind, attacker, target, origin, position, cause, damage, impactAt] = readout;
    fields.Choice("kind", kind);
    fields.Value("attacker", attacker);
    fields.Value("target", target);
    fields.Value("origin", origin);
    fields.Value("position", position);
    // None isn't written as a word: such a readout has no weapon field, and without that field the
    // reader gets None back.
    auto told = cause == DamageCause::None ? std::nullopt : std::optional(cause);
    if (fields.HasSome("weapon", told)) {
        fields.Word("weapon", *told, CauseNames);
    }
    fields.Fill(cause, told.value_or(DamageCause::None));
    fields.Value("damage", damage);
    fields.Value("impactAt", impactAt);
    // The four flags repeat whether the values above are there, so they must come after them: a
    // text with hasTarget true but no target is refused.
    fields.Same("hasAttacker", attacker.has_value());
    fields.Same("hasTarget", target.has_value());
    fields.Same("hasOrigin", origin.has_value());
    fields.Same("hasPosition", position.has_value());
}

template <Way W>
void Describe(JsonFields<W>& fields, RecordFor<W, AbilityReadout>& strike, std::int64_t owner) {
    auto& [kind, whose, position, startedAt, impactAt, event, launchOrigin, faction] = strike;
    fields.Choice("kind", kind);
    fields.Word("cueId", event, StrikeNames);
    // The viewer learns only that a strike isn't his, not whose it is: for viewer 7 a strike by 9
    // is written with isOwn false, and the reader fills in 0 for its owner. When reading, the
    // value computed here is replaced by the one from the text.
    bool isOwn = whose == owner;
    fields.Value("isOwn", isOwn);
    fields.Fill(whose, isOwn ? owner : 0);
    fields.Value("position", position);
    fields.Value("launchOrigin", launchOrigin);
    fields.Value("startedAt", startedAt);
    fields.Value("impactAt", impactAt);
    fields.Same("hasLaunchOrigin", launchOrigin.has_value());
    // May be missing; the faction then stays as the record had it.
    if (fields.Has("faction")) {
        fields.Word("faction", faction, ToWire);
    }
}

template <Way W>
void Describe(JsonFields<W>& fields, RecordFor<W, CrateSnapshot>& crate) {
    auto& [id, kind, position] = crate;
    fields.Id("id", id);
    fields.Choice("kind", kind);
    fields.Value("position", position);
}

template <Way W>
void Describe(JsonFields<W>& fields, RecordFor<W, SupportSnapshot>& support, std::int64_t owner) {
    auto& [recipient, whose, provider, isHealing, remainingSeconds] = support;
    // The owner isn't sent: the reader takes everything in this list as the viewer's.
    fields.Fill(whose, owner);
    fields.Value("recipient", recipient);
    fields.Value("provider", provider);
    fields.Value("isHealing", isHealing);
    // A method of the record gives this, not a field, so the reader compares it with what the
    // lines above have filled.
    fields.Same("isRepairing", support.IsRepairing());
    fields.Value("remainingSeconds", remainingSeconds);
}

template <Way W>
void Describe(JsonFields<W>& fields, RecordFor<W, NeutralCaptureSnapshot>& capture, std::int64_t owner) {
    auto& [engineer, target, progress, whose] = capture;
    fields.Fill(whose, owner);
    fields.Value("engineer", engineer);
    fields.Value("target", target);
    fields.Fraction("progress", progress);
}

template <Way W>
void Describe(JsonFields<W>& fields, RecordFor<W, TransportSnapshot>& transport, std::int64_t owner) {
    auto& [carrier, whose, capacity, passengers] = transport;
    fields.Fill(whose, owner);
    fields.Value("transport", carrier);
    // Must come before the passengers, as it limits their number: a transport with capacity 5 may
    // carry 5 at most.
    fields.Integer("capacity", capacity, 1, ViewLimits::Parts);
    fields.Objects("passengers", passengers, static_cast<std::size_t>(capacity),
                   [](JsonFields<W>& inner, auto& passenger) {
                       auto& [definitionId, hitPoints, maxHitPoints, unit] = passenger;
                       inner.Known("definitionId", definitionId, KnownUnit);
                       // Goes before hitPoints, against the order in the record, because it is
                       // their upper bound: with a maximum of 200, 201 is refused.
                       inner.Value("maxHitPoints", maxHitPoints);
                       inner.Number("hitPoints", hitPoints, 0, maxHitPoints);
                       // A passenger may come without it, and keeps the unit that its record began
                       // with.
                       if (inner.Has("unit")) {
                           inner.Unit("unit", unit);
                       }
                   });
}

// The last parameter has no use here; it is there because the lambda own in DescribeGameplay
// passes the viewer to each record that it describes.
template <Way W>
void Describe(JsonFields<W>& fields, RecordFor<W, UnitAbilitySnapshot>& ability, std::int64_t /*owner*/) {
    auto& [unit, name, activeUntil, readyAt, speedMultiplier] = ability;
    fields.Value("unit", unit);
    fields.Haste("kind", name);
    fields.Value("activeUntil", activeUntil);
    fields.Value("readyAt", readyAt);
    fields.Number("speedMultiplier", speedMultiplier, 1, 100);
    // Follows from the multiplier alone: 1 gives false, 1.5 gives true. activeUntil has no say in
    // it.
    fields.Same("isActive", speedMultiplier > 1);
}

template <Way W>
void Describe(JsonFields<W>& fields, RecordFor<W, AbilitySnapshot>& ability, std::int64_t owner) {
    auto& [whose, kind, name, readyAt, available, reason, initialized, unlocked] = ability;
    fields.Fill(whose, owner);
    fields.Choice("kind", kind);
    fields.Value("ability", name);
    fields.Value("readyAt", readyAt);
    fields.Value("available", available);
    fields.Choice("reason", reason);
    fields.Value("initialized", initialized);
    fields.Value("unlocked", unlocked);
}

template <Way W>
void Describe(JsonFields<W>& fields, RecordFor<W, ToxicZoneSnapshot>& zone) {
    auto& [center, radius, endsAt] = zone;
    fields.Value("center", center);
    // The bound follows the default game definition, so changing the nuke there also changes which
    // zones a reader takes.
    fields.Number("radius", radius, 0, GameDefinition::Default.NukeRadius);
    fields.Value("endsAt", endsAt);
}

template <Way W>
void Describe(JsonFields<W>& fields, RecordFor<W, WreckSnapshot>& wreck) {
    auto& [id, definitionId, faction, position, heading, createdAt, expiresAt, reclaimProgress, blocksVehicles] = wreck;
    fields.Id("id", id);
    fields.Known("definitionId", definitionId, KnownUnit);
    fields.Word("faction", faction, ToWire);
    fields.Value("position", position);
    fields.Angle("heading", heading);
    fields.Value("createdAt", createdAt);
    fields.Value("expiresAt", expiresAt);
    fields.Fraction("reclaimProgress", reclaimProgress);
    fields.Value("blocksVehicles", blocksVehicles);
}

template <Way W>
void Describe(JsonFields<W>& fields, RecordFor<W, GarrisonStructureSnapshot>& structure) {
    auto& [index, role, center, sizeX, sizeZ, height, state, hitPoints, maxHitPoints, occupantOwner, occupantTeam,
           occupants, slots] = structure;
    fields.Index("index", index);
    fields.Choice("role", role);
    fields.Value("center", center);
    fields.Length("sizeX", sizeX);
    fields.Length("sizeZ", sizeZ);
    fields.Length("height", height);
    fields.Choice("state", state);
    fields.Value("hitPoints", hitPoints);
    fields.Value("maxHitPoints", maxHitPoints);
    // Unlike in the player's own lists, the number travels here, since the occupant may be
    // somebody else.
    fields.Owner("occupantOwner", occupantOwner);
    fields.Team("occupantTeam", occupantTeam);
    // The slots follow only after this list, so a fixed limit bounds it, unlike a transport's
    // passengers, whose capacity is known first.
    fields.Objects("occupants", occupants, ViewLimits::Parts, [](JsonFields<W>& inner, auto& key) { inner.Key(key); });
    fields.Integer("slots", slots, 0, ViewLimits::Parts);
}

template <Way W>
void Describe(JsonFields<W>& fields, RecordFor<W, ControlPointSnapshot>& point) {
    auto& [index, kind, center, ownerTeam, owner, progress, progressTeam, capturingTeam, contested] = point;
    fields.Index("index", index);
    fields.Choice("kind", kind);
    fields.Value("center", center);
    fields.Team("ownerTeam", ownerTeam);
    fields.Owner("owner", owner);
    fields.Fraction("progress", progress);
    fields.Team("progressTeam", progressTeam);
    fields.Team("capturingTeam", capturingTeam);
    fields.Value("contested", contested);
}

template <Way W>
void Describe(JsonFields<W>& fields, RecordFor<W, BridgeSnapshot>& bridge) {
    auto& [index, center, sizeX, sizeZ, hitPoints, maxHitPoints, destroyed, anchors] = bridge;
    fields.Index("index", index);
    fields.Value("center", center);
    fields.Length("sizeX", sizeX);
    fields.Length("sizeZ", sizeZ);
    fields.Value("hitPoints", hitPoints);
    fields.Value("maxHitPoints", maxHitPoints);
    fields.Value("destroyed", destroyed);
    fields.Objects("anchors", anchors, ViewLimits::Parts,
                   [](JsonFields<W>& inner, auto& place) { inner.Place(place); });
}

template <Way W>
void Describe(JsonFields<W>& fields, RecordFor<W, SupplyTruckSnapshot>& truck) {
    auto& [key, owner, state, transitionEndsAt, pool, cargo, chargeEndsAt, radius] = truck;
    // The truck goes by its key, and its owner is sent with it, because this list isn't tied to
    // the viewer.
    fields.Value("truck", key);
    fields.Owner("owner", owner);
    fields.Choice("state", state);
    fields.Value("transitionEndsAt", transitionEndsAt);
    fields.Value("pool", pool);
    fields.Value("cargo", cargo);
    fields.Value("chargeEndsAt", chargeEndsAt);
    fields.Length("radius", radius);
}

template <Way W>
void Describe(JsonFields<W>& fields, RecordFor<W, OwnOrderSnapshot>& order) {
    // The order names its unit but no owner, so nothing has to be filled in and no viewer is
    // passed.
    auto& [unit, kind, goal, target, structurePoint, waypoints] = order;
    fields.Unit("unit", unit);
    fields.Choice("kind", kind);
    fields.Value("goal", goal);
    fields.Value("target", target);
    fields.Value("structurePoint", structurePoint);
    fields.Objects("waypoints", waypoints, ViewLimits::Waypoints,
                   [](JsonFields<W>& inner, auto& place) { inner.Place(place); });
}

}  // namespace

template <Way W>
void DescribeGameplay(JsonFields<W>& fields, RecordFor<W, ViewProjection>& view, std::int64_t owner) {
    const auto each = [](JsonFields<W>& inner, auto& item) { Describe<W>(inner, item); };
    // Passes the viewer on to the records that need him: to fill in their owner, or to tell his
    // strikes from others. A new record for these lists needs a Describe with three parameters.
    const auto own = [owner](JsonFields<W>& inner, auto& item) { Describe<W>(inner, item, owner); };
    fields.Objects("readouts", view.Readouts, ViewLimits::Readouts, each);
    // May hold the strikes of others too; the viewer is passed here to work out isOwn.
    fields.Objects("abilityReadouts", view.AbilityReadouts, ViewLimits::Strikes, own);
    fields.Objects("crates", view.Crates, ViewLimits::Crates, each);
    fields.Objects("ownSupport", view.OwnSupport, ViewLimits::Items, own);
    fields.Objects("ownCaptures", view.OwnCaptures, ViewLimits::Items, own);
    fields.Objects("ownTransports", view.OwnTransports, ViewLimits::Items, own);
    fields.Objects("ownUnitAbilities", view.OwnUnitAbilities, ViewLimits::Items, own);
    fields.Objects("ownAbilities", view.OwnAbilities, 16, own);
}

template <Way W>
void DescribeBattlefield(JsonFields<W>& fields, RecordFor<W, ViewProjection>& view) {
    // What has no line here comes with the two others, or not in this text.
    auto& [stamp, contentIdentity, rulesVersion, revision, serverTime, viewerTeam, entities, fog, readouts,
           abilityReadouts, storm, crates, wrecks, toxicZones, garrisons, controlPoints, bridges, supplyTrucks,
           ownSupport, ownCaptures, ownTransports, ownUnitAbilities, ownAbilities, ownOrders, ownReclaimArmed] = view;
    // None of the battlefield's records depends on the viewer, so this function takes no owner.
    const auto each = [](JsonFields<W>& inner, auto& item) { Describe<W>(inner, item); };
    // The storm is one object or none at all, and its three fields are described right here.
    fields.OptionalObject("storm", storm, [](JsonFields<W>& inner, auto& current) {
        auto& [active, startedAt, endsAt] = current;
        inner.Value("active", active);
        inner.Value("startedAt", startedAt);
        inner.Value("endsAt", endsAt);
    });
    fields.Objects("wrecks", wrecks, SpoilsConfig::MaxWrecks, each);
    // A text may come without this list; the one in the view then stays as it was.
    if (fields.Has("toxicZones")) {
        fields.Objects("toxicZones", toxicZones, ViewLimits::ToxicZones, each);
    }
    fields.Objects("garrisons", garrisons, ViewLimits::Items, each);
    fields.Objects("controlPoints", controlPoints, ViewLimits::Items, each);
    fields.Objects("bridges", bridges, ViewLimits::Items, each);
    fields.Objects("supplyTrucks", supplyTrucks, ViewLimits::Items, each);
}

template <Way W>
void DescribeOrders(JsonFields<W>& fields, RecordFor<W, ViewProjection>& view) {
    // The names in the text differ from those in the view: orders is OwnOrders, and reclaimers
    // below is OwnReclaimArmed. Renaming a field in C++ leaves the text as it was.
    fields.Objects("orders", view.OwnOrders, ViewLimits::Orders,
                   [](JsonFields<W>& inner, auto& order) { Describe<W>(inner, order); });
    fields.Objects("reclaimers", view.OwnReclaimArmed, ViewLimits::Items,
                   [](JsonFields<W>& inner, auto& unit) { inner.Key(unit); });
}

// The bodies are only in this file, so callers link to these six. Another function of this sort
// needs its pair here, one for each way.
template void DescribeGameplay(JsonFields<Way::Write>&, const ViewProjection&, std::int64_t);
template void DescribeGameplay(JsonFields<Way::Read>&, ViewProjection&, std::int64_t);
template void DescribeBattlefield(JsonFields<Way::Write>&, const ViewProjection&);
template void DescribeBattlefield(JsonFields<Way::Read>&, ViewProjection&);
template void DescribeOrders(JsonFields<Way::Write>&, const ViewProjection&);
template void DescribeOrders(JsonFields<Way::Read>&, ViewProjection&);

}  // namespace Ordovan::Networking
