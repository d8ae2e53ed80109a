#pragma once

#include <memory>
#include <vector>

#include "Engine/Render/Light.h"
#include "Engine/Render/Material.h"
#include "Engine/Render/Mesh.h"
#include "Engine/Render/ParticleEmitter.h"
#include "Page.h"

namespace Ordovan::Gallery {

/// A corner of a battle: how everything looks together, by day and by night.
class Battlefield : public Page {
public:
    explicit Battlefield(Engine::Scene& scene);
    void Update(double now, const Weather& weather) override;

private:
    struct Tank {
        Engine::Node* Body;
        Engine::Node* Turret;
        float Radius;
        float Phase;
    };

    Engine::Mesh& Keep(const char* name, Engine::MeshData data);
    Engine::Node& Place(const char* name, Engine::Mesh& mesh, const Engine::Vector3& at, float yaw,
                        const Engine::Color& team = {});
    void PaintGround();
    void DigRiver();
    void PlantTrees();
    void BuildBase();
    void SendTanks();
    void AddLamp(Engine::Node& node, const Engine::Vector3& at, const Engine::Color& tint, float range,
                 float intensity);

    std::vector<std::unique_ptr<Engine::Mesh>> meshes_;
    std::vector<std::unique_ptr<Engine::Texture>> textures_;
    Engine::Material solid_{"Solid", Engine::MaterialRole::Lit};
    Engine::Material foliage_{"Foliage", Engine::MaterialRole::Lit};
    Engine::Material ground_{"Ground", Engine::MaterialRole::Lit};
    Engine::Material water_{"River", Engine::MaterialRole::Water};
    Engine::Material glass_{"Glass", Engine::MaterialRole::Lit};
    Engine::Material ring_{"Ring", Engine::MaterialRole::Unlit};
    std::vector<Tank> tanks_;
    std::vector<Engine::Light*> lamps_;
    std::vector<float> brightness_;
};

}  // namespace Ordovan::Gallery
