/*
 * Writes and reads the JSON text that carries a player's private part of a snapshot. PrivateFields
 * describes it once for both directions, over references to the binding and to one PrivateText.
 * What both sides know already, such as owner, team and stamp, is filled in from the binding or
 * the player and compared with the text. Writing gathers picture, view, visible crystal and news
 * into a PrivateText first. Reading works on the text of the last time, so whatever must not
 * outlive a snapshot is reset before the fields are read.
 */
#include "Networking/Wire/PrivateText.h"

#include <algorithm>
#include <array>
#include <string_view>

#include "Base/Enums.h"
#include "Match/Map/MapBlueprint.h"
#include "Match/Picture/KnownCrystal.h"
#include "Networking/Wire/JsonFields.h"
#include "Networking/Wire/ViewFields.h"

namespace Ordovan::Networking {

using namespace Match;
namespace {

// Holds for each list by itself: buildings, queues, harvesters, stances and notices.
constexpr std::size_t MaxItems = 4096;
constexpr std::size_t MaxQueued = 256;
constexpr int MaxCells = MapLimits::MaxGridDimension;

// Words go by the place of their enumerator, so a new phase needs its word at the same place. The
// same holds for the refusals below.
constexpr EnumTable<MatchPhase, std::string_view> Phases{{"lobby", "running", "ended"}};

constexpr EnumTable<PossessionRefusal, std::string_view> Refusals{{"None", "InvalidEntity", "NotOwned", "Dead",
                                                                   "NotAUnit", "Garrisoned", "AlreadyPossessing",
                                                                   "Cooldown", "InactiveMatch", "Unsupported"}};

/// The winning team; 0 for none.
int WinnerOf(const PlayerPicture& picture) {
    // Without a verdict the result is 0 as well. DescribeResult tells the two apart by the reason,
    // which only a verdict has.
    if (!picture.Verdict || picture.Verdict->Outcome == MatchOutcome::Draw) {
        return 0;
    }
    const int own = picture.Player.Team;
    if (picture.Verdict->Outcome == MatchOutcome::Victory) {
        return own;
    }
    // A defeat doesn't say who won, so the first player of another team stands for the winners.
    // With own team 2 and seats of teams 2, 2 and 1, the result is 1.
    const auto other =
        std::ranges::find_if(*picture.Players, [own](const auto& each) { return each.Seat.Team != own; });
    return other == picture.Players->end() ? 0 : other->Seat.Team;
}

/// Describes what one player is told, part by part. Records are taken apart, so that a new field stops the build: see
/// ViewFields.cpp.
template <Way W>
class PrivateFields {
public:
    using Fields = JsonFields<W>;

    // Keeps references only: binding and text must outlive this object, and in reading the results
    // land directly in the caller's text.
    PrivateFields(const RecipientBinding& binding, RecordFor<W, PrivateText>& text)
        : binding_(binding), text_(text), picture_(text.Picture) {}

