#pragma once

#include <algorithm>
#include <cstddef>
#include <functional>
#include <string>
#include <string_view>

namespace game {

/// Is asked about each code point that a player types or pastes, with the text and the byte at which it would go in.
/// Returns what to insert in its place, or 0 for nothing.
using CharacterValidator = std::function<char32_t(const std::string& text, size_t offset, char32_t added)>;

/// What an edited text may hold, besides being valid UTF-8 without control characters.
struct EditRules {
  /// In UTF-16 units. With 0, it is the most that a label shows.
  size_t Limit = 0;
  /// Otherwise line breaks become spaces.
  bool IsMultiLine = false;
  CharacterValidator Validator = {};
};

/// A text with a caret and a selection, apart from how it is shown. Places are offsets of bytes, and always lie between
/// whole characters.
class TextEditor {
 public:
  enum class Step { Character, Word };

  const std::string& Text() const { return text_; }
  /// The caret keeps its distance from the end, so it stays in place when a screen corrects what was just typed. The
  /// validator isn't asked.
  void SetText(std::string_view text, const EditRules& rules);

  size_t Caret() const { return caret_; }
  size_t SelectionStart() const { return std::min(anchor_, caret_); }
  size_t SelectionEnd() const { return std::max(anchor_, caret_); }
  bool HasSelection() const { return anchor_ != caret_; }
  std::string SelectedText() const { return text_.substr(SelectionStart(), SelectionEnd() - SelectionStart()); }

  /// If it selects, the other end of the selection stays.
  void MoveTo(size_t offset, bool selects);
  void Move(bool isForward, Step step, bool selects);
  void SelectAll();
  void SelectWordAt(size_t offset);

  /// Replaces the selection with as many whole characters as the rules allow. If they allow none, nothing changes.
  void Insert(std::string_view added, const EditRules& rules);
  /// Deletes the selection, or else one step from the caret.
  void Delete(bool isForward, Step step);

 private:
  size_t FindStep(bool isForward, Step step) const;
  void ReplaceSelection(std::string_view replacement);

  std::string text_;
  size_t caret_ = 0;
  size_t anchor_ = 0;
};

}  // namespace game
