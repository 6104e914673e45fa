// Text on a canvas. The usual label needs three fields:
//
//     Label: {text: Campaign, style: fonts/title.yaml, size: 36}
//
// The others, besides those of `Graphic`:
//
//       minSize: 20                  # shrinks down to this size in order to fit
//       align: TopLeft               # otherwise Center; text_layout.h lists them
//       wrap: false
//       overflow: Ellipsis           # or Truncate; otherwise it sticks out
//       lineSpacing: 1.1
//       richText: false              # for what players write; rich_text.h lists the tags
//       bold: true
//       font: fonts/lato_black.font  # these four replace the style's
//       outlineColor: "#14246A"
//       shadowColor: "#00000080"
//       gradient: ["#FFFFFF", "#D8ECFF"]
//       gradientEnabled: false
//
// Without a style it has that of fonts/text.yaml. It catches no pointers unless `raycastTarget` is set.
#pragma once

#include <cstddef>
#include <limits>
#include <optional>
#include <string>
#include <string_view>

#include "engine/canvas/graphic.h"
#include "engine/canvas/layout.h"
#include "engine/core/signal.h"
#include "engine/text/glyph_atlas.h"
#include "engine/text/text_layout.h"
#include "engine/text/text_mesh.h"
#include "engine/text/text_style.h"

namespace game {

/// Its text is shaped when that or its font has changed, and arranged when its size or rectangle has. A change of
/// colour only makes a new mesh. All of it waits until something asks.
class Label : public Graphic, public ILayoutElement {
 public:
  static constexpr size_t ALL_CHARACTERS = std::numeric_limits<size_t>::max();

  Label() { SetRaycastTarget(false); }
  void Describe(Fields& fields) override;
  void OnFieldsAnimated() override;

  /// With its tags.
  const std::string& Text() const { return text_; }
  void SetText(std::string_view text);
  bool IsRichText() const { return isRichText_; }
  void SetRichText(bool isRichText) { SetForLayout(isRichText_, isRichText); }

  // What moves its characters.

  /// Null if it has none of its own and the `App` has no default either. Then it has no characters.
  const TextStyle* Style() const;
  void SetStyle(Ref<TextStyle> style) { SetForLayout(style_, style); }
  void SetBold(bool isBold) { SetForLayout(isBold_, isBold); }
  /// The largest, if it shrinks to fit. `Layout().Size()` is the one in use.
  float FontSize() const { return size_; }
  void SetFontSize(float size) { SetForLayout(size_, size); }
  /// 0 keeps it from shrinking.
  void SetMinFontSize(float size) { SetForLayout(minSize_, size); }
  TextAlignment Alignment() const { return alignment_; }
  void SetAlignment(TextAlignment alignment) { SetForLayout(alignment_, alignment); }
  void SetWraps(bool wraps) { SetForLayout(wraps_, wraps); }
  void SetOverflow(TextOverflow overflow) { SetForLayout(overflow_, overflow); }

  // What only paints them. `TextPaint` tells how the colours work together.

  Color OutlineColor() const;
  void SetOutlineColor(Color color) { SetForPaint(outlineColor_, {color}); }
  Color ShadowColor() const;
  void SetShadowColor(Color color) { SetForPaint(shadowColor_, {color}); }
  /// None gives it the style's again, if that has one.
  void SetGradient(const std::optional<CornerColors>& gradient) { SetForPaint(gradient_, gradient); }
  void SetGradientPreset(const Ref<TextGradient>& preset);
  void SetGradientEnabled(bool isEnabled) { SetForPaint(isGradientEnabled_, isEnabled); }
  void SetFaceColor(Color color) { SetForPaint(faceColor_, color); }
  void SetDesaturation(float amount) { SetForPaint(desaturation_, amount); }
  /// The characters after that many are hidden, but keep their places.
  size_t MaxVisibleCharacters() const { return maxVisibleCharacters_; }
  void SetMaxVisibleCharacters(size_t count) { SetForPaint(maxVisibleCharacters_, count); }

  // The result, which is always up to date. Places are in its object's space.

  /// Its characters and links.
  const ShapedText& Shaped();
  /// Its lines, and the rectangles of its characters.
  const TextLayout& Layout();
  size_t CharacterCount() { return Shaped().Characters().size(); }
  /// Whether its text sticks out of its rectangle, or is cut.
  bool Overflows() { return Layout().Overflows(); }
  /// Without wrapping.
  float PreferredWidth() { return GetLayoutSizes(HORIZONTAL).Preferred; }
  /// At its present width.
  float PreferredHeight() { return GetLayoutSizes(VERTICAL).Preferred; }
  /// The room that another text would take in its font, without wrapping.
  Vector2 MeasureText(std::string_view text, float size, bool isBold) const;

  LayoutSizes GetLayoutSizes(Axis axis) override;
  Texture* GlyphTexture() const override { return GlyphAtlas::Current().GetTexture(); }

  /// After its text has changed, or anything else that moves its characters.
  Signal<Label&> TextChanged;

 protected:
  void PopulateMesh(CanvasMesh& mesh) override;
  std::optional<Rect> PredictExtent() override;
  /// Gives its glyphs back to the atlas.
  void DropMesh() override;
  void OnDisabled() override;
  void OnRectChanged() override;

 private:
  /// A preferred size, and what it was measured for.
  struct Measurement {
    TextFrame Frame;
    Vector2 Size;
  };

  template <class T>
  void SetForLayout(T& field, const T& value) {
    if (field == value) return;
    field = value;
    OnLayoutInputChanged();
  }
  template <class T>
  void SetForPaint(T& field, const T& value) {
    if (field == value) return;
    field = value;
    SetVerticesDirty();
  }
  void ShowText(const std::string& text) { SetText(text); }
  void OnLayoutInputChanged();
  void WaitForBetterGlyphs();

  TextFormat GetFormat() const;
  TextFrame GetFrame() const;
  TextPaint GetPaint() const;
  bool IsShapeCurrent() const { return shapedFormat_ == GetFormat() && shapedText_ == text_; }

  std::string text_;
  Ref<TextStyle> style_;
  Ref<Font> font_;
  float size_ = 20;
  float minSize_ = 0;
  TextAlignment alignment_ = TextAlignment::Center;
  bool wraps_ = true;
  TextOverflow overflow_ = TextOverflow::Overflow;
  float lineSpacing_ = 1;
  bool isRichText_ = true;
  bool isBold_ = false;

  std::optional<Color> outlineColor_;
  std::optional<Color> shadowColor_;
  std::optional<CornerColors> gradient_;
  bool isGradientEnabled_ = true;
  Color faceColor_ = WHITE;
  float desaturation_ = 0;
  size_t maxVisibleCharacters_ = ALL_CHARACTERS;

  // Each result is kept with what it was made from.
  ShapedText shaped_;
  std::string shapedText_;
  TextFormat shapedFormat_;
  TextLayout layout_;
  std::optional<TextFrame> arrangedFrame_;
  std::optional<Measurement> measurements_[2];  // by axis
  GlyphSet glyphs_;
};

}  // namespace game
