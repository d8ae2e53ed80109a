/*
 * Connects a small simulation to the scene, with a tank that drives to where the ground is
 * clicked. In each frame Update passes the elapsed time on, lets Steer turn a click into a target,
 * advances the simulation, and copies the resulting snapshot to the model. Tell then writes the
 * figures in a panel. Simulation and scene have different origins, so positions lose Middle on the
 * way to the scene and gain it on the way back.
 */
#include "Pilot.h"

#include "Base/Log.h"
#include "Base/Text.h"
#include "Content/ModelLibrary.h"
#include "Engine/Render/Components/Camera.h"
#include "Engine/Render/Components/MeshRenderer.h"
#include "Presentation/Units/PartBindings.h"

namespace Ordovan::Gallery {

using namespace Engine;

namespace {

/// The barracks, on the simulation's ground.
constexpr Vector3 Middle(210, 0, 195);
// Measured from the top left: x from 16 to 386 and y from 120 to 284. Steer uses the same
// rectangle to ignore clicks on the panel.
constexpr Rectangle Panel{16, 120, 370, 164};
constexpr TextStyle Letters{.Size = 12, .Color = {0.91f, 0.93f, 0.94f}};
constexpr Color TeamBlue{0.2f, 0.46f, 0.84f};

}  // namespace

Pilot::Pilot(Application& application) : Page(application.Scene, "Pilot"), application_(application) {
    Distance = 70;
    Surface grass(MaterialRole::Lit);
    grass.BaseColor = Color::Hex(0x7F9148);
    grass.Highlights = false;
    Node& ground = Root.AddChild("Ground");
    ground.SetLocalScale(Vector3(80));
    ground.Add<MeshRenderer>(Mesh::Plane(), Assets.Keep("Grass", grass));
    const auto place = [this](const char* name, const Vector3& at) {
        Node& node = Content::FindModel(name)->Place(Root);
        node.SetLocalPosition(at);
        Content::PaintTeam(node, TeamBlue);
        // A model whose parts don't fit is reported but still shown.
        if (const std::string fault = Presentation::PartBindings::Validate(name, node); !fault.empty()) {
            Log::Warning("OV Gallery", FormatText("[PilotProbe] {0} PartBindings invalid: {1}", {name, fault}));
        }
        return &node;
    };
    place("Barracks", {0, 0, 0});
    place("Minigunner", {-20, 0, -18});
    // The position is only a start, as each Update overwrites it from the snapshot.
    tank_ = place("MediumTank", {0, 0, 0});
    Log::Information("OV Gallery", Rules::PilotSimulation::RunDiagnosticProbe());
}

void Pilot::Update(double, float) {
    // Whoever looks elsewhere misses nothing.
    if (application_.Window.HasFocus() && !application_.Window.IsPaused()) {
        const double passed = Root.GetScene().Time().UnscaledDelta;
        seconds_ += passed;
        // Comes before Advance, so a click already counts for the time of this frame.
        Steer();
        simulation_.Advance(passed);
    }
    // Read after Advance to show the newest state. With Middle at 210 and 195, a tank at X 200 and
    // Z 180 stands at -10 and -15 in the scene. A heading of 0 becomes half a turn, which makes
    // the model look along +z.
    const Rules::PilotTankSnapshot& tank = simulation_.GetTankSnapshot();
    // Models look along -z.
    tank_->SetLocalPose(Vector3(tank.X, 0, tank.Z) - Middle,
                        Rotation({0, glm::degrees(static_cast<float>(tank.HeadingRadians)) + 180, 0}));
    Tell();
}

void Pilot::Steer() {
    const MouseState& mouse = application_.Input().Mouse;
    // The mouse counts from the bottom and the panel from the top: in a window 1080 high, y 800
    // becomes 280, which is still within the panel's height.
    const Vector2 fromTop(mouse.Position.x, static_cast<float>(application_.Window.Height()) - mouse.Position.y);
    if (!mouse.WentDown(MouseButton::Left) || Panel.Contains(fromTop)) {
        return;
    }
    const Ray sight = Camera::Main(Root.GetScene())->ScreenRay(mouse.Position);
    // Only a sight line that goes down can meet the ground ahead, and the test also keeps the
    // division away from 0. From height 50 with a slope of -0.5, the quotient is -100, so the goal
    // lies 100 directions further on, at height 0.
    if (sight.Direction.y < 0) {
        const Vector3 goal = sight.Origin - sight.Direction * (sight.Origin.y / sight.Direction.y) + Middle;
        simulation_.SetMoveTarget(goal.x, goal.z);
    }
}

// Runs even while the simulation rests, because an immediate layer keeps nothing from the frame
// before.
void Pilot::Tell() {
    const Rules::PilotTankSnapshot& tank = simulation_.GetTankSnapshot();
    ImmediateLayer& gui = application_.Ui.Immediate();
    gui.Box(Panel, Color::Hex(0x0E1317, 0.72f));
    constexpr Rectangle Room{Panel.X + 14, Panel.Y + 8, Panel.Width - 28, Panel.Height - 16};
    const auto column = gui.Vertical(Room, 3);
    for (const char* line : {"Ordovan — Development Pilot Fixture", "Status: Prototype Fixture (Not Full RTS Gameplay)",
                             "Instruction: Click/tap ground to move the tank"}) {
        gui.Label(line, Letters);
    }
    // A gap between what it is and what it does.
    gui.Label("", {.Size = 4});
    gui.Label(FormatText("Credits: {0} (Fixed Starting Credits)", {ToText(simulation_.StartingCredits(), 0)}), Letters);
    gui.Label(FormatText("Elapsed: {0}s | Steps: {1}", {ToText(seconds_, 2), ToText(simulation_.ExecutedSteps())}),
              Letters);
    gui.Label(FormatText("Dropped Time: {0}s ({1} steps dropped)",
                         {ToText(simulation_.DroppedTime(), 3), ToText(simulation_.TotalDroppedSteps())}),
              Letters);
    gui.Label(FormatText("Tank Logical: ({0}, {1}) | Moving: {2}",
                         {ToText(tank.X, 1), ToText(tank.Z, 1), tank.IsMoving ? "True" : "False"}),
              Letters);
    gui.Label(FormatText("Target: ({0}, {1})", {ToText(simulation_.TargetX(), 1), ToText(simulation_.TargetZ(), 1)}),
              Letters);
}

}  // namespace Ordovan::Gallery
