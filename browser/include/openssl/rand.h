#pragma once

// The browser's secure random source (crypto.getRandomValues), under OpenSSL's name.

#include <unistd.h>

inline int RAND_bytes(unsigned char* bytes, int count) {
    return getentropy(bytes, static_cast<std::size_t>(count)) == 0 ? 1 : 0;
}
