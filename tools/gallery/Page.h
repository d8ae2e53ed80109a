#pragma once

#include <memory>
#include <string>
#include <vector>

#include "Engine/Render/Material.h"
#include "Engine/Render/Mesh.h"
#include "Engine/Scene/Scene.h"

namespace Ordovan::Gallery {

/// One room of the gallery, and all that it owns. Only the shown one is active.
class Page {
public:
    Page(Engine::Scene& scene, const std::string& title) : Title(title), Root(scene.Root().AddChild(title)) {
        Root.SetActive(false);
    }
    virtual ~Page() = default;

    /// `night` runs from 0 at noon to 1.
    virtual void Update([[maybe_unused]] double now, [[maybe_unused]] float night) {}

    const std::string Title;
    Engine::Node& Root;
    /// How far off the camera starts.
    float Distance = 42;

protected:
    Engine::Mesh& Keep(const char* name, Engine::MeshData data) {
        return *meshes_.emplace_back(std::make_unique<Engine::Mesh>(name, std::move(data)));
    }
    Engine::Material& Keep(const char* name, const Engine::Surface& surface) {
        return *materials_.emplace_back(std::make_unique<Engine::Material>(name, surface));
    }
    Engine::Texture& Keep(const char* name, const Engine::TextureDescription& description,
                          const std::vector<std::uint8_t>& pixels) {
        auto& texture = *textures_.emplace_back(std::make_unique<Engine::Texture>(name, description));
        texture.Upload(pixels);
        return texture;
    }

private:
    std::vector<std::unique_ptr<Engine::Mesh>> meshes_;
    std::vector<std::unique_ptr<Engine::Material>> materials_;
    std::vector<std::unique_ptr<Engine::Texture>> textures_;
};

}  // namespace Ordovan::Gallery
