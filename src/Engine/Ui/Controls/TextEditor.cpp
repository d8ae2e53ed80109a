/*
 * Edits one line of UTF-8 text, with caret_ and anchor_ as the two ends of the selection; when
 * they are equal, nothing is selected. New text comes in through Insert, which replaces the
 * selection, filters and applies the limit; SetText, Paste and DeleteSelection build on it. Step
 * finds the borders of characters and words, and Press uses it to turn keys into moves and
 * deletions.
 */
#include "Engine/Ui/Controls/TextEditor.h"

#include <algorithm>

#include "Base/Text.h"

namespace Ordovan::Engine {

namespace {

bool IsCharacterStart(std::string_view text, std::size_t place) {
    // Bytes of the form 10xxxxxx continue a character: of C3 A9 only C3 is a start. The end of the
    // text counts as one too, so that a step can stop there.
    return place >= text.size() || (static_cast<unsigned char>(text[place]) & 0xC0) != 0x80;
}

/// What one line can hold: valid text without control characters, at most `limit` UTF-16 units.
std::string Accepted(std::string_view text, std::size_t limit) {
    std::string accepted;
    std::size_t length = 0;
    std::size_t offset = 0;
    while (offset < text.size()) {
        const auto character = DecodeUtf8(text, offset);
        if (!character) {
            ++offset;
            continue;
        }
        if (IsControlCharacter(*character)) {
            continue;
        }
        // A character above 0xFFFF takes two units. With room for one it is left out whole, and
        // the text ends before it.
        length += *character > 0xFFFF ? 2 : 1;
        if (length > limit) {
            break;
        }
        AppendUtf8(accepted, *character);
    }
    return accepted;
}

}  // namespace

std::string_view TextEditor::Selected() const {
    return std::string_view(text_).substr(SelectionStart(), SelectionEnd() - SelectionStart());
}

void TextEditor::SetText(std::string_view text) {
    text_.clear();
    caret_ = anchor_ = 0;
    Insert(text);
}

void TextEditor::SetLimit(int limit) {
    limit_ = limit;
    // Needs the copy, because SetText clears text_ before it reads its argument.
    SetText(std::string(text_));
}

// Keeps the place within the text but doesn't move it to the start of a character; the caller has
// to pass one.
void TextEditor::MoveCaret(std::size_t place, bool select) {
    caret_ = std::min(place, text_.size());
    if (!select) {
        anchor_ = caret_;
    }
}

void TextEditor::SelectAll() {
    anchor_ = 0;
    caret_ = text_.size();
}

void TextEditor::Insert(std::string_view text) {
    const std::size_t start = SelectionStart();
    text_.erase(start, SelectionEnd() - start);
    // Counted once the selection is gone, so its units are free again: at a limit of 10 with 10
    // units held and 3 of them selected, 3 new ones fit. SetLimit has already cut the text, which
    // keeps the difference from falling below zero.
    const std::size_t room = limit_ > 0 ? static_cast<std::size_t>(limit_) - Utf16Length(text_) : std::string::npos;
    const std::string accepted = Accepted(text, room);
    text_.insert(start, accepted);
    caret_ = anchor_ = start + accepted.size();
}

void TextEditor::Paste(std::string_view text) {
    constexpr std::string_view blanks = " \t\r\n";
    const std::size_t start = std::min(text.find_first_not_of(blanks), text.size());
    // For blanks alone, start is the size of the text and the count wraps round, but a substring
    // from the end is empty: only the selection goes.
    Insert(text.substr(start, text.find_last_not_of(blanks) + 1 - start));
}

std::size_t TextEditor::Step(std::size_t from, int way, bool word) const {
    const auto atEnd = [&](std::size_t place) { return way < 0 ? place == 0 : place == text_.size(); };
    const auto isBlank = [&](std::size_t place) { return text_[way < 0 ? place - 1 : place] == ' '; };
    // Mustn't be called at the end it moves towards; the callers ask atEnd first.
    const auto next = [&](std::size_t place) {
        do {
            place += way;
        } while (!IsCharacterStart(text_, place));
        return place;
    };
    if (!word) {
        return atEnd(from) ? from : next(from);
    }
    // Blanks go first, then the word: in "ab cd" a step right from 2 ends at 5, and one left from
    // 5 ends at 3.
    while (!atEnd(from) && isBlank(from)) {
        from = next(from);
    }
    while (!atEnd(from) && !isBlank(from)) {
        from = next(from);
    }
    return from;
}

void TextEditor::Press(const TextEvent& key, bool mayChange) {
    const auto moveOrLeaveSelection = [&](int way) {
        // A plain arrow drops the selection and goes to its edge, not one character on from the
        // caret.
        if (HasSelection() && !key.Shift && !key.Control) {
            MoveCaret(way < 0 ? SelectionStart() : SelectionEnd(), false);
        } else {
            MoveCaret(Step(caret_, way, key.Control), key.Shift);
        }
    };
    const auto erase = [&](int way) {
        if (!mayChange) {
            return;
        }
        // Selects the neighbouring character or word, to delete it as a selection. At the end of
        // the text this stays empty and nothing is erased.
        if (!HasSelection()) {
            MoveCaret(Step(caret_, way, key.Control), true);
        }
        DeleteSelection();
    };
    switch (key.Pressed) {
        case Key::Left:
            return moveOrLeaveSelection(-1);
        case Key::Right:
            return moveOrLeaveSelection(1);
        case Key::Home:
            return MoveCaret(0, key.Shift);
        case Key::End:
            return MoveCaret(text_.size(), key.Shift);
        case Key::Backspace:
            return erase(-1);
        case Key::Delete:
            return erase(1);
        default:
            return;
    }
}

}  // namespace Ordovan::Engine
