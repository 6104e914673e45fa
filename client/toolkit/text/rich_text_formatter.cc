/*
 * Wraps the variables of a localised text in colour tags, and in bold ones where the style asks
 * for it. While enabled, the component is registered as a decorator on the `DynamicLocalize`
 * beside it, which hands over a key and its value. The key is looked up in the group of
 * formattings, and the label's own colour serves when none matches.
 */
#include "client/toolkit/text/rich_text_formatter.h"

#include <fmt/format.h>

#include <algorithm>

#include "client/toolkit/text/dynamic_localize.h"
#include "engine/assets/codecs.h"
#include "engine/text/label.h"

namespace game {

void RichTextFormatting::Style::Describe(Fields& fields) {
  fields.Add("color", Tint);
  fields.Add("bolded", Bolded);
}

void RichTextFormatting::Describe(Fields& fields) {
  fields.Add("anyKey", AnyKey);
  fields.Add("keys", Keys);
  fields.Add("style", Look);
}

bool RichTextFormatting::MatchKey(std::string_view key) const {
  // The asset may hold bare keys such as NUM, so each is made canonical before it is compared. The
  // argument has to be canonical already.
  return AnyKey || std::ranges::any_of(Keys, [&](const std::string& own) { return CanonizeKey(own) == key; });
}

void RichTextFormattingGroup::Describe(Fields& fields) { fields.Add("formattings", formattings_); }

const RichTextFormatting* RichTextFormattingGroup::FindFormatting(std::string_view key) const {
  for (const RichTextFormatting& formatting : formattings_) {
    if (formatting.MatchKey(key)) return &formatting;
  }
  return nullptr;
}

void RichTextFormatter::Describe(Fields& fields) { fields.Add("formatting", formatting_); }

RichTextFormatting::Style RichTextFormatter::GetVariableStyle(std::string_view key) const {
  if (const RichTextFormatting* match = formatting_ ? formatting_->FindFormatting(key) : nullptr) return match->Look;
  const Ref<Label> label = GetComponent<Label>();
  return {label ? label->GetColor() : WHITE, false};
}

std::string RichTextFormatter::DecorateVariable(std::string_view variableKey, std::string_view replacement) const {
  const RichTextFormatting::Style style = GetVariableStyle(variableKey);
  if (style.Bolded) return fmt::format("<b><color={}>{}</color></b>", ToRGBHex(style.Tint), replacement);
  return fmt::format("<color={}>{}</color>", ToRGBHex(style.Tint), replacement);
}

void RichTextFormatter::OnEnabled() {
  const Ref<DynamicLocalize> label = GetComponent<DynamicLocalize>();
  // The component is also the handle by which OnDisabled removes the decorator. The lambda
  // captures `this`, so it mustn't stay registered longer than the component lives.
  label->AddVariableDecorator(
      this, [this](const std::string& key, const std::string& value) { return DecorateVariable(key, value); });
  // A label often gets its variables while it is still inactive.
  if (!label->Variables().empty()) label->Localize();
}

void RichTextFormatter::OnDisabled() {
  if (const Ref<DynamicLocalize> label = GetComponent<DynamicLocalize>()) label->RemoveVariableDecorator(this);
}

}  // namespace game
