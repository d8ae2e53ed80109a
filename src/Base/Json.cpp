#include "Base/Json.h"

#include <algorithm>
#include <cmath>
#include <nlohmann/json.hpp>

#include "Base/Errors.h"

namespace Ordovan {

namespace {

void Require(bool holds, const char* trouble) {
    if (!holds) {
        throw FormatError(trouble);
    }
}

}  // namespace

/// Takes what the tokenizer finds, piece by piece, and refuses what is too much before it keeps it.
class Json::Builder : public nlohmann::json_sax<nlohmann::json> {
public:
    Json Take() { return std::move(root_); }

    bool null() override { return Keep({}); }
    bool boolean(bool value) override { return Keep(value); }
    bool number_integer(number_integer_t value) override {
        // Only what has a minus comes here.
        return Keep(Figure{value == 0 ? -0.0 : static_cast<double>(value), value});
    }
    bool number_unsigned(number_unsigned_t value) override {
        const auto whole = static_cast<std::int64_t>(value);
        return Keep(Figure{static_cast<double>(value), whole >= 0 ? std::optional(whole) : std::nullopt});
    }
    bool number_float(number_float_t value, const string_t& text) override {
        Require(text.size() <= MaxNumberLength, "A number is too long.");
        return Keep(Figure{value});
    }
    bool string(string_t& text) override {
        Require(Utf16Length(text) <= MaxTextLength, "A text is too long.");
        WipedString kept(text);
        explicit_bzero(text.data(), text.size());
        return Keep(std::move(kept));
    }
    bool binary(binary_t&) override { return false; }
    bool start_object(std::size_t) override { return Open(MemberList()); }
    bool start_array(std::size_t) override { return Open(List()); }
    bool end_object() override { return Close(); }
    bool end_array() override { return Close(); }
    bool key(string_t& key) override {
        auto& members = std::get<MemberList>(open_.back()->value_);
        Require(Utf16Length(key) <= MaxKeyLength, "A key is too long.");
        Require(members.size() < MaxMembers, "An object has too many members.");
        Require(std::ranges::find(members, key, &Member::Key) == members.end(), "A key stands twice.");
        members.push_back({std::move(key), {}});
        return true;
    }
    bool parse_error(std::size_t position, const std::string&, const nlohmann::detail::exception&) override {
        throw FormatError("No JSON at byte " + ToText(position) + '.');
    }

private:
    /// Where the next value belongs.
    Json& Place() {
        Require(open_.size() <= MaxDepth, "Values are nested too deeply.");
        Require(++count_ <= MaxValues, "There are too many values.");
        if (open_.empty()) {
            return root_;
        }
        auto& container = open_.back()->value_;
        if (auto* members = std::get_if<MemberList>(&container)) {
            return members->back().Value;
        }
        auto& items = std::get<List>(container);
        Require(items.size() < MaxItems, "A list is too long.");
        return items.emplace_back();
    }
    bool Keep(decltype(value_) value) {
        Place().value_ = std::move(value);
        return true;
    }
    bool Open(decltype(value_) container) {
        Json& place = Place();
        place.value_ = std::move(container);
        // Its list doesn't grow until this one is closed, so the address holds.
        open_.push_back(&place);
        return true;
    }
    bool Close() {
        open_.pop_back();
        return true;
    }

    Json root_;
    std::vector<Json*> open_;
    std::size_t count_ = 0;
};

Json Json::Read(std::string_view text, std::size_t maxSize) {
    Require(text.size() <= maxSize, "The text is too long.");
    // The tokenizer would skip the mark, and take a zero for the end.
    Require(!text.starts_with("\xEF\xBB\xBF") && text.find('\0') == std::string_view::npos, "The text is no JSON.");
    Builder builder;
    Require(nlohmann::json::sax_parse(text, &builder), "The text is no JSON.");
    return builder.Take();
}

template <typename Kind>
const Kind& Json::As() const {
    const Kind* value = std::get_if<Kind>(&value_);
    Require(value, "A value is of the wrong kind.");
    return *value;
}

const Json* Json::Find(std::string_view key) const {
    const auto& members = Members();
    const auto member = std::ranges::find(members, key, &Member::Key);
    return member == members.end() ? nullptr : &member->Value;
}

const Json& Json::operator[](std::string_view key) const {
    const Json* value = Find(key);
    if (!value) {
        throw FormatError("No member \"" + std::string(key) + "\".");
    }
    return *value;
}

const Json::MemberList& Json::Members() const {
    return As<MemberList>();
}

bool Json::HasOnly(std::initializer_list<std::string_view> keys) const {
    return std::ranges::all_of(Members(),
                               [&](const Member& member) { return std::ranges::find(keys, member.Key) != keys.end(); });
}

void Json::Expect(std::initializer_list<std::string_view> keys,
                  std::initializer_list<std::string_view> optional) const {
    std::size_t known = 0;
    for (const std::string_view key : keys) {
        (*this)[key];
        ++known;
    }
    known += std::ranges::count_if(optional, [this](std::string_view key) { return Find(key) != nullptr; });
    Require(known == Members().size(), "An object has unknown members.");
}

const Json::List& Json::Items(std::size_t max) const {
    const auto& items = As<List>();
    Require(items.size() <= max, "A list is too long.");
    return items;
}

bool Json::Boolean() const {
    return As<bool>();
}

std::string_view Json::Text(std::size_t max) const {
    const auto& text = As<WipedString>();
    Require(text.size() <= max || Utf16Length(text) <= max, "A text is too long.");
    return text;
}

double Json::Number(double low, double high) const {
    const double value = As<Figure>().Value;
    Require(value >= low && value <= high, "A number is out of its range.");
    return value;
}

std::int64_t Json::Integer(std::int64_t low, std::int64_t high) const {
    const auto& whole = As<Figure>().Whole;
    Require(whole && *whole >= low && *whole <= high, "A number is not whole, or out of its range.");
    return *whole;
}

void JsonWriter::Separate() {
    if (text_.back() != '{' && text_.back() != '[') {
        text_ += ',';
    }
}

void JsonWriter::WriteKey(std::string_view key) {
    Separate();
    WriteText(key);
    text_ += ':';
}

void JsonWriter::WriteText(std::string_view text) {
    text_ += '"';
    for (const char sign : text) {
        if (sign == '"' || sign == '\\') {
            text_ += '\\';
            text_ += sign;
        } else if (static_cast<unsigned char>(sign) < ' ') {
            constexpr std::string_view digits = "0123456789abcdef";
            text_.append("\\u00").append({digits[sign >> 4], digits[sign & 15]});
        } else {
            text_ += sign;
        }
    }
    text_ += '"';
}

void JsonWriter::WriteNumber(double value) {
    text_ += std::isfinite(value) ? ToText(value) : "null";
}

}  // namespace Ordovan
