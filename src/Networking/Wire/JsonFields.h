#pragma once

// Each JSON object of the online protocol is described once, for writing and for reading:
//
//     template <Way W>
//     void Describe(JsonFields<W>& fields, RecordFor<W, CrateSnapshot>& crate) {
//         fields.Id("id", crate.Id);
//         fields.Choice("kind", crate.Kind);
//         fields.Value("position", crate.Position);
//     }
//
//     return WriteFields([&](auto& fields) { Describe(fields, crate); });
//
// Reading takes exactly these members, and throws FormatError for anything else. Writing brings a number that is out of
// its bounds back to them and leaves out what is too much: one odd value must not cost a player the whole picture.

#include <algorithm>
#include <initializer_list>
#include <iterator>
#include <limits>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "Base/Enums.h"
#include "Base/Json.h"
#include "Base/SharedList.h"
#include "Base/Tokens.h"
#include "Base/UtcTime.h"
#include "Match/Entities/Entity.h"
#include "Match/Map/MapBlueprint.h"
#include "Networking/Wire/Fields.h"
#include "Networking/Wire/KnownNames.h"

namespace Ordovan::Networking {

/// A whole text. `fill` describes the members of the document; the answer may be a SecretText. All keys of entities
/// belong to `match`.
template <typename Text = std::string, typename Fill>
Text WriteFields(const Fill& fill, const Uid& match = {});
/// Nothing but what `fill` describes may be there.
template <typename Fill>
void ReadFields(const Json& json, const Fill& fill, const Uid& match = {});

template <Way W>
class JsonFields {
public:
    /// `match` is the one that all keys of entities belong to.
    explicit JsonFields(JsonWriter& json, const Uid& match = {}) requires(W == Way::Write)
        : json_(json), match_(match) {}
    /// Of one object.
    explicit JsonFields(const Json& json, const Uid& match = {}) requires(W == Way::Read)
        : json_(json), match_(match) {}

