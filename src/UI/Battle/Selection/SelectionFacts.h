#pragma once

// What can be said of a selection, and what it can be told to do. The selection panel shows it.
//
//     const auto facts = SelectionFacts::Of(picture, controls.Selection);
//     if (facts) title.SetText(facts->Title);

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "Input/SelectionState.h"
#include "Match/Picture/PlayerPicture.h"

namespace Ordovan::UI {

struct SelectionFacts {
    struct Kind {
        Name DefinitionId;
        Ordovan::Faction Faction{};
        int Count = 0;
        /// The mean share of it that they have left.
        double Health = 0;

        bool operator==(const Kind&) const = default;
    };
    /// The ability that the units have by nature: a sprint, or the support of a truck.
    struct Ability {
        enum class State { Ready, Active, Charging };

        /// What it is: the key of the button's hint.
        std::string_view Hint{};
        State Now = State::Ready;
        /// For so long it still works, or has to charge.
        int Seconds = 0;

        bool operator==(const Ability&) const = default;
    };

    std::string Title;
    /// In the order in which they were selected.
    std::vector<Kind> Kinds;
    std::string Detail;

    /// Own units are selected.
    bool TakesOrders = false;
    /// Some of them fight or help by themselves, and can be told how far they may go for it.
    bool HasStance = false;
    /// Only vehicles on the ground drive backwards.
    bool CanReverse = false;
    std::optional<Ability> Power{};
    bool CanUnload = false;
    /// What unloading means for them: the key of the button's hint.
    std::string_view UnloadHint = "order_unload";
    /// What only some kinds can do: the most special one that is selected.
    Name Special{};
    /// Its state, such as an engineer that is already told to reclaim.
    bool IsSpecialOn = false;
    bool CanUseSpecial = true;
    /// The one unit that the player could steer in first person.
    std::optional<Match::EntityKey> Steerable{};

    /// None when nothing that the player sees is selected.
    static std::optional<SelectionFacts> Of(const Match::PlayerPicture& picture,
                                            const Input::SelectionState& selection);

    bool operator==(const SelectionFacts&) const = default;
};

}  // namespace Ordovan::UI
