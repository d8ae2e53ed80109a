#include "Presentation/World/BaseGround.h"

#include "Content/ModelLibrary.h"
#include "Engine/Geometry.h"
#include "Presentation/World/Ground/GroundLevels.h"
#include "Presentation/World/Ground/GroundNoise.h"
#include "Presentation/World/Ground/GroundSurface.h"
#include "Presentation/World/Ground/Pavement.h"
#include "Presentation/World/Sky/Daylight.h"

namespace Ordovan::Presentation {

using namespace Engine;
using GroundNoise::Smooth;
using GroundNoise::Value;

namespace {

constexpr std::size_t MostLots = 240;
/// Walls and mines have none.
constexpr float SmallestYard = 5;
/// Around each foundation.
constexpr float YardWidth = 8;
constexpr float PathWidth = 4;
/// Half a road, where it is paved.
constexpr float RoadWidth = 3.1f;
constexpr float KerbLength = 2.4f;
/// Buildings farther apart belong to different places.
constexpr float LongestPath = 75;
constexpr float BetweenLamps = 19;
/// What a lamp lights on the ground.
constexpr float PoolRadius = 10;

/// The land takes back what nobody builds on.
constexpr double SecondsToOvergrow = 300;
constexpr float AgeSteps = 10;

/// Between the points at which the ground is worn more or less. Three of them are one of the land's, so that none of it
/// comes through on slopes.
constexpr float Step = 4.0f / 3;
/// How far the ground beyond the map is worn.
constexpr float Rim = 9 * Step;

/// The land's own dirt, wherever the mesh is not transparent.
Surface EarthSurface(AssetSet& assets, const Surface& land) {
    Surface surface = land;
    surface.BaseMap = assets.Keep("Worn ground", {.Width = 1, .Height = 1, .Srgb = false}, {255, 0, 0, 128});
    surface.SetBlend(BlendMode::Alpha);
    // Below craters and tracks.
    surface.Queue = RenderQueue::Decal - 1;
    return surface;
}

Surface ConcreteSurface(AssetSet& assets, std::vector<std::uint8_t> pavement) {
    Surface surface(MaterialRole::Decal);
    surface.BaseMap = assets.Keep("Pavement",
                                  {.Width = Pavement::Texels,
                                   .Height = Pavement::Texels,
                                   .Filter = TextureFilter::Trilinear,
                                   .Mipmaps = true,
                                   .Repeat = true,
                                   .Anisotropy = 4},
                                  std::move(pavement));
    // Solid, so that nobody draws the earth below it.
    surface.SetBlend(BlendMode::Opaque);
    surface.AlphaCutoff = 0.5f;
    surface.Queue = RenderQueue::Cutout;
    return surface;
}

/// Where walls of both face each other, the road runs straight across.
std::array<Vector2, 3> RoadBetween(const Lot& from, const Lot& to) {
    const Vector2 low = glm::max(from.Center - from.Half, to.Center - to.Half) + RoadWidth;
    const Vector2 high = glm::min(from.Center + from.Half, to.Center + to.Half) - RoadWidth;
    if (low.x <= high.x) {
        const float x = (low.x + high.x) / 2;
        return {Vector2(x, from.Center.y), Vector2(x, to.Center.y), Vector2(x, to.Center.y)};
    }
    if (low.y <= high.y) {
        const float z = (low.y + high.y) / 2;
        return {Vector2(from.Center.x, z), Vector2(to.Center.x, z), Vector2(to.Center.x, z)};
    }
    return {from.Center, Vector2(from.Center.x, to.Center.y), to.Center};
}

/// A sheet over all points that `field` is above 0 at; its alpha is the field.
template <typename Function>
MeshData SheetOver(const ScalarField& field, float height, const Function& uvAt) {
    MeshData sheet;
    constexpr std::uint32_t None = UINT32_MAX;
    std::vector<std::uint32_t> corners(static_cast<std::size_t>(field.Width()) * field.Height(), None);
    const auto corner = [&](int column, int row) {
        std::uint32_t& known = corners[static_cast<std::size_t>(row) * field.Width() + column];
        if (known == None) {
            known = static_cast<std::uint32_t>(sheet.Vertices.size());
            const Vector2 at = field.PointAt(column, row);
            const Color tint = Color{}.WithAlpha(field(column, row));
            sheet.Vertices.push_back({{at.x, height, at.y}, {0, 1, 0}, uvAt(at), tint.Packed()});
        }
        return known;
    };
    for (int row = 0; row + 1 < field.Height(); ++row) {
        for (int column = 0; column + 1 < field.Width(); ++column) {
            if (field(column, row) + field(column + 1, row) + field(column, row + 1) + field(column + 1, row + 1) > 0) {
                const std::uint32_t near = corner(column, row);
                const std::uint32_t far = corner(column, row + 1);
                const std::uint32_t right = corner(column + 1, row);
                sheet.Indices.insert(sheet.Indices.end(), {near, far, right, right, far, corner(column + 1, row + 1)});
            }
        }
    }
    return sheet;
}

/// `valueAt` is told each place and what the field was there.
template <typename Area, typename Function>
void Change(ScalarField& field, const Area& area, const Function& valueAt) {
    const Vector2 last(field.Width() - 1, field.Height() - 1);
    const Vector2 from = glm::max(glm::floor((area.Low - field.Origin()) / Step), Vector2(0));
    const Vector2 to = glm::min(glm::ceil((area.High - field.Origin()) / Step), last);
    for (int row = static_cast<int>(from.y); row <= static_cast<int>(to.y); ++row) {
        for (int column = static_cast<int>(from.x); column <= static_cast<int>(to.x); ++column) {
            field(column, row) = valueAt(field.PointAt(column, row), field(column, row));
        }
    }
}

}  // namespace

float BaseGround::Path::DistanceTo(const Vector2& at) const {
    return std::min(DistanceToLine(at, Way[0], Way[1]), DistanceToLine(at, Way[1], Way[2]));
}

BaseGround::BaseGround(Node& root, AssetSet& assets, const MapTerrain& terrain, const Surface& land,
                       std::vector<std::uint8_t> pavement, std::vector<Handle<Node>> aprons, const Content::Model& weed)
    : terrain_(terrain),
      aprons_(std::move(aprons)),
      wear_(Vector2(-Rim), Step, static_cast<int>((terrain.Width() + 2 * Rim) / Step) + 1,
            static_cast<int>((terrain.Height() + 2 * Rim) / Step) + 1),
      paving_(wear_),
      ground_(assets.Keep("Base ground", MeshData{})),
      concrete_(assets.Keep("Pavement", MeshData{})),
      kerbs_(Content::FindModel("Kerb")->Strew(root)),
      lamps_(Content::FindModel("LampPost")->Strew(root)),
      lamplight_(root.Add<LightPools>()),
      ruins_(root, weed) {
    const auto show = [&](Mesh& mesh, const Surface& surface) {
        root.AddChild(mesh.Name()).Add<MeshRenderer>(mesh, assets.Keep(mesh.Name(), surface)).Shadows =
            ShadowCasting::Off;
    };
    show(ground_, EarthSurface(assets, land));
    show(concrete_, ConcreteSurface(assets, std::move(pavement)));
    kerbs_.Shadows = ShadowCasting::Off;
}

void BaseGround::Show(const std::vector<Lot>& lots, double now) {
    const auto isAt = [](const Vector2& center) { return [=](const Lot& lot) { return lot.Center == center; }; };
    bool isNew = false;
    for (const Lot& lot : lots) {
        const bool isLarge = std::min(lot.Half.x, lot.Half.y) > SmallestYard;
        if (isLarge && yards_.size() < MostLots && std::ranges::none_of(yards_, isAt(lot.Center), &Yard::Ground)) {
            Settle(lot);
            isNew = true;
        }
    }
    for (std::size_t i = 0; i < yards_.size(); ++i) {
        Yard& yard = yards_[i];
        const auto lot = std::ranges::find_if(lots, isAt(yard.Ground.Center));
        // Whoever takes a building over keeps it in their own way.
        const bool isTaken = lot != lots.end() && std::exchange(yard.Ground.IsPaved, lot->IsPaved) != lot->IsPaved;
        if (Age(yard, lot != lots.end(), now) || isTaken) {
            Wear(AreaWithPaths(i));
            isNew = true;
        }
    }
    if (std::exchange(lots_, lots) != lots || isNew) {
        PlaceLamps();
        PlaceKerbs();
    }
    if (isNew) {
        Lay();
        ShowRuins();
    }
}

bool BaseGround::Age(Yard& yard, bool isBuiltOn, double now) {
    const bool wasBuiltOn = !yard.LeftAt;
    if (isBuiltOn) {
        yard.LeftAt.reset();
    } else if (wasBuiltOn) {
        yard.LeftAt = now;
    }
    const double age = yard.LeftAt ? std::clamp((now - *yard.LeftAt) / SecondsToOvergrow, 0.0, 1.0) : 0;
    const float before = std::exchange(yard.Overgrown, std::floor(static_cast<float>(age) * AgeSteps) / AgeSteps);
    return wasBuiltOn != isBuiltOn || yard.Overgrown != before;
}

void BaseGround::AddOldLots(std::vector<Lot>& lots) const {
    for (const Yard& yard : yards_) {
        if (yard.LeftAt && yard.Overgrown < 1) {
            lots.push_back(yard.Ground);
        }
    }
}

void BaseGround::AddRoads(std::vector<Lot>& lots) const {
    for (const Path& path : paths_) {
        for (std::size_t part = 1; part < path.Way.size() && IsVisible(path); ++part) {
            const Vector2 from = path.Way[part - 1];
            const Vector2 to = path.Way[part];
            lots.push_back({(from + to) / 2.0f, glm::abs(to - from) / 2.0f + RoadWidth});
        }
    }
}

void BaseGround::ShowRuins() {
    std::vector<BaseRuin> ruins;
    for (const Yard& yard : yards_) {
        const bool isCovered = std::ranges::any_of(yards_, [&](const Yard& other) {
            return !other.LeftAt && other.Ground.DistanceTo(yard.Ground.Center) < 0;
        });
        if (yard.LeftAt && !isCovered) {
            ruins.push_back({yard.Ground, yard.Overgrown});
        }
    }
    ruins_.Show(ruins);
}

void BaseGround::Settle(const Lot& lot) {
    for (const Handle<Node>& apron : aprons_) {
        const Bounds box = BoundsOf(*apron, Among::All);
        const Vector2 off = glm::abs(Vector2(box.Center().x, box.Center().z) - lot.Center) - lot.Half;
        if (2 * off.x < box.Size().x && 2 * off.y < box.Size().z) {
            apron->SetActive(false);
        }
    }
    // To the nearest of its team's that stood before it.
    std::optional<std::size_t> nearest;
    float least = LongestPath;
    for (std::size_t i = 0; i < yards_.size(); ++i) {
        const Lot& other = yards_[i].Ground;
        const float away = glm::distance(lot.Center, other.Center);
        if (!yards_[i].LeftAt && other.Team == lot.Team && away < least) {
            least = away;
            nearest = i;
        }
    }
    if (nearest) {
        paths_.emplace_back(*nearest, yards_.size(), RoadBetween(lot, yards_[*nearest].Ground));
    }
    yards_.push_back({lot});
    Wear(AreaWithPaths(yards_.size() - 1));
}

BaseGround::Area BaseGround::AreaAround(const Lot& lot) {
    return {lot.Center - lot.Half - YardWidth, lot.Center + lot.Half + YardWidth};
}

BaseGround::Area BaseGround::AreaWithPaths(std::size_t yard) const {
    Area area = AreaAround(yards_[yard].Ground);
    for (const Path& path : paths_) {
        if (path.From == yard || path.To == yard) {
            for (const Vector2& corner : path.Way) {
                area = {glm::min(area.Low, corner - PathWidth), glm::max(area.High, corner + PathWidth)};
            }
        }
    }
    return area;
}

void BaseGround::Wear(const Area& area) {
    Change(wear_, area, [](const Vector2&, float) { return 0.0f; });
    const auto touches = [&](const Area& other) {
        return glm::all(glm::lessThan(glm::max(area.Low, other.Low), glm::min(area.High, other.High)));
    };
    const auto worn = [](const Vector2& at, float away) {
        const float fray = (Value(at.x / 7, at.y / 7, 3) + 0.7f * Value(at.x / 2.6f, at.y / 2.6f, 4) - 0.6f) * 0.7f;
        return Smooth(1, 0.72f, away + fray);
    };
    for (const Yard& yard : yards_) {
        if (touches(AreaAround(yard.Ground))) {
            Change(wear_, area, [&](const Vector2& at, float before) {
                const float away = yard.Ground.DistanceTo(at) / YardWidth;
                return away > 1.5f ? before : std::max(before, (1 - yard.Overgrown) * worn(at, away));
            });
        }
    }
    for (const Path& path : paths_) {
        const float strength = 1 - std::max(yards_[path.From].Overgrown, yards_[path.To].Overgrown);
        Change(wear_, area, [&](const Vector2& at, float before) {
            const float away = path.DistanceTo(at) / PathWidth;
            return away > 1.5f ? before : std::max(before, strength * worn(at, away));
        });
    }
    // Neither earth nor concrete lies on water.
    Change(wear_, area, [&](const Vector2& at, float before) {
        return before * Smooth(-0.5f, -2.5f, terrain_.ShoreDistance(at.x, at.y));
    });
    Pave(area);
}

void BaseGround::Pave(const Area& area) {
    // From its edge to where it is whole.
    constexpr float Ramp = 3;
    Change(paving_, area, [&](const Vector2& at, float) {
        float inside = -Ramp;
        const float firm = Value(at.x / 5, at.y / 5, 6);
        const float fray = 2.4f * (firm - 0.6f);
        // The land takes it back in patches: none at first, and all in the end.
        const auto left = [&](float overgrown) { return Ramp * (1 + 2 * firm - 4 * overgrown); };
        for (const Yard& yard : yards_) {
            if (yard.Ground.IsPaved) {
                const float edge = PavedMargin + fray - yard.Ground.DistanceTo(at);
                inside = std::max(inside, std::min(edge, left(yard.Overgrown)));
            }
        }
        for (const Path& path : paths_) {
            if (yards_[path.From].Ground.IsPaved) {
                const float age = std::max(yards_[path.From].Overgrown, yards_[path.To].Overgrown);
                inside = std::max(inside, std::min(RoadWidth - path.DistanceTo(at), left(age)));
            }
        }
        inside = std::min(inside, -1 - terrain_.ShoreDistance(at.x, at.y));
        return std::clamp(0.62f + inside / Ramp, 0.0f, 1.0f);
    });
}

void BaseGround::Shine(float darkness) {
    const float share = Nightfall::Lamplight(darkness);
    lamplight_.SetEnabled(share > 0);
    for (LightPool& pool : lamplight_.Pools) {
        pool.Radiance = Vector3(1.3f, 0.9f, 0.46f) * share;
    }
}

template <typename Function>
void BaseGround::Line(const Path& path, float aside, float step, const Function& place) const {
    for (std::size_t part = 1; part < path.Way.size(); ++part) {
        const Vector2 from = path.Way[part - 1];
        const float length = glm::distance(from, path.Way[part]);
        const Vector2 way = (path.Way[part] - from) / std::max(length, 1e-3f);
        const Vector2 out(-way.y, way.x);
        for (float along = 0.5f * step; along < length; along += step) {
            const Vector2 at = from + way * along + out * aside;
            const Vector2 end = way * (KerbLength / 2);
            const auto isOn = [&](const Lot& lot) { return lot.DistanceTo(at) < 0.8f; };
            const auto crosses = [&](const Path& other) {
                // The road itself may turn across its own side.
                return &other == &path
                           ? std::min(path.DistanceTo(at - end), path.DistanceTo(at + end)) < RoadWidth - 0.1f
                           : IsVisible(other) && other.DistanceTo(at) < RoadWidth + 0.4f;
            };
            if (terrain_.IsOpen(at.x, at.y) && std::ranges::none_of(lots_, isOn) &&
                std::ranges::none_of(paths_, crosses)) {
                place(at, aside < 0 ? -out : out);
            }
        }
    }
}

void BaseGround::Lay() {
    const Rectangle painted = PaintedArea(terrain_);
    ground_.Upload(SheetOver(wear_, GroundLevels::Apron + 0.02f, [&](const Vector2& at) {
        return (at - Vector2(painted.X, painted.Y)) / Vector2(painted.Width, painted.Height);
    }));
    concrete_.Upload(
        SheetOver(paving_, GroundLevels::Apron + 0.03f, [](const Vector2& at) { return at / Pavement::Extent; }));
}

void BaseGround::PlaceLamps() {
    std::vector<Matrix4> lamps;
    Bounds around;
    for (const Path& path : paths_) {
        if (IsInUse(path)) {
            Line(path, PathWidth + 0.5f, BetweenLamps, [&](const Vector2& at, const Vector2& out) {
                // Roads that run side by side share theirs.
                const auto isNear = [&](const Matrix4& lamp) {
                    return glm::distance(Vector2(lamp[3].x, lamp[3].z), at) < BetweenLamps / 2;
                };
                if (std::ranges::none_of(lamps, isNear)) {
                    const float yaw = glm::degrees(std::atan2(out.x, out.y));
                    lamps.push_back(Pose({at.x, 0, at.y}, Rotation({0, yaw, 0})));
                }
            });
        }
    }
    lamplight_.Pools.clear();
    for (const Matrix4& lamp : lamps) {
        const Vector3 head(lamp * Vector4(0, 6.1f, -1.6f, 1));
        lamplight_.Pools.push_back({.From = head, .To = head, .Radius = PoolRadius});
        around.Grow(Bounds{Vector3(lamp[3]) - PoolRadius, Vector3(lamp[3]) + PoolRadius});
    }
    lamps_.SetPoses(lamps, around);
}

void BaseGround::PlaceKerbs() {
    std::vector<Matrix4> kerbs;
    Bounds around;
    for (const Path& path : paths_) {
        if (!IsInUse(path) || !yards_[path.From].Ground.IsPaved) {
            continue;
        }
        for (const float side : {-1.0f, 1.0f}) {
            Line(path, side * RoadWidth, KerbLength, [&](const Vector2& at, const Vector2& out) {
                // Tanks have broken some.
                if (Value(at.x, at.y, 9) > 0.2f) {
                    const float yaw = glm::degrees(std::atan2(out.x, out.y));
                    kerbs.push_back(Pose({at.x, 0, at.y}, Rotation({0, yaw, 0})));
                    around.Grow(Vector3(at.x, 0, at.y));
                }
            });
        }
    }
    kerbs_.SetPoses(kerbs, around);
}

}  // namespace Ordovan::Presentation
