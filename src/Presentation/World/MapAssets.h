#pragma once

#include <memory>
#include <string>
#include <vector>

#include "Engine/Render/Material.h"
#include "Engine/Render/Mesh.h"

namespace Ordovan::Presentation {

/// The meshes, materials and textures made for one map. They go with it.
class MapAssets {
public:
    Engine::Mesh& Keep(std::string name, Engine::MeshData data) {
        return *meshes_.emplace_back(std::make_unique<Engine::Mesh>(std::move(name), std::move(data)));
    }
    Engine::Material& Keep(std::string name, const Engine::Surface& surface) {
        return *materials_.emplace_back(std::make_unique<Engine::Material>(std::move(name), surface));
    }
    Engine::Texture& Keep(std::string name, const Engine::TextureDescription& description,
                          const std::vector<std::uint8_t>& pixels) {
        auto& texture = *textures_.emplace_back(std::make_unique<Engine::Texture>(std::move(name), description));
        texture.Upload(pixels);
        return texture;
    }

private:
    std::vector<std::unique_ptr<Engine::Mesh>> meshes_;
    std::vector<std::unique_ptr<Engine::Material>> materials_;
    std::vector<std::unique_ptr<Engine::Texture>> textures_;
};

}  // namespace Ordovan::Presentation
