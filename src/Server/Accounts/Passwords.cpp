#include "Server/Accounts/Passwords.h"

#include <openssl/crypto.h>
#include <openssl/evp.h>

#include "Base/Errors.h"
#include "Base/Tokens.h"

namespace Ordovan::Server::Passwords {

namespace {

/// "salt$key", both as tokens.
std::string HashWith(std::string_view salt, std::string_view password) {
    constexpr std::uint64_t cost = 32'768;
    constexpr std::uint64_t blockSize = 8;
    constexpr std::uint64_t parallel = 1;
    constexpr std::uint64_t maxMemory = 64 << 20;
    std::array<std::uint8_t, TokenSize> key;
    if (EVP_PBE_scrypt(password.data(), password.size(), reinterpret_cast<const unsigned char*>(salt.data()),
                       salt.size(), cost, blockSize, parallel, maxMemory, key.data(), key.size()) != 1) {
        throw InvalidOperationError("There is no memory to check a password.");
    }
    return std::string(salt) + "$" + WriteToken(key);
}

}  // namespace

std::string Hash(std::string_view password) {
    return HashWith(FreshToken().View(), password);
}

bool Matches(std::string_view password, std::string_view hash) {
    const std::string tried = HashWith(hash.substr(0, hash.find('$')), password);
    return tried.size() == hash.size() && CRYPTO_memcmp(tried.data(), hash.data(), hash.size()) == 0;
}

}  // namespace Ordovan::Server::Passwords
