#pragma once

// The rows of one of the game's tables, found by their Id. Built once from rows that a designer edits; a wrong row
// stops the game at the table's first use and is named in the error.
//
//     const DefinitionTable<UnitDefinition> units("Unit definition not found: ", {{.Id = "APC", ...}, ...});

#include <algorithm>
#include <array>
#include <cstddef>
#include <cstdint>
#include <functional>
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

    /// Null when unknown. Cheap enough to ask for every unit in every step.
    const Row* TryGet(std::string_view id) const {
        for (std::size_t slot = FirstSlot(id); slots_[slot] != Free; slot = (slot + 1) % slots_.size()) {
            if (const Row& row = rows_[slots_[slot]]; std::string_view(row.Id) == id) {
                return &row;
            }
        }
        return nullptr;
    }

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
    static constexpr std::uint8_t Free = 255;

    void Index() {
        slots_.fill(Free);
        if (rows_.size() > slots_.size() / 2) {
            throw InvalidOperationError("Too many rows for one table.");
        }
        for (std::size_t row = 0; row < rows_.size(); ++row) {
            const std::string_view id = rows_[row].Id;
            if (TryGet(id)) {
                throw InvalidOperationError("Duplicate id: " + std::string(id));
            }
            std::size_t slot = FirstSlot(id);
            while (slots_[slot] != Free) {
                slot = (slot + 1) % slots_.size();
            }
            slots_[slot] = static_cast<std::uint8_t>(row);
        }
    }

    std::size_t FirstSlot(std::string_view id) const { return std::hash<std::string_view>{}(id) % slots_.size(); }

    std::string notFound_;
    std::vector<Row> rows_;
    /// Where to start looking for an id; at least half of the slots are free.
    std::array<std::uint8_t, 256> slots_{};
};

}  // namespace Ordovan
