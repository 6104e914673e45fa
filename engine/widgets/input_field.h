// A field that players type into. It shows its text in a label, whose rectangle is the room for it:
//
//     Image: {sprite: ui/text_field.svg}
//     InputField: {label: Text, placeholder: Hint, characterLimit: 16, onSubmit: [Chat.Send]}
//     /Text: {RectTransform: {anchors: Fill, size: [-28, -12]}, Label: {align: Left}}
//     /Hint:
//       RectTransform: {anchors: Fill, size: [-28, -12]}
//       Label: {align: Left, text: Your name, color: "#9890C8"}
//
// The other fields, besides those of selectable.h:
//
//       text: Ashkeeper
//       multiLine: true               # Enter starts a line, and Control with Enter submits
//       keyboard: Ascii
//       selectionColor: "#2F7DFF99"   # the caret has the label's colour
//       onStartEdit: []
//       onValueChanged: []            # these two give the text, as does onSubmit
//       onEndEdit: []
#pragma once

#include <cstddef>
#include <optional>
#include <string>
#include <string_view>
#include <utility>

#include "engine/assets/wired_event.h"
#include "engine/text/label.h"
#include "engine/widgets/input_field_view.h"
#include "engine/widgets/selectable.h"
#include "engine/widgets/text_editor.h"

namespace game {

/// It is edited while it is selected. Enter, Escape or a press elsewhere end that, and all of them keep the text.
class InputField : public Selectable,
                   public IDragHandler,
                   public IEndDragHandler,
                   public IKeyHandler,
                   public ISubmitHandler,
                   public ICancelHandler,
                   public ITextHandler {
 public:
  /// With `Ascii`, nothing else can be typed.
  enum class Keyboard { Default, Ascii };
  friend constexpr const char* EnumNames(Keyboard) { return "Default Ascii"; }

  void Describe(Fields& fields) override;
  void OnFieldsAnimated() override;

  /// Without an unfinished composition.
  const std::string& Text() const { return text_; }
  /// It is cut at the limit. A handler of `ValueChanged` may call this to correct what was typed.
  void SetText(std::string_view text);
  /// In UTF-16 units; 0 is none. A lower limit doesn't cut the text that is there.
  void SetCharacterLimit(int limit) { characterLimit_ = limit; }
  void SetKeyboard(Keyboard keyboard) { keyboard_ = keyboard; }
  void SetValidator(CharacterValidator validator) { validator_ = std::move(validator); }

  /// The field sets its text, wrapping and overflow, and switches its tags off.
  const Ref<Label>& GetLabel() const { return label_; }
  void SetLabel(Ref<Label> label);

  /// `Select` gives it the focus.
  bool IsFocused() const { return isFocused_; }

  // A class that overrides any of the following calls it too.

  void OnSelect(BaseEventData& event) override;
  void OnDeselect(BaseEventData& event) override;
  void OnPointerDown(PointerEventData& event) override;
  /// A single line leaves vertical drags to the list around it.
  bool WantsDrag(const PointerEventData& event) const override;
  void OnDrag(PointerEventData& event) override;
  void OnEndDrag(PointerEventData& event) override;
  void OnKey(KeyEventData& event) override;
  void OnSubmit(BaseEventData& event) override;
  void OnCancel(BaseEventData& event) override;
  void OnText(TextEventData& event) override;
  void OnComposition(TextEventData& event) override;

  WiredEvent<> EditStarted;
  /// By the player or by code.
  WiredEvent<const std::string&> ValueChanged;
  WiredEvent<const std::string&> EditEnded;
  /// By Enter, after `EditEnded`. A handler can call `Select` to let the player go on.
  WiredEvent<const std::string&> Submitted;

 protected:
  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override;
  bool StaysPressedOutside() const override { return true; }

 private:
  struct Press {
    double Time;
    Vector2 Position;
  };

  /// Takes over a text that a template or an animation has written.
  void ReadTextField();
  EditRules GetRules() const;
  void Type(std::string_view typed);
  /// These return whether the key is one of theirs.
  bool HandleEditingKey(const KeyEventData& key);
  bool HandleMovingKey(const KeyEventData& key);
  void MoveVertically(bool isDown, bool selects);
  void SelectToDrag();
  /// None without a label.
  std::optional<Vector2> ToLabelPoint(Vector2 screen) const;
  void GiveUpFocus();

  /// Shows what the editor holds, and tells if the text has changed.
  void OnEdited();
  void ShowText();
  void ShowMarks();
  void RaiseValueChanged();

  std::string text_;
  Ref<Label> label_;
  Ref<Graphic> placeholder_;
  int characterLimit_ = 0;
  bool isMultiLine_ = false;
  Keyboard keyboard_ = Keyboard::Default;
  Color selectionColor_{0.18f, 0.49f, 1, 0.6f};
  CharacterValidator validator_;

  TextEditor editor_;
  Ref<InputFieldView> view_;
  std::string composition_;  // shown in place of the selection
  size_t compositionCaret_ = 0;
  bool isFocused_ = false;
  bool isRaisingValueChanged_ = false;
  double lastEditTime_ = 0;
  std::optional<Press> lastPress_;
  std::optional<Vector2> dragPosition_;
  std::optional<float> column_;  // where the caret was before it began to move up or down
};

}  // namespace game
