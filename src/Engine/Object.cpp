#include "Engine/Object.h"

#include <deque>
#include <memory_resource>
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

std::pmr::memory_resource& Memory() {
    static auto& memory = *new std::pmr::unsynchronized_pool_resource;
    return memory;
}

}  // namespace

void* Object::operator new(std::size_t size) {
    return Memory().allocate(size);
}

void Object::operator delete(void* object, std::size_t size) {
    Memory().deallocate(object, size);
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
