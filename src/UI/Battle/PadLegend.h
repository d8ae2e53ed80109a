#pragma once

#include <array>

#include "UI/Battle/BattlePanel.h"

namespace Ordovan::UI {

/// What the buttons of a gamepad do now, as long as it is in use.
class PadLegend final : public BattlePanel {
public:
    explicit PadLegend(const BattleDesk& desk);

    void Update() override;

private:
    struct Entry {
        std::string_view Button;
        /// None where it does nothing.
        std::string_view Word;

        bool operator==(const Entry&) const = default;
    };
    /// In the order in which they stand.
    using Entries = std::array<Entry, 4>;
    struct Cell {
        Engine::Element* Room = nullptr;
        Phrase* Button = nullptr;
        Phrase* Word = nullptr;
    };

    Cell AddCell();
    Entries Find() const;

    const BattleDesk& desk_;
    OwnedCanvas canvas_;
    Engine::Image& panel_;
    std::array<Cell, 4> cells_{};
    Entries shown_{};
};

}  // namespace Ordovan::UI
