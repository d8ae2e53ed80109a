/*
 * Replaces the global operator new and delete with malloc and free and counts, thread by thread,
 * how often new is called.
 */
#include "Bootstrap/Allocations.h"

#include <cstdlib>
#include <new>

namespace {

thread_local std::int64_t asked = 0;

}  // namespace

namespace Ordovan::Bootstrap {

std::int64_t AllocationsSoFar() {
    return asked;
}

}  // namespace Ordovan::Bootstrap

#ifndef __SANITIZE_ADDRESS__

void* operator new(std::size_t size) {
    ++asked;
    // malloc may answer 0 bytes with null.
    if (void* memory = std::malloc(size > 0 ? size : 1)) {
        return memory;
    }
    throw std::bad_alloc();
}

void operator delete(void* memory) noexcept {
    std::free(memory);
}

void operator delete(void* memory, std::size_t) noexcept {
    std::free(memory);
}

#endif
