#pragma once

// Passwords, tokens and whatever holds them: wiped from memory as soon as nobody needs them, and copied only on
// purpose. Never log one.
//
//     SecretText password(field.Text());
//     send(password.View());

#include <cstddef>
#include <cstring>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Ordovan {

/// For containers of secrets: what they give back is wiped.
template <typename Item>
struct WipingAllocator {
    using value_type = Item;

    WipingAllocator() = default;
    template <typename Other>
    WipingAllocator(const WipingAllocator<Other>&) {}

    Item* allocate(std::size_t count) { return std::allocator<Item>().allocate(count); }
    void deallocate(Item* items, std::size_t count) {
        explicit_bzero(items, count * sizeof(Item));
        std::allocator<Item>().deallocate(items, count);
    }
    bool operator==(const WipingAllocator&) const = default;
};

/// For what may hold secrets while it is put together or taken apart. A short one lies in the object itself.
using WipedString = std::basic_string<char, std::char_traits<char>, WipingAllocator<char>>;

class SecretText {
public:
    SecretText() = default;
    explicit SecretText(std::string_view text) : characters_(text.begin(), text.end()) {}
    SecretText(SecretText&&) = default;
    SecretText& operator=(SecretText&&) = default;

    /// Leaves nothing in `text`.
    static SecretText Take(std::string& text) {
        SecretText secret{std::string_view(text)};
        explicit_bzero(text.data(), text.size());
        text.clear();
        return secret;
    }
    SecretText Copy() const { return SecretText(View()); }

    std::string_view View() const { return {characters_.data(), characters_.size()}; }
    bool IsEmpty() const { return characters_.empty(); }

private:
    // Not a string: a short one would leave its characters behind when it moves.
    std::vector<char, WipingAllocator<char>> characters_;
};

}  // namespace Ordovan
