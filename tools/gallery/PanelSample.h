#pragma once

#include <optional>

#include "UI/Look/InterfaceKit.h"
#include "UI/Look/Pieces/Question.h"
#include "UI/Look/Pieces/Window.h"

namespace Ordovan::Gallery {

/// What the game's panels are made of, and how short they are to write: a sidebar to build from, all signs and
/// pictures, a window and a question.
class PanelSample {
public:
    explicit PanelSample(const UI::Look& look);

    void Show(bool shown);

private:
    void Place();
    void AddSidebar();
    void Offer();
    void AddSigns();
    void FillWindow();

    UI::Look look_;
    UI::OwnedCanvas canvas_;
    Engine::Image* sidebar_ = nullptr;
    UI::Figure* credits_ = nullptr;
    Engine::ScrollView* cards_ = nullptr;
    UI::Window window_;
    std::optional<UI::Question> question_;
    double owned_ = 1840;
};

}  // namespace Ordovan::Gallery
