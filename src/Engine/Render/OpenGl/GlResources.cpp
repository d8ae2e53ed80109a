#include "Engine/Render/OpenGl/GlResources.h"

#include <array>
#include <bit>
#include <cstddef>

namespace Ordovan::Engine {

namespace {

/// No shader reads this texture unit, so nothing bound is lost by an upload.
constexpr GLenum ScratchUnit = 15;

void Describe(GLuint place, GLint channels, GLenum type, std::size_t offset) {
    glEnableVertexAttribArray(place);
    glVertexAttribPointer(place, channels, type, type == GL_UNSIGNED_BYTE, sizeof(MeshVertex),
                          reinterpret_cast<const void*>(offset));
}

/// Finish, bone, smoothness and metallic, as whole numbers.
void DescribeParts() {
    constexpr GLuint Place = 9;
    glEnableVertexAttribArray(Place);
    glVertexAttribIPointer(Place, 4, GL_UNSIGNED_BYTE, sizeof(MeshVertex),
                           reinterpret_cast<const void*>(offsetof(MeshVertex, Finish)));
}

/// For many copies at once: where these are, GlBatches tells each time.
GlName InstancedLayout() {
    GlName layout = GlName::VertexArray();
    glBindVertexArray(layout.Id());
    using namespace InstancePlaces;
    for (const GLuint place : std::to_array<GLuint>({Row0, Row0 + 1, Row0 + 2, Tint, Glow, Paint, FirstBone})) {
        glEnableVertexAttribArray(place);
        glVertexAttribDivisor(place, 1);
    }
    return layout;
}

struct PixelLayout {
    GLint Stored;
    GLenum Channels;
};

PixelLayout LayoutOf(const TextureDescription& description) {
    if (description.Format == TextureFormat::R8) {
        return {GL_R8, GL_RED};
    }
    return {description.Srgb ? GL_SRGB8_ALPHA8 : GL_RGBA8, GL_RGBA};
}

void SetSampling(const TextureDescription& description, bool plainly, bool sharpens) {
    const bool smooth = description.Filter != TextureFilter::Point;
    GLint shrinking = smooth ? GL_LINEAR : GL_NEAREST;
    if (description.Mipmaps) {
        const bool mixes = description.Filter == TextureFilter::Trilinear && !plainly;
        shrinking = mixes ? GL_LINEAR_MIPMAP_LINEAR : (smooth ? GL_LINEAR_MIPMAP_NEAREST : GL_NEAREST_MIPMAP_NEAREST);
    }
    const GLint edge = description.Repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, shrinking);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, smooth ? GL_LINEAR : GL_NEAREST);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, edge);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, edge);
    if (sharpens && description.Anisotropy > 1 && epoxy_has_gl_extension("GL_EXT_texture_filter_anisotropic")) {
        glTexParameterf(GL_TEXTURE_2D, GL_TEXTURE_MAX_ANISOTROPY_EXT,
                        plainly ? 1.0f : static_cast<float>(description.Anisotropy));
    }
}

/// Each index becomes that of the first vertex in the same place. What shines loses its triangles: it has no shadow.
std::vector<std::uint32_t> JoinCorners(const MeshData& data) {
    struct Hash {
        std::size_t operator()(const std::pair<Vector3, std::uint8_t>& corner) const {
            const auto bits = std::bit_cast<std::array<std::uint32_t, 3>>(corner.first);
            return (bits[0] * 0x9E3779B97F4A7C15) ^ (bits[1] * 0xC2B2AE3D27D4EB4F) ^ (bits[2] * 0x165667B19E3779F9u);
        }
    };
    std::unordered_map<std::pair<Vector3, std::uint8_t>, std::uint32_t, Hash> first;
    std::vector<std::uint32_t> indices;
    indices.reserve(data.Indices.size());
    for (const std::uint32_t index : data.Indices) {
        const MeshVertex& vertex = data.Vertices[index];
        const bool shines = vertex.Finish == ModelFinish::Glow;
        indices.push_back(shines ? 0 : first.try_emplace({vertex.Position, vertex.Bone}, index).first->second);
    }
    return indices;
}

void UploadIndices(const GlName& buffer, const std::vector<std::uint32_t>& indices) {
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffer.Id());
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(indices.size() * sizeof(std::uint32_t)),
                 indices.data(), GL_STATIC_DRAW);
}