    void Describe(Fields& fields) const {
        fields.Same("type", std::string_view("private"));
        fields.Id("wireRevision", text_.Revision);
        fields.Unused("deliveryId", text_.Revision);
        fields.Unused("matchReady", true);
        fields.Object("binding", [&](Fields& inner) {
            // Reading needs something that it may write to, and the binding is const. The copy
            // takes what the text says and must still equal the original afterwards, so a text for
            // another recipient is refused.
            RecipientBinding binding = binding_;
            Networking::Describe<W>(inner, binding);
            RequireSound(binding == binding_);
        });
        DescribeResult(fields);
        if (fields.Has("missing")) {
            fields.Objects("missing", picture_.Missing, CoreLimits::MaxActors, [](Fields& inner, auto& player) {
                auto& [owner, secondsLeft, reason, isLoading] = player;
                inner.Id("owner", owner);
                inner.Value("secondsLeft", secondsLeft);
                inner.Value("reason", reason);
                inner.Value("loading", isLoading);
            });
        }
        DescribeBase(fields);
        fields.Object("gameplay",
                      [&](Fields& inner) { DescribeGameplay<W>(inner, text_.View, picture_.Player.Owner); });
        // Answers to orders come by themselves.
        fields.Unused("results", std::array<int, 0>());
        fields.Unused("accepted", std::array<int, 0>());
        if (fields.Has("possession")) {
            fields.Object("possession", [&](Fields& inner) { DescribeSteering(inner); });
        }
        if (fields.Has("battlefield")) {
            fields.Object("battlefield", [&](Fields& inner) { DescribeBattlefield<W>(inner, text_.View); });
        }
        if (fields.Has("own")) {
            fields.Object("own", [&](Fields& inner) { DescribeOwn(inner); });
        }
        if (fields.Has("notices")) {
            fields.Objects("notices", text_.News.Salvages, MaxItems,
                           [](Fields& inner, auto& credits) { inner.Value("salvaged", credits); });
        }
    }

private:
    void DescribeResult(Fields& fields) const {
        fields.Word("phase", picture_.Phase, Phases);
        int winner = WinnerOf(picture_);
        fields.Integer("winnerTeam", winner, 0, CoreLimits::MaxActors);
        // The outcome itself isn't sent. The reader works it out from the winner and its own team,
        // and the reason shows whether there is a verdict at all.
        auto reason = picture_.Verdict ? std::optional(picture_.Verdict->Reason) : std::nullopt;
        fields.Value("resultReason", reason);
        // Reverses WinnerOf. For a viewer of team 2, winner 2 is a victory, winner 1 a defeat and
        // winner 0 a draw. The verdict is reset first because the picture is reused: without a
        // reason, an old verdict must not stay.
        if constexpr (W == Way::Read) {
            picture_.Verdict.reset();
            if (reason) {
                picture_.Verdict = {winner == 0                     ? MatchOutcome::Draw
                                    : winner == binding_.ViewerTeam ? MatchOutcome::Victory
                                                                    : MatchOutcome::Defeat,
                                    *reason};
            }
        }
    }

    void DescribeBase(Fields& fields) const {
        fields.Object("economy", [&](Fields& inner) {
            // What was earned comes later.
            auto& [owner, team, credits, maxStorage, energyProduced, energyConsumed, earned] = picture_.Economy;
            DescribeOwner(inner, owner);
            DescribeTeam(inner, team);
            inner.Value("credits", credits);
            inner.Value("maxStorage", maxStorage);
            inner.Value("energyProduced", energyProduced);
            inner.Value("energyConsumed", energyConsumed);
        });
        fields.Objects("buildings", picture_.Buildings, MaxItems,
                       [&](Fields& inner, auto& building) { DescribeBuilding(inner, building); });
        fields.Objects("queues", picture_.Queues, MaxItems,
                       [&](Fields& inner, auto& queue) { DescribeQueue(inner, queue); });
        fields.Objects("harvesters", picture_.Harvesters, MaxItems,
                       [&](Fields& inner, auto& harvester) { DescribeHarvester(inner, harvester); });
        fields.Same("resourcePolicy", std::string_view("visible-only-absence-is-unknown"));
        fields.Objects("resources", text_.VisibleCrystal, MapLimits::MaxResourceCells,
                       [](Fields& inner, auto& crystal) {
                           auto& [cell, amount, maxAmount] = crystal;
                           inner.Integer("cellX", cell.X, 0, MaxCells - 1);
                           inner.Integer("cellZ", cell.Z, 0, MaxCells - 1);
                           // Comes before the amount, which is bounded by it: in reading, the
                           // limit is the value that has just arrived. A cell with at most 500
                           // can't tell 501.
                           inner.Value("maxAmount", maxAmount);
                           inner.Number("amount", amount, 0, maxAmount);
                       });
    }

    // Whose it is, both sides know.

    template <typename T>
    void DescribeOwner(Fields& fields, T& owner) const {
        // The record gets the owner from the player in the picture, and the text has only to
        // agree. So the picture must have its player before anything is read.
        fields.Fill(owner, picture_.Player.Owner);
        fields.Same("owner", picture_.Player.Owner);
    }
    /// And which match it belongs to.
    template <typename T>
    void DescribeTeam(Fields& fields, T& team) const {
        fields.Fill(team, binding_.ViewerTeam);
        fields.Same("team", binding_.ViewerTeam);
        DescribeStamp(fields);
    }
    void DescribeStamp(Fields& fields) const {
        fields.SameObject("stamp", binding_.Stamp,
                          [](Fields& inner, auto& stamp) { Networking::Describe(inner, stamp); });
    }

