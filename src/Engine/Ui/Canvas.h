#pragma once

#include "Engine/Ui/Element.h"

namespace Ordovan::Engine {

/// The root of a tree of elements, over the whole screen. A panel makes its own:
///
///     Canvas& canvas = ui.AddCanvas("LobbyPanel", 20);
class Canvas : public Element {
public:
    /// Canvases of a higher order are drawn later; of the same order, those made later.
    int Order() const { return order_; }
    void SetOrder(int order);

    /// Pixels per unit. Follows UserInterface::SetScale unless set here.
    float Scale() const { return scale_; }
    void SetScale(float scale);

    UserInterface& Ui() const { return ui_; }

private:
    friend class UserInterface;
    Canvas(UserInterface& ui, int order);

    UserInterface& ui_;
    int order_;
    float scale_ = 1;
    bool ownScale_ = false;
};

}  // namespace Ordovan::Engine
