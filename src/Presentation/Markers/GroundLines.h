#pragma once

#include <string>
#include <vector>

#include "Engine/Render/Components/LineRenderer.h"

namespace Ordovan::Presentation {

/// Flat lines and circles on the ground, drawn anew each frame. Nothing is made or freed once enough of them exist.
///
///     lines.Begin();
///     lines.Draw({from, to}, 0.35f, green);
///     lines.Circle(to, 1.6f, 0.25f, green);
///     lines.Finish();
class GroundLines {
public:
    /// What is asked for beyond `limit` is left out.
    GroundLines(Engine::Node& node, std::string name, int limit);

    void Begin() { used_ = 0; }
    void Draw(std::vector<Engine::Vector3> points, float width, const Engine::Color& color);
    void Circle(const Engine::Vector3& center, float radius, float width, const Engine::Color& color);
    /// Hides what was not used.
    void Finish();

    int Count() const { return used_; }

private:
    Engine::LineRenderer* Next(float width, const Engine::Color& color);

    Engine::Node& node_;
    std::string name_;
    int limit_;
    int used_ = 0;
    std::vector<Engine::LineRenderer*> lines_;
};

}  // namespace Ordovan::Presentation