    // The type is deduced, since the record is const in writing and not in reading. The same goes
    // for queues and harvesters.
    template <typename Building>
    void DescribeBuilding(Fields& fields, Building& building) const {
        auto& [key, definitionId, owner, team, footprint, isBuilt, buildProgress] = building;
        DescribeOwner(fields, owner);
        DescribeTeam(fields, team);
        fields.Value("key", key);
        fields.Known("definitionId", definitionId, KnownBuilding);
        fields.Integer("gridX", footprint.X, 0, MaxCells);
        fields.Integer("gridZ", footprint.Z, 0, MaxCells);
        // Position may be 0, but a footprint covers at least one cell each way.
        fields.Integer("footprintX", footprint.Width, 1, MaxCells);
        fields.Integer("footprintZ", footprint.Height, 1, MaxCells);
        fields.Value("isBuilt", isBuilt);
        fields.Fraction("buildProgress", buildProgress);
    }

    template <typename Queue>
    void DescribeQueue(Fields& fields, Queue& queue) const {
        auto& [buildingKey, items, rallyPoint] = queue;
        // A queue has no owner or team of its own in the record. The key of its building ties it
        // to one, so only the stamp is compared.
        DescribeStamp(fields);
        fields.Value("buildingKey", buildingKey);
        fields.Value("rallyPoint", rallyPoint);
        fields.Objects("items", items, MaxQueued, [](Fields& inner, auto& item) {
            auto& [unitType, timeRemaining, totalTime, progressFraction, blockedByCapacity] = item;
            inner.Known("unitType", unitType, KnownUnit);
            inner.Value("timeRemaining", timeRemaining);
            inner.Value("totalTime", totalTime);
            inner.Fraction("progressFraction", progressFraction);
            inner.Value("blockedByCapacity", blockedByCapacity);
        });
    }

    template <typename Harvester>
    void DescribeHarvester(Fields& fields, Harvester& harvester) const {
        auto& [key, owner, state, cargo, capacity, targetCell, refineryKey] = harvester;
        DescribeOwner(fields, owner);
        fields.Value("key", key);
        fields.Choice("state", state);
        // Must precede the cargo, whose upper bound it is.
        fields.Value("capacity", capacity);
        fields.Number("cargo", cargo, 0, capacity);
        fields.Value("refineryKey", refineryKey);
        // Worked out from the harvester and not stored. In reading, it is compared with what the
        // fields above have filled in, so it can't move ahead of them.
        fields.Same("isHarvesting", harvester.IsHarvesting());
        fields.OptionalObject("targetCell", targetCell, [](Fields& inner, auto& cell) {
            inner.Integer("x", cell.X, 0, MaxCells);
            inner.Integer("z", cell.Z, 0, MaxCells);
        });
        // Repeats the cell from above as two plain fields, and must follow it. A target at 12, 5
        // gives 12 and 5, and no target gives two empty values.
        fields.Same("targetCellX", targetCell ? std::optional(targetCell->X) : std::nullopt);
        fields.Same("targetCellZ", targetCell ? std::optional(targetCell->Z) : std::nullopt);
    }

