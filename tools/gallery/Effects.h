/*
 * Declares the page that holds pointers to the emitters, lights, planes and beam its constructor
 * builds, so that Update can animate them without searching the scene.
 */
#pragma once

#include "Engine/Render/Components/Light.h"
#include "Engine/Render/Components/LineRenderer.h"
#include "Engine/Render/Components/ParticleEmitter.h"
#include "Page.h"

namespace Ordovan::Gallery {

/// Fire, smoke, explosions, sparks, weather, trails and lines.
class Effects : public Page {
public:
    explicit Effects(Engine::Scene& scene);
    void Update(double now, float night) override;

private:
    Engine::ParticleEmitter& Emit(Engine::Node& parent, const Engine::Vector3& at,
                                  const Engine::ParticleSettings& settings);
    void LightFire();
    void PrepareExplosion();
    void LetItSnow();
    void SendPlanes();
    void DrawLines();

    Engine::Material* glow_;
    Engine::Light* fireLight_ = nullptr;
    Engine::Light* flash_ = nullptr;
    std::vector<Engine::ParticleEmitter*> explosion_;
    // Particles per blast for the emitter at the same index in explosion_.
    std::vector<int> shares_;
    double nextExplosion_ = 0;
    // Ten seconds back, so the flash counts as burnt out before the first blast.
    double exploded_ = -10;
    std::vector<Engine::Node*> planes_;
    Engine::LineRenderer* beam_ = nullptr;
};

}  // namespace Ordovan::Gallery
