#include "UI/Look/UiScale.h"

#include <algorithm>
#include <cmath>

#include "Base/Errors.h"
#include "Base/Log.h"
#include "Engine/System/StoredSettings.h"
#include "Engine/Ui/UserInterface.h"

namespace Ordovan::UI {

namespace {

constexpr std::string_view StoredName = "ov.uiScale";

float NearestStep(float factor) {
    return std::clamp(std::nearbyint(factor / UiScale::Step) * UiScale::Step, UiScale::Smallest, UiScale::Largest);
}

}  // namespace

UiScale::UiScale(Engine::UserInterface& ui, Engine::StoredSettings& stored, Engine::PlatformKind platform)
    : ui_(ui), stored_(stored), platform_(platform), user_(NearestStep(stored.GetFloat(StoredName, 1))) {
    Apply();
}

void UiScale::SetUser(float factor) {
    const float nearest = NearestStep(factor);
    if (std::abs(nearest - user_) < Step / 2) {
        return;
    }
    user_ = nearest;
    Apply();
    stored_.SetFloat(StoredName, user_);
    try {
        stored_.Flush();
    } catch (const IoError& error) {
        Log::Warning("OV Interface", error.what());
    }
}

float UiScale::Fitting() const {
    // A hair more, so that a full step counts as one.
    const float room = std::floor(most_ / screen_ / Step + 0.01f) * Step;
    return std::min(user_, std::max(room, Smallest));
}

void UiScale::StepBy(int steps) {
    if (CanStepBy(steps)) {
        SetUser(Fitting() + static_cast<float>(steps) * Step);
    }
}

bool UiScale::CanStepBy(int steps) const {
    const float wanted = Fitting() + static_cast<float>(steps) * Step;
    const bool hasRoom = steps < 0 || screen_ * wanted <= most_ + 0.01f;
    return hasRoom && wanted > Smallest - Step / 2 && wanted < Largest + Step / 2;
}

float UiScale::ForScreen(Engine::PlatformKind platform, float density, float height) {
    // A finger needs the same room on every phone; a desktop shows the same picture on every screen.
    constexpr float UsualHeight = 1080;
    const float share = platform == Engine::PlatformKind::Desktop ? std::clamp(height / UsualHeight, 1.0f, 3.0f) : 1;
    return std::max(std::clamp(density, 1.0f, 4.0f), share);
}

void UiScale::FitScreen(float density, Engine::Vector2 size, bool touch) {
    screen_ = ForScreen(platform_, density, size.y);
    // The panels of a battle need this many units; those for fingers are made for phones, held either way.
    const Engine::Vector2 least = !touch            ? Engine::Vector2(1000, 590)
                                  : size.x < size.y ? Engine::Vector2(390, 640)
                                                    : Engine::Vector2(540, 320);
    most_ = std::max(1.0f, std::min(size.x / least.x, size.y / least.y));
    if (!touch) {
        // An upright window has no room for what its height asks for: the player's own part counts from what it has.
        screen_ = std::min(screen_, most_);
    }
    Apply();
}

void UiScale::Apply() {
    ui_.SetScale(std::clamp(screen_ * user_, 0.4f, most_));
}

}  // namespace Ordovan::UI
