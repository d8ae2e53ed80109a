#pragma once

#include <vector>

#include "Presentation/World/Ground/MapTerrain.h"

namespace Ordovan::Presentation {

/// Where nothing stands yet, in squares of 2 units. Each stage that puts something down marks it, so that later ones
/// keep off.
class ClearGround {
public:
    /// Rock, water, bridges, bases and crystal are taken from the start.
    explicit ClearGround(const MapTerrain& terrain);

    void TakeDisc(const Engine::Vector2& center, float radius);
    void TakeLine(const Engine::Vector2& from, const Engine::Vector2& to, float radius);

    /// On the map, with room for something of that radius.
    bool IsClear(const Engine::Vector2& at, float radius) const;

private:
    template <typename Test>
    void Take(const Engine::Vector2& low, const Engine::Vector2& high, const Test& covers);
    bool IsCellClear(const Engine::Vector2& at) const;

    int width_;
    int height_;
    std::vector<bool> taken_;
};

}  // namespace Ordovan::Presentation
