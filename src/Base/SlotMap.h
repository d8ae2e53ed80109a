#pragma once

// A table that is walked in the order the rules rely on: entries stand in their slots, and a new entry takes the
// most recently freed slot. An entry stays where it is until it is removed, so a reference to it survives additions.
// Walk Keys() where the walk may add or remove.
//
//     SlotMap<CellCoordinate, Crystal, CellHash> cells;
//     cells.Set({3, 4}, crystal);
//     for (const auto& [cell, value] : cells) ...

#include <cstddef>
#include <deque>
#include <functional>
#include <iterator>
#include <optional>
#include <unordered_map>
#include <utility>
#include <vector>

namespace Ordovan {

template <typename Key, typename Value, typename Hash = std::hash<Key>>
class SlotMap {
    using Entry = std::pair<const Key, Value>;
    using Slots = std::deque<std::optional<Entry>>;

    template <typename SlotIterator, typename Reference>
    class Walk {
    public:
        using iterator_category = std::forward_iterator_tag;
        using value_type = Entry;
        using difference_type = std::ptrdiff_t;
        using pointer = void;
        using reference = Reference;

        Walk() = default;
        Walk(SlotIterator at, SlotIterator end) : at_(at), end_(end) { SkipFree(); }
        Reference operator*() const { return **at_; }
        Walk& operator++() {
            ++at_;
            SkipFree();
            return *this;
        }
        Walk operator++(int) {
            const Walk before = *this;
            ++*this;
            return before;
        }
        bool operator==(const Walk& other) const { return at_ == other.at_; }

    private:
        void SkipFree() {
            while (at_ != end_ && !*at_) {
                ++at_;
            }
        }

        SlotIterator at_;
        SlotIterator end_;
    };

public:
    std::size_t Size() const { return index_.size(); }
    bool Empty() const { return index_.empty(); }
    bool Contains(const Key& key) const { return index_.contains(key); }

    /// The value under `key`, or null.
    Value* Find(const Key& key) {
        const auto found = index_.find(key);
        return found == index_.end() ? nullptr : &slots_[found->second]->second;
    }
    const Value* Find(const Key& key) const { return const_cast<SlotMap*>(this)->Find(key); }

    /// Replaces the value where it stands, or adds it.
    Value& Set(const Key& key, Value value) {
        if (Value* present = Find(key)) {
            *present = std::move(value);
            return *present;
        }
        std::size_t slot = slots_.size();
        if (free_.empty()) {
            slots_.emplace_back(std::in_place, key, std::move(value));
        } else {
            slot = free_.back();
            free_.pop_back();
            slots_[slot].emplace(key, std::move(value));
        }
        index_.emplace(key, slot);
        return slots_[slot]->second;
    }

    bool Remove(const Key& key) {
        const auto found = index_.find(key);
        if (found == index_.end()) {
            return false;
        }
        slots_[found->second].reset();
        free_.push_back(found->second);
        index_.erase(found);
        return true;
    }

    void Clear() {
        slots_.clear();
        free_.clear();
        index_.clear();
    }

    /// A copy of the keys in table order.
    std::vector<Key> Keys() const {
        std::vector<Key> keys;
        keys.reserve(Size());
        for (const auto& entry : *this) {
            keys.push_back(entry.first);
        }
        return keys;
    }

    auto begin() { return Walk<typename Slots::iterator, Entry&>(slots_.begin(), slots_.end()); }
    auto end() { return Walk<typename Slots::iterator, Entry&>(slots_.end(), slots_.end()); }
    auto begin() const { return Walk<typename Slots::const_iterator, const Entry&>(slots_.begin(), slots_.end()); }
    auto end() const { return Walk<typename Slots::const_iterator, const Entry&>(slots_.end(), slots_.end()); }

private:
    Slots slots_;
    std::vector<std::size_t> free_;
    std::unordered_map<Key, std::size_t, Hash> index_;
};

}  // namespace Ordovan
