#pragma once

#include "Page.h"

namespace Ordovan::Gallery {

/// The built-in shapes, and what each role of a material does with the light.
class Materials : public Page {
public:
    explicit Materials(Engine::Scene& scene);
    void Update(double now, float night) override;

private:
    Engine::Node& Show(const Engine::Vector3& at, Engine::Mesh& shape, const Engine::Surface& surface, float size = 1);
    void ShowShapes();
    void ShowFinishes();
    void ShowRoles();

    std::vector<Engine::Node*> turning_;
};

}  // namespace Ordovan::Gallery
