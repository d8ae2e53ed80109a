/*
 * Declares a gallery page whose three materials live inside the object, while the scene parts it
 * remembers are held as plain pointers. Update receives the time in seconds and a night value that
 * GalleryView keeps between 0 for day and 1 for night.
 */
#pragma once

#include <vector>

#include "Engine/Render/Components/Light.h"
#include "Engine/Render/Components/MeshRenderer.h"
#include "Page.h"

namespace Ordovan::Gallery {

/// A corner of a battle: how everything looks together, by day and by night.
class Battlefield : public Page {
public:
    explicit Battlefield(Engine::Scene& scene);
    void Update(double now, float night) override;

private:
    // The nodes are pointed to, not owned, and no member has a default, so fill in all four.
    struct Tank {
        Engine::Node* Body;
        Engine::Node* Turret;
        float Radius;
        float Phase;
    };

    Engine::Node& Send(const char* name, const Engine::Color& team);
    void PaintGround();
    void DigRiver();
    void PlantTrees();
    void BuildBase();
    void SendTanks();
    void AddLamp(Engine::Node& node, const Engine::Vector3& at, const Engine::Color& tint, float range,
                 float intensity);

    Engine::Material ground_{"Ground", Engine::MaterialRole::Lit};
    Engine::Material water_{"River", Engine::MaterialRole::Water};
    Engine::Material ring_{"Ring", Engine::MaterialRole::Unlit};
    std::vector<Tank> tanks_;
    std::vector<Engine::MeshRenderer*> windows_;
    std::vector<Engine::Light*> lamps_;
    std::vector<float> brightness_;
};

}  // namespace Ordovan::Gallery
