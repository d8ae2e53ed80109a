#include "Base/Tokens.h"

#include <algorithm>
#include <array>
#include <unistd.h>

#include "Base/Errors.h"
#include "Base/Sha256.h"

namespace Ordovan {

namespace {

constexpr std::string_view Alphabet = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-_";
constexpr std::size_t TokenLength = 43;

void Draw(std::span<std::uint8_t> bytes) {
    if (getentropy(bytes.data(), bytes.size()) != 0) {
        throw InvalidOperationError("The system gives no secure random numbers.");
    }
}

}  // namespace

std::string WriteToken(std::span<const std::uint8_t, TokenSize> bytes) {
    std::string text;
    text.reserve(TokenLength);
    std::uint32_t bits = 0;
    int count = 0;
    for (const std::uint8_t byte : bytes) {
        bits = bits << 8 | byte;
        for (count += 8; count >= 6; count -= 6) {
            text += Alphabet[bits >> (count - 6) & 63];
        }
    }
    text += Alphabet[bits << (6 - count) & 63];
    return text;
}

bool IsToken(std::string_view text) {
    return text.size() == TokenLength && text.find_first_not_of(Alphabet) == std::string_view::npos;
}

SecretText FreshToken() {
    std::array<std::uint8_t, TokenSize> bytes;
    Draw(bytes);
    std::string text = WriteToken(bytes);
    explicit_bzero(bytes.data(), bytes.size());
    return SecretText::Take(text);
}

SecretText FreshReadableToken() {
    constexpr std::string_view letters = "ACEFHJKLMNPRTWXY";
    constexpr std::size_t group = 3;
    std::array<std::uint8_t, TokenLength> bytes;
    Draw(bytes);
    std::string text;
    text.reserve(TokenLength);
    for (const std::uint8_t byte : bytes) {
        text += text.size() % (group + 1) == group ? '-' : letters[byte % letters.size()];
    }
    explicit_bzero(bytes.data(), bytes.size());
    return SecretText::Take(text);
}

std::string HashOfToken(std::string_view token) {
    return Sha256({reinterpret_cast<const std::uint8_t*>(token.data()), token.size()});
}

}  // namespace Ordovan
