#pragma once

#include "UI/Look/Look.h"

namespace Ordovan::UI {

/// A question over everything else. It opens at once and closes with the answer; Enter gives the first, Escape the
/// one that changes nothing.
///
///     question_.emplace(look, "hub_leave_confirm",
///                       std::vector<Question::Answer>{{"training_confirm_no", {}},
///                                                     {"training_confirm_yes", [this] { Leave(); }}});
class Question {
public:
    struct Answer {
        std::string Key;
        std::function<void()> Chosen;
    };

    Question(const Look& look, std::string_view key, std::vector<Answer> answers);
    Question(const Question&) = delete;

    bool IsOpen() const { return canvas_->IsSelfActive(); }

private:
    bool Hear(Engine::Key key);
    void Choose(std::size_t answer);

    std::vector<Answer> answers_;
    OwnedCanvas canvas_;
};

}  // namespace Ordovan::UI
