#pragma once

// Pictures of units and buildings, taken of the game's own models.
//
//     picture.SetSprite(icons.For("HeavyTank", faction));
//
// A picture is blank until its turn comes: Update draws a few in each frame.

#include <map>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "Definitions/Faction.h"
#include "Engine/Render/GraphicsBackend.h"
#include "Engine/Ui/Sprite.h"

namespace Ordovan::UI {

class Icons {
public:
    explicit Icons(Engine::IGraphicsBackend& backend);
    ~Icons();

    /// None when there is no model of that name.
    Engine::Sprite For(std::string_view definitionId, Faction faction = Faction::Vanguard);

    /// Once a frame, before the scene is drawn.
    void Update();
    /// Some that were asked for are still empty.
    bool AreComing() const { return !waiting_.empty(); }

private:
    class Studio;
    using Key = std::pair<std::string, Faction>;

    std::unique_ptr<Studio> studio_;
    std::map<Key, std::unique_ptr<Engine::Texture>> pictures_;
    std::vector<Key> waiting_;
    Subscription renewing_;
};

}  // namespace Ordovan::UI
