#pragma once

#include <memory>
#include <string>

#include "Engine/Object.h"

namespace Ordovan::Engine {

/// A family of letters. What it lacks comes from the built-in font; missing bold and italic faces are made up.
/// Fonts belong to the interface: see UserInterface::LoadFont.
class Font : public Object {
public:
    struct Files {
        std::string Regular;
        std::string Bold{};
        std::string Italic{};
        std::string BoldItalic{};
    };
    struct Faces;

    explicit Font(std::unique_ptr<Faces> faces);
    ~Font() override;

    Faces& GetFaces() const { return *faces_; }

private:
    std::unique_ptr<Faces> faces_;
};

}  // namespace Ordovan::Engine
