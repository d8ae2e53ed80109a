#pragma once

#include <vector>

#include "Engine/Scene/Component.h"

namespace Ordovan::Engine {

/// The components that take part in one of the frame's calls, in their order. Only the scene uses it: it adds a
/// component that starts to run, and the list drops those that stopped.
class CallList {
public:
    explicit CallList(FrameCall call) : call_(call) {}

    void Add(Component& component);
    bool HasNew() const { return !joining_.empty(); }
    /// Components added meanwhile join the next run.
    void Run(Scene& scene);
    /// Before destroyed components are freed.
    void DropDestroyed();

private:
    std::uint8_t Bit() const { return static_cast<std::uint8_t>(1 << static_cast<int>(call_)); }
    void Join();

    FrameCall call_;
    std::vector<Component*> members_;
    std::vector<Component*> joining_;
};

}  // namespace Ordovan::Engine
