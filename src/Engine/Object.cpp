#include "Engine/Object.h"

#include <array>
#include <cstddef>
#include <deque>
#include <new>
#include <utility>
#include <vector>

namespace Ordovan::Engine {

namespace {

// Never destroyed, so that handles in static objects stay safe to ask until the very end.
std::vector<Object::Slot*>& FreeSlots() {
    static auto& slots = *new std::vector<Object::Slot*>;
    return slots;
}

Object::Slot* TakeSlot() {
    static auto& all = *new std::deque<Object::Slot>;
    if (FreeSlots().empty()) {
        return &all.emplace_back();
    }
    Object::Slot* slot = FreeSlots().back();
    FreeSlots().pop_back();
    return slot;
}

#ifdef __SANITIZE_ADDRESS__
// So that it finds whoever uses an object that is gone.
constexpr std::size_t MaxPooled = 0;
#else
constexpr std::size_t MaxPooled = 1024;
#endif

/// Memory for objects from large blocks, one after the other; what is given back serves the next one of its size.
class Pool {
public:
    void* Take(std::size_t size) {
        Room*& free = FreeFor(size);
        if (free) {
            return std::exchange(free, free->Next);
        }
        const std::size_t whole = (size + Grain - 1) / Grain * Grain;
        if (left_ < whole) {
            next_ = static_cast<std::byte*>(::operator new(BlockSize));
            left_ = BlockSize;
        }
        left_ -= whole;
        return std::exchange(next_, next_ + whole);
    }
    void Return(void* object, std::size_t size) {
        Room*& free = FreeFor(size);
        free = new (object) Room{free};
    }

private:
    struct Room {
        Room* Next;
    };
    static constexpr std::size_t Grain = alignof(std::max_align_t);
    static constexpr std::size_t BlockSize = 65'536;

    Room*& FreeFor(std::size_t size) { return free_[(size - 1) / Grain]; }

    std::array<Room*, MaxPooled / Grain + 1> free_{};
    std::byte* next_ = nullptr;
    std::size_t left_ = 0;
};

Pool& Memory() {
    static auto& memory = *new Pool;
    return memory;
}

}  // namespace

void* Object::operator new(std::size_t size) {
    return size > MaxPooled ? ::operator new(size) : Memory().Take(size);
}

void Object::operator delete(void* object, std::size_t size) {
    size > MaxPooled ? ::operator delete(object) : Memory().Return(object, size);
}

Object::Object() : slot_(TakeSlot()) {
    slot_->Target = this;
}

Object::~Object() {
    Expire();
}

void Object::Expire() {
    if (slot_) {
        slot_->Target = nullptr;
        ++slot_->Generation;
        FreeSlots().push_back(slot_);
        slot_ = nullptr;
    }
}

}  // namespace Ordovan::Engine
