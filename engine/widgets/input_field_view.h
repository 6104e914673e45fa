#pragma once

#include <cstddef>

#include "engine/canvas/mesh_modifier.h"
#include "engine/text/label.h"

namespace game {

/// What an `InputField` adds to the object of its label. It scrolls the text so that the caret is in view, cuts it at
/// the label's rectangle, and draws the caret, the selection and the line under an unfinished composition.
///
/// Places in the text are offsets of bytes. Points are in the label's space, as they are seen after scrolling.
class InputFieldView final : public MeshModifier {
 public:
  struct Marks {
    bool operator==(const Marks&) const = default;

    size_t Caret = 0;
    size_t Start = 0, End = 0;   // of the selection
    bool IsComposition = false;  // it is underlined instead
    bool ShowsCaret = false;
    Color SelectionColor;
  };

  void SetMarks(const Marks& marks);

  /// It has no width.
  Rect GetCaretRect();
  /// The gap between characters that is nearest to a point.
  size_t FindGap(Vector2 point);
  /// The start of the character under a point, or of the nearest one.
  size_t FindCharacter(Vector2 point);
  /// The gap nearest to x in the line below or above the caret's. Beyond the last or first, the text's end or start.
  size_t FindGapInNextLine(bool isDown, float x);
  /// The last or first gap in the caret's line.
  size_t FindEndOfLine(bool isForward);
  bool IsCaretInRightToLeftParagraph();

  void ModifyMesh(CanvasMesh& mesh) override;

 private:
  Label& GetLabel() const { return *GetComponent<Label>(); }
  size_t CaretIndex() const { return GetLabel().Shaped().CharacterAt(marks_.Caret); }
  /// Scrolls as little as is needed, and returns how far the text is moved.
  Vector2 ScrollToCaret();
  void AddSelection(CanvasMesh& mesh);

  Marks marks_;
  Vector2 shift_{0};
};

}  // namespace game
