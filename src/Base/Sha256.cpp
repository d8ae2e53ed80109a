#include "Base/Sha256.h"

#include <openssl/sha.h>

namespace Ordovan {

Sha256Digest Sha256Bytes(std::span<const std::uint8_t> bytes) {
    Sha256Digest digest;
    SHA256(bytes.data(), bytes.size(), digest.data());
    return digest;
}

std::string Sha256(std::span<const std::uint8_t> bytes) {
    std::string text;
    for (const std::uint8_t byte : Sha256Bytes(bytes)) {
        text += "0123456789abcdef"[byte >> 4];
        text += "0123456789abcdef"[byte & 15];
    }
    return text;
}

}  // namespace Ordovan
