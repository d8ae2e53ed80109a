/*
 * Declares a canvas full of sample controls, kept apart from the immediate layer that Update
 * serves. Show only switches the canvas on or off and rebuilds nothing, so state such as the click
 * count outlasts a spell of being hidden.
 */
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "Engine/Ui/Controls/Button.h"
#include "Engine/Ui/Controls/InputField.h"
#include "Engine/Ui/Controls/Slider.h"
#include "Engine/Ui/UserInterface.h"

namespace Ordovan::Gallery {

/// Every control and every way to lay out and write, on one canvas.
class InterfaceSample {
public:
    explicit InterfaceSample(Engine::UserInterface& ui);
    ~InterfaceSample();

    void Show(bool shown) { canvas_.SetActive(shown); }
    /// For the immediate layer, each frame.
    void Update(double now);

private:
    // The callback gets whole pixel positions as integers, not shares of the size.
    Engine::Sprite Paint(const char* name, int size, float border,
                         const std::function<Engine::Color(int x, int y)>& colorAt);
    void PaintSprites();

    Engine::Element& AddCard(const char* title, const Engine::Placement& placement);
    Engine::Button& AddButton(Engine::Element& parent, const char* caption, const Engine::Sprite& sprite,
                              Engine::Color textColor);
    Engine::InputField& AddField(Engine::Element& parent, const char* placeholder);
    Engine::Slider& AddSlider(Engine::Element& parent);

    void AddText(Engine::Element& card);
    void AddControls(Engine::Element& card);
    void AddFields(Engine::Element& card);
    void AddLists(Engine::Element& card);

    Engine::UserInterface& ui_;
    Engine::Canvas& canvas_;
    // Each texture sits behind its own pointer, so its address stays the same when the vector
    // grows.
    std::vector<std::unique_ptr<Engine::Texture>> textures_;
    Engine::Sprite glass_;
    Engine::Sprite outline_;
    Engine::Sprite amber_;
    // Null until a label has been made, so nothing may write to it before then.
    Engine::Label* status_ = nullptr;
    int clicks_ = 0;
};

}  // namespace Ordovan::Gallery
