/*
 * Edits a UTF-8 string at a caret, with the selection as the bytes between `anchor_` and `caret_`.
 * New text goes through `AdmitText`, which filters it by code points and cuts it at the limit.
 * Insertion and deletion both end in `ReplaceSelection`. `MoveTo` looks for character boundaries
 * in the current `text_`, so the text has to change before the caret does.
 */
#include "engine/widgets/text_editor.h"

#include <utility>

#include "engine/text/rich_text.h"
#include "engine/text/unicode.h"

namespace game {
namespace {

TextBoundaries FindCharacterBoundaries(std::string_view text) { return {text, TextBoundaries::Of::Characters}; }

/// The part of `added` that the rules let into the text at the offset.
std::string AdmitText(std::string text, size_t offset, std::string_view added, const EditRules& rules) {
  const size_t limit = rules.Limit > 0 ? std::min(rules.Limit, MAX_TEXT_LENGTH) : MAX_TEXT_LENGTH;
  size_t length = CountUtf16Units(text);
  std::string admitted;
  for (size_t read = 0; read < added.size();) {
    char32_t codePoint = ReplaceControl(ReadCodePoint(added, &read));
    if (codePoint == '\n' && !rules.IsMultiLine) codePoint = ' ';
    if (codePoint != 0 && rules.Validator) codePoint = rules.Validator(text, offset + admitted.size(), codePoint);
    if (codePoint == 0) continue;

    // With a limit of 1, "e" and a combining accent admit nothing: the accent starts at byte 1 and
    // makes 2 units, and the cut falls back to 0.
    const size_t start = admitted.size();
    AppendUtf8(&admitted, codePoint);
    length += CountUtf16Units(std::string_view(admitted).substr(start));
    // A letter mustn't get in without its accent, nor half of a flag.
    if (length > limit) return admitted.substr(0, FindCharacterBoundaries(admitted).AtOrBefore(start));
    text.insert(offset + start, admitted, start);
  }
  return admitted;
}

bool IsUtf8Continuation(char byte) { return (byte & 0xC0) == 0x80; }

}  // namespace

void TextEditor::SetText(std::string_view text, const EditRules& rules) {
  std::string admitted = AdmitText("", 0, text, {rules.Limit, rules.IsMultiLine});
  if (admitted == text_) return;
  // In code points, since capitals may have another number of bytes.
  size_t caret = admitted.size();
  // Steps back from the new end once for each code point after the old caret. If "abcde" with the
  // caret at 3 becomes "ABCDEF", two steps from 6 lead to 4.
  for (const char byte : std::string_view(text_).substr(caret_)) {
    if (IsUtf8Continuation(byte)) continue;
    while (caret > 0 && IsUtf8Continuation(admitted[--caret])) continue;
  }
  text_ = std::move(admitted);
  MoveTo(caret, false);
}

void TextEditor::MoveTo(size_t offset, bool selects) {
  caret_ = FindCharacterBoundaries(text_).AtOrAfter(offset);
  if (!selects) anchor_ = caret_;
}

void TextEditor::Move(bool isForward, Step step, bool selects) {
  if (HasSelection() && !selects) {
    MoveTo(isForward ? SelectionEnd() : SelectionStart(), false);
  } else {
    MoveTo(FindStep(isForward, step), selects);
  }
}

void TextEditor::SelectAll() {
  anchor_ = 0;
  caret_ = text_.size();
}

void TextEditor::SelectWordAt(size_t offset) {
  const TextBoundaries words(text_, TextBoundaries::Of::Words);
  const size_t end = words.After(offset);
  MoveTo(words.Before(end), false);
  MoveTo(end, true);
}

void TextEditor::Insert(std::string_view added, const EditRules& rules) {
  // What is selected doesn't count towards the limit: with a limit of 5 and 3 of 5 letters
  // selected, 3 more fit.
  const std::string rest = text_.substr(0, SelectionStart()) + text_.substr(SelectionEnd());
  const std::string admitted = AdmitText(rest, SelectionStart(), added, rules);
  if (!admitted.empty()) ReplaceSelection(admitted);
}

void TextEditor::Delete(bool isForward, Step step) {
  // The anchor stays, so the step becomes the selection that is then removed.
  if (!HasSelection()) caret_ = FindStep(isForward, step);
  ReplaceSelection("");
}

size_t TextEditor::FindStep(bool isForward, Step step) const {
  const TextBoundaries stops(text_, step == Step::Word ? TextBoundaries::Of::Words : TextBoundaries::Of::Characters);
  const auto stepFrom = [&](size_t offset) { return isForward ? stops.After(offset) : stops.Before(offset); };
  const size_t next = stepFrom(caret_);
  // A word step takes the spaces along with the word beyond them. Back from 4 in "one two", the
  // first step reaches 3 and the second 0.
  const bool passedSpaces = next != caret_ && text_[std::min(next, caret_)] == ' ';
  return step == Step::Word && passedSpaces ? stepFrom(next) : next;
}

void TextEditor::ReplaceSelection(std::string_view replacement) {
  const size_t start = SelectionStart();
  text_.replace(start, SelectionEnd() - start, replacement);
  // The caret may land further on, if what follows joins the replacement, as an accent does.
  MoveTo(start + replacement.size(), false);
}

}  // namespace game
