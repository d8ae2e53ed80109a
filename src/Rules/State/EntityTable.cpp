#include "Rules/State/EntityTable.h"

#include <algorithm>
#include <numeric>
#include <type_traits>
#include <utility>

namespace Ordovan::Rules {

static_assert(std::is_trivially_copyable_v<EntityState>, "a copy of the whole list must cost next to nothing");

namespace {

/// 0, 1 or 2; beyond that for what is no kind.
std::size_t SectionOf(EntityKind kind) {
    return static_cast<std::size_t>(kind) - 1;
}

/// How many ids are shuffled at a time. Rules keep lists by id, so the highest must stay low.
constexpr std::size_t ShuffledIds = 256;

}  // namespace

EntityTable::EntityTable(std::optional<std::uint32_t> idSeed) {
    if (idSeed) {
        lots_.emplace(std::max(*idSeed, 1u));
    }
}

std::size_t EntityTable::Draw(Series& series) {
    if (!lots_) {
        return series.Drawn++;
    }
    if (series.Left.empty()) {
        series.Left.resize(ShuffledIds);
        std::iota(series.Left.begin(), series.Left.end(), series.Drawn);
        series.Drawn += ShuffledIds;
    }
    std::swap(series.Left[static_cast<std::size_t>(lots_->Inclusive(0, static_cast<int>(series.Left.size()) - 1))],
              series.Left.back());
    const std::size_t number = series.Left.back();
    series.Left.pop_back();
    return number;
}

const EntityState* EntityTable::Find(const EntityKey& key) const {
    const std::size_t kind = SectionOf(key.Kind);
    if (kind >= sections_.size()) {
        return nullptr;
    }
    const Section& section = sections_[kind];
    const std::size_t id = static_cast<std::size_t>(key.Id) - 1;
    if (id >= section.Places.size() || section.Places[id] >= section.Count) {
        return nullptr;
    }
    const EntityState& record = (*list_)[section.First + section.Places[id]];
    return record.Key == key ? &record : nullptr;
}

std::optional<EntityKey> EntityTable::Add(EntityState record, std::size_t series, std::size_t seriesCount) {
    const std::size_t kind = SectionOf(record.Key.Kind);
    if (kind >= sections_.size() || Size() >= CoreLimits::MaxEntities) {
        return std::nullopt;
    }
    Section& section = sections_[kind];
    section.Given.resize(seriesCount);
    const std::size_t id = series + seriesCount * Draw(section.Given[series]);
    std::vector<std::uint32_t>& places = section.Places;
    if (id >= places.size()) {
        places.resize(id + 1, static_cast<std::uint32_t>(section.Count));
    }
    record.Key.Id = static_cast<std::int64_t>(id) + 1;
    Insert(record);
    return record.Key;
}

bool EntityTable::TakeBack(const EntityState& record) {
    if (Find(record.Key) || Size() >= CoreLimits::MaxEntities) {
        return false;
    }
    Insert(record);
    return true;
}

void EntityTable::Insert(const EntityState& record) {
    const std::size_t kind = SectionOf(record.Key.Kind);
    std::vector<std::uint32_t>& places = sections_[kind].Places;
    const auto id = static_cast<std::size_t>(record.Key.Id) - 1;
    std::vector<EntityState>& list = Writable();
    list.insert(list.begin() + static_cast<std::ptrdiff_t>(sections_[kind].First + places[id]), record);
    for (std::size_t later = id + 1; later < places.size(); ++later) {
        ++places[later];
    }
    Resize(kind, +1);
}

bool EntityTable::Replace(const EntityState& record) {
    const EntityState* present = Find(record.Key);
    if (present == nullptr) {
        return false;
    }
    if (*present != record) {
        const std::ptrdiff_t place = present - list_->data();
        Writable()[static_cast<std::size_t>(place)] = record;
    }
    return true;
}

bool EntityTable::Remove(const EntityKey& key) {
    const EntityState* present = Find(key);
    if (present == nullptr) {
        return false;
    }
    const std::ptrdiff_t place = present - list_->data();
    std::vector<EntityState>& list = Writable();
    list.erase(list.begin() + place);

    const std::size_t kind = SectionOf(key.Kind);
    std::vector<std::uint32_t>& places = sections_[kind].Places;
    for (std::size_t later = static_cast<std::size_t>(key.Id); later < places.size(); ++later) {
        --places[later];
    }
    Resize(kind, -1);
    return true;
}

std::vector<EntityState>& EntityTable::Writable() {
    if (list_.use_count() > 1) {
        // Fresh memory would cost more than the copy.
        if (former_.use_count() != 1) {
            former_ = std::make_shared<std::vector<EntityState>>();
            former_->reserve(list_->capacity());
        }
        *former_ = *list_;
        std::swap(list_, former_);
    }
    return *list_;
}

void EntityTable::Resize(std::size_t kind, std::ptrdiff_t change) {
    sections_[kind].Count += static_cast<std::size_t>(change);
    for (std::size_t later = kind + 1; later < sections_.size(); ++later) {
        sections_[later].First += static_cast<std::size_t>(change);
    }
}

}  // namespace Ordovan::Rules