template <typename Copies>
void SweepOne(Copies& copies) {
    std::erase_if(copies, [](const auto& entry) { return !entry.second.Of; });
}

}  // namespace

void DescribeMeshVertices() {
    Describe(0, 3, GL_FLOAT, offsetof(MeshVertex, Position));
    Describe(1, 3, GL_FLOAT, offsetof(MeshVertex, Normal));
    Describe(2, 2, GL_FLOAT, offsetof(MeshVertex, Uv));
    Describe(3, 4, GL_UNSIGNED_BYTE, offsetof(MeshVertex, Color));
    DescribeParts();
}

const GlResources::MeshCopy& GlResources::Find(const Mesh& mesh) {
    MeshCopy& copy = meshes_[&mesh];
    if (copy.Of.Get() == &mesh && copy.Revision == mesh.Revision()) {
        return copy;
    }
    if (!copy.Layout) {
        copy.Layout = InstancedLayout();
        copy.Vertices = GlName::Buffer();
        copy.Indices = GlName::Buffer();
        copy.ShapeLayout = InstancedLayout();
        copy.ShapeIndices = GlName::Buffer();
    }
    copy.Of = &mesh;
    copy.Revision = mesh.Revision();
    const MeshData& data = mesh.Data();
    glBindVertexArray(copy.Layout.Id());
    glBindBuffer(GL_ARRAY_BUFFER, copy.Vertices.Id());
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(data.Vertices.size() * sizeof(MeshVertex)),
                 data.Vertices.data(), GL_STATIC_DRAW);
    UploadIndices(copy.Indices, data.Indices);
    DescribeMeshVertices();
    glBindVertexArray(copy.ShapeLayout.Id());
    UploadIndices(copy.ShapeIndices, JoinCorners(data));
    Describe(0, 3, GL_FLOAT, offsetof(MeshVertex, Position));
    DescribeParts();
    return copy;
}

GLuint GlResources::Find(const Texture& texture) {
    TextureCopy& copy = textures_[&texture];
    if (copy.Of.Get() == &texture && copy.Revision == texture.Revision()) {
        return copy.Name.Id();
    }
    const bool isNew = copy.Of.Get() != &texture;
    if (isNew) {
        copy.Name = GlName::Texture();
    }
    copy.Of = &texture;
    copy.Revision = texture.Revision();
    const TextureDescription& description = texture.Description();
    const PixelLayout layout = LayoutOf(description);
    glActiveTexture(GL_TEXTURE0 + ScratchUnit);
    glBindTexture(GL_TEXTURE_2D, copy.Name.Id());
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    const void* pixels = texture.Pixels().data();
    if (isNew) {
        SetSampling(description, plainly_, sharpens_);
        glTexImage2D(GL_TEXTURE_2D, 0, layout.Stored, texture.Width(), texture.Height(), 0, layout.Channels,
                     GL_UNSIGNED_BYTE, pixels);
    } else {
        glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, texture.Width(), texture.Height(), layout.Channels, GL_UNSIGNED_BYTE,
                        pixels);
    }
    if (description.Mipmaps) {
        glGenerateMipmap(GL_TEXTURE_2D);
    }
    return copy.Name.Id();
}

GLuint GlResources::Find(const InstanceSet& set) {
    SetCopy& copy = sets_[&set];
    if (copy.Of.Get() != &set || copy.Revision != set.Revision()) {
        if (!copy.Buffer) {
            copy.Buffer = GlName::Buffer();
        }
        copy.Of = &set;
        copy.Revision = set.Revision();
        glBindBuffer(GL_ARRAY_BUFFER, copy.Buffer.Id());
        glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(set.Instances().size() * sizeof(MeshInstance)),
                     set.Instances().data(), GL_STATIC_DRAW);
    }
    return copy.Buffer.Id();
}

void GlResources::SamplePlainly(bool plainly) {
    if (plainly_ == plainly) {
        return;
    }
    plainly_ = plainly;
    glActiveTexture(GL_TEXTURE0 + ScratchUnit);
    for (const auto& [texture, copy] : textures_) {
        if (copy.Of) {
            glBindTexture(GL_TEXTURE_2D, copy.Name.Id());
            SetSampling(texture->Description(), plainly_, sharpens_);
        }
    }
}

void GlResources::Sweep() {
    SweepOne(meshes_);
    SweepOne(textures_);
    SweepOne(sets_);
}

}  // namespace Ordovan::Engine
