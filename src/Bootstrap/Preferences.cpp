#include "Bootstrap/Preferences.h"

#include <cmath>
#include <utility>

#include "Base/Log.h"
#include "UI/Language/Language.h"

namespace Ordovan::Bootstrap {

using Match::LocalSettings;

namespace {

constexpr double RestSeconds = 0.75;

constexpr std::string_view FullscreenKey = "ov.fullscreen";

/// Nothing could be read in a smaller window.
constexpr int Smallest = 240;

/// A window and a full screen have each their own size.
struct SizeKeys {
    std::string_view Width;
    std::string_view Height;

    Engine::WindowSize Read(const Engine::StoredSettings& stored, const Engine::WindowSize& otherwise) const {
        const Engine::WindowSize size{stored.GetInt(Width, 0), stored.GetInt(Height, 0)};
        return size.Width >= Smallest && size.Height >= Smallest ? size : otherwise;
    }
};
constexpr SizeKeys WindowKeys{"ov.windowWidth", "ov.windowHeight"};
constexpr SizeKeys ScreenKeys{"ov.screenWidth", "ov.screenHeight"};

struct VolumeSetting {
    AudioGroup Group;
    int LocalSettings::*Level;
    /// None for the whole, which can't be muted.
    std::string_view MutedKey;
};
constexpr VolumeSetting Volumes[] = {{AudioGroup::Master, &LocalSettings::MasterVolume, {}},
                                     {AudioGroup::Music, &LocalSettings::MusicVolume, "ov.mutedMusic"},
                                     {AudioGroup::Voice, &LocalSettings::VoiceVolume, "ov.mutedVoice"},
                                     {AudioGroup::Sfx, &LocalSettings::SfxVolume, "ov.mutedSfx"},
                                     {AudioGroup::Ambient, &LocalSettings::AmbientVolume, "ov.mutedAmbient"}};

/// Of earlier versions, where it could be.
constexpr std::string_view FormerMutedKey = "ov.muted";

}  // namespace

Engine::WindowOptions Preferences::WindowFrom(const Engine::StoredSettings& stored) {
    Engine::WindowOptions options{.Title = "Ordovan", .Fullscreen = stored.GetInt(FullscreenKey, 0) != 0};
    options.Size = WindowKeys.Read(stored, options.Size);
    return options;
}

Preferences::Preferences(const Stage& stage, Presentation::AudioManager& audio, Platform::LocalStore& store)
    : stage_(stage), audio_(audio), store_(store) {
    const LocalSettings& settings = store.Progress().Settings;
    UI::SetLanguage(settings.Locale == "ro" ? UiLocale::Ro : UiLocale::En);
    for (const auto& [group, level, mutedKey] : Volumes) {
        audio_.Volumes.SetLevel(group, static_cast<float>(settings.*level) / LocalSettings::FullVolume);
        audio_.Volumes.SetMuted(group, !mutedKey.empty() && stage.Graphics.Stored.GetInt(mutedKey, 0) != 0);
    }
    if (stage.Graphics.Stored.GetInt(FormerMutedKey, 0) != 0) {
        audio_.Volumes.SetLevel(AudioGroup::Master, 0);
        stage.Graphics.Stored.SetInt(FormerMutedKey, 0);
    }
    if (stage.Window && stage.Window->IsFullscreen()) {
        stage.Window->SetResolution(
            ScreenKeys.Read(stage.Graphics.Stored, {stage.Window->Width(), stage.Window->Height()}));
    }
    if (stage.Window) {
        // It may be the last that the game hears.
        pausing_ = stage.Window->PauseChanged.Subscribe([this](bool paused) {
            if (paused && (writeAt_ || stage_.Graphics.Stored.HasChanges())) {
                Flush();
            }
        });
    }
}

void Preferences::Note(double now) {
    writeAt_ = now + RestSeconds;
}

void Preferences::Update(double now) {
    if (writeAt_ && now >= *writeAt_) {
        Flush();
    }
    const bool isKept = store_.IsSaved() && !stage_.Graphics.Stored.HasChanges();
    if (!isKept && !writeAt_ && now >= retryAt_) {
        retryAt_ = now + RestSeconds;
        Flush();
    }
}

void Preferences::Flush() {
    writeAt_.reset();
    LocalSettings settings{.Locale = UI::CurrentLanguage() == UiLocale::Ro ? "ro" : "en"};
    for (const auto& [group, level, mutedKey] : Volumes) {
        settings.*level = LocalSettings::VolumeFromUnit(audio_.Volumes.Level(group));
        if (!mutedKey.empty()) {
            stage_.Graphics.Stored.SetInt(mutedKey, audio_.Volumes.IsMuted(group));
        }
    }
    store_.Keep(settings);
    store_.Flush();
    try {
        if (const Engine::Window* window = stage_.OwnWindow()) {
            KeepWindow(*window);
        }
        stage_.Graphics.Stored.Flush();
        areKept_ = true;
    } catch (const std::exception& error) {
        if (std::exchange(areKept_, false)) {
            Log::Warning("OV Settings", error.what());
        }
    }
}

void Preferences::KeepWindow(const Engine::Window& window) {
    Engine::StoredSettings& stored = stage_.Graphics.Stored;
    const bool isFullscreen = window.IsFullscreen();
    const SizeKeys& keys = isFullscreen ? ScreenKeys : WindowKeys;
    // Windows are opened in steps of the pointer.
    const float scale = isFullscreen ? 1 : window.PixelScale();
    // The next desktop may have another size.
    const auto [width, height] =
        window.HasDesktopSize() ? Engine::WindowSize{} : Engine::WindowSize{window.Width(), window.Height()};
    stored.SetInt(FullscreenKey, isFullscreen);
    stored.SetInt(keys.Width, static_cast<int>(std::lround(static_cast<float>(width) / scale)));
    stored.SetInt(keys.Height, static_cast<int>(std::lround(static_cast<float>(height) / scale)));
}

}  // namespace Ordovan::Bootstrap