    void DescribeSteering(Fields& fields) const {
        constexpr double mostRadians = 10;
        // Takes the place of the unit when none is steered, so that the fields below have
        // something to refer to. What is read into it is dropped at the end of the method.
        RecordFor<W, SteeredUnit> none{};
        const bool isSteering = fields.HasSome("unit", picture_.Steered);
        // Where it is and faces, the view tells.
        auto& [unit, position, heading, speed, lastInput, inputSeconds, turret, special] =
            isSteering ? *picture_.Steered : none;
        if (isSteering) {
            // Only the number is told. Match and kind are the same for any steered unit here and
            // are filled in below.
            fields.Id("unit", unit.Id);
        }
        fields.Fill(unit.MatchUid, binding_.Stamp.MatchUid);
        fields.Fill(unit.Kind, EntityKind::Unit);
        bool hasTurret = turret.has_value();
        // Without a turret the angles are still described, with those of a default gun. The flag
        // decides what is kept: the last line of this group puts the gun back only if there is a
        // turret, and clears it otherwise.
        SteeredUnit::Gun gun = hasTurret ? *turret : SteeredUnit::Gun();
        fields.Value("hasTurret", hasTurret);
        fields.Number("turretYaw", gun.YawRadians, -mostRadians, mostRadians);
        fields.Number("turretPitch", gun.PitchRadians, -mostRadians, mostRadians);
        fields.Fill(turret, hasTurret ? std::optional(gun) : std::nullopt);
        if (fields.Has("drive")) {
            fields.Object("drive", [&](Fields& inner) {
                inner.Number("speed", speed, 0, MostSpeed);
                inner.Integer("lastInput", lastInput, 0, MaxExactInteger);
                inner.Value("inputSeconds", inputSeconds);
            });
        }
        if (fields.Has("ability")) {
            fields.OptionalObject("ability", special, [](Fields& inner, auto& ability) {
                auto& [id, activeSeconds, cooldownSeconds] = ability;
                inner.Haste("kind", id);
                inner.Value("activeSeconds", activeSeconds);
                inner.Value("cooldownSeconds", cooldownSeconds);
            });
        }
        auto& news = text_.News;
        // A refusal counts only once there has been one, so a count of 0 leaves the reason out. On
        // reading, the news has been reset and the count starts at 0, which makes this empty until
        // the text brings a reason.
        auto refusal = news.SteeringRefusals > 0 ? std::optional(news.SteeringRefusal) : std::nullopt;
        if (fields.HasSome("refusal", refusal)) {
            fields.Word("refusal", *refusal, Refusals, PossessionRefusal::InvalidEntity);
        }
        // A missing reason becomes None, which is why None needs no word of its own on the wire.
        fields.Fill(news.SteeringRefusal, refusal.value_or(PossessionRefusal::None));
        // Told even without a reason. Two refusals for the same reason differ only in this count,
        // say 3 and then 4, which lets the player's side notice the second.
        fields.Value("refusalSerial", news.SteeringRefusals);
    }

    void DescribeOwn(Fields& fields) const {
        // What has no line here is described above, holds for the whole match, or is no secret of the player.
        auto& [player, players, missing, kind, phase, view, economy, buildings, queues, harvesters, stances, crystal,
               isTechUnlocked, steered, score, elapsedSeconds, remainingSeconds, verdict] = picture_;
        // Orders belong to the view and not to the picture, but only their player may know them,
        // so they go with this part.
        DescribeOrders<W>(fields, text_.View);
        fields.Objects("stances", stances, MaxItems, [](Fields& inner, auto& given) {
            auto& [unit, stance] = given;
            inner.Unit("unit", unit);
            inner.Choice("stance", stance);
        });
        auto& [kills, losses] = score;
        fields.Value("kills", kills);
        fields.Value("losses", losses);
        // Belongs to the economy record, which DescribeBase takes apart without telling this
        // value.
        fields.Value("earned", economy.Earned);
        fields.Value("elapsedSeconds", elapsedSeconds);
        fields.Value("remainingSeconds", remainingSeconds);
    }

    const RecipientBinding& binding_;
    RecordFor<W, PrivateText>& text_;
    RecordFor<W, PlayerPicture>& picture_;
};

}  // namespace

std::string WritePrivateText(const RecipientBinding& binding, std::int64_t revision, const PlayerPicture& picture,
                             const PlayerNews& news) {
    // The picture must have its view and its crystal, as both are dereferenced. Crystal passes
    // through the fog of that same view, so the text holds what the team sees and not all that the
    // picture knows.
    const PrivateText text{revision, picture, *picture.View, VisibleCrystal(*picture.Crystal, picture.View->Fog), news};
    return WriteFields([&](auto& fields) { PrivateFields<Way::Write>(binding, text).Describe(fields); },
                       binding.Stamp.MatchUid);
}

void ReadPrivateText(const RecipientBinding& binding, const Json& json, PrivateText& text) {
    // The caller hands in the last text. News is told once: if the new text has no notices, the
    // old salvages would otherwise remain and look like fresh credits.
    text.VisibleCrystal.clear();
    text.News = {};
    // Readouts start from empty lists, so none from the last snapshot survives. Other lists of the
    // view are left, so that unchanged ones can stay the same objects.
    text.View.Readouts = EmptyList<ProjectedReadout>();
    text.View.AbilityReadouts = EmptyList<AbilityReadout>();
    ReadFields(
        json, [&](auto& fields) { PrivateFields<Way::Read>(binding, text).Describe(fields); }, binding.Stamp.MatchUid);
}

}  // namespace Ordovan::Networking
