#pragma once

#include <memory>
#include <string>
#include <vector>

#include "Engine/Render/Resources/Material.h"
#include "Engine/Render/Resources/Mesh.h"

namespace Ordovan::Engine {

/// Owns the meshes, materials and textures that are made for one thing, such as a map, and frees them with it.
///
///     Mesh& rock = assets.Keep("Rock", std::move(data));
class AssetSet {
public:
    Mesh& Keep(std::string name, MeshData data) {
        return *meshes_.emplace_back(std::make_unique<Mesh>(std::move(name), std::move(data)));
    }
    Material& Keep(std::string name, const Surface& surface) {
        return *materials_.emplace_back(std::make_unique<Material>(std::move(name), surface));
    }
    Texture& Keep(std::string name, const TextureDescription& description, std::vector<std::uint8_t> pixels) {
        return *textures_.emplace_back(std::make_unique<Texture>(std::move(name), description, std::move(pixels)));
    }

private:
    std::vector<std::unique_ptr<Mesh>> meshes_;
    std::vector<std::unique_ptr<Material>> materials_;
    std::vector<std::unique_ptr<Texture>> textures_;
};

}  // namespace Ordovan::Engine
