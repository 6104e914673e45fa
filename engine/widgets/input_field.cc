#include "engine/widgets/input_field.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "base/scope_exit.h"
#include "engine/canvas/screen_points.h"
#include "engine/core/clock.h"
#include "engine/input/event_system.h"
#include "engine/scene/hierarchy.h"
#include "engine/text/unicode.h"

namespace game {
namespace {

// In seconds.
constexpr double CARET_BLINK_PERIOD = 1;
constexpr double DOUBLE_TAP_TIME = 0.4;
constexpr double DRAG_SCROLL_INTERVAL = 0.06;

/// Handlers that keep undoing each other's corrections are stopped after this many.
constexpr int MAX_CORRECTIONS = 8;

std::string KeepAscii(std::string text) {
  std::erase_if(text, [](char byte) { return (byte & 0x80) != 0; });
  return text;
}

}  // namespace

void InputField::Describe(Fields& fields) {
  Selectable::Describe(fields);
  fields.Add("text", text_);
  fields.Add("label", label_);
  fields.Add("placeholder", placeholder_);
  fields.Add("characterLimit", characterLimit_);
  fields.Add("multiLine", isMultiLine_);
  fields.Add("keyboard", keyboard_);
  fields.Add("selectionColor", selectionColor_);
  fields.Add("onStartEdit", EditStarted);
  fields.Add("onValueChanged", ValueChanged);
  fields.Add("onEndEdit", EditEnded);
  fields.Add("onSubmit", Submitted);
}

void InputField::OnFieldsAnimated() {
  Selectable::OnFieldsAnimated();
  ReadTextField();
}

void InputField::OnEnabled() {
  Selectable::OnEnabled();
  ReadTextField();
}

void InputField::OnDisabled() {
  Selectable::OnDisabled();
  // A handler of "deselect" that comes first may have disabled this field, which then doesn't get that event.
  BaseEventData event;
  if (isFocused_ && !IsSelected()) OnDeselect(event);
}

void InputField::ReadTextField() {
  if (editor_.Text() != text_) editor_.SetText(text_, GetRules());
  text_ = editor_.Text();
  ShowText();
}

void InputField::SetText(std::string_view text) {
  editor_.SetText(text, GetRules());
  OnEdited();
}

void InputField::SetLabel(Ref<Label> label) {
  if (view_ && label != label_) std::exchange(view_, nullptr)->DestroyImmediate();
  label_ = std::move(label);
  ShowText();
}

EditRules InputField::GetRules() const {
  return {static_cast<size_t>(std::max(characterLimit_, 0)), isMultiLine_, validator_};
}

// The focus.

void InputField::OnSelect(BaseEventData& event) {
  Selectable::OnSelect(event);
  if (!IsUsable() || std::exchange(isFocused_, true)) return;
  editor_.MoveTo(text_.size(), false);
  OnEdited();
  EditStarted.Raise();
}

void InputField::OnDeselect(BaseEventData& event) {
  Selectable::OnDeselect(event);
  if (!std::exchange(isFocused_, false)) return;
  Input::Current().StopTextEntry();
  dragPosition_.reset();
  // The player has seen the composition as a part of the text, and expects it to stay.
  Type(std::exchange(composition_, {}));
  EditEnded.Raise(std::string(text_));
}

void InputField::GiveUpFocus() {
  if (IsSelected()) EventSystem::Current().SetSelected(nullptr);
}

void InputField::OnSubmit(BaseEventData&) {
  if (!isFocused_) return;
  GiveUpFocus();
  Submitted.Raise(std::string(text_));
}

void InputField::OnCancel(BaseEventData&) { GiveUpFocus(); }

void InputField::OnFrame() {
  if (!isFocused_) return;
  // A finger that rests beyond the edge goes on scrolling.
  if (dragPosition_ && Time().RealTime() - lastEditTime_ >= DRAG_SCROLL_INTERVAL) SelectToDrag();
  ShowMarks();
}

// Pointers.

std::optional<Vector2> InputField::ToLabelPoint(Vector2 screen) const {
  return view_ && label_ ? ScreenPointToLocalPoint(label_->GetTransform(), screen) : std::nullopt;
}

void InputField::OnPointerDown(PointerEventData& event) {
  // Found first, because the start of editing scrolls the text, and its handlers may move the field.
  const std::optional<Vector2> point = ToLabelPoint(event.Position);
  const size_t gap = point ? view_->FindGap(*point) : text_.size();
  const size_t character = point ? view_->FindCharacter(*point) : gap;
  const bool extendsSelection = isFocused_ && Input::Current().Modifiers().Shift;
  Selectable::OnPointerDown(event);
  // The input method decides where a composition ends.
  if (!isFocused_ || !IsPressedBy(event) || !composition_.empty()) return;

  const std::optional<Press> last = std::exchange(lastPress_, Press{Time().RealTime(), event.Position});
  if (last && Time().RealTime() - last->Time < DOUBLE_TAP_TIME &&
      glm::distance(last->Position, event.Position) < 2 * EventSystem::Current().DragThreshold()) {
    editor_.SelectWordAt(character);
  } else {
    editor_.MoveTo(gap, extendsSelection);
  }
  OnEdited();
}

bool InputField::WantsDrag(const PointerEventData& event) const {
  const Vector2 way = glm::abs(event.Position - event.PressPosition);
  return isFocused_ && (isMultiLine_ || way.x > way.y);
}

void InputField::OnDrag(PointerEventData& event) {
  if (!isFocused_ || !IsPressedBy(event)) return;
  dragPosition_ = event.Position;
  lastPress_.reset();
  const std::optional<Vector2> point = ToLabelPoint(event.Position);
  if (point && GetRectTransform(*label_).GetRect().Contains(*point)) SelectToDrag();
}

void InputField::OnEndDrag(PointerEventData& event) {
  if (dragPosition_ && !event.IsCancelled) SelectToDrag();
  dragPosition_.reset();
}

void InputField::SelectToDrag() {
  const std::optional<Vector2> point = ToLabelPoint(*dragPosition_);
  if (!point || !composition_.empty()) return;
  editor_.MoveTo(view_->FindGap(*point), true);
  OnEdited();
}

// Keys and text.

void InputField::OnKey(KeyEventData& event) {
  if (!isFocused_) return;
  // During a composition, the keys are meant for the input method.
  if (!composition_.empty() || HandleMovingKey(event) || HandleEditingKey(event)) event.Use();
}

bool InputField::HandleMovingKey(const KeyEventData& key) {
  const bool selects = key.Modifiers.Shift, hasView = view_ && label_;
  if (key.Code == Key::Left || key.Code == Key::Right) {
    const bool isForward = (key.Code == Key::Right) != (hasView && view_->IsCaretInRightToLeftParagraph());
    editor_.Move(isForward, key.Modifiers.Control ? TextEditor::Step::Word : TextEditor::Step::Character, selects);
  } else if (key.Code == Key::Home || key.Code == Key::End) {
    const bool isForward = key.Code == Key::End;
    const size_t endOfText = isForward ? text_.size() : 0;
    editor_.MoveTo(hasView && !key.Modifiers.Control ? view_->FindEndOfLine(isForward) : endOfText, selects);
  } else if (hasView && (key.Code == Key::Up || key.Code == Key::Down)) {
    MoveVertically(key.Code == Key::Down, selects);
    return true;
  } else {
    return false;
  }
  OnEdited();
  return true;
}

void InputField::MoveVertically(bool isDown, bool selects) {
  const float column = column_.value_or(view_->GetCaretRect().x);
  editor_.MoveTo(view_->FindGapInNextLine(isDown, column), selects);
  OnEdited();
  column_ = column;
}

bool InputField::HandleEditingKey(const KeyEventData& key) {
  // Control with Alt types further letters on some keyboards.
  const bool isShortcut = key.Modifiers.Control && !key.Modifiers.Alt;
  if (key.Code == Key::Backspace || key.Code == Key::Delete) {
    editor_.Delete(key.Code == Key::Delete, isShortcut ? TextEditor::Step::Word : TextEditor::Step::Character);
  } else if (key.Code == Key::Enter && isMultiLine_ && !isShortcut) {
    Type("\n");
  } else if (isShortcut && key.Code == Key::A) {
    editor_.SelectAll();
  } else if (isShortcut && (key.Code == Key::C || key.Code == Key::X) && editor_.HasSelection()) {
    Input::Current().SetClipboardText(editor_.SelectedText());
    if (key.Code == Key::X) editor_.Delete(false, TextEditor::Step::Character);
  } else if (isShortcut && key.Code == Key::V) {
    Type(Input::Current().ClipboardText());
  } else {
    return false;
  }
  OnEdited();
  return true;
}

void InputField::OnText(TextEventData& event) {
  if (!isFocused_) return;
  composition_.clear();
  Type(event.Text);
}

void InputField::OnComposition(TextEventData& event) {
  if (!isFocused_) return;
  // Phones compose Latin words as well, and a tap on a button can come before the keyboard has finished one.
  composition_ = keyboard_ == Keyboard::Ascii ? KeepAscii(event.Text) : event.Text;
  compositionCaret_ = 0;
  for (int i = 0; i < event.Caret && compositionCaret_ < composition_.size(); ++i) {
    ReadCodePoint(composition_, &compositionCaret_);
  }
  OnEdited();
}

void InputField::Type(std::string_view typed) {
  const std::string added(typed);
  editor_.Insert(keyboard_ == Keyboard::Ascii ? KeepAscii(added) : added, GetRules());
  OnEdited();
}

// Showing it.

void InputField::OnEdited() {
  lastEditTime_ = Time().RealTime();
  column_.reset();
  const bool hasChanged = text_ != editor_.Text();
  text_ = editor_.Text();
  ShowText();
  if (hasChanged) RaiseValueChanged();
}

void InputField::ShowText() {
  if (Owner().IsTemplate()) return;
  if (placeholder_) placeholder_->SetEnabled(text_.empty() && composition_.empty());
  Label* label = label_.Get();
  if (!label) return;
  if (!view_) view_ = RequireComponent<InputFieldView>(label->Owner());
  label->SetRichText(false);
  label->SetWraps(isMultiLine_);
  label->SetOverflow(TextOverflow::Overflow);
  std::string shown = text_;
  if (!composition_.empty()) {
    shown.replace(editor_.SelectionStart(), editor_.SelectionEnd() - editor_.SelectionStart(), composition_);
  }
  label->SetText(shown);
  ShowMarks();
}

void InputField::ShowMarks() {
  InputFieldView::Marks marks;
  if (isFocused_) {
    const size_t start = editor_.SelectionStart();
    const bool isComposing = !composition_.empty();
    const bool isBlinkOn = std::fmod(Time().RealTime() - lastEditTime_, CARET_BLINK_PERIOD) < CARET_BLINK_PERIOD / 2;
    marks = {.Caret = isComposing ? start + compositionCaret_ : editor_.Caret(),
             .Start = start,
             .End = isComposing ? start + composition_.size() : editor_.SelectionEnd(),
             .IsComposition = isComposing,
             .ShowsCaret = isBlinkOn && (isComposing || !editor_.HasSelection()),
             .SelectionColor = selectionColor_};
  }
  const bool hasView = view_ && label_;
  if (hasView) view_->SetMarks(marks);
  if (!isFocused_) return;
  const Rect caret = hasView ? view_->GetCaretRect() : Rect();
  const Transform& space = hasView ? label_->GetTransform() : GetTransform();
  const Vector2 foot = LocalPointToScreenPoint(space, caret.Min());
  Input::Current().StartTextEntry(Encapsulate({foot.x, foot.y, 0, 0}, LocalPointToScreenPoint(space, caret.Max())));
}

void InputField::RaiseValueChanged() {
  // A correction from inside a handler is announced afterwards, so that every handler hears the final text last.
  if (std::exchange(isRaisingValueChanged_, true)) return;
  const ScopeExit finish([this] { isRaisingValueChanged_ = false; });
  for (int round = 0; round <= MAX_CORRECTIONS && IsAlive(); ++round) {
    const std::string announced = text_;
    ValueChanged.Raise(announced);
    if (text_ == announced) return;
  }
}

}  // namespace game
