/*
 * Puts a frame's instances and loose triangles on the card and issues one draw call per batch.
 * Write must come before Draw, as it fills the buffers that Draw reads. A batch with a shape draws
 * a stored mesh once per instance; one without draws a span of the loose triangles.
 */
#include "Engine/Render/OpenGl/GlBatches.h"

#include <cstddef>

namespace Ordovan::Engine {
namespace {

using namespace InstancePlaces;

/// Lets the bound vertex array, an InstancedLayout, read its instances from the bound buffer.
void DescribeInstances(std::uint32_t first) {
    // The start is shifted here instead of being passed to the draw call, so instance 0 of the
    // call reads item `first` of the buffer.
    const std::size_t start = first * sizeof(MeshInstance);
    const auto describe = [&](GLuint place, GLenum type, std::size_t offset, GLint channels = 4) {
        glVertexAttribPointer(place, channels, type, type == GL_UNSIGNED_BYTE, sizeof(MeshInstance),
                              reinterpret_cast<const void*>(start + offset));
    };
    for (GLuint row = 0; row < 3; ++row) {
        describe(Row0 + row, GL_FLOAT, offsetof(MeshInstance, Pose) + row * sizeof(Vector4));
    }
    describe(Tint, GL_HALF_FLOAT, offsetof(MeshInstance, Tint));
    describe(Glow, GL_HALF_FLOAT, offsetof(MeshInstance, Glow));
    describe(Paint, GL_UNSIGNED_BYTE, offsetof(MeshInstance, Paint));
    describe(FirstBone, GL_FLOAT, offsetof(MeshInstance, FirstBone), 1);
}

/// What stands in for an instance where the triangles are in the world already.
void SetNoInstance() {
    // These values belong to the context, not to the vertex array, and count only where no array
    // is enabled. The rows are those of an identity pose.
    glVertexAttrib4f(Row0, 1, 0, 0, 0);
    glVertexAttrib4f(Row0 + 1, 0, 1, 0, 0);
    glVertexAttrib4f(Row0 + 2, 0, 0, 1, 0);
    glVertexAttrib4f(Tint, -1, -1, -1, -1);
    glVertexAttrib1f(FirstBone, -1);
}

template <typename Item>
void Stream(GLenum target, const GlName& buffer, const std::vector<Item>& items) {
    glBindBuffer(target, buffer.Id());
    glBufferData(target, static_cast<GLsizeiptr>(items.size() * sizeof(Item)), items.data(), GL_STREAM_DRAW);
}

}  // namespace

GlBatches::GlBatches(GlResources& resources) : resources_(resources) {
    glBindVertexArray(looseLayout_.Id());
    glBindBuffer(GL_ARRAY_BUFFER, looseVertices_.Id());
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, looseIndices_.Id());
    DescribeMeshVertices();
}

void GlBatches::Write(const RenderFrame& frame) {
    // The index buffer is bound into the current vertex array, so without this line it would
    // replace the one of whatever layout was bound.
    glBindVertexArray(looseLayout_.Id());
    Stream(GL_ARRAY_BUFFER, instances_, frame.Instances);
    Stream(GL_ARRAY_BUFFER, looseVertices_, frame.LooseVertices);
    Stream(GL_ELEMENT_ARRAY_BUFFER, looseIndices_, frame.LooseIndices);
}

void GlBatches::Draw(const DrawBatch& batch, bool shapeOnly) {
    if (!batch.Shape) {
        // A byte offset: index 6 starts at byte 24.
        const auto* start = reinterpret_cast<const void*>(batch.Loose.FirstIndex * sizeof(std::uint32_t));
        glBindVertexArray(looseLayout_.Id());
        SetNoInstance();
        glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(batch.Loose.IndexCount), GL_UNSIGNED_INT, start);
        return;
    }
    const GlResources::MeshCopy& copy = resources_.Find(*batch.Shape);
    const GLuint instances = batch.Fixed ? resources_.Find(*batch.Fixed) : instances_.Id();
    glBindVertexArray(shapeOnly ? copy.ShapeLayout.Id() : copy.Layout.Id());
    glBindBuffer(GL_ARRAY_BUFFER, instances);
    // Described anew for each call, because batches of one mesh share its layout but not their
    // instances.
    DescribeInstances(batch.FirstInstance);
    const auto indices = static_cast<GLsizei>(batch.Shape->Data().Indices.size());
    glDrawElementsInstanced(GL_TRIANGLES, indices, GL_UNSIGNED_INT, nullptr, static_cast<GLsizei>(batch.InstanceCount));
}

}  // namespace Ordovan::Engine
