#pragma once

// Counts what each side builds and loses, by looking at the match now and then.

#include <cstdint>
#include <map>
#include <unordered_map>
#include <vector>

#include "Core/Match/Entity.h"

namespace Ordovan::Tools {

struct SideRecord {
    int Buildings = 0;
    int Units = 0;
    int UnitsBuilt = 0;
    int UnitsLost = 0;
};

class BattleRecord {
public:
    /// What each side has at the start counts as built by nobody.
    explicit BattleRecord(const std::vector<Core::EntityState>& entities);

    void Observe(const std::vector<Core::EntityState>& entities);

    const SideRecord& Of(std::int64_t owner) { return sides_[owner]; }
    SideRecord Total() const;

private:
    std::map<std::int64_t, SideRecord> sides_;
    /// The owner of each living unit.
    std::unordered_map<std::int64_t, std::int64_t> units_;
};

}  // namespace Ordovan::Tools
