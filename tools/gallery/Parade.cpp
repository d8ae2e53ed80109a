/*
 * Places the models of the army and then of the buildings in rows, all within the constructor. A
 * cursor of x, z and the depth of the current row moves on with each recipe and starts a new row
 * when the width runs out. Rotors found on the way are kept in turning_, which Update spins.
 */
#include "Parade.h"

#include <array>
#include <string>

#include "Content/ModelLibrary.h"
#include "Engine/Render/Components/MeshRenderer.h"

namespace Ordovan::Gallery {

using namespace Content;
using namespace Engine;

namespace {

constexpr Color Teams[] = {{0.2f, 0.46f, 0.84f}, {0.8f, 0.2f, 0.16f}};
constexpr float RowWidth = 100;

}  // namespace

Parade::Parade(Scene& scene) : Page(scene, "Parade") {
    Distance = 60;
    Surface grass(MaterialRole::Lit);
    grass.BaseColor = Color::Hex(0x7F9148);
    grass.Highlights = false;
    Node& ground = Root.AddChild("Ground");
    ground.SetLocalScale(Vector3(60));
    ground.Add<MeshRenderer>(Mesh::Plane(), Assets.Keep("Grass", grass));

    float x = 0;
    float z = -22;
    float depth = 0;
    for (const auto& recipes : {ArmyRecipes(), BuildingRecipes()}) {
        for (const ModelRecipe& recipe : recipes) {
            // Both armies have their own, one behind the other.
            const std::array models{FindModel(recipe.Name), FindModel("F2_" + std::string(recipe.Name))};
            // The first model has to exist, as it is used unchecked, while the second may be
            // missing. The larger size of both counts, so the pair shares one column without
            // overlapping its neighbours.
            Vector3 size = models[0]->LocalBounds().Size();
            if (models[1]) {
                size = glm::max(size, models[1]->LocalBounds().Size());
            }
            // A model 4 wide takes 6.1: its width, 15 percent more, and a gap of 1.5.
            const float width = size.x + 1.5f + size.x * 0.15f;
            if (x + width > RowWidth) {
                x = 0;
                z += depth + 1;
                depth = 0;
            }
            for (int team = 0; team < 2 && models[team]; ++team) {
                Node& node = models[team]->Place(Root);
                const float back = static_cast<float>(team) * (size.z + 1);
                // Shifts by half the row width to centre the rows on x 0. Wide models stand
                // straight, as a turn would make them reach further into their neighbours' space.
                node.SetLocalPose({x + width / 2 - RowWidth / 2, 0, z + back + size.z / 2},
                                  Rotation({0, size.x > 12 ? 0.0f : 25.0f, 0}));
                PaintTeam(node, Teams[team]);
                for (const char* name : {"Rotor", "TailRotor"}) {
                    if (Node* rotor = node.FindChild(name)) {
                        turning_.push_back(rotor);
                    }
                }
                depth = std::max(depth, back + size.z);
            }
            x += width;
        }
        // Marks the row as full, so the first building starts a new one.
        x = RowWidth;
    }
}

void Parade::Update(double now, float) {
    for (Node* node : turning_) {
        node->SetLocalRotation(Rotation({0, static_cast<float>(now) * 700, 0}));
    }
}

}  // namespace Ordovan::Gallery
