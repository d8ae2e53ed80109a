// What really reaches the screen, at every quality.

#include <dlfcn.h>
#include <epoxy/gl.h>
#include <utility>

#include "Engine/RealDisplay.h"
#include "Engine/Render/Components/Camera.h"
#include "Engine/Render/Components/Light.h"
#include "Engine/Render/Components/MeshRenderer.h"
#include "Engine/Render/Components/ParticleEmitter.h"
#include "Engine/Render/OpenGl/OpenGlBackend.h"
#include "Engine/Render/Renderer.h"
#include "Engine/Scene/Scene.h"
#include "Engine/Ui/Image.h"
#include "Engine/Ui/UserInterface.h"

namespace {
// Makes the next context creation fail once; the call that reads it also clears it.
bool refusesNextContext = false;
}

/// Stands before SDL's own.
SDL_GLContext SDL_GL_CreateContext(SDL_Window* window) {
    // RTLD_NEXT finds the definition that follows this one in the search order. Calling the
    // function by its own name would come back here without end.
    static const auto create =
        reinterpret_cast<decltype(&SDL_GL_CreateContext)>(dlsym(RTLD_NEXT, "SDL_GL_CreateContext"));
    return std::exchange(refusesNextContext, false) ? nullptr : create(window);
}

namespace Ordovan::Engine {
namespace {

constexpr std::array Qualities{RenderQuality::Low, RenderQuality::Medium, RenderQuality::High};

// Gives a test a real window, a backend and a scene with one camera at the origin looking along
// +z. A test adds nodes, calls Draw and then reads colours from the last picture. Members go in
// reverse order, so the scene leaves before the backend, and the backend before the window.
class PictureTests : public RealDisplay {
protected:
    void SetUp() override {
        RealDisplay::SetUp();
        // A skip in the base SetUp returns only from that function, so without this check a window
        // would be opened even where the test is skipped.
        if (IsSkipped()) {
            return;
        }
        window.emplace(WindowOptions{.Title = "Test", .Size = Size});
        backend.emplace();
        scene.Root().AddChild("Eye").Add<Camera>();
        // A neutral look, so that unlit colours reach the screen nearly as they were set and can
        // be compared directly.
        settings.Looks[0] = {.Vignette = 0.0f, .Exposure = 0.0f, .Contrast = 1.0f, .Saturation = 1.0f};
    }

    void SetQuality(RenderQuality quality) {
        settings.Quality = quality;
        // The number of the quality is also taken as the number of the smoothing mode, so the
        // order of both enums matters here.
        settings.Smoothing = static_cast<AntiAliasing>(quality);
        settings.HighDynamicRange = quality != RenderQuality::Low;
    }

    // Size scales all three axes alike. The renderer is returned so that a caller can still tint
    // it or turn and stretch its node before drawing. Every node gets the same name, which matters
    // to a search by name when several are shown.
    MeshRenderer& Show(const Vector3& at, Mesh& mesh, Material& material, float size = 1) {
        Node& node = scene.Root().AddChild("Shown");
        node.SetLocalPosition(at);
        node.SetLocalScale(Vector3(size));
        return node.Add<MeshRenderer>(mesh, material);
    }

    void Draw(const DrawList* interface = nullptr) {
        // The renderer lives for one picture only, so whatever is shared between pictures, such as
        // a shadow, has to be kept outside it.
        Renderer renderer(*backend);
        renderer.Draw(scene, settings, window->Width(), window->Height(), interface);
        pixels = backend->ReadPixels();
        // Stands after the pixels are read, so errors from reading count too. A failed ASSERT
        // leaves only Draw, and the calling test goes on.
        ASSERT_EQ(glGetError(), static_cast<GLenum>(GL_NO_ERROR));
    }

    Color ColorAt(const Vector2& pixel) const {
        // Four bytes make a pixel, and row 0 is the lowest on screen. At a width of 640, pixel
        // (20, 12) starts at (12 * 640 + 20) * 4 = 30800. Fractions are dropped and alpha is
        // ignored; the pixel has to lie inside the window.
        const std::size_t first =
            (static_cast<std::size_t>(pixel.y) * window->Width() + static_cast<std::size_t>(pixel.x)) * 4;
        return {pixels[first] / 255.0f, pixels[first + 1] / 255.0f, pixels[first + 2] / 255.0f};
    }
    /// Where the camera sees a point of the world.
    Color ColorAt(const Vector3& point) { return ColorAt(Vector2(*Camera::Main(scene)->WorldToScreen(point))); }

