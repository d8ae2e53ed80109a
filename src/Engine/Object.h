#pragma once

// Everything that can be destroyed while others still point at it (nodes, components, materials, meshes, textures)
// is an Object, and the others hold handles. The handle of a destroyed object reads as none.
//
//     Handle<Texture> picture = texture;
//     if (picture) picture->Upload(pixels);

#include <cstdint>
#include <type_traits>

namespace Ordovan::Engine {

class Object {
public:
    Object();
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;
    virtual ~Object();

    // What is made together lies together in memory, also late in a long battle: a frame walks over all of it.
    static void* operator new(std::size_t size);
    static void operator delete(void* object, std::size_t size);

    /// Reads as none from now on, though the memory may live until the end of the frame.
    void Expire();
    bool IsExpired() const { return slot_ == nullptr; }

    /// Where handles look an object up. Slots are used again and never freed.
    struct Slot {
        Object* Target = nullptr;
        std::uint32_t Generation = 1;
    };

private:
    template <typename>
    friend class Handle;
    Slot* slot_;
};

template <typename Type>
class Handle {
public:
    Handle() = default;
    Handle(std::nullptr_t) {}
    Handle(Type* object) {
        if (object && !object->IsExpired()) {
            slot_ = object->slot_;
            generation_ = slot_->Generation;
        }
    }
    Handle(Type& object) : Handle(&object) {}
    template <typename Derived>
    requires std::is_base_of_v<Type, Derived> Handle(const Handle<Derived>& other) : Handle(other.Get()) {}

    /// The object, or null when it is gone.
    Type* Get() const {
        return slot_ && slot_->Generation == generation_ ? static_cast<Type*>(slot_->Target) : nullptr;
    }
    Type* operator->() const { return Get(); }
    Type& operator*() const { return *Get(); }
    explicit operator bool() const { return Get() != nullptr; }
    friend bool operator==(const Handle& a, const Handle& b) { return a.Get() == b.Get(); }

private:
    Object::Slot* slot_ = nullptr;
    std::uint32_t generation_ = 0;
};

}  // namespace Ordovan::Engine
