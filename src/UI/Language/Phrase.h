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
            Write();
        }
    }
    /// What is the same in every language, such as a number.
    void SetText(std::string_view text) {
        key_.clear();
        Label::SetText(text);
    }
    /// However the text is written.
    void SetCapitals() {
        inCapitals_ = true;
        Write();
    }

private:
    void Write() { Label::SetText(inCapitals_ ? Capitals(Text(key_)) : Text(key_)); }

    std::string key_;
    bool inCapitals_ = false;
    Subscription listening_ = LanguageChanged().Subscribe([this] {
        if (!key_.empty()) {
            Write();
        }
    });
};

}  // namespace Ordovan::UI
