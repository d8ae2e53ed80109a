/*
 * Counts the members of a plain record at compile time and returns references to them as a tuple,
 * so that tests can go through them by number. MemberCount finds how many initialisers the record
 * takes, and MembersOf picks the structured binding with that many names.
 */
#pragma once

// The members of a record, without their names.
//
//     std::get<1>(MembersOf(CrateSnapshot{7, CrateKind::Repair, place}));  // CrateKind::Repair

#include <cstddef>
#include <tuple>
#include <utility>

namespace Ordovan::Networking {

struct Anything {
    // Needs no body, because it is used only inside requires and never called.
    template <typename Type>
    operator Type() const;
};

template <typename Record, std::size_t... Index>
consteval bool TakesAsMany(std::index_sequence<Index...>) {
    return requires {
        Record{(static_cast<void>(Index), Anything{})...};
    };
}

/// As many as it can be made from, counted from `Most` down.
template <typename Record, std::size_t Most = 24>
struct MemberCount {
    static consteval std::size_t Value() {
        // A record of 3 plain members refuses 24 down to 4 initialisers and takes 3.
        if constexpr (TakesAsMany<Record>(std::make_index_sequence<Most>())) {
            return Most;
        } else {
            return MemberCount<Record, Most - 1>::Value();
        }
    }
};

template <typename Record>
auto MembersOf(const Record& record) {
    // A binding has to name exactly as many members as there are, so each count needs its own
    // line. A record of 10 finds none and stops at the static_assert.
    constexpr std::size_t Count = MemberCount<Record>::Value();
#define ORDOVAN_MEMBERS(Number, ...)        \
    if constexpr (Count == Number) {        \
        const auto& [__VA_ARGS__] = record; \
        return std::tie(__VA_ARGS__);       \
    } else
    // clang-format off
    ORDOVAN_MEMBERS(1, a)
    ORDOVAN_MEMBERS(2, a, b)
    ORDOVAN_MEMBERS(3, a, b, c)
    ORDOVAN_MEMBERS(4, a, b, c, d)
    ORDOVAN_MEMBERS(5, a, b, c, d, e)
    ORDOVAN_MEMBERS(6, a, b, c, d, e, f)
    ORDOVAN_MEMBERS(7, a, b, c, d, e, f, g)
    ORDOVAN_MEMBERS(8, a, b, c, d, e, f, g, h)
    ORDOVAN_MEMBERS(9, a, b, c, d, e, f, g, h, i)
    ORDOVAN_MEMBERS(13, a, b, c, d, e, f, g, h, i, j, k, l, m)
    ORDOVAN_MEMBERS(19, a, b, c, d, e, f, g, h, i, j, k, l, m, n, o, p, q, r, s)
    // clang-format on
    static_assert(Count == 0, "Add a line for so many members.");
#undef ORDOVAN_MEMBERS
}

}  // namespace Ordovan::Networking