    /// A text, truth value or number, or none of these, that both sides know.
    template <typename Known>
    void Same(std::string_view key, const Known& known) {
        if constexpr (W == Way::Write) {
            json_.Add(key, known);
        } else if constexpr (requires { known.has_value(); }) {
            if (known) {
                Same(key, *known);
            } else {
                RequireSound(Take(key).IsNull());
            }
        } else if constexpr (std::is_same_v<Known, bool>) {
            RequireSound(Take(key).Boolean() == known);
        } else if constexpr (std::is_integral_v<Known>) {
            RequireSound(Take(key).Integer(known, known) == known);
        } else if constexpr (std::is_floating_point_v<Known>) {
            RequireSound(Take(key).Number() == known);
        } else {
            RequireSound(Take(key).Text() == known);
        }
    }
    /// Both sides know these texts, too.
    void Same(std::string_view key, std::initializer_list<std::string_view> known) {
        if constexpr (W == Way::Write) {
            json_.Add(key, known);
        } else {
            RequireSound(
                std::ranges::equal(Take(key).Items(), known, {}, [](const Json& item) { return item.Text(); }));
        }
    }
    /// Nobody reads it.
    template <typename T>
    void Unused(std::string_view key, const T& value) {
        if constexpr (W == Way::Write) {
            json_.Add(key, value);
        } else {
            Take(key);
        }
    }
    template <typename T>
    void Number(std::string_view key, T& value, double low, double high) {
        if constexpr (W == Way::Write) {
            // What is no number becomes the lower bound.
            json_.Add(key, value >= low ? std::min(value, high) : low);
        } else {
            value = Take(key).Number(low, high);
        }
    }
    template <typename T>
    void Integer(std::string_view key, T& value, std::int64_t low, std::int64_t high) {
        if constexpr (W == Way::Write) {
            json_.Add(key, std::clamp<std::int64_t>(value, low, high));
        } else {
            value = static_cast<T>(Take(key).Integer(low, high));
        }
    }
    template <typename T>
    void Id(std::string_view key, T& id) {
        Integer(key, id, 1, MaxExactInteger);
    }
    /// From 0 to 1.
    template <typename T>
    void Fraction(std::string_view key, T& fraction) {
        Number(key, fraction, 0, 1);
    }
    /// 0 is nobody; computer players are below.
    template <typename T>
    void Owner(std::string_view key, T& owner) {
        Integer(key, owner, -MaxExactInteger, MaxExactInteger);
    }
    /// 0 is nobody's.
    template <typename T>
    void Team(std::string_view key, T& team) {
        Integer(key, team, 0, Match::CoreLimits::MaxActors);
    }
    /// Of a part of the map.
    template <typename T>
    void Index(std::string_view key, T& index) {
        Integer(key, index, 0, Match::MapLimits::MaxObstacles - 1);
    }
    template <typename T>
    void Angle(std::string_view key, T& radians) {
        Number(key, radians, -MostAngle, MostAngle);
    }
    /// A size of something on the map.
    template <typename T>
    void Length(std::string_view key, T& length) {
        Number(key, length, 0, MostDistance);
    }
    template <typename Enum>
    void Choice(std::string_view key, Enum& choice) {
        auto number = static_cast<std::int64_t>(choice);
        Integer(key, number, static_cast<std::int64_t>(FirstValue<Enum>()),
                static_cast<std::int64_t>(LastValue<Enum>()));
        if constexpr (W == Way::Read) {
            choice = static_cast<Enum>(number);
        }
    }
    /// `max` counts UTF-16 units.
    template <typename T>
    void Text(std::string_view key, T& text, std::size_t max) {
        if constexpr (W == Way::Write) {
            json_.Add(key, text);
        } else {
            text = Take(key).Text(max);
        }
    }
    /// Several, each of up to `max` UTF-16 units.
    template <typename T>
    void Texts(std::string_view key, T& texts, std::size_t max) {
        if constexpr (W == Way::Write) {
            json_.Add(key, texts);
        } else {
            for (const Json& text : Take(key).Items()) {
                texts.emplace_back(text.Text(max));
            }
        }
    }
    template <typename T>
    void Digits(std::string_view key, T& uid) {
        if constexpr (W == Way::Write) {
            json_.Add(key, uid.ToString());
        } else {
            const auto parsed = Uid::Parse(Take(key).Text());
            RequireSound(parsed.has_value());
            uid = *parsed;
        }
    }
    /// Seconds since 1970, as people write them.
    template <typename T>
    void Time(std::string_view key, T& seconds) {
        if constexpr (W == Way::Write) {
            json_.Add(key, WriteUtcTime(seconds));
        } else {
            const auto time = ReadUtcTime(Take(key).Text(64));
            RequireSound(time.has_value());
            seconds = *time;
        }
    }
    /// See Base/Tokens.h.
    template <typename T>
    void Token(std::string_view key, T& secret) {
        if constexpr (W == Way::Write) {
            json_.Add(key, secret.View());
        } else {
            secret = ReadToken(Take(key));
        }
    }
    /// An empty one is left out.
    template <typename T>
    void OptionalToken(std::string_view key, T& secret) {
        if (W == Way::Write ? !secret.IsEmpty() : Has(key)) {
            Token(key, secret);
        }
    }
    template <typename T>
    void Tokens(std::string_view key, T& secrets, std::size_t max) {
        if constexpr (W == Way::Write) {
            std::vector<std::string_view> views;
            std::ranges::transform(secrets, std::back_inserter(views), &SecretText::View);
            json_.Add(key, views);
        } else {
            std::ranges::transform(Take(key).Items(max), std::back_inserter(secrets), ReadToken);
        }
    }
    /// An enumerator by its name, from `first` on. `names` is a table of them, or a function that tells one.
    template <typename Enum, typename Names>
    void Word(std::string_view key, Enum& value, const Names& names,
              std::type_identity_t<Enum> first = FirstValue<Enum>()) {
        const auto nameOf = [&](Enum each) {
            if constexpr (requires { names[each]; }) {
                return names[each];
            } else {
                return names(each);
            }
        };
        if constexpr (W == Way::Write) {
            json_.Add(key, nameOf(value));
        } else {
            const std::string_view name = Take(key).Text();
            constexpr auto all = AllOf<Enum>();
            const auto found =
                std::ranges::find_if(all, [&](Enum each) { return each >= first && nameOf(each) == name; });
            RequireSound(found != all.end());
            value = *found;
        }
    }
    /// A name from the game's tables, if `find` knows it.
    template <typename T, typename Find>
    void Known(std::string_view key, T& name, const Find& find) {
        if constexpr (W == Way::Write) {
            json_.Add(key, name);
        } else {
            const auto known = find(Take(key).Text());
            RequireSound(known.has_value());
            name = *known;
        }
    }