    static void ExpectClose(const Color& seen, const Color& wanted, float tolerance, const std::string& where) {
        EXPECT_NEAR(seen.R, wanted.R, tolerance) << where;
        EXPECT_NEAR(seen.G, wanted.G, tolerance) << where;
        EXPECT_NEAR(seen.B, wanted.B, tolerance) << where;
    }
    // Runs from 0 for black to 3 for white, so above 2 means nearly white and below 0.5 nearly
    // black.
    static float Brightness(const Color& color) { return color.R + color.G + color.B; }

    std::optional<Window> window;
    std::optional<OpenGlBackend> backend;
    Scene scene;
    RenderSettings settings;
    std::vector<std::uint8_t> pixels;
};

TEST_F(PictureTests, ColorsShowWhereTheyBelong) {
    struct Spot {
        Vector3 At;
        Color Tint;
    };
    // One spot to each side, each in its own colour, so a picture that is mirrored, upside down or
    // has its channels swapped fails.
    const Spot spots[] = {{{-2, 0, 10}, Color::Hex(0xB03020)},
                          {{2, 0, 10}, Color::Hex(0x30A040)},
                          {{0, 2, 10}, Color::Hex(0x3050B0)},
                          {{0, -2, 10}, Color::Hex(0x808080)}};
    Material plain("Plain", MaterialRole::Unlit);
    for (const Spot& spot : spots) {
        Show(spot.At, Mesh::Quad(), plain).SetTint(spot.Tint);
    }
    for (const RenderQuality quality : Qualities) {
        SetQuality(quality);
        Draw();
        for (const Spot& spot : spots) {
            ExpectClose(ColorAt(spot.At), spot.Tint, 0.05f, "quality " + std::to_string(static_cast<int>(quality)));
        }
    }
}

TEST_F(PictureTests, ACardThatRefusesSeveralSamplesStillSmoothsEdges) {
    // Epoxy calls OpenGL through function pointers, which lets this one be swapped for a function
    // that does nothing. Storage asked for through it is never made, as if the card had refused.
    const auto takes =
        std::exchange(glRenderbufferStorageMultisample, [](GLenum, GLsizei, GLenum, GLsizei, GLsizei) {});
    Material plain("Plain", MaterialRole::Unlit);
    settings.Background = {0, 0, 0};
    // The tilt makes the edges cross pixels at a slant instead of perhaps falling exactly between
    // two columns, where there would be nothing to smooth.
    Show({0, 0, 10}, Mesh::Quad(), plain, 4).GetNode().SetLocalRotation(Rotation({0, 0, 10}));
    SetQuality(RenderQuality::High);
    Draw();
    // Put back before the checks, since the pointer is global and later tests draw through it as
    // well.
    glRenderbufferStorageMultisample = takes;
    EXPECT_GT(Brightness(ColorAt(Vector3(0, 0, 10))), 2);
    int between = 0;
    for (int x = 200; x < 440; ++x) {
        // Green is enough, as background and quad are both grey tones: black gives 0, white gives
        // 1, and only a partly covered pixel lies between.
        const float seen = ColorAt(Vector2(x, 240)).G;
        between += seen > 0.1f && seen < 0.8f ? 1 : 0;
    }
    // The row need only meet one blended pixel at the left edge and one at the right.
    EXPECT_GE(between, 2);
}

TEST_F(PictureTests, BladesThinnerThanAPixelAreNoBlackDots) {
    MeshData data = MeshData::Quad();
    for (MeshVertex& vertex : data.Vertices) {
        // Colour climbs from about 0.5 to 1 across a blade 0.4 pixels wide, which is 1.25 for each
        // pixel. Read at a pixel centre half a pixel left of the blade, it would run on to 0.5 -
        // 0.625, which is black.
        vertex.Color = vertex.Position.x < 0 ? 0xFF808080 : 0xFFFFFFFF;
    }
    Mesh blade("Blade", std::move(data));
    Material plain("Plain", MaterialRole::Unlit);
    settings.Background = Color::Hex(0x606060);
    Camera& eye = *Camera::Main(scene);
    const auto column = [&](float x) { return eye.WorldToScreen({x, 0, 10})->x; };
    SetQuality(RenderQuality::High);
    Draw();
    // The width in the world of one pixel at depth 10: if one unit covered 40 pixels, this would
    // be 0.025.
    const float pixel = 1 / (column(1) - column(0));
    for (int i = 0; i < 40; ++i) {
        // Steps of 5.1 pixels move each blade a tenth of a pixel further against the pixel grid,
        // so the 40 blades try ten different offsets. The last starts at 39 * 5.1 = 198.9 pixels,
        // within the 210 columns read below.
        Show({5.1f * pixel * static_cast<float>(i), 0, 10}, blade, plain).GetNode().SetLocalScale({0.4f * pixel, 4, 1});
    }
    Draw();
    for (float x = column(0); x < column(0) + 210; ++x) {
        // The background is 0x60, about 0.38, and the blades are lighter, so no correct mixture of
        // them falls below 0.3.
        EXPECT_GT(ColorAt(Vector2(x, 240)).G, 0.3f) << x;
    }
}

TEST_F(PictureTests, BoxShadesTheGroundAndALampLightsIt) {
    // The camera looks straight down from a height of 20.
    Camera::Main(scene)->GetNode().SetLocalPose({0, 20, 0}, Rotation({90, 0, 0}));
    Light& sun = scene.Root().AddChild("Sun").Add<Light>(LightKind::Sun);
    sun.GetNode().SetLocalRotation(Rotation({45, 90, 0}));
    Material earth("Earth", MaterialRole::Lit);
    earth.BaseColor = Color::Hex(0x909090);
    Show({0, 0, 0}, Mesh::Plane(), earth, 4);
    // The box reaches from -1 to 1 in x and up to 2. With the sun at 45 degrees its shadow runs 2
    // further, to x = 3, so x = 2 is shaded and x = -2 is open.
    Show({0, 1, 0}, Mesh::Cube(), earth, 2);
    Node& lamp = scene.Root().AddChild("Lamp");
    lamp.SetLocalPosition({-5, 2, 0});
    Light& light = lamp.Add<Light>(LightKind::Point);
    light.Tint = Color::Hex(0xFF4020);
    for (const RenderQuality quality : Qualities) {
        SetQuality(quality);
        // The lamp is dark at first, so shade, open and before show the sun and the surrounding
        // light alone. It has to go out again for each quality.
        light.Intensity = 0;
        Draw();
        // The sun goes toward +x.
        const Color shade = ColorAt(Vector3(2, 0, 0));
        const Color open = ColorAt(Vector3(-2, 0, 0));
        EXPECT_LT(Brightness(shade), Brightness(open) * 0.8f);
        // Shade isn't black: light from around must still reach it.
        EXPECT_GT(Brightness(shade), Brightness(open) * 0.2f);
        const Color before = ColorAt(Vector3(-5, 0, 0));
        light.Intensity = 8;
        Draw();
        EXPECT_GT(ColorAt(Vector3(-5, 0, 0)).R, before.R + 0.05f);
        // This spot is about 12.8 from the lamp, the root of 12² + 2² + 4², and off the box's
        // shadow. It is compared with open ground seen while the lamp was out.
        ExpectClose(ColorAt(Vector3(7, 0, 4)), open, 0.1f, "out of the lamp's reach");
    }
}

TEST_F(PictureTests, ShroudHidesGroundAndWhatStandsThereButNoMarker) {
    Camera::Main(scene)->GetNode().SetLocalPose({5, 20, 5}, Rotation({90, 0, 0}));
    // The left half is dark.
    Texture cover("Cover", {.Width = 2, .Height = 1, .Format = TextureFormat::R8, .Srgb = false});
    // 255 is fully covered and 0 is clear. The two texels are spread over 10 by 10 units, so x = 1
    // lies in the dark and x = 9 in the open.
    cover.Upload(std::array<std::uint8_t, 2>{255, 0});
    settings.Shroud = {cover, {10, 10}};
    Material plain("Plain", MaterialRole::Unlit);
    Material marker("Marker", MaterialRole::Unlit);
    marker.SetBlend(BlendMode::Alpha);
    // The marker differs from the hidden cube in both blend and queue; the test doesn't tell which
    // of the two keeps it visible.
    marker.Queue = 3010;
    Show({5, 0, 5}, Mesh::Plane(), plain);
    Show({1, 4, 8}, Mesh::Cube(), plain);
    Show({1, 4, 2}, Mesh::Cube(), marker);
    for (const RenderQuality quality : Qualities) {
        SetQuality(quality);
        Draw();
        EXPECT_LT(Brightness(ColorAt(Vector3(1, 0, 5))), 0.4f);
        EXPECT_GT(Brightness(ColorAt(Vector3(9, 0, 5))), 2);
        EXPECT_LT(Brightness(ColorAt(Vector3(1, 4.5f, 8))), 0.4f);
        EXPECT_GT(Brightness(ColorAt(Vector3(1, 4.5f, 2))), 2);
        settings.Shroud.Paleness = 1;
        Draw();
        EXPECT_GT(Brightness(ColorAt(Vector3(1, 0, 5))), 1) << "from within, there is land";
        // Back to dark, or the next quality would fail its first check.
        settings.Shroud.Paleness = 0;
    }
}

TEST_F(PictureTests, AllStandsOnGroundThatSwells) {
    Camera::Main(scene)->GetNode().SetLocalPosition({4, 0, -20});
    // A plain on the left, a hill on the right.
    Texture relief("Relief", {.Width = 2, .Height = 1, .Format = TextureFormat::R8, .Srgb = false});
    // 128 stands for level ground and 255 for the full Height, so x = 0 gives 0, x = 8 gives 3,
    // and x = 4, halfway, gives 1.5.
    relief.Upload(std::array<std::uint8_t, 2>{128, 255});
    settings.Swell = {.Relief = relief, .Size = {8, 8}, .Height = 3};
    settings.Background = {0, 0, 0};
    Material plain("Plain", MaterialRole::Unlit);
    for (const float x : {0.0f, 4.0f, 8.0f}) {
        // The node is placed at y = 0, and drawing has to lift it by the land's height. Cubes from
        // earlier rounds stay, 4 apart and 1 wide, so they don't cover the spots read here.
        Show({x, 0, 0}, Mesh::Cube(), plain);
        Draw();
        const float height = settings.Swell.HeightAt(x, 0);
        EXPECT_NEAR(height, x == 0 ? 0 : x == 4 ? 1.5f : 3, 0.02f);
        EXPECT_GT(Brightness(ColorAt(Vector3(x, height, 0))), 2);
        // The cube ends 0.5 below its centre, so 1.2 below has to show the black background.
        EXPECT_LT(Brightness(ColorAt(Vector3(x, height - 1.2f, 0))), 0.5f);
    }
}

TEST_F(PictureTests, MarksStayOnTheirWingOnASlope) {
    Camera::Main(scene)->GetNode().SetLocalPose({4, 12, 0}, Rotation({90, 0, 0}));
    // From one end of the wing to the other, the land rises by no more than three of its steps.
    Texture relief("Relief", {.Width = 2, .Height = 1, .Format = TextureFormat::R8, .Srgb = false});
    relief.Upload(std::array<std::uint8_t, 2>{128, 131});
    settings.Swell = {.Relief = relief, .Size = {8, 8}, .Height = 5};
    Material dark("Wing", MaterialRole::Unlit);
    dark.BaseColor = {0, 0, 0};
    Material bright("Mark", MaterialRole::Unlit);
    Show({4, 0, 0}, Mesh::Cube(), dark).GetNode().SetLocalScale({8, 1, 2});
    for (float x = 0.5f; x < 8; x += 0.5f) {
        // A mark's top lies only 0.005 above the wing's, while one step of the relief is 5 / 127,
        // about 0.04. If wing and mark differed by a single step at the same place, the mark could
        // sink out of sight.
        Show({x, 0, 0}, Mesh::Cube(), bright).GetNode().SetLocalScale({0.3f, 1.01f, 0.3f});
    }
    Draw();
    for (float x = 0.5f; x < 8; x += 0.5f) {
        EXPECT_GT(Brightness(ColorAt(Vector3(x, 0.5f, 0))), 2) << x;
    }
}

TEST_F(PictureTests, WhatTheEyeCarriesRisesWithIt) {
    // On a steep slope, the land before the eye has risen by more.
    Texture relief("Relief", {.Width = 2, .Height = 1, .Format = TextureFormat::R8, .Srgb = false});
    relief.Upload(std::array<std::uint8_t, 2>{128, 255});
    settings.Swell = {.Relief = relief, .Size = {8, 8}, .Height = 3};
    settings.Background = {0, 0, 0};
    const float risen = settings.Swell.HeightAt(3, 0);
    // The eye stands at x = 3 on its own ground and looks toward +x, where the land is higher.
    Camera::Main(scene)->GetNode().SetLocalPose({3, risen, 0}, Rotation({0, 90, 0}));
    Material carried("Carried", MaterialRole::Unlit);
    carried.IsCarried = true;
    Show({5, 0, 0}, Mesh::Cube(), carried, 0.4f);
    Draw();
    // The cube's node is at y = 0, yet it has to appear at the height of the ground under the eye,
    // not of the ground at x = 5. Its top is 0.2 above that, so 0.5 above has to be black.
    EXPECT_GT(Brightness(ColorAt(Vector3(5, risen, 0))), 2);
    EXPECT_LT(Brightness(ColorAt(Vector3(5, risen + 0.5f, 0))), 0.5f);
}

TEST_F(PictureTests, WhatFallsRightBeforeTheEyeDoesNotCoverThePicture) {
    settings.Background = {0, 0, 0};
    Camera::Main(scene)->GetNode().SetLocalPosition({0, 20, 0});
    Material drop("Drop", MaterialRole::Unlit);
    drop.SetBlend(BlendMode::Alpha);
    const auto show = [&](float away, bool fades) {
        drop.FadesNear = fades;
        // The size grows with the distance, 0.4 at 2 and 4 at 20, so the cube looks about equally
        // large each time and only fading can make the difference.
        Node& node = Show({0, 20, away}, Mesh::Cube(), drop, 0.2f * away).GetNode();
        Draw();
        // Removed so that the next call sees its own cube alone. The pixels were already read in
        // Draw.
        node.Destroy();
        return Brightness(ColorAt(Vector3(0, 20, away)));
    };
    EXPECT_GT(show(2, false), 2);
    EXPECT_LT(show(2, true), 0.1f);
    EXPECT_GT(show(20, true), 2);
}

TEST_F(PictureTests, PicturesShareAShadowInItsPlaceUntilWhatCastsItMoves) {
    Node& eye = Camera::Main(scene)->GetNode();
    eye.SetLocalPose({0, 20, 0}, Rotation({90, 0, 0}));
    scene.Root().AddChild("Sun").Add<Light>(LightKind::Sun).GetNode().SetLocalRotation(Rotation({45, 90, 0}));
    Material earth("Earth", MaterialRole::Lit);
    earth.BaseColor = Color::Hex(0x909090);
    Show({0, 0, 0}, Mesh::Plane(), earth, 4);
    Node& box = Show({0, 1, 0}, Mesh::Cube(), earth, 2).GetNode();
    // A shadow may serve two pictures. The first Draw below makes it, the second reuses it, and
    // the third makes a new one.
    settings.PicturesPerShadow = 2;
    const auto isShaded = [&](float x) {
        // The ground at z = 5 lies beside the box's shadow and serves as the measure for open
        // ground.
        return Brightness(ColorAt(Vector3(x, 0, 0))) < 0.8f * Brightness(ColorAt(Vector3(0, 0, 5)));
    };
    Draw();
    EXPECT_TRUE(isShaded(2));
    // Shrinking the box doesn't count as moving it, so the old shadow stays for one more picture.
    // The eye moves as well, which shows that the shadow keeps its place on the ground and not on
    // the screen.
    box.SetLocalScale(Vector3(0.1f));
    eye.SetLocalPosition({0.7f, 20, 0});
    Draw();
    EXPECT_TRUE(isShaded(2)) << "as it was, and where it was";
    Draw();
    EXPECT_FALSE(isShaded(2));
    box.SetLocalScale(Vector3(2));
    // The next picture would be the second for the current shadow, but a moved box has to renew it
    // at once. The box now ends at x = -4 and its shadow at -2, so -3 is shaded.
    box.SetLocalPosition({-5, 1, 0});
    Draw();
    EXPECT_TRUE(isShaded(-3)) << "at once";
}

TEST_F(PictureTests, EveryKindOfMaterialDraws) {
    scene.Root().AddChild("Sun").Add<Light>(LightKind::Sun).GetNode().SetLocalRotation(Rotation({30, 0, 0}));
    Node& lamp = scene.Root().AddChild("Lamp");
    lamp.SetLocalPosition({0, 0, 5});
    lamp.Add<Light>(LightKind::Spot);
    Texture white("White", {.Width = 1, .Height = 1});
    white.Upload(std::array<std::uint8_t, 4>{255, 255, 255, 255});
    settings.Background = {0, 0, 0};
    // Fog is switched on but begins at 1000, far behind the samples at 10, so it can't darken
    // them.
    settings.Fog = {.Enabled = true, .Start = 1000, .End = 2000, .Tint = {0, 0, 0}};
    std::vector<std::unique_ptr<Material>> materials;
    std::vector<Vector3> places;
    for (int role = 0; role < 7; ++role) {
        for (int blend = 0; blend < 4; ++blend) {
            // A chessboard pattern: each role and each blend appears both with maps and without,
            // in 28 samples instead of 56.
            const bool pictured = (role + blend) % 2 == 0;
            Surface surface(static_cast<MaterialRole>(role));
            surface.SetBlend(static_cast<BlendMode>(blend));
            if (pictured) {
                surface.BaseMap = white;
                surface.DetailMap = white;
                surface.AlphaCutoff = 0.5f;
            }
            // Held by pointer, so a material keeps its address while the vector grows; the
            // renderers were given references to it.
            materials.push_back(std::make_unique<Material>("Sample", surface));
            places.push_back({static_cast<float>(blend) - 1.5f, static_cast<float>(role) - 3, 10});
            Show(places.back(), Mesh::Quad(), *materials.back(), 0.9f);
        }
    }
    for (const RenderQuality quality : {RenderQuality::Low, RenderQuality::Medium}) {
        SetQuality(quality);
        Draw();
        for (std::size_t i = 0; i < places.size(); ++i) {
            // Blend runs fastest, so sample 9 is role 2, blend 1. The bound is low because it only
            // asks that something stands out from the black background.
            EXPECT_GT(Brightness(ColorAt(places[i])), 0.15f)
                << "role " << i / 4 << ", blend " << i % 4 << ", quality " << static_cast<int>(quality);
        }
    }
}

TEST_F(PictureTests, GroundShowsTheSoilThatLiesThere) {
    scene.Root().AddChild("Sun").Add<Light>(LightKind::Sun).GetNode().SetLocalRotation(Rotation({90, 0, 0}));
    Camera::Main(scene)->GetNode().SetLocalPose({0, 20, 0}, Rotation({90, 0, 0}));
    // Meadow on the left, a road on the right.
    Texture cover("Cover", {.Width = 2, .Height = 1, .Srgb = false});
    // Red in the cover chooses between the first two soils: 0 shows the first, green here, and 255
    // the second, red here.
    cover.Upload(std::array<std::uint8_t, 8>{0, 0, 0, 128, 255, 0, 0, 128});
    Texture even("Even", {.Width = 1, .Height = 1, .Srgb = false, .Repeat = true});
    even.Upload(std::array<std::uint8_t, 4>{128, 128, 128, 128});
    Surface surface(MaterialRole::Ground);
    surface.BaseMap = cover;
    surface.DetailMap = even;
    surface.Soils = {Soil{even, {0, 1, 0}, {0, 1, 0}}, Soil{even, {1, 0, 0}, {1, 0, 0}}, Soil{even, {}, {}}};
    Material ground("Ground", surface);
    Show(Vector3(0), Mesh::Plane(), ground);
    for (const RenderQuality quality : Qualities) {
        SetQuality(quality);
        Draw();
        const Color meadow = ColorAt(Vector3(-4, 0, 0));
        const Color road = ColorAt(Vector3(4, 0, 0));
        // Comparing two channels of one spot keeps the check independent of how brightly the sun
        // lights it.
        EXPECT_GT(meadow.G, meadow.R + 0.3f);
        EXPECT_GT(road.R, road.G + 0.3f);
    }
}

TEST_F(PictureTests, LandHidesWhatIsBehindIt) {
    Texture even("Even", {.Width = 1, .Height = 1, .Srgb = false, .Repeat = true});
    even.Upload(std::array<std::uint8_t, 4>{0, 0, 0, 128});
    Surface surface(MaterialRole::Ground);
    surface.BaseMap = even;
    surface.DetailMap = even;
    surface.Soils.fill({even, {0, 1, 0}, {0, 1, 0}});
    Material grass("Grass", surface);
    Material plain("Plain", MaterialRole::Unlit);
    Show({0, 0, 10}, Mesh::Cube(), grass, 4);
    Show({0, 0, 20}, Mesh::Quad(), plain, 16).SetTint(Color::Hex(0xB03020));
    Show({0, 0, 6}, Mesh::Quad(), plain).SetTint(Color::Hex(0x3050B0));
    for (const RenderQuality quality : Qualities) {
        SetQuality(quality);
        Draw();
        // The cube's front is at z = 8 and reaches to x = 2. The small quad before it, 0.5 to each
        // side at z = 6, hides only 0.5 * 8 / 6 = 0.67 there, so x = 1.2 shows grass.
        const Color hill = ColorAt(Vector3(1.2f, 0, 8));
        EXPECT_GT(hill.G, std::max(hill.R, hill.B) + 0.3f);
        // Seen from the eye, the cube's front edge covers the wall up to 2 * 20 / 8 = 5, and the
        // wall ends at 8, so x = 7 is free.
        ExpectClose(ColorAt(Vector3(7, 0, 20)), Color::Hex(0xB03020), 0.05f, "beside it");
        ExpectClose(ColorAt(Vector3(0, 0, 6)), Color::Hex(0x3050B0), 0.05f, "before it");
    }
}

TEST_F(PictureTests, OnLowQualityNothingIsDrawnBelowAPanelThatHidesIt) {
    Material plain("Plain", MaterialRole::Unlit);
    Show({0, 0, 10}, Mesh::Quad(), plain, 40);
    const auto drawBelow = [&](std::uint32_t color) {
        DrawList list;
        for (const Vector2& corner : {Vector2(100, 100), {100, 300}, {400, 300}, {400, 100}}) {
            list.Vertices.push_back({corner, Vector2(0), color});
        }
        list.Indices = {0, 1, 2, 0, 2, 3};
        // The clip ends at x = 300 although the panel reaches 400, so the world has to remain
        // visible from there on.
        list.Commands = {{{}, {100, 100, 200, 200}, 0, 6}};
        // A new revision for each colour marks the second list as different from the first.
        list.Revision = color;
        SetQuality(RenderQuality::Low);
        Draw(&list);
        return ColorAt(Vector2(200, 200)).R;
    };
    // 0xF0 is an alpha of about 0.94, so the white quad would still shine through with about 0.06
    // if it were drawn. Less than 0.03 means it was left out.
    EXPECT_LT(drawBelow(0xF0000000), 0.03f);
    // This and the next check read the picture with the dark panel, so they have to come before
    // the second drawBelow.
    EXPECT_GT(ColorAt(Vector2(200, 310)).R, 0.9f) << "beside it";
    EXPECT_GT(ColorAt(Vector2(350, 200)).R, 0.9f) << "beyond its clip";
    EXPECT_GT(drawBelow(0x80000000), 0.4f) << "through glass";
}

TEST_F(PictureTests, InterfaceLiesOverTheWorldPixelByPixel) {
    Texture picture("Rows", {.Width = 1, .Height = 2, .Filter = TextureFilter::Point});
    picture.Upload(std::array<std::uint8_t, 8>{200, 90, 30, 255, 20, 60, 180, 255});
    Texture glyph("Glyph", {.Width = 1, .Height = 1, .Format = TextureFormat::R8, .Srgb = false});
    glyph.Upload(std::array<std::uint8_t, 1>{255});
    DrawList list;
    const auto add = [&](const Rectangle& area, Handle<Texture> from, std::uint32_t color, const Rectangle& clip) {
        const auto first = static_cast<std::uint32_t>(list.Vertices.size());
        // Each corner serves both as a place within the area and as the texture coordinate, so the
        // first uploaded row ends up at the bottom.
        for (const Vector2& corner : {Vector2(0, 0), {0, 1}, {1, 1}, {1, 0}}) {
            list.Vertices.push_back(
                {Vector2(area.X, area.Y) + corner * Vector2(area.Width, area.Height), corner, color});
        }
        // Has to come before the indices are added, as the present size of the list is where this
        // command starts.
        list.Commands.push_back({from, clip, static_cast<std::uint32_t>(list.Indices.size()), 6});
        for (const std::uint32_t corner : {0u, 1u, 2u, 0u, 2u, 3u}) {
            list.Indices.push_back(first + corner);
        }
    };
    const Rectangle all{0, 0, 640, 480};
    add({10, 10, 20, 20}, picture, 0xFFFFFFFF, all);
    add({50, 10, 20, 20}, glyph, 0xFF2040C0, all);
    // Without a texture the colour fills the area by itself. The clip keeps only the left 10 of
    // its 20 pixels.
    add({90, 10, 20, 20}, {}, 0xFF40C020, {90, 10, 10, 20});
    list.Revision = 1;
    for (const RenderQuality quality : Qualities) {
        SetQuality(quality);
        Draw(&list);
        ExpectClose(ColorAt(Vector2(20, 12)), Color::Hex(0xC85A1E), 0.01f, "lower row");
        ExpectClose(ColorAt(Vector2(20, 27)), Color::Hex(0x143CB4), 0.01f, "upper row");
        ExpectClose(ColorAt(Vector2(60, 20)), Color::Hex(0xC04020), 0.01f, "glyph");
        ExpectClose(ColorAt(Vector2(95, 20)), Color::Hex(0x20C040), 0.01f, "within the clip");
        // The quad's own red is 0x20, about 0.13, so more than 0.3 has to come from the world
        // behind.
        EXPECT_GT(ColorAt(Vector2(105, 20)).R, 0.3f) << "beyond the clip";
    }
}

TEST_F(PictureTests, ChangedThingsAreTakenOverAndLostOnesLeave) {
    Material plain("Plain", MaterialRole::Unlit);
    Texture paint("Paint", {.Width = 2, .Height = 1, .Filter = TextureFilter::Point});
    plain.BaseMap = paint;
    auto shape = std::make_unique<Mesh>("Shape", MeshData::Quad());
    MeshRenderer& shown = Show({0, 0, 10}, *shape, plain, 4);
    paint.Upload(std::array<std::uint8_t, 8>{180, 40, 40, 255, 180, 40, 40, 255});
    Draw();
    ExpectClose(ColorAt(Vector3(1, 0, 10)), Color::Hex(0xB42828), 0.05f, "first");
    // Replaces one texel at x = 1, y = 0; the other must keep its colour.
    paint.Upload(1, 0, 1, 1, std::array<std::uint8_t, 4>{40, 40, 180, 255});
    Draw();
    ExpectClose(ColorAt(Vector3(1, 0, 10)), Color::Hex(0x2828B4), 0.05f, "right half painted over");
    ExpectClose(ColorAt(Vector3(-1, 0, 10)), Color::Hex(0xB42828), 0.05f, "left half as it was");
    const Color behind = settings.Background;
    // The mesh goes while a renderer in the scene still refers to it. The next picture has to
    // leave it out and show the background.
    shape.reset();
    Draw();
    EXPECT_GT(ColorAt(Vector3(1, 0, 10)).G, behind.G * 0.7f);
    // A new mesh may lie where the old one did.
    Mesh next("Next", MeshData::Quad());
    // Buffers kept for the lost mesh mustn't be taken for the new one, even at the same address.
    shown.Shape = next;
    Draw();
    ExpectClose(ColorAt(Vector3(-1, 0, 10)), Color::Hex(0xB42828), 0.05f, "new mesh");
}

TEST_F(PictureTests, WhereThereIsOnlyOpenGlEsAllStandsInItsPlace) {
    // The backend has to go before the window whose context it draws with.
    backend.reset();
    window.reset();
    // Set before the window is made, so its first request for a context fails and it has to settle
    // for OpenGL ES.
    refusesNextContext = true;
    window.emplace(WindowOptions{.Title = "Test", .Size = Size});
    backend.emplace();
    EXPECT_FALSE(epoxy_is_desktop_gl());

    // So far out, a bone needs more digits than such machines read unless they are told to.
    constexpr Vector3 Place(600.3f, 0, 10);
    Camera::Main(scene)->GetNode().SetLocalPosition({Place.x, 0, 0});
    MeshData data = MeshData::Quad();
    for (MeshVertex& vertex : data.Vertices) {
        vertex.Bone = 1;
    }
    Mesh shape("Shape", std::move(data));
    Material plain("Plain", MaterialRole::Unlit);
    MeshRenderer& shown = Show(Place, shape, plain);
    // Static, so the matrix outlives the scene, which is destroyed only after the test body ends.
    static const Matrix4 fromRest(1);
    shown.AddBone(shown.GetNode(), fromRest);
    settings.Background = {0, 0, 0};
    for (const RenderQuality quality : Qualities) {
        SetQuality(quality);
        Draw();
        // The quad ends 0.5 to each side, so a shift of little more than 0.1 fails. Half-precision
        // numbers between 512 and 1024 are 0.5 apart: 600.3 would become 600.5, and the right edge
        // would cover the spot at 0.6.
        for (const float side : {-1, 1}) {
            EXPECT_GT(Brightness(ColorAt(Place + Vector3(0.4f * side, 0, 0))), 2);
            EXPECT_LT(Brightness(ColorAt(Place + Vector3(0.6f * side, 0, 0))), 0.5f);
        }
    }
}

TEST_F(PictureTests, ASceneIsDrawnIntoATexture) {
    Material plain("Plain", MaterialRole::Unlit);
    Show({0, 0, 10}, Mesh::Quad(), plain, 4).SetTint(Color::Hex(0xB03020));
    Texture picture("Picture", {.Width = 64, .Height = 64, .Srgb = false, .Mipmaps = true});
    Renderer(*backend).DrawInto(picture, scene, settings);
    // With the quad gone from the scene, its red can reach the window only through the texture.
    scene.Root().FindChild("Shown")->Destroy();

    settings.Background = Color::Hex(0x2040C0);
    SetQuality(RenderQuality::Low);
    UserInterface ui;
    const Vector2 size(window->Width(), window->Height());
    ui.Update({}, size, 0);
    ui.AddCanvas("Canvas", 0).Add<Image>("Picture", Placement::Fill(), Sprite{picture});
    Draw(&ui.Draw());
    ExpectClose(ColorAt(size * 0.5f), Color::Hex(0xB03020), 0.03f, "what it shows");
    // The picture fills the window, but in the corners nothing stood before the camera, so the
    // window's present blue background has to show there, alike on both sides.
    ExpectClose(ColorAt(size * 0.05f), ColorAt(size * Vector2(0.95f, 0.05f)), 0.03f, "nothing around it");
    EXPECT_GT(ColorAt(size * 0.05f).B, 0.5f);
}

}  // namespace
}  // namespace Ordovan::Engine
