#pragma once

// The rows of one of the game's tables, found by their Id. Built once from rows that a designer edits; a wrong row
// stops the game at the table's first use and is named in the error.
//
//     const DefinitionTable<UnitDefinition> units("Unit definition not found: ", {{.Id = "APC", ...}, ...});

#include <algorithm>
#include <bit>
#include <cstddef>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "Base/Errors.h"

namespace Ordovan {

template <typename Row>
class DefinitionTable {
public:
    /// Each row is checked with Validate(row). `notFound` opens the error of an unknown id.
    DefinitionTable(std::string_view notFound, std::vector<Row> rows) : notFound_(notFound), rows_(std::move(rows)) {
        for (const Row& row : rows_) {
            try {
                Validate(row);
            } catch (const ArgumentError& error) {
                throw ArgumentError(std::string(row.Id) + ": " + error.what(), error.Parameter());
            }
        }
        std::ranges::sort(rows_, {}, [](const Row& row) { return std::string_view(row.Id); });
        Index();
    }

    DefinitionTable(const DefinitionTable&) = delete;
    DefinitionTable& operator=(const DefinitionTable&) = delete;

    /// Null when unknown. Cheap enough to ask for every unit in every step.
    const Row* TryGet(std::string_view id) const { return SlotOf(id).Definition; }

    /// Throws KeyNotFoundError when unknown.
    const Row& Get(std::string_view id) const {
        if (const Row* row = TryGet(id)) {
            return *row;
        }
        throw KeyNotFoundError(notFound_ + std::string(id));
    }

    /// By id.
    const std::vector<Row>& All() const { return rows_; }

private:
    /// Free when it has no definition.
    struct Slot {
        std::string_view Id;
        const Row* Definition = nullptr;
    };

    void Index() {
        slots_.resize(std::bit_ceil(rows_.size() * 4 + 1));
        for (const Row& row : rows_) {
            const std::string_view id = row.Id;
            const Slot& slot = SlotOf(id);
            if (slot.Definition) {
                throw InvalidOperationError("Duplicate id: " + std::string(id));
            }
            slots_[static_cast<std::size_t>(&slot - slots_.data())] = {id, &row};
        }
    }

    /// The slot that holds `id`, or the free one where it would go.
    const Slot& SlotOf(std::string_view id) const {
        const std::size_t mask = slots_.size() - 1;
        std::size_t slot = Hash(id) & mask;
        while (slots_[slot].Definition && !IsSame(slots_[slot].Id, id)) {
            slot = (slot + 1) & mask;
        }
        return slots_[slot];
    }

    /// Names share their text: a look at where it is tells most of them.
    static bool IsSame(std::string_view a, std::string_view b) {
        return a.size() == b.size() && (a.data() == b.data() || a == b);
    }

    /// Ids are short and few: their length and three letters tell them apart.
    static std::size_t Hash(std::string_view id) {
        if (id.empty()) {
            return 0;
        }
        const auto letter = [id](std::size_t index) { return static_cast<unsigned char>(id[index]); };
        return ((id.size() * 31 + letter(0)) * 31 + letter(id.size() / 2)) * 31 + letter(id.size() - 1);
    }

    std::string notFound_;
    std::vector<Row> rows_;
    std::vector<Slot> slots_;
};

}  // namespace Ordovan
