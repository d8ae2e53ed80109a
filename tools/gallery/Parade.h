#pragma once

#include <vector>

#include "Page.h"

namespace Ordovan::Gallery {

/// Everything that players build and train, in rows: infantry in front, then vehicles, aircraft and buildings. Behind
/// each model of the first faction stands what the Syndicate has in its place.
class Parade : public Page {
public:
    explicit Parade(Engine::Scene& scene);

    void Update(double now, float night) override;

private:
    std::vector<Engine::Node*> turning_;
};

}  // namespace Ordovan::Gallery
