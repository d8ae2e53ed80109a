#include "Bootstrap/GameDriver.h"

#include <cmath>

#include "Base/Errors.h"
#include "Definitions/LocaleDefinitions.h"
#include "Engine/System/Folders.h"

namespace Ordovan::Bootstrap {

using Engine::Color;

namespace {

constexpr Color BoxLine = Color::Hex(0x9BE36B, 0.95f);
constexpr Color BoxFill = Color::Hex(0x9BE36B, 0.12f);
constexpr Color Curtain = Color::Hex(0x0B0F14, 0.55f);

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

}  // namespace

GameDriver::GameDriver(Engine::Node& node, Engine::Application& application, MatchRequest request)
    : Component(node),
      application_(application),
      request_(std::move(request)),
      stored_(Engine::PersistentFolder() / "settings.txt"),
      actions_(node.AddChild("Controls").Add<Input::DesktopActions>(application.Input(), application.Ui)),
      battle_(
          application, stored_, [this] { return Selected(); }, [this] { return Hovered(); }) {
    actions_.Selecting.Dpi = application.Window.Dpi();
    actions_.Orders.GroundOrderIssued = [this](const Core::WorldPosition& point, bool attack) {
        battle_.Markers.NotifyOrder(point, attack);
    };
    BeginMatch();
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
    battle_.Bind(*host_);
    const Core::ActorHandle& actor = host_->Ingress().Actor();
    commands_ = std::make_unique<Input::LocalInputCommandSink>(actor, host_->Ingress());
    actions_.Bind({.Identity = {actor->Owner(), actor->Team(), actor->SessionId().ToString()},
                   .MatchUid = host_->Stamp().MatchUid,
                   .Epoch = host_->Stamp().Epoch,
                   .Commands = *commands_,
                   .Entities = battle_.Entities,
                   .Camera = battle_.Camera});
}

void GameDriver::Update() {
    if (host_->Phase() == Core::MatchPhase::Ended) {
        if (application_.Input().Keyboard.WentDown(Engine::Key::Enter)) {
            ++request_.Seed;
            BeginMatch();
        }
        return;
    }
    host_->Advance(GetScene().Time().Delta);
    if (host_->Generation() != boundGeneration_) {
        BindMatch();
    }
    battle_.Present(*host_);
    actions_.Selecting.Reconcile();
}

std::optional<Presentation::PlayerSelection> GameDriver::Selected() const {
    if (!actions_.IsBound()) {
        return std::nullopt;
    }
    return Presentation::PlayerSelection{host_->HumanOwner(), host_->HumanTeam(), actions_.Selection.SelectedUnits(),
                                         actions_.Selection.SelectedBuilding()};
}

std::optional<Core::EntityKey> GameDriver::Hovered() const {
    if (!actions_.IsInputReady() || application_.Ui.IsOverInterface(actions_.PointerPosition())) {
        return std::nullopt;
    }
    const Input::VisibleEntity* entity = actions_.Selecting.PickAt(actions_.PointerPosition());
    return entity ? std::optional(entity->Key) : std::nullopt;
}

void GameDriver::DrawOverlay() {
    DrawDragBox();
    if (host_->Phase() == Core::MatchPhase::Ended) {
        DrawOutcome();
    }
}

void GameDriver::DrawDragBox() {
    const Engine::Rectangle box = actions_.DragBox().ScreenRect();
    if (!actions_.DragBox().IsActive) {
        return;
    }
    auto& gui = application_.Ui.Immediate();
    const float top = application_.Ui.ScreenSize().y - box.Y - box.Height;
    constexpr float line = 1.5f;
    gui.Box({box.X, top, box.Width, box.Height}, BoxFill);
    gui.Box({box.X, top, box.Width, line}, BoxLine);
    gui.Box({box.X, top + box.Height - line, box.Width, line}, BoxLine);
    gui.Box({box.X, top, line, box.Height}, BoxLine);
    gui.Box({box.X + box.Width - line, top, line, box.Height}, BoxLine);
}

void GameDriver::DrawOutcome() {
    const Engine::Vector2 screen = application_.Ui.ScreenSize();
    auto& gui = application_.Ui.Immediate();
    const float top = screen.y * 0.36f;
    gui.Box({0, top, screen.x, 150}, Curtain);
    const std::string title = LocaleDefinitions::GetText(UiLocale::En, TitleOf(host_->Outcome()));
    gui.Label({0, top + 16, screen.x, 70}, title, {.Size = 54, .Bold = true, .Align = Engine::Anchor::Center});
    gui.Label({0, top + 96, screen.x, 34}, LocaleDefinitions::GetText(UiLocale::En, "playAgain") + "  ·  Enter",
              {.Size = 22, .Align = Engine::Anchor::Center});
}

}  // namespace Ordovan::Bootstrap
