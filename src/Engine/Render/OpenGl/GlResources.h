#pragma once

#include <unordered_map>

#include "Engine/Render/OpenGl/GlName.h"
#include "Engine/Render/RenderFrame.h"
#include "Engine/Render/Resources/Mesh.h"
#include "Engine/Render/Resources/Texture.h"

namespace Ordovan::Engine {

/// Where shaders find what belongs to one instance of a mesh. The rows of its pose are three.
namespace InstancePlaces {
enum : GLuint { Row0 = 4, Tint = 7, Glow = 8, Paint = 10, FirstBone = 11 };
}

/// What the graphics card holds of our meshes, textures and fixed instances. Each is taken over when it is first
/// asked for and again when it has changed, and leaves the card after it was destroyed.
class GlResources {
public:
    struct MeshCopy {
        Handle<const Mesh> Of;
        std::uint32_t Revision = 0;
        GlName Layout;
        GlName Vertices;
        GlName Indices;
        /// The same triangles for those who ask only for positions: corners that lie together are one, so that a
        /// faceted mesh costs a fraction.
        GlName ShapeLayout;
        GlName ShapeIndices;
    };

    /// `sharpens` textures that are seen at a low angle. Without a graphics card that can take a minute a frame.
    explicit GlResources(bool sharpens) : sharpens_(sharpens) {}

    const MeshCopy& Find(const Mesh& mesh);
    GLuint Find(const Texture& texture);
    /// The buffer of a set's instances.
    GLuint Find(const InstanceSet& set);
    /// Plain sampling reads four texels at most: without a graphics card, the rest costs more than all other shading.
    void SamplePlainly(bool plainly);
    /// Frees what belongs to destroyed objects.
    void Sweep();

private:
    struct TextureCopy {
        Handle<const Texture> Of;
        std::uint32_t Revision = 0;
        GlName Name;
    };
    struct SetCopy {
        Handle<const InstanceSet> Of;
        std::uint32_t Revision = 0;
        GlName Buffer;
    };

    bool sharpens_;
    bool plainly_ = false;
    std::unordered_map<const Mesh*, MeshCopy> meshes_;
    std::unordered_map<const Texture*, TextureCopy> textures_;
    std::unordered_map<const InstanceSet*, SetCopy> sets_;
};

/// Tells the bound vertex array that the bound buffer holds MeshVertex.
void DescribeMeshVertices();

}  // namespace Ordovan::Engine
