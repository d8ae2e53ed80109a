#include "Engine/Object.h"

#include <deque>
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

}  // namespace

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
