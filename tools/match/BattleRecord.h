#pragma once

// Counts what each side builds and loses, by looking at the match now and then.

#include <cstdint>
#include <map>
#include <set>
#include <unordered_map>
#include <vector>

#include "Match/Entities/Entity.h"

namespace Ordovan::Tools {

struct SideRecord {
    int Buildings = 0;
    int Units = 0;
    int UnitsBuilt = 0;
    int UnitsLost = 0;
    int RefineriesBuilt = 0;
    /// On the match clock; 0 while none was lost.
    double FirstBuildingLostAt = 0;
};

class BattleRecord {
public:
    /// What each side has at the start counts as built by nobody.
    explicit BattleRecord(const std::vector<Match::EntityState>& entities);

    void Observe(const std::vector<Match::EntityState>& entities, double now);

    const SideRecord& Of(std::int64_t owner) { return sides_[owner]; }
    SideRecord Total() const;
    /// Of all units and buildings that somebody who plays has had.
    std::size_t Kinds() const { return kinds_.size(); }

private:
    /// The owner of each living entity.
    using Owners = std::unordered_map<std::int64_t, std::int64_t>;

    std::map<std::int64_t, SideRecord> sides_;
    std::set<Name> kinds_;
    Owners units_;
    Owners buildings_;
};

}  // namespace Ordovan::Tools
