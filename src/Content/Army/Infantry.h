#pragma once

#include "Content/Model.h"

namespace Ordovan::Content {

// People and their dog, a little larger than life so that they are told apart from far above. They walk on parts whose
// names begin with "LeftLeg" and "RightLeg".

std::vector<ModelPart> Minigunner();
std::vector<ModelPart> RocketSoldier();
std::vector<ModelPart> Grenadier();
std::vector<ModelPart> Flamethrower();
std::vector<ModelPart> Sniper();
std::vector<ModelPart> Medic();
std::vector<ModelPart> Engineer();
std::vector<ModelPart> AttackDog();

}  // namespace Ordovan::Content
