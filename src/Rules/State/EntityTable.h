#pragma once

// Every entity of one match in one list, sorted by kind, then id. The list is handed out as it is; it is copied before
// a change only while somebody still holds it. Finding, changing and adding take the same time however many there are.

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "Base/Enums.h"
#include "Base/RandomStream.h"
#include "Base/SharedList.h"
#include "Match/Entities/Entity.h"

namespace Ordovan::Rules {

using namespace Match;

class EntityTable {
public:
    /// With a seed, ids come shuffled: who sees one learns next to nothing of how many there are.
    explicit EntityTable(std::optional<std::uint32_t> idSeed = {});

    std::size_t Size() const { return list_->size(); }
    SharedList<EntityState> Snapshot() const { return list_; }
    /// The record of an entity; null when there is none. The pointer is good until the next change.
    const EntityState* Find(const EntityKey& key) const;

    /// Gives the record the next id of its kind and series; none when the table is full. Each series counts for itself,
    /// in steps of `seriesCount`, and so tells nothing about the others.
    std::optional<EntityKey> Add(EntityState record, std::size_t series, std::size_t seriesCount);
    /// Takes a record back that was removed, with its old key. False when it is there, or when the table is full.
    bool TakeBack(const EntityState& record);
    /// Writes over the record with the same key. One that is equal already leaves the list as it is.
    bool Replace(const EntityState& record);
    bool Remove(const EntityKey& key);

private:
    struct Series {
        /// How many numbers it has drawn.
        std::size_t Drawn = 0;
        /// Those of them that are not given yet, in no order.
        std::vector<std::size_t> Left;
    };

    /// The part of the list that holds one kind.
    struct Section {
        std::size_t First = 0;
        std::size_t Count = 0;
        /// For each id up to the highest, from 1: how many records have a lower one, and so its own record's place in
        /// the section. Not every id has a record, so whoever looks up compares the key.
        std::vector<std::uint32_t> Places;
        std::vector<Series> Given;
    };

    /// The next number of a series, from 0.
    std::size_t Draw(Series& series);
    void Insert(const EntityState& record);
    std::vector<EntityState>& Writable();
    void Resize(std::size_t kind, std::ptrdiff_t change);

    std::optional<RandomStream> lots_;
    std::shared_ptr<std::vector<EntityState>> list_ = std::make_shared<std::vector<EntityState>>();
    /// What was handed out before the last copy. The next one takes its place once nobody holds it any more.
    std::shared_ptr<std::vector<EntityState>> former_;
    std::array<Section, AllOf<EntityKind>().size()> sections_;
};

}  // namespace Ordovan::Rules
