#pragma once

#include <utility>
#include <vector>

#include "Engine/Render/Components/Drawable.h"

namespace Ordovan::Presentation {

/// A model that would be in the way of the eye: as long as this lives, only its shadow is seen.
class FpsHiddenBody {
public:
    explicit FpsHiddenBody(const Engine::Node& body);
    ~FpsHiddenBody();
    FpsHiddenBody(const FpsHiddenBody&) = delete;
    FpsHiddenBody& operator=(const FpsHiddenBody&) = delete;

private:
    /// And how each cast its shadow.
    std::vector<std::pair<Engine::Handle<Engine::Drawable>, Engine::ShadowCasting>> parts_;
};

}  // namespace Ordovan::Presentation
