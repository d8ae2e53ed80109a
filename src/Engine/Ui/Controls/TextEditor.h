#pragma once

#include <string>
#include <string_view>

#include "Engine/Input/InputDevices.h"

namespace Ordovan::Engine {

/// One line of text with a caret and a selection, without any look. Places are bytes between two characters.
class TextEditor {
public:
    const std::string& Text() const { return text_; }
    std::size_t Caret() const { return caret_; }
    std::size_t SelectionStart() const { return std::min(caret_, anchor_); }
    std::size_t SelectionEnd() const { return std::max(caret_, anchor_); }
    bool HasSelection() const { return caret_ != anchor_; }
    std::string_view Selected() const;

    /// Cut off at the limit; the caret goes to the end.
    void SetText(std::string_view text);
    /// In UTF-16 units; 0 is without limit.
    void SetLimit(int limit);
    void MoveCaret(std::size_t place, bool select);
    void SelectAll();

    /// Puts the text in place of the selection, without line ends and as much as the limit allows.
    void Insert(std::string_view text);
    /// The same without the blanks and line ends around it, which come from wherever it was copied.
    void Paste(std::string_view text);
    void DeleteSelection() { Insert({}); }
    /// Arrows, Home, End, Backspace and Delete; with control by words.
    void Press(const TextEvent& key, bool mayChange);

private:
    std::size_t Step(std::size_t from, int way, bool word) const;

    std::string text_;
    std::size_t caret_ = 0;
    std::size_t anchor_ = 0;
    int limit_ = 0;
};

}  // namespace Ordovan::Engine