    template <typename T>
    void Haste(std::string_view key, T& ability) {
        if constexpr (W == Way::Write) {
            json_.Add(key, NumberOfHaste(ability));
        } else {
            const auto known = HasteOf(Take(key).Integer(0, MaxExactInteger));
            RequireSound(known.has_value());
            ability = *known;
        }
    }

    /// Whether there is a value to describe; else it is null.
    template <typename T>
    bool HasSome(std::string_view key, T& value) {
        if constexpr (W == Way::Write) {
            if (!value) {
                json_.Add(key, std::optional<bool>());
            }
        } else {
            value.reset();
            if (json_[key].IsNull()) {
                Take(key);
            } else {
                value = typename T::value_type();
            }
        }
        return value.has_value();
    }
    /// A truth value, an amount or whole number of 0 or more, a short text, a place, the key of an entity, or one of
    /// these that may be absent.
    template <typename T>
    void Value(std::string_view key, T& value) {
        using Kind = std::remove_const_t<T>;
        if constexpr (std::is_same_v<Kind, bool>) {
            Flag(key, value);
        } else if constexpr (std::is_same_v<Kind, double>) {
            Number(key, value, 0, std::numeric_limits<double>::max());
            Fill(value, std::min(value, MostAmount));
        } else if constexpr (std::is_same_v<Kind, std::int64_t>) {
            Integer(key, value, 0, MaxExactInteger);
        } else if constexpr (std::is_integral_v<Kind>) {
            Integer(key, value, 0, std::numeric_limits<Kind>::max());
            Fill(value, std::min(value, static_cast<Kind>(MostAmount)));
        } else if constexpr (std::is_same_v<Kind, std::string>) {
            Text(key, value, 128);
        } else if constexpr (std::is_same_v<Kind, Match::WorldPosition>) {
            Object(key, [&](JsonFields& fields) { fields.Place(value); });
        } else if constexpr (std::is_same_v<Kind, Match::EntityKey>) {
            Object(key, [&](JsonFields& fields) { fields.Key(value); });
        } else if (HasSome(key, value)) {
            Value(key, *value);
        }
    }
    /// The members of a place, where it is an object of its own.
    template <typename T>
    void Place(T& place) {
        Coordinate("x", place.X);
        Coordinate("y", place.Y);
        Coordinate("z", place.Z);
        Same("isFinite", true);
    }
    template <typename T>
    void Key(T& entity) {
        if constexpr (W == Way::Read) {
            entity.MatchUid = match_;
        }
        Same("matchUid", matchText_);
        Choice("kind", entity.Kind);
        Id("id", entity.Id);
        Same("isValid", true);
    }
    /// The key of a unit by its number alone: hundreds of them shall stay short.
    template <typename T>
    void Unit(std::string_view key, T& unit) {
        Id(key, unit.Id);
        Fill(unit.MatchUid, match_);
        Fill(unit.Kind, Match::EntityKind::Unit);
    }

    // `fill` describes the members of an object.

