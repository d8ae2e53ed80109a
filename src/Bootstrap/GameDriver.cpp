#include "Bootstrap/GameDriver.h"

#include <algorithm>
#include <limits>

#include "Base/Errors.h"
#include "Bootstrap/OrderPoints.h"
#include "Definitions/LocaleDefinitions.h"
#include "Engine/Scene/Scene.h"

namespace Ordovan::Bootstrap {

namespace {

constexpr double CrystalPeriod = 0.5;
/// The player sees the last building fall before they are told what it means.
constexpr double ResultDelay = 2.5;

std::string_view TitleOf(Core::MatchOutcome outcome) {
    switch (outcome) {
        case Core::MatchOutcome::Victory:
            return "victory";
        case Core::MatchOutcome::Defeat:
            return "defeat";
        default:
            return "draw";
    }
}

std::string Text(std::string_view key) {
    return LocaleDefinitions::GetText(UiLocale::En, key);
}

}  // namespace

GameDriver::GameDriver(Engine::Node& node, const Stage& stage, MatchRequest request)
    : Component(node),
      stage_(stage),
      request_(std::move(request)),
      actions_(node.AddChild("Controls").Add<Input::DesktopActions>(stage.Input, stage.Ui)),
      battle_(
          node.AddChild("Battle"), stage.Graphics, [this] { return Selected(); }, [this] { return Hovered(); }),
      overlay_(stage.Ui) {
    WireInput();
    BeginMatch();
}

void GameDriver::WireInput() {
    actions_.Selecting.Dpi = stage_.Dpi;
    actions_.IntentSink = [this](const Input::DesktopIntent& intent) { return Handle(intent); };
    actions_.LastAlertPosition = [this] { return alerts_.LastAlertPosition(Now()); };
    actions_.Orders.GroundOrderIssued = [this](const Core::WorldPosition& point, bool attack) {
        battle_.Markers.NotifyOrder(point, attack);
    };
    actions_.Orders.GarrisonPointTest = [this](const Core::WorldPosition& point) {
        const auto& view = battle_.CurrentView();
        return view && IsGarrisonPoint(*view, point);
    };
    actions_.Orders.BridgePointTest = [this](const Core::WorldPosition& point) {
        const auto& view = battle_.CurrentView();
        return view ? BridgePointState(*view, point) : Input::BridgeState::None;
    };
}

void GameDriver::BeginMatch() {
    auto match = CreateMatch(request_, true);
    if (!match) {
        throw InvalidOperationError("No battlefield could be made for this match.");
    }
    actions_.Unbind();
    match_ = std::move(match);
    shown_.reset();
    nextCrystal_ = 0;
    resultAt_.reset();
    SetPaused(false);
    const auto picture = match_->Picture();
    alerts_.Reset(picture->Player.Owner);
    battle_.Bind(picture->View->Stamp, match_->Map());
    actions_.Bind(
        {.Player = picture->Player, .Match = *match_, .Entities = battle_.Entities, .Camera = battle_.Camera});
    LookAtBase();
    Present();
}

void GameDriver::LookAtBase() {
    const auto& sites = match_->Map()->BaseSites();
    const auto own = std::ranges::find(sites, match_->Picture()->Player.Team, &Core::BaseSite::TeamId);
    if (own != sites.end()) {
        battle_.Camera.SetTarget(own->Position);
    }
}

void GameDriver::Update() {
    match_->Advance(GetScene().Time().Delta);
    Present();
    actions_.Selecting.Reconcile();
    if (match_->Picture()->Phase == Core::MatchPhase::Ended) {
        HandleMatchEnded();
    }
}

void GameDriver::Present() {
    const auto picture = match_->Picture();
    if (Now() >= nextCrystal_) {
        nextCrystal_ = Now() + CrystalPeriod;
        battle_.Map.UpdateResources(picture->View->Stamp, picture->Crystal);
    }
    if (std::exchange(shown_, picture) == picture) {
        return;
    }
    for (const Core::WorldPosition& place : alerts_.Process(picture->View, Now())) {
        battle_.Markers.NotifyAlert(place);
    }
    battle_.Present(picture->View);
    battle_.Entities.ShowHarvesters(*picture->Harvesters);
}

void GameDriver::HandleMatchEnded() {
    if (!resultAt_) {
        resultAt_ = Now() + ResultDelay;
        SetPaused(false);
    } else if (Now() >= *resultAt_ && stage_.Input.Keyboard.WentDown(Engine::Key::Enter)) {
        request_.Seed = request_.Seed % std::numeric_limits<std::int32_t>::max() + 1;
        BeginMatch();
    }
}

bool GameDriver::Handle(const Input::DesktopIntent& intent) {
    if (intent.Kind != Input::DesktopIntentKind::Cancel || match_->Picture()->Phase != Core::MatchPhase::Running) {
        return false;
    }
    SetPaused(!paused_);
    return true;
}

void GameDriver::SetPaused(bool paused) {
    paused_ = paused;
    GetScene().Time().Scale = paused ? 0 : 1;
}

std::optional<Presentation::PlayerSelection> GameDriver::Selected() const {
    if (!actions_.IsBound()) {
        return std::nullopt;
    }
    const Core::PlayerSeat& player = match_->Picture()->Player;
    return Presentation::PlayerSelection{player.Owner, player.Team, actions_.Selection.SelectedUnits(),
                                         actions_.Selection.SelectedBuilding()};
}

std::optional<Core::EntityKey> GameDriver::Hovered() const {
    if (!actions_.IsInputReady() || stage_.Ui.IsOverInterface(actions_.PointerPosition())) {
        return std::nullopt;
    }
    const Input::VisibleEntity* entity = actions_.Selecting.PickAt(actions_.PointerPosition());
    return entity ? std::optional(entity->Key) : std::nullopt;
}

void GameDriver::DrawOverlay() {
    if (actions_.DragBox().IsActive) {
        overlay_.DrawBox(actions_.DragBox().ScreenRect());
    }
    const auto& verdict = match_->Picture()->Verdict;
    if (verdict && resultAt_ && Now() >= *resultAt_) {
        overlay_.DrawBanner(Text(TitleOf(verdict->Outcome)), Text("playAgain") + "  ·  Enter");
    } else if (paused_) {
        overlay_.DrawNotice(Text("gamePaused") + "  ·  Esc");
    }
}

}  // namespace Ordovan::Bootstrap
