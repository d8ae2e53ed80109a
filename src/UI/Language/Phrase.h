#pragma once

#include "Engine/Ui/Label.h"
#include "UI/Language/Language.h"

namespace Ordovan::UI {

/// A label that always says the text of one key, also after the player has chosen another language. Without a key it is
/// an ordinary label.
class Phrase : public Engine::Label {
public:
    Phrase(std::string key, const Engine::TextStyle& style) : Label(Text(key), style), key_(std::move(key)) {}

    void SetKey(std::string_view key) {
        if (key_ != key) {
            key_ = key;
            Label::SetText(Text(key_));
        }
    }
    /// What is the same in every language, such as a number.
    void SetText(std::string_view text) {
        key_.clear();
        Label::SetText(text);
    }

private:
    std::string key_;
    Subscription listening_ = LanguageChanged().Subscribe([this] {
        if (!key_.empty()) {
            Label::SetText(Text(key_));
        }
    });
};

}  // namespace Ordovan::UI
