#pragma once

// Writing and reading binary records. Every number is little-endian.
//
//     ByteWriter writer;
//     writer.Write<std::int32_t>(7);
//     ByteReader reader(writer.Bytes());
//     reader.Read<std::int32_t>();  // 7; throws FormatError past the end

#include <bit>
#include <cstddef>
#include <cstdint>
#include <cstring>
#include <span>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "Base/Errors.h"

namespace Ordovan {

static_assert(std::endian::native == std::endian::little, "numbers are copied as they lie in memory");

/// A truth value is written as a byte: not every byte that is read back would be one.
template <typename Number>
concept PlainNumber = std::is_arithmetic_v<Number> && !std::is_same_v<Number, bool>;

class ByteWriter {
public:
    template <PlainNumber Number>
    void Write(Number value) {
        const auto* first = reinterpret_cast<const std::uint8_t*>(&value);
        bytes_.insert(bytes_.end(), first, first + sizeof(Number));
    }
    void WriteBytes(std::span<const std::uint8_t> bytes) { bytes_.insert(bytes_.end(), bytes.begin(), bytes.end()); }
    void WriteText(std::string_view text) { bytes_.insert(bytes_.end(), text.begin(), text.end()); }

    const std::vector<std::uint8_t>& Bytes() const { return bytes_; }
    std::vector<std::uint8_t> Take() { return std::move(bytes_); }

private:
    std::vector<std::uint8_t> bytes_;
};

class ByteReader {
public:
    explicit ByteReader(std::span<const std::uint8_t> bytes) : rest_(bytes) {}

    template <PlainNumber Number>
    Number Read() {
        Number value;
        std::memcpy(&value, ReadBytes(sizeof(Number)).data(), sizeof(Number));
        return value;
    }
    std::span<const std::uint8_t> ReadBytes(std::size_t count) {
        if (count > rest_.size()) {
            throw FormatError("The record is shorter than it says.");
        }
        const auto bytes = rest_.first(count);
        rest_ = rest_.subspan(count);
        return bytes;
    }
    std::size_t Remaining() const { return rest_.size(); }

private:
    std::span<const std::uint8_t> rest_;
};

}  // namespace Ordovan
