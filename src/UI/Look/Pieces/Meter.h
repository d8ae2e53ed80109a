#pragma once

#include "Engine/Ui/Image.h"

namespace Ordovan::UI {

/// How far something has come: a bar that fills from the left.
class Meter : public Engine::Image {
public:
    explicit Meter(Engine::Color tone);

    /// From 0 to 1.
    void SetShare(float share);
    void SetTone(Engine::Color tone) { bar_.SetColor(tone); }

private:
    Engine::Image& bar_;
};

}  // namespace Ordovan::UI
