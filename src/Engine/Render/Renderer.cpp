/*
 * Gathers what a scene shows into one frame and hands it to the backend. Both public ways in set
 * the target, settings and interface, then share the private Draw, which empties the rest of the
 * frame and fills it again. The view comes first, because the sun's shadow map and all distances
 * are measured from it; the sun comes next, because the shadow frustum is built from it. Opaque
 * things go on towards their batches at once, while whatever blends waits in layers_ until
 * SortLayers puts it in order and makes its instances and triangles.
 */
#include "Engine/Render/Renderer.h"

#include <optional>

#include "Engine/Render/Components/Billboard.h"
#include "Engine/Render/Components/InstancedRenderer.h"
#include "Engine/Render/Components/MeshRenderer.h"
#include "Engine/Render/Frustum.h"
#include "Engine/Render/RenderWorld.h"
#include "Engine/Render/SunShadow.h"
#include "Engine/Scene/Scene.h"

namespace Ordovan::Engine {

namespace {

constexpr std::size_t MaxLamps = 255;
// Limits only what TakePools adds. TurnLampsToPools comes later with two for each point lamp, so a
// frame can hold up to 2000 + 2 * 255 = 2510.
constexpr std::size_t MaxPools = 2000;

int ShadowTexels(RenderQuality quality) {
    switch (quality) {
        case RenderQuality::Low:
            return 1024;
        case RenderQuality::Medium:
            return 2048;
        case RenderQuality::High:
            return 4096;
    }
    // Only a value outside the enumeration gets here.
    return 2048;
}

/// Of a projection that keeps its depth from 0 to 1, as the shadow map's does.
Frustum SightOfShadowMap(const Matrix4& toShadowMap, float swell) {
    // Moves first and scales second, so 0 becomes -1, 0.5 becomes 0 and 1 becomes 1, as in clip
    // space.
    const Matrix4 toClip = glm::translate(glm::scale(Matrix4(1), Vector3(2)), Vector3(-0.5f));
    return Frustum(toClip * toShadowMap, swell);
}

// Leaves Target, Settings and Interface alone, since the callers have set them by now. The vectors
// keep their memory for the next frame.
void Clear(RenderFrame& frame) {
    frame.Lamps.clear();
    frame.Pools.clear();
    frame.Instances.clear();
    frame.Bones.clear();
    frame.LooseVertices.clear();
    frame.LooseIndices.clear();
    frame.ShadowCasters.clear();
    frame.Opaque.clear();
    frame.Transparent.clear();
    // Without a sun in the scene these defaults stay: black light, and a shadow strength of 0 that
    // turns off all shadow work.
    frame.Sun = {};
}

/// What is only a few texels of the shadow map high casts nothing that anybody sees.
bool IsTooFlat(float height, const SunFacts& sun) {
    constexpr float FewestTexels = 2;
    // Multiplied out instead of divided. With 2048 texels over 200 units, a height of 0.1 gives
    // 204.8 < 400 and is too flat; 0.2 gives 409.6 and is not.
    return height * static_cast<float>(sun.ShadowTexels) < FewestTexels * sun.ShadowWidth;
}

/// Two pools that together fall off as the lamp does.
void AddAsPools(const LampFacts& lamp, std::vector<LightPool>& pools) {
    const Vector3 at = lamp.Position + Vector3(0, 2, 0);
    // Height counts from y = 0. A lamp at height 3 with range 10 has near = 10 and reach = 3.16,
    // which makes a bright pool of radius 6.96 and a faint one that the range cuts from 22.1 to
    // 10.
    const float near = 1 + lamp.Position.y * lamp.Position.y;
    const float reach = std::sqrt(near);
    pools.push_back({at, at, std::min(2.2f * reach, lamp.Range), lamp.Radiance * (0.85f / near)});
    pools.push_back({at, at, std::min(7 * reach, lamp.Range), lamp.Radiance * (0.11f / near)});
}

// Decides the path of a thing: what blends is sorted in layers_ and casts no shadow.
bool Blends(const Material& material) {
    return material.Blend != BlendMode::Opaque;
}

}  // namespace

void Renderer::Draw(Scene& scene, const RenderSettings& settings, int width, int height, const DrawList* interface) {
    // DrawInto leaves its picture here, so it has to be taken out again.
    frame_.Target = nullptr;
    frame_.Settings = settings;
    frame_.Interface = interface;
    Draw(scene, width, height);
}

// The settings come by value, so the changes below do not reach the caller's.
void Renderer::DrawInto(Texture& picture, Scene& scene, RenderSettings settings) {
    settings.HighDynamicRange = false;
    settings.Smoothing = AntiAliasing::None;
    settings.Scale = 1;
    frame_.Target = &picture;
    frame_.Settings = std::move(settings);
    frame_.Interface = nullptr;
    Draw(scene, picture.Width(), picture.Height());
}

void Renderer::Draw(Scene& scene, int width, int height) {
    Clear(frame_);
    frame_.Width = width;
    frame_.Height = height;
    frame_.Time = static_cast<float>(scene.Time().Now);
    Camera* camera = Camera::Main(scene);
    frame_.HasView = camera != nullptr;
    if (camera) {
        // This writes to the scene's own camera: after DrawInto it holds the picture's size until
        // something sets it again.
        camera->ScreenSize = {width, height};
        frame_.View = {camera->GetNode().Position(), camera->View(), camera->Projection()};
        const auto& world = scene.Shared<RenderWorld>();
        const float swell = frame_.Settings.Swell.Reach();
        const Frustum sight(frame_.View.Projection * frame_.View.View, swell);
        TakeSun(world);
        TakeLamps(world, sight);
        TakePools(world, sight);
        // Needs the finished list of lamps, and runs after TakePools so that its pools do not use
        // up that limit.
        if (frame_.Settings.Quality == RenderQuality::Low) {
            TurnLampsToPools();
        }
        // Must follow TakeSun, which fits the shadow map. Without shadows the matrix is only the
        // identity, but then nobody asks this frustum.
        const Frustum shadowSight = SightOfShadowMap(frame_.Sun.ToShadowMap, swell);
        // The layers point at components of the last frame, so they go before the first of the
        // three calls that add new ones.
        layers_.clear();
        TakeInstanced(world, sight, shadowSight);
        TakeMeshes(world, sight, shadowSight);
        TakeLoose(world, sight);
        SortLayers();
    }
    backend_.Draw(frame_);
}

void Renderer::TakeSun(const RenderWorld& world) {
    const auto light = std::ranges::find(world.Lights, LightKind::Sun, &Light::Kind);
    // Only the first sun in the list counts; TakeLamps skips all suns.
    if (light == world.Lights.end()) {
        return;
    }
    const Light& sun = **light;
    frame_.Sun.Direction = sun.GetNode().Forward();
    frame_.Sun.Radiance = ToLinear(sun.Tint) * sun.Intensity;
    frame_.Sun.ShadowStrength = sun.ShadowStrength;
    if (const Texture* cookie = sun.Cookie.Get()) {
        // At least one unit a side, so that the divisions below never meet a zero.
        const Vector2 size = glm::max(sun.CookieSize, Vector2(1));
        const Matrix4 toSun = glm::mat4_cast(glm::inverse(sun.GetNode().Rotation()));
        // The offset is applied after scaling, so it has to be a share of the size: with size 200
        // and offset 50, a place at 100 along the sun's axis gets 0.5 + 0.25 = 0.75.
        const Vector3 offset(sun.CookieOffset / size, 0);
        frame_.Sun.Cookie = cookie;
        frame_.Sun.ToCookie =
            glm::translate(Matrix4(1), offset) * glm::scale(Matrix4(1), Vector3(1 / size.x, 1 / size.y, 1)) * toSun;
    }
    if (frame_.Sun.ShadowStrength > 0) {
        FitShadowMap(frame_.Sun, frame_.View, frame_.Settings.ShadowDistance, ShadowTexels(frame_.Settings.Quality));
    }
}

void Renderer::TakeLamps(const RenderWorld& world, const Frustum& sight) {
    for (const Light* light : world.Lights) {
        if (light->Kind == LightKind::Sun || light->Intensity <= 0 || light->Range <= 0) {
            continue;
        }
        const Vector3 position = light->GetNode().Position();
        if (!sight.Intersects({position - light->Range, position + light->Range})) {
            continue;
        }
        // A lamp that is no spot keeps the default cosines of -2 and -3, by which TurnLampsToPools
        // knows it.
        LampFacts& lamp = frame_.Lamps.emplace_back();
        lamp.Position = position;
        lamp.Range = light->Range;
        lamp.Radiance = ToLinear(light->Tint) * light->Intensity;
        if (light->Kind == LightKind::Spot) {
            lamp.Direction = light->GetNode().Forward();
            // The angles are for the whole cone, hence the halves. The inner one stays at least
            // 0.1 degrees smaller, so that the two cosines differ even when both angles are set to
            // 60.
            lamp.InnerCosine = std::cos(glm::radians(std::min(light->InnerAngle, light->OuterAngle - 0.1f) / 2));
            lamp.OuterCosine = std::cos(glm::radians(light->OuterAngle / 2));
        }
    }
    if (frame_.Lamps.size() > MaxLamps) {
        const auto distance = [&](const LampFacts& lamp) { return DistanceTo(lamp.Position) - lamp.Range; };
        // Keeps the lamps whose light begins nearest, in no special order. One at 40 with range 30
        // counts as 10 and goes before one at 20 with range 5, which counts as 15.
        std::ranges::nth_element(frame_.Lamps, frame_.Lamps.begin() + MaxLamps, {}, distance);
        frame_.Lamps.resize(MaxLamps);
    }
}

void Renderer::TurnLampsToPools() {
    // Spots move to the front; the range that comes back holds the others, which are read below
    // before they are erased.
    const auto [first, end] =
        std::ranges::stable_partition(frame_.Lamps, [](const LampFacts& lamp) { return lamp.OuterCosine >= -1; });
    for (const LampFacts& lamp : std::ranges::subrange(first, end)) {
        AddAsPools(lamp, frame_.Pools);
    }
    frame_.Lamps.erase(first, end);
}

void Renderer::TakePools(const RenderWorld& world, const Frustum& sight) {
    for (const LightPools* lights : world.Pools) {
        for (const LightPool& pool : lights->Pools) {
            const Bounds ground{glm::min(pool.From, pool.To) - pool.Radius, glm::max(pool.From, pool.To) + pool.Radius};
            // First come, first served: once the list is full, later pools are dropped however
            // near they are.
            if (frame_.Pools.size() < MaxPools && sight.Intersects(ground)) {
                frame_.Pools.push_back(pool);
            }
        }
    }
}

void Renderer::TakeMeshes(const RenderWorld& world, const Frustum& sight, const Frustum& shadowSight) {
    const bool hasShadows = frame_.Sun.ShadowStrength > 0;
    meshes_.Begin();
    for (MeshRenderer* renderer : world.Meshes.Items()) {
        const Mesh* mesh = renderer->Shape.Get();
        const Material* material = renderer->Surface.Get();
        if (!mesh || !material) {
            continue;
        }
        // Comes before the bounds and the instance are read.
        renderer->Settle();
        const Bounds bounds = renderer->Reach();
        const bool seen = renderer->Shadows != ShadowCasting::Only && sight.Intersects(bounds);
        // What is seen nearly always casts a shadow that is seen, too.
        const bool casts = hasShadows && renderer->Shadows != ShadowCasting::Off &&
                           !IsTooFlat(bounds.Size().y, frame_.Sun) && (seen || shadowSight.Intersects(bounds));
        if (!seen && !casts) {
            continue;
        }
        if (!Blends(*material)) {
            meshes_.Add(InstanceOf(*renderer), *mesh, *material, renderer->ReceivesShadows, seen, casts);
        } else if (seen) {
            // Only noted here. Its instance is made in SortLayers, because instances must lie in
            // drawing order to be joined.
            layers_.push_back(
                {.Queue = material->Queue,
                 .Distance = DistanceTo(bounds.Center()),
                 .Call = {.Surface = material, .Shape = mesh, .ReceivesShadows = renderer->ReceivesShadows},
                 .Single = renderer});
        }
    }
    meshes_.Finish(frame_);
}

void Renderer::TakeInstanced(const RenderWorld& world, const Frustum& sight, const Frustum& shadowSight) {
    for (const InstancedRenderer* renderer : world.Instanced.Items()) {
        const Mesh* mesh = renderer->Shape.Get();
        const Material* material = renderer->Surface.Get();
        const auto count = static_cast<std::uint32_t>(renderer->Instances().Instances().size());
        if (!mesh || !material || count == 0) {
            continue;
        }
        // The whole set is one call, seen or left out as a whole. The frame only points at the
        // instances, which stay with their renderer.
        const DrawBatch call{.Surface = material,
                             .Shape = mesh,
                             .Fixed = &renderer->Instances(),
                             .InstanceCount = count,
                             .ReceivesShadows = renderer->ReceivesShadows};
        const Bounds bounds = renderer->WorldBounds();
        if (renderer->Shadows != ShadowCasting::Only && sight.Intersects(bounds)) {
            if (Blends(*material)) {
                layers_.push_back({.Queue = material->Queue, .Distance = DistanceTo(bounds.Center()), .Call = call});
            } else {
                frame_.Opaque.push_back(call);
            }
        }
        // Flatness is judged by the single mesh, since the bounds of the set also span the
        // differences in height between its copies.
        if (frame_.Sun.ShadowStrength > 0 && renderer->Shadows != ShadowCasting::Off && !Blends(*material) &&
            !IsTooFlat(mesh->LocalBounds().Size().y, frame_.Sun) && shadowSight.Intersects(bounds)) {
            frame_.ShadowCasters.push_back(call);
        }
    }
}

void Renderer::TakeLoose(const RenderWorld& world, const Frustum& sight) {
    for (const LooseDrawable* loose : world.Loose.Items()) {
        const Material* material = loose->Paint();
        if (!material) {
            continue;
        }
        const Bounds bounds = loose->WorldBounds();
        if (sight.Intersects(bounds)) {
            // Nearer() moves it forward in the order: at 50 with 5 it counts as 45, and so is
            // drawn after something at 48.
            layers_.push_back({.Queue = material->Queue,
                               .Distance = DistanceTo(bounds.Center()) - loose->Nearer(),
                               .Call = {.Surface = material, .ReceivesShadows = loose->ReceivesShadows},
                               .Loose = loose});
        }
    }
}

void Renderer::SortLayers() {
    // What is far comes first, so that the near blends over it.
    std::ranges::stable_sort(layers_, [](const Layer& a, const Layer& b) {
        // The queue decides before the distance. Equals stay in the order in which they were
        // taken, as the sort is stable.
        return a.Queue != b.Queue ? a.Queue < b.Queue : a.Distance > b.Distance;
    });
    for (const Layer& layer : layers_) {
        DrawBatch call = layer.Call;
        if (layer.Loose) {
            // The range is what the call appends: with 300 indices in the frame and 60 new ones,
            // it starts at 300 and counts 60.
            call.Loose.FirstIndex = static_cast<std::uint32_t>(frame_.LooseIndices.size());
            layer.Loose->AppendTriangles(frame_);
            call.Loose.IndexCount = static_cast<std::uint32_t>(frame_.LooseIndices.size()) - call.Loose.FirstIndex;
        } else if (layer.Single) {
            call.FirstInstance = static_cast<std::uint32_t>(frame_.Instances.size());
            frame_.Instances.push_back(InstanceOf(*layer.Single));
        }
        DrawBatch* last = frame_.Transparent.empty() ? nullptr : &frame_.Transparent.back();
        // Only the call right before may be joined, or the order would break. Its instances or
        // indices then end exactly where the new ones begin, so raising a count is enough. Loose
        // parts have no shape and thus never join a mesh.
        const bool joins = last && !call.Fixed && !last->Fixed && last->Surface == call.Surface &&
                           last->Shape == call.Shape && last->ReceivesShadows == call.ReceivesShadows;
        if (joins && layer.Loose) {
            last->Loose.IndexCount += call.Loose.IndexCount;
        } else if (joins) {
            ++last->InstanceCount;
        } else {
            frame_.Transparent.push_back(call);
        }
    }
    // Waits until the calls are joined, so that smoke from several neighbours is sorted as one
    // range.
    for (const DrawBatch& call : frame_.Transparent) {
        if (call.Surface->Role == MaterialRole::Smoke && !call.Shape && call.Loose.IndexCount > 0) {
            SortBillboards(frame_, call.Loose);
        }
    }
}

// Each call appends the bones again, so a renderer should pass here once a frame. With 40 poses in
// the frame, a renderer with 20 gets FirstBone 40 and the next one 60.
MeshInstance Renderer::InstanceOf(const MeshRenderer& renderer) {
    MeshInstance instance = renderer.Instance();
    if (const std::vector<PoseRows>& bones = renderer.BonePoses(); !bones.empty()) {
        instance.FirstBone = static_cast<float>(frame_.Bones.size());
        frame_.Bones.insert(frame_.Bones.end(), bones.begin(), bones.end());
    }
    return instance;
}

// Depth along the view's z axis, not the straight way to the point. Callers take a greater value
// as farther, so z has to grow away from the eye.
float Renderer::DistanceTo(const Vector3& point) const {
    return (frame_.View.View * Vector4(point, 1)).z;
}

}  // namespace Ordovan::Engine
