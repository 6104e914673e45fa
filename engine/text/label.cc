#include "engine/text/label.h"

#include "engine/app/app.h"
#include "engine/assets/codecs.h"

namespace game {
namespace {

struct DefaultTextStyle {
  Ref<TextStyle> Style = App::Current().GetAssets().Load<TextStyle>("fonts/text.yaml");
};

}  // namespace

void Label::Describe(Fields& fields) {
  Graphic::Describe(fields);
  fields.Add("text", text_);
  fields.Add("style", style_);
  fields.Add("font", font_);
  fields.Add("size", size_);
  fields.Add("minSize", minSize_);
  fields.Add("align", alignment_);
  fields.Add("wrap", wraps_);
  fields.Add("overflow", overflow_);
  fields.Add("lineSpacing", lineSpacing_);
  fields.Add("richText", isRichText_);
  fields.Add("bold", isBold_);
  fields.Add("outlineColor", outlineColor_);
  fields.Add("shadowColor", shadowColor_);
  fields.Add("gradient", gradient_);
  fields.Add("gradientEnabled", isGradientEnabled_);
  fields.Add("SetText", &Label::ShowText);
}

void Label::OnFieldsAnimated() {
  Graphic::OnFieldsAnimated();
  if (!IsShapeCurrent() || arrangedFrame_ != GetFrame()) OnLayoutInputChanged();
}

void Label::SetText(std::string_view text) {
  if (text_ == text) return;
  text_ = text;
  OnLayoutInputChanged();
}

const TextStyle* Label::Style() const {
  return style_ ? style_.Get() : App::Current().Global<DefaultTextStyle>().Style.Get();
}

Color Label::OutlineColor() const { return outlineColor_.value_or(Style() ? Style()->OutlineColor : Color()); }

Color Label::ShadowColor() const {
  if (shadowColor_) return *shadowColor_;
  return Style() && Style()->ShadowColor ? *Style()->ShadowColor : OutlineColor();
}

void Label::SetGradientPreset(const Ref<TextGradient>& preset) {
  SetGradient(preset ? std::optional(preset->Colors) : std::nullopt);
}

const ShapedText& Label::Shaped() {
  if (IsShapeCurrent()) return shaped_;
  arrangedFrame_.reset();
  for (std::optional<Measurement>& measurement : measurements_) measurement.reset();
  shapedText_ = text_;
  shapedFormat_ = GetFormat();
  shaped_.Shape(text_, shapedFormat_);
  return shaped_;
}

const TextLayout& Label::Layout() {
  const ShapedText& shaped = Shaped();
  if (const TextFrame frame = GetFrame(); arrangedFrame_ != frame) {
    arrangedFrame_ = frame;
    layout_.Arrange(shaped, frame);
  }
  return layout_;
}

Vector2 Label::MeasureText(std::string_view text, float size, bool isBold) const {
  TextFormat format = GetFormat();
  format.IsBold = isBold;
  ShapedText shaped;
  shaped.Shape(text, format);
  return TextLayout::Measure(shaped, {.Box = {}, .Size = size, .Wraps = false, .LineSpacing = lineSpacing_});
}

LayoutSizes Label::GetLayoutSizes(Axis axis) {
  const ShapedText& shaped = Shaped();
  TextFrame frame = GetFrame();
  frame.Box = {0, 0, axis == VERTICAL ? frame.Box.width : 0, 0};
  std::optional<Measurement>& measured = measurements_[axis];
  if (!measured || measured->Frame != frame) measured = {frame, TextLayout::Measure(shaped, frame)};
  return {.Min = 0, .Preferred = measured->Size[axis]};
}

void Label::PopulateMesh(CanvasMesh& mesh) {
  const TextLayout& layout = Layout();
  glyphs_.Clear();
  AddTextToMesh(shaped_, layout, GetPaint(), &glyphs_, &mesh);
  if (!glyphs_.IsStarved()) return;
  Signal<>& eachFrame = CanvasUpdater::Current().PreLayout;
  eachFrame.Unsubscribe<&Label::WaitForBetterGlyphs>(this);
  eachFrame.Subscribe<&Label::WaitForBetterGlyphs>(this);
}

void Label::WaitForBetterGlyphs() {
  if (glyphs_.CanImprove()) SetVerticesDirty();
  if (!glyphs_.IsStarved()) CanvasUpdater::Current().PreLayout.Unsubscribe<&Label::WaitForBetterGlyphs>(this);
}

std::optional<Rect> Label::PredictExtent() {
  Rect extent = GetFrame().Box;
  for (const TextLayout::Line& line : Layout().Lines()) {
    // Accents, outlines and shadows reach beyond a line.
    extent = Encapsulate(extent, Vector2(line.Left, line.Baseline - line.Descent) - line.Size);
    extent = Encapsulate(extent, Vector2(line.Left + line.Width, line.Baseline + line.Ascent) + line.Size);
  }
  return extent;
}

void Label::DropMesh() {
  Graphic::DropMesh();
  glyphs_.Clear();
}

void Label::OnDisabled() {
  Graphic::OnDisabled();
  DropMesh();
}

void Label::OnRectChanged() {
  SetVerticesDirty();
  TextChanged.Raise(*this);
}

void Label::OnLayoutInputChanged() {
  SetAllDirty();
  TextChanged.Raise(*this);
}

TextFormat Label::GetFormat() const {
  const TextStyle* style = Style();
  return {font_ || !style ? font_ : style->Face, isBold_, isRichText_, style ? style->LetterSpacing : 0};
}

TextFrame Label::GetFrame() const {
  const RectTransform* rect = FindRectTransform(*this);
  return {rect ? rect->GetRect() : Rect(), size_, minSize_, alignment_, wraps_, overflow_, lineSpacing_};
}

TextPaint Label::GetPaint() const {
  TextPaint paint;
  if (const TextStyle* style = Style()) {
    paint.Gradient = style->Gradient;
    paint.OutlineWidth = style->OutlineWidth;
    paint.ShadowOffset = style->ShadowOffset;
  }
  if (gradient_) paint.Gradient = gradient_;
  if (!isGradientEnabled_) paint.Gradient.reset();
  paint.Fill = GetColor();
  paint.FaceColor = faceColor_;
  paint.OutlineColor = OutlineColor();
  paint.ShadowColor = ShadowColor();
  paint.Desaturation = desaturation_;
  paint.VisibleCount = maxVisibleCharacters_;
  return paint;
}

}  // namespace game
