#pragma once

#include "Engine/Render/Resources/Mesh.h"

namespace Ordovan::Content {

// A bridge of concrete and steel along z. What drives over it is at height 0.

/// The span between the banks, with its piers.
Engine::MeshData BridgeDeck(float length, float width);
/// What is left of that span once it has fallen: its ends, and a piece in the water.
Engine::MeshData BrokenBridge(float length, float width);
/// The abutment at its far end; turn it for the near one.
Engine::MeshData BridgeApproach(float width);

}  // namespace Ordovan::Content
