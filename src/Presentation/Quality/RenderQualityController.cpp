#include "Presentation/Quality/RenderQualityController.h"

#include <cmath>
#include <utility>

#include "Base/Enums.h"
#include "Base/Log.h"
#include "Engine/Scene/Scene.h"

namespace Ordovan::Presentation {

using namespace Engine;

namespace {

constexpr const char* TierKey = "ov.graphicsTier";
/// Above what scenes and biomes set.
constexpr int LowLookPriority = 20;
constexpr int MobileFrameRate = 60;
constexpr int LowHandheldFrameRate = 30;

// To the far corners of the picture from any height, and well ahead of whoever stands on the ground.
constexpr float NearestShadows = 100;
constexpr float ShadowsPerHeight = 2.2f;
constexpr float UsualHeight = 100;
/// Smaller changes would only make the edges of shadows crawl.
constexpr float ShadowStep = 10;

/// What a weak machine draws of the world at most; its screen may have more.
constexpr float FewPixels = 1280 * 800;

constexpr EnumTable<GraphicsQuality, const char*> RequestNames{{"Auto", "Low", "Medium", "High"}};
constexpr EnumTable<RenderQuality, const char*> QualityNames{{"Low", "Medium", "High"}};

float ShadowDistance(Scene& scene) {
    const Camera* camera = Camera::Main(scene);
    const float height = camera ? std::max(camera->GetNode().Position().y, 0.0f) : UsualHeight;
    return NearestShadows + ShadowsPerHeight * height;
}

}  // namespace

RenderQualityController::RenderQualityController(Node& node, const GraphicsSetup& setup)
    : Component(node),
      setup_(setup),
      leaving_{GetScene().FocusChanged.Subscribe([this](bool focused) { isFocused_ = focused; }),
               GetScene().PauseChanged.Subscribe([this](bool paused) { isPaused_ = paused; })} {
    SetTier(static_cast<GraphicsQuality>(setup.Stored.GetInt(TierKey, 0)), false);
}

RenderQuality RenderQualityController::Resolve(GraphicsQuality requested) const {
    if (requested != GraphicsQuality::Auto) {
        return static_cast<RenderQuality>(static_cast<int>(requested) - 1);
    }
    if (setup_.IsWeak()) {
        return RenderQuality::Low;
    }
    return setup_.Platform == PlatformKind::Browser ? RenderQuality::Medium : RenderQuality::High;
}

void RenderQualityController::SetTier(GraphicsQuality requested, bool persist) {
    requested_ = IsDefined(requested) ? requested : GraphicsQuality::Auto;
    if (persist) {
        Store();
    }
    Use(Resolve(requested_));
}

void RenderQualityController::Use(RenderQuality tier) {
    effective_ = tier;
    pace_ = {};
    GetScene().Shared<GraphicsTier>().Effective = effective_;
    ApplyToRenderer();
    Log::Information("OV Render", std::string("Graphics tier requested=") + RequestNames[requested_] + " effective=" +
                                      QualityNames[effective_] + " quality=" + QualityNames[setup_.Settings.Quality]);
    TierChanged.Raise(effective_);
}

void RenderQualityController::ApplyToRenderer() {
    RenderSettings& settings = setup_.Settings;
    const bool isLow = effective_ == RenderQuality::Low;
    settings.Quality = effective_;
    settings.HighDynamicRange = !isLow;
    settings.PicturesPerShadow = setup_.DrawsInSoftware ? 2 : 1;
    settings.Smoothing = AntiAliasing::Fast;
    if (effective_ == RenderQuality::High && setup_.Platform != PlatformKind::Browser) {
        settings.Smoothing = AntiAliasing::Fine;
    }
    settings.Looks.erase(LowLookPriority);
    if (isLow) {
        settings.Looks[LowLookPriority] = {.Bloom = 0.0f, .Vignette = 0.0f};
    }
    setup_.FrameLimit = isLow && setup_.IsHandheld                ? LowHandheldFrameRate
                        : setup_.Platform == PlatformKind::Mobile ? MobileFrameRate
                                                                  : 0;
    settings.ShadowDistance = ShadowDistance(GetScene());
}

void RenderQualityController::Store() {
    try {
        setup_.Stored.SetInt(TierKey, static_cast<int>(requested_));
        setup_.Stored.Flush();
    } catch (const std::exception& error) {
        Log::Warning("OV Render", std::string("Could not persist graphics tier: ") + error.what());
    }
}

void RenderQualityController::WatchPace(double frame) {
    // Screens may have 24 Hz, and are never quite punctual.
    constexpr int FewestFrames = 22;
    constexpr int Patience = 4;
    // Longer ones are halts. A screen that is off, or a window that nobody sees, takes one a second.
    constexpr double LongestFrame = 0.9;
    if (frame > LongestFrame) {
        return;
    }
    ++pace_.Frames;
    pace_.Seconds += frame;
    if (pace_.Seconds < 1) {
        return;
    }
    const bool isSlow = pace_.Frames < FewestFrames * pace_.Seconds;
    pace_ = {.SlowSeconds = isSlow ? pace_.SlowSeconds + 1 : 0};
    if (pace_.SlowSeconds == Patience) {
        Use(static_cast<RenderQuality>(static_cast<int>(effective_) - 1));
    }
}

void RenderQualityController::LateUpdate() {
    const Camera* camera = Camera::Main(GetScene());
    if (std::exchange(watched_, camera) != camera) {
        // The first frames of another world wait for its shaders.
        constexpr int Allowance = 4;
        pace_ = {.SlowSeconds = -Allowance};
    }
    if (camera && isFocused_ && !isPaused_ && requested_ == GraphicsQuality::Auto && effective_ != RenderQuality::Low) {
        WatchPace(GetScene().Time().UnscaledDelta);
    }
    const float pixels = camera ? camera->ScreenSize.x * camera->ScreenSize.y : 0;
    setup_.Settings.Scale =
        setup_.IsWeak() && effective_ == RenderQuality::Low && pixels > FewPixels ? std::sqrt(FewPixels / pixels) : 1;
    const float wanted = ShadowDistance(GetScene());
    if (std::abs(wanted - setup_.Settings.ShadowDistance) >= ShadowStep) {
        setup_.Settings.ShadowDistance = wanted;
    }
}

}  // namespace Ordovan::Presentation
