#pragma once

// A name from the game's tables, such as "HeavyTank", made small enough to live in every entity: eight bytes,
// copied and compared for free. Each different text is kept once, for good, so make names only of checked ids.

#include <compare>
#include <functional>
#include <string>
#include <string_view>

namespace Ordovan {

class Name {
public:
    /// The empty name.
    Name() = default;
    Name(std::string_view text);
    Name(const std::string& text) : Name(std::string_view(text)) {}
    Name(const char* text) : Name(std::string_view(text)) {}

    std::string_view Text() const { return text_ ? std::string_view(*text_) : std::string_view(); }
    std::string ToString() const { return std::string(Text()); }
    operator std::string_view() const { return Text(); }
    bool Empty() const { return text_ == nullptr; }

    friend bool operator==(Name a, Name b) { return a.text_ == b.text_; }
    friend bool operator==(Name a, std::string_view b) { return a.Text() == b; }
    friend bool operator==(Name a, const char* b) { return a.Text() == b; }
    friend bool operator==(Name a, const std::string& b) { return a.Text() == b; }
    /// By bytes, as every order of ids is.
    friend std::strong_ordering operator<=>(Name a, Name b) { return a.Text() <=> b.Text(); }

private:
    friend struct std::hash<Name>;
    const std::string* text_ = nullptr;
};

}  // namespace Ordovan

template <>
struct std::hash<Ordovan::Name> {
    std::size_t operator()(Ordovan::Name name) const noexcept { return std::hash<const void*>{}(name.text_); }
};
