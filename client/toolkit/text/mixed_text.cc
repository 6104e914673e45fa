/*
 * Leaves gaps in a label's text and lays separate labels over them. UpdateText runs as a
 * pre-processor of the DynamicLocalize on the same object, replaces each marked variable by an
 * invisible run of letters in a link, and records its text in insets_. Once the label has been
 * laid out, PlaceTexts finds those links, and ShowInset puts an instance of the template's label
 * over each. The number in a link's id is an index into insets_, so the two must be made together.
 */
#include "client/toolkit/text/mixed_text.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "base/text.h"
#include "client/toolkit/text/dynamic_localize.h"
#include "client/toolkit/text/rich_text_formatter.h"
#include "engine/assets/codecs.h"
#include "engine/canvas/layout.h"
#include "engine/canvas/rect_transform.h"
#include "engine/math/scalars.h"
#include "engine/scene/instantiate.h"
#include "engine/text/label.h"

namespace game {
namespace {

/// A link keeps the place of each variable free. Its id is this, followed by the variable's index.
constexpr std::string_view INSET_LINK_PREFIX = "inset";

}  // namespace

void MixedTextSettings::Describe(Fields& fields) {
  fields.Add("referenceFontSize", ReferenceFontSize);
  fields.Add("letterWidth", LetterWidth);
  fields.Add("letterToRepeat", LetterToRepeat);
}

Label& MixedTextSettings::GetEngineText() const { return *GetComponent<Label>(); }

// Rounded to a whole size: a template font of 25 at scale 0.5 gives 12.5 and so 13.
float MixedTextSettings::GetEngineFontSize(float scale) const { return std::round(GetEngineText().FontSize() * scale); }

void MixedText::Describe(Fields& fields) { fields.Add("engineTextTemplate", engineTextTemplate_); }

void MixedText::OnEnabled() {
  richTextLabel_ = GetComponent<Label>();
  richTextLabel_->SetRichText(true);
  richTextLabel_->TextChanged.Subscribe<&MixedText::MarkDirty>(this);
  // Twice in each frame, because the layout may resize the label.
  CanvasUpdater::Current().PreLayout.Subscribe<&MixedText::PlaceTexts>(this);
  CanvasUpdater::Current().PostLayout.Subscribe<&MixedText::PlaceTexts>(this);

  const Ref<DynamicLocalize> localize = GetComponent<DynamicLocalize>();
  // Without variables there is nothing to draw yet, so the text isn't made again. It passes
  // through UpdateText at its next localisation.
  const bool hasVariables = !localize->Variables().empty();
  localize->AddPreProcessor(
      this, [this](const std::string& text) { return UpdateText(text); }, hasVariables);
}

void MixedText::OnDisabled() {
  CanvasUpdater::Current().PreLayout.Unsubscribe<&MixedText::PlaceTexts>(this);
  CanvasUpdater::Current().PostLayout.Unsubscribe<&MixedText::PlaceTexts>(this);
  if (richTextLabel_) richTextLabel_->TextChanged.Unsubscribe<&MixedText::MarkDirty>(this);
  // RemovePostProcessor removes pre-processors too. The text is then made again without the
  // invisible spaces, and as TextChanged is already unsubscribed, that doesn't mark the texts for
  // placing.
  if (const Ref<DynamicLocalize> localize = GetComponent<DynamicLocalize>()) localize->RemovePostProcessor(this, true);
  DestroyTextsFrom(0);
}

std::string MixedText::UpdateText(std::string text) {
  // Another value of the same width leaves the label's own text as it is.
  isDirty_ = true;
  insets_.clear();
  for (const LocalizedString::Variable& variable : GetComponent<DynamicLocalize>()->Variables()) {
    // The key {NAME} becomes the tag {%NAME}. As keys are in upper case, the translation must
    // write the tag in upper case too.
    const std::string tag = "{%" + variable.Key.substr(1);
    size_t place = text.find(tag);
    // A variable without a mark gets no inset. FillVariables puts it into the text in the usual
    // way later.
    if (place == std::string::npos) continue;

    // Escaped to suit the template's label and not the surrounding one, because the template's
    // label will show it.
    insets_.push_back({variable.Key, GetVariableText(variable, engineTextTemplate_->GetEngineText().IsRichText())});
    // The colour's last two digits are an alpha of zero, so the letters take up room but can't be
    // seen. The first inset gets the link id inset0.
    const std::string space = fmt::format("<link={}{}><color=#FFFFFF00>{}</color></link>", INSET_LINK_PREFIX,
                                          insets_.size() - 1, MakeSpace(insets_.back()));
    // A variable that occurs several times has one inset but a link at each place. The search goes
    // on behind the inserted space.
    for (; place != std::string::npos; place = text.find(tag, place + space.size())) {
      text.replace(place, tag.size(), space);
    }
  }
  return text;
}

std::string MixedText::MakeSpace(const Inset& inset) const {
  const MixedTextSettings& settings = *engineTextTemplate_;
  const Ref<RichTextFormatter> formatter = GetComponent<RichTextFormatter>();
  // Bold text has another width, so it is measured in the weight in which ShowInset will draw it.
  const bool isBold = formatter && formatter->GetVariableStyle(inset.Key).Bolded;

  // The letters and the variable grow with the label alike, so the count holds for any size.
  const Label& sample = settings.GetEngineText();
  const float width = sample.MeasureText(inset.Text, sample.FontSize(), isBold).x;
  // Rounded up so that the text fits: a width of 130 with letters of 20 gives 6.5 and so 7
  // letters. The limit keeps a very long value from flooding the label.
  const int count = std::min(RoundToInt(std::ceil(width / settings.LetterWidth)), static_cast<int>(MAX_TEXT_LENGTH));
  std::string space;
  for (int i = 0; i < count; ++i) space += settings.LetterToRepeat;
  return space;
}

void MixedText::PlaceTexts() {
  // The mark is cleared before the work, so a change during placing is kept for the next pass. The
  // second call in a frame costs nothing if nothing has changed.
  if (!std::exchange(isDirty_, false)) return;
  const TextLayout& layout = richTextLabel_->Layout();
  size_t slot = 0;
  for (const ShapedText::Link& link : richTextLabel_->Shaped().Links()) {
    // The translation may have links of its own, which are left alone.
    if (!link.Id.starts_with(INSET_LINK_PREFIX)) continue;
    const std::optional<size_t> index = ParseNumber<size_t>(link.Id.substr(INSET_LINK_PREFIX.size()));
    // Skips ids that fit no current inset, and gaps whose last character isn't shown, so no text
    // floats over a part that was cut off.
    if (!index || *index >= insets_.size() || !layout.Places()[link.Last].IsShown) continue;
    const Rect first = layout.GetCharacterRect(link.First), last = layout.GetCharacterRect(link.Last);
    // The space reaches from the first letter's rectangle to the last one's: with 100 to 120 and
    // 220 to 240 across, it is 100 to 240. Slots count the labels in use and not the variables, so
    // a variable shown twice takes two.
    ShowInset(slot++, insets_[*index], Encapsulate(Encapsulate(first, last.Min()), last.Max()));
  }
  DestroyTextsFrom(slot);
}

void MixedText::ShowInset(size_t slot, const Inset& inset, const Rect& space) {
  if (slot == spawnedEngineTexts_.size()) spawnedEngineTexts_.emplace_back();
  Ref<Label>& label = spawnedEngineTexts_[slot];
  // Labels from an earlier pass are used again. One is made only for a new slot or where the old
  // label is gone.
  if (!label) label = Instantiate(engineTextTemplate_->GetEngineText(), &Owner());

  // With a reference size of 36, surrounding text laid out at 18 gives a scale of 0.5, which
  // halves the template's font size.
  const float scale = richTextLabel_->Layout().Size() / engineTextTemplate_->ReferenceFontSize;
  label->SetFontSize(engineTextTemplate_->GetEngineFontSize(scale));
  if (const Ref<RichTextFormatter> formatter = GetComponent<RichTextFormatter>()) {
    const RichTextFormatting::Style style = formatter->GetVariableStyle(inset.Key);
    label->SetBold(style.Bolded);
    label->SetColor(style.Tint);
  }
  label->SetText(inset.Text);
  GetRectTransform(*label).SetSizeDelta(space.Size());
  label->GetTransform().SetLocalPosition({space.Center(), 0});
}

// Works from the end, so the labels in the slots before the given one stay for reuse. With 0 it
// removes all of them.
void MixedText::DestroyTextsFrom(size_t slot) {
  for (; spawnedEngineTexts_.size() > slot; spawnedEngineTexts_.pop_back()) {
    const Ref<Label>& label = spawnedEngineTexts_.back();
    if (!label) continue;
    label->SetEnabled(false);
    label->Owner().Destroy();
  }
}

}  // namespace game
