#pragma once

// Each binary record of the online protocol is described once, for writing and for reading:
//
//     template <Way W>
//     void Describe(ByteFields<W>& fields, RecordFor<W, CellCoordinate>& cell) {
//         fields.Number(cell.X, 0, 2047);
//         fields.Number(cell.Z, 0, 2047);
//     }
//
// Both keep to the same bounds, and throw FormatError: what can be written can be read.

#include <limits>
#include <optional>
#include <span>
#include <string>
#include <type_traits>
#include <vector>

#include "Base/Bytes.h"
#include "Base/Enums.h"
#include "Base/Ids.h"
#include "Base/Numbers.h"
#include "Base/Text.h"
#include "Match/Entities/Entity.h"
#include "Networking/Wire/Fields.h"
#include "Networking/Wire/KnownNames.h"

namespace Ordovan::Networking {

template <Way W>
class ByteFields {
public:
    ByteFields() requires(W == Way::Write) = default;
    explicit ByteFields(std::span<const std::uint8_t> bytes) requires(W == Way::Read)
        : size_(bytes.size()), bytes_(bytes) {}

    /// A number that never changes, such as a version.
    template <PlainNumber Value>
    void Same(Value value) {
        Number(value, value, value);
    }
    template <typename Value>
    void Number(Value& value, std::type_identity_t<Value> low, std::type_identity_t<Value> high) {
        if constexpr (W == Way::Read) {
            value = bytes_.template Read<Value>();
        }
        RequireSound(value >= low && value <= high);
        if constexpr (W == Way::Write) {
            bytes_.Write(value);
        }
    }
    template <typename Value>
    void Id(Value& id) {
        Number(id, 1, MaxExactInteger);
    }
    /// Any number that is one.
    template <typename Value>
    void Real(Value& value) {
        Number(value, std::numeric_limits<Value>::lowest(), std::numeric_limits<Value>::max());
    }
    /// From 0 to 1.
    template <typename Value>
    void Fraction(Value& value) {
        Number(value, 0, 1);
    }
    template <typename Place>
    void Position(Place& place) {
        Real(place.X);
        Real(place.Y);
        Real(place.Z);
    }
    /// In half the bytes.
    template <typename Value>
    void Single(Value& value) {
        auto single = static_cast<float>(value);
        Real(single);
        Fill(value, single);
    }
    template <typename Enum>
    void Choice(Enum& choice) {
        auto byte = static_cast<std::uint8_t>(choice);
        Number(byte, static_cast<std::uint8_t>(FirstValue<Enum>()), static_cast<std::uint8_t>(LastValue<Enum>()));
        Fill(choice, static_cast<std::remove_const_t<Enum>>(byte));
    }
    /// Up to eight flags in one byte; the lowest bit is the first.
    template <typename... Flags>
    void Marks(Flags&... flags) {
        int bits = 0;
        int place = 0;
        ((bits |= (flags ? 1 : 0) << place++), ...);
        auto byte = static_cast<std::uint8_t>(bits);
        Number(byte, 0, (1 << sizeof...(flags)) - 1);
        place = 0;
        (Fill(flags, (byte >> place++ & 1) != 0), ...);
    }
    /// 32 of them.
    template <typename Value>
    void Digits(Value& uid) {
        std::string text = uid.ToString();
        Characters(text, text.size());
        const auto parsed = Uid::Parse(text);
        RequireSound(parsed.has_value());
        Fill(uid, *parsed);
    }
    /// `max` counts bytes.
    template <typename Value>
    void Text(Value& text, std::size_t max) {
        RequireSound(text.size() <= max);
        auto length = static_cast<std::uint16_t>(text.size());
        Number(length, 0, static_cast<std::uint16_t>(max));
        Characters(text, length);
    }
    /// Tells an empty text apart from none; both are read as empty.
    template <typename Value>
    void TextOrNone(Value& text, std::size_t max) {
        constexpr std::uint16_t none = 0xFFFF;
        RequireSound(text.size() <= max);
        auto length = text.empty() ? none : static_cast<std::uint16_t>(text.size());
        Real(length);
        RequireSound(length <= max || length == none);
        Characters(text, length == none ? 0 : length);
    }
    /// A unit or building.
    template <typename Value>
    void Definition(Value& name) {
        std::string text(name);
        Text(text, 64);
        if constexpr (W == Way::Read) {
            const auto known = KnownDefinition(text);
            RequireSound(known.has_value());
            name = *known;
        }
    }
    /// As many as said before; what is read stays where it is.
    template <typename Value>
    void Bytes(Value& bytes, std::size_t count) {
        if constexpr (W == Way::Write) {
            bytes_.WriteBytes(bytes);
        } else {
            bytes = bytes_.ReadBytes(count);
        }
    }
    /// Reading: the value from now on. For what both sides know, and what follows from something else.
    template <typename Value, typename Known>
    void Fill(Value& value, const Known& known) {
        if constexpr (W == Way::Read) {
            value = known;
        }
    }
    /// The value of what was said to be there.
    template <typename Value>
    auto& Some(Value& value) {
        if constexpr (W == Way::Read) {
            value.emplace();
        }
        return *value;
    }

    /// Bytes so far.
    std::size_t Offset() const {
        if constexpr (W == Way::Write) {
            return bytes_.Bytes().size();
        } else {
            return size_ - bytes_.Remaining();
        }
    }
    std::vector<std::uint8_t> Take() requires(W == Way::Write) { return bytes_.Take(); }
    /// Nothing may follow.
    void Finish() requires(W == Way::Read) { RequireSound(bytes_.Remaining() == 0); }

private:
    template <typename Value>
    void Characters(Value& text, std::size_t count) {
        if constexpr (W == Way::Write) {
            bytes_.WriteText(text);
        } else {
            const auto bytes = bytes_.ReadBytes(count);
            text.assign(bytes.begin(), bytes.end());
            RequireSound(IsValidUtf8(text));
        }
    }

    std::size_t size_ = 0;
    std::conditional_t<W == Way::Write, ByteWriter, ByteReader> bytes_;
};

}  // namespace Ordovan::Networking