    template <typename Fill>
    void Object(std::string_view key, const Fill& fill) {
        if constexpr (W == Way::Write) {
            json_.AddObject(key, [&] { fill(*this); });
        } else {
            ReadFields(Take(key), fill, match_);
        }
    }
    /// One that may be absent; `fill` is given its value, too.
    template <typename T, typename Fill>
    void OptionalObject(std::string_view key, T& value, const Fill& fill) {
        if (HasSome(key, value)) {
            Object(key, [&](JsonFields& fields) { fill(fields, *value); });
        }
    }
    /// `fill` is given each item, too. A shared list stays the same object when it is read again unchanged. What is
    /// read begins as an item made of `blank`.
    template <typename T, typename Fill, typename... Blank>
    void Objects(std::string_view key, T& list, std::size_t max, const Fill& fill, const Blank&... blank) {
        if constexpr (requires { *list; }) {
            if constexpr (W == Way::Write) {
                Objects(key, *list, max, fill);
            } else {
                typename std::remove_const_t<typename T::element_type> items;
                Objects(key, items, max, fill);
                list = ShareIfNew(list, std::move(items));
            }
        } else if constexpr (W == Way::Write) {
            json_.AddObjects(key, std::span(list).first(std::min(list.size(), max)),
                             [&](const auto& item) { fill(*this, item); });
        } else {
            for (const Json& json : Take(key).Items(max)) {
                ReadFields(
                    json, [&](JsonFields& fields) { fill(fields, list.emplace_back(blank...)); }, match_);
            }
        }
    }
    /// An object that both sides know; `fill` is given it, or what is read.
    template <typename T, typename Fill>
    void SameObject(std::string_view key, const T& known, const Fill& fill) {
        if constexpr (W == Way::Write) {
            Object(key, [&](JsonFields& fields) { fill(fields, known); });
        } else {
            T told;
            Object(key, [&](JsonFields& fields) { fill(fields, told); });
            RequireSound(told == known);
        }
    }

    /// For members that others may not know. Writing, they are always there.
    bool Has(std::string_view key) const {
        if constexpr (W == Way::Read) {
            return json_.Find(key) != nullptr;
        }
        return true;
    }
    /// Reading: the value from now on. For what follows from something else.
    template <typename T, typename Other>
    void Fill(T& value, const Other& known) {
        if constexpr (W == Way::Read) {
            value = known;
        }
    }
    /// Nothing else may be there.
    void Finish() const requires(W == Way::Read) { RequireSound(taken_ == json_.Members().size()); }

private:
    template <typename T>
    void Coordinate(std::string_view key, T& value) {
        Number(key, value, -Match::WorldBound, Match::WorldBound);
        Fill(value, std::clamp(value, -MostDistance, MostDistance));
    }
    template <typename T>
    void Flag(std::string_view key, T& flag) {
        if constexpr (W == Way::Write) {
            json_.Add(key, flag);
        } else {
            flag = Take(key).Boolean();
        }
    }
    const Json& Take(std::string_view key) {
        ++taken_;
        return json_[key];
    }
    static SecretText ReadToken(const Json& json) {
        const std::string_view token = json.Text(43);
        RequireSound(IsToken(token));
        return SecretText(token);
    }

    std::conditional_t<W == Way::Write, JsonWriter&, const Json&> json_;
    Uid match_;
    std::string matchText_ = match_.ToString();
    /// Members that were read.
    std::size_t taken_ = 0;
};

template <typename Text, typename Fill>
Text WriteFields(const Fill& fill, const Uid& match) {
    return WriteJson<Text>([&](JsonWriter& json) {
        JsonFields<Way::Write> fields(json, match);
        fill(fields);
    });
}

template <typename Fill>
void ReadFields(const Json& json, const Fill& fill, const Uid& match) {
    JsonFields<Way::Read> fields(json, match);
    fill(fields);
    fields.Finish();
}

}  // namespace Ordovan::Networking
