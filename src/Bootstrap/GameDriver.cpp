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
/// The player sees the last building fall before he is told what it means.
constexpr double ResultDelay = 2.5;

std::string_view TitleOf(Hosting::LocalMatchOutcome outcome) {
    switch (outcome) {
        case Hosting::LocalMatchOutcome::Victory:
            return "victory";
        case Hosting::LocalMatchOutcome::Defeat:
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
    auto host = CreateMatch(request_, true);
    if (!host) {
        throw InvalidOperationError("No battlefield could be made for this match.");
    }
    actions_.Unbind();
    host_ = std::move(host);
    BindMatch();
}

void GameDriver::BindMatch() {
    boundGeneration_ = host_->Generation();
    shownFeed_ = -1;
    nextCrystal_ = 0;
    resultAt_.reset();
    SetPaused(false);
    alerts_.Reset(host_->HumanOwner());
    battle_.Bind(host_->Stamp(), std::make_shared<const Core::MapBlueprint>(host_->Blueprint()));
    const Core::ActorHandle& actor = host_->Ingress().Actor();
    commands_ = std::make_unique<Input::LocalInputCommandSink>(actor, host_->Ingress());
    actions_.Bind({.Identity = {actor->Owner(), actor->Team(), actor->SessionId().ToString()},
                   .MatchUid = host_->Stamp().MatchUid,
                   .Epoch = host_->Stamp().Epoch,
                   .Commands = *commands_,
                   .Entities = battle_.Entities,
                   .Camera = battle_.Camera});
    LookAtBase();
    Present();
}

void GameDriver::LookAtBase() {
    const auto& sites = host_->Blueprint().BaseSites();
    const auto own = std::ranges::find(sites, host_->HumanTeam(), &Core::BaseSite::TeamId);
    if (own != sites.end()) {
        battle_.Camera.SetTarget(own->Position);
    }
}

void GameDriver::Update() {
    host_->Advance(GetScene().Time().Delta);
    if (host_->Generation() != boundGeneration_) {
        BindMatch();
    }
    Present();
    actions_.Selecting.Reconcile();
    if (host_->Phase() == Core::MatchPhase::Ended) {
        HandleMatchEnded();
    }
}

void GameDriver::Present() {
    ShowCrystal();
    if (host_->FeedSequence() == shownFeed_) {
        return;
    }
    if (auto view = host_->CreateView()) {
        shownFeed_ = host_->FeedSequence();
        for (const Core::WorldPosition& place : alerts_.Process(view, Now())) {
            battle_.Markers.NotifyAlert(place);
        }
        battle_.Present(std::move(view));
        battle_.Entities.ShowHarvesters(host_->Own().GetOwnHarvesters());
    }
}

void GameDriver::ShowCrystal() {
    if (Now() >= nextCrystal_) {
        nextCrystal_ = Now() + CrystalPeriod;
        battle_.Map.UpdateResources(host_->Stamp(), host_->Own().GetResourceCells());
    }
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
    if (intent.Kind != Input::DesktopIntentKind::Cancel || host_->Phase() != Core::MatchPhase::Running) {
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
    return Presentation::PlayerSelection{host_->HumanOwner(), host_->HumanTeam(), actions_.Selection.SelectedUnits(),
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
    if (resultAt_ && Now() >= *resultAt_) {
        overlay_.DrawBanner(Text(TitleOf(host_->Outcome())), Text("playAgain") + "  ·  Enter");
    } else if (paused_) {
        overlay_.DrawNotice(Text("gamePaused") + "  ·  Esc");
    }
}

}  // namespace Ordovan::Bootstrap
