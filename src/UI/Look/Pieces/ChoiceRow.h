#pragma once

#include <vector>

#include "UI/Look/Look.h"

namespace Ordovan::UI {

/// A few choices side by side, one of which counts.
///
///     auto& pace = ChoiceRow::AddTo(body, look, {"slow", "fast"}, [this](int choice) { SetPace(choice); });
///     pace.SetChosen(1);
class ChoiceRow : public Engine::Element {
public:
    using Choose = std::function<void(int choice)>;

    /// An empty key gets its caption from the caller.
    static ChoiceRow& AddTo(Element& parent, const Look& look, const std::vector<std::string_view>& keys,
                            Choose choose) {
        return parent.Add<ChoiceRow>("Choices", {}, look, keys, std::move(choose));
    }
    ChoiceRow(const Look& look, const std::vector<std::string_view>& keys, Choose choose);

    /// Shows another choice, without telling anybody.
    void SetChosen(int choice);
    PushButton& ButtonOf(int choice) { return *buttons_[static_cast<std::size_t>(choice)]; }

private:
    std::vector<PushButton*> buttons_;
};

}  // namespace Ordovan::UI
