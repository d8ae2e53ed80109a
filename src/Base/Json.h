#pragma once

// JSON from outside is read strictly and within bounds; whatever is not as expected throws FormatError, so a reader
// names what it wants and is done:
//
//     const Json room = Json::Read(text, 4096);
//     room.Expect({"mode", "players"}, {"inviteCode"});
//     for (const Json& player : room["players"].Items(8)) Greet(player["name"].Text(20), player["team"].Integer(1, 8));
//
// Writing:
//
//     const std::string text = WriteJson([&](JsonWriter& json) {
//         json.Add("mode", "coop").Add("volume", 0.5);
//         json.AddObjects("players", players, [&](const Player& player) { json.Add("name", player.Name); });
//     });

#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <limits>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <variant>
#include <vector>

#include "Base/Numbers.h"
#include "Base/Secret.h"
#include "Base/Text.h"

namespace Ordovan {

class Json {
public:
    static constexpr std::size_t MaxDepth = 24;
    static constexpr std::size_t MaxValues = 180'000;
    static constexpr std::size_t MaxItems = 16'384;
    static constexpr std::size_t MaxMembers = 64;
    // In UTF-16 units
    static constexpr std::size_t MaxKeyLength = 128;
    static constexpr std::size_t MaxTextLength = 8'192;
    static constexpr std::size_t MaxNumberLength = 64;

    struct Member;
    // Passwords and tokens come as JSON, too, and nothing of them stays behind.
    using List = std::vector<Json, WipingAllocator<Json>>;
    using MemberList = std::vector<Member, WipingAllocator<Member>>;

    /// One whole document of at most `maxSize` bytes.
    static Json Read(std::string_view text, std::size_t maxSize);

    // Objects
    const Json& operator[](std::string_view key) const;
    /// Null without such a member.
    const Json* Find(std::string_view key) const;
    /// In the order in which they were written.
    const MemberList& Members() const;
    bool HasOnly(std::initializer_list<std::string_view> keys) const;
    /// Checks that all `keys` are there, and nothing else but `optional` ones.
    void Expect(std::initializer_list<std::string_view> keys,
                std::initializer_list<std::string_view> optional = {}) const;

    // Arrays
    const List& Items(std::size_t max = MaxItems) const;

    // Single values
    bool IsNull() const { return std::holds_alternative<std::monostate>(value_); }
    bool Boolean() const;
    /// `max` counts UTF-16 units.
    std::string_view Text(std::size_t max = MaxTextLength) const;
    double Number(double low = std::numeric_limits<double>::lowest(),
                  double high = std::numeric_limits<double>::max()) const;
    /// Written without point and exponent.
    std::int64_t Integer(std::int64_t low = 0, std::int64_t high = MaxExactInteger) const;
    /// The same, as an int.
    int Int(int low = 0, int high = std::numeric_limits<int>::max()) const {
        return static_cast<int>(Integer(low, high));
    }

private:
    class Builder;
    struct Figure {
        double Value = 0;
        std::optional<std::int64_t> Whole{};
    };

    template <typename Kind>
    const Kind& As() const;

    std::variant<std::monostate, bool, Figure, WipedString, List, MemberList> value_;
};

struct Json::Member {
    std::string Key;
    Json Value;
};

class JsonWriter;
/// `fill` adds the members of the document to the writer that it is given. The answer may be a SecretText.
template <typename Text = std::string, typename Fill>
Text WriteJson(const Fill& fill);

/// Writes the members of an object one after the other. Texts must be UTF-8; a number that isn't finite becomes null.
class JsonWriter {
public:
    template <typename Value>
    JsonWriter& Add(std::string_view key, const Value& value) {
        WriteKey(key);
        Write(value);
        return *this;
    }
    /// `fill` adds the members.
    template <std::invocable Fill>
    JsonWriter& AddObject(std::string_view key, const Fill& fill) {
        WriteKey(key);
        WriteObject(fill);
        return *this;
    }
    /// An array with an object for each item; `fill` adds the members for the one it is given.
    template <typename Items, typename Fill>
    JsonWriter& AddObjects(std::string_view key, const Items& items, const Fill& fill) {
        WriteKey(key);
        WriteItems(items, [&](const auto& item) { WriteObject([&] { fill(item); }); });
        return *this;
    }

private:
    template <typename Text, typename Fill>
    friend Text WriteJson(const Fill& fill);

    void Separate();
    void WriteKey(std::string_view key);
    void WriteText(std::string_view text);
    void WriteNumber(double value);

    template <typename Fill>
    void WriteObject(const Fill& fill) {
        text_ += '{';
        fill();
        text_ += '}';
    }
    template <typename Items, typename WriteItem>
    void WriteItems(const Items& items, const WriteItem& writeItem) {
        text_ += '[';
        for (const auto& item : items) {
            Separate();
            writeItem(item);
        }
        text_ += ']';
    }

    /// Texts, numbers, truth values, what may be absent, and lists of all these.
    template <typename Value>
    void Write(const Value& value) {
        if constexpr (std::same_as<Value, bool>) {
            text_ += value ? "true" : "false";
        } else if constexpr (std::integral<Value>) {
            text_ += ToText(value);
        } else if constexpr (std::floating_point<Value>) {
            WriteNumber(value);
        } else if constexpr (std::convertible_to<const Value&, std::string_view>) {
            WriteText(value);
        } else if constexpr (requires { value.has_value(); }) {
            value ? Write(*value) : void(text_ += "null");
        } else {
            WriteItems(value, [&](const auto& item) { Write(item); });
        }
    }

    WipedString text_;
};

template <typename Text, typename Fill>
Text WriteJson(const Fill& fill) {
    JsonWriter writer;
    writer.WriteObject([&] { fill(writer); });
    return Text(std::string_view(writer.text_));
}

}  // namespace Ordovan
