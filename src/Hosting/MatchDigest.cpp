/*
 * Writes the state of a match into one run of bytes and hashes it with SHA-256. Entities come
 * first, then the credits of the players, then the cells of each team. The order and the width of
 * what is written are part of the digest, so changing either gives the same match another one.
 */
#include "Hosting/MatchDigest.h"

#include <set>

#include "Base/Bytes.h"
#include "Base/Sha256.h"

namespace Ordovan::Hosting {
namespace {

void WriteEntity(ByteWriter& writer, const Match::EntityState& entity) {
    writer.Write(static_cast<std::int32_t>(entity.Key.Kind));
    writer.Write(entity.Key.Id);
    writer.Write(static_cast<std::int32_t>(entity.DefinitionId.Text().size()));
    writer.WriteText(entity.DefinitionId);
    writer.Write(entity.Owner);
    for (const double value : {entity.Position.X, entity.Position.Y, entity.Position.Z, entity.HeadingRadians,
                               entity.HitPoints, entity.MaxHitPoints, entity.ResourceAmount}) {
        writer.Write(value);
    }
}

void WriteCells(ByteWriter& writer, const std::vector<int>& cells) {
    // The count keeps neighbouring lists apart: without it, {1, 2} and {3} would give the same
    // bytes as {1} and {2, 3}.
    writer.Write(static_cast<std::int32_t>(cells.size()));
    for (const int cell : cells) {
        writer.Write(cell);
    }
}

}  // namespace

std::string DigestOf(const Rules::MatchRules& rules) {
    ByteWriter writer;
    const auto entities = rules.State().SnapshotEntities();
    for (const Match::EntityState& entity : *entities) {
        WriteEntity(writer, entity);
    }
    // Writes each team once, in ascending order, however many players share it.
    std::set<int> teams;
    for (const Match::RosterEntry& player : rules.State().Roster()) {
        writer.Write(rules.Economy.GetCredits(player.Owner));
        teams.insert(player.Team);
    }
    for (const int team : teams) {
        WriteCells(writer, *rules.Visibility.GetVisibleCells(team));
        WriteCells(writer, *rules.Visibility.GetExploredCells(team));
    }
    return Sha256(writer.Bytes());
}

}  // namespace Ordovan::Hosting
