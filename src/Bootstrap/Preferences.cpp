#include "Bootstrap/Preferences.h"

#include <utility>

#include "Base/Log.h"
#include "UI/Language/Language.h"

namespace Ordovan::Bootstrap {

using Core::LocalSettings;

namespace {

constexpr double RestSeconds = 0.75;

constexpr std::pair<AudioGroup, int LocalSettings::*> Volumes[] = {
    {AudioGroup::Master, &LocalSettings::MasterVolume},
    {AudioGroup::Music, &LocalSettings::MusicVolume},
    {AudioGroup::Voice, &LocalSettings::VoiceVolume},
    {AudioGroup::Sfx, &LocalSettings::SfxVolume},
    {AudioGroup::Ambient, &LocalSettings::AmbientVolume}};

}  // namespace

Preferences::Preferences(const Stage& stage, Presentation::AudioManager& audio, Platform::LocalStore& store)
    : stage_(stage), audio_(audio), store_(store) {
    const LocalSettings& settings = store.Progress.Settings;
    UI::SetLanguage(settings.Locale == "ro" ? UiLocale::Ro : UiLocale::En);
    for (const auto& [group, volume] : Volumes) {
        audio_.Volumes.SetLevel(group, static_cast<float>(settings.*volume) / LocalSettings::FullVolume);
    }
}

void Preferences::Note(double now) {
    writeAt_ = now + RestSeconds;
}

void Preferences::Update(double now) {
    if (writeAt_ && now >= *writeAt_) {
        Flush();
    }
}

void Preferences::Flush() {
    writeAt_.reset();
    LocalSettings settings{.Locale = UI::CurrentLanguage() == UiLocale::Ro ? "ro" : "en"};
    for (const auto& [group, volume] : Volumes) {
        settings.*volume = LocalSettings::VolumeFromUnit(audio_.Volumes.Level(group));
    }
    store_.Progress.Change(settings);
    store_.Flush();
    try {
        if (stage_.Window) {
            stage_.Graphics.Stored.SetInt(FullscreenKey, stage_.Window->IsFullscreen());
        }
        stage_.Graphics.Stored.Flush();
    } catch (const std::exception& error) {
        Log::Warning("OV Settings", error.what());
    }
}

}  // namespace Ordovan::Bootstrap
