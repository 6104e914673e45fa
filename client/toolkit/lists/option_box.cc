/*
 * Keeps an index into a list of options and shows the one it points at. Clicks on the box or its
 * buttons go through Step to SetValue, which raises `ValueChanged`, while new options, animated
 * fields and a change of translations only refresh what is shown. The index may lie beyond the
 * options, as after they were replaced, so it is clamped before it picks one.
 */
#include "client/toolkit/lists/option_box.h"

#include <algorithm>
#include <utility>

#include "client/toolkit/text/localization.h"
#include "engine/app/app.h"
#include "engine/assets/codecs.h"

namespace game {

void OptionBox::OptionData::Describe(Fields& fields) {
  fields.Add("text", Text);
  fields.Add("image", Picture);
  fields.Add("term", TextTerm);
}

void OptionBox::Describe(Fields& fields) {
  Selectable::Describe(fields);
  fields.Add("captionText", captionText_);
  fields.Add("captionImage", captionImage_);
  fields.Add("prevButton", prevButton_);
  fields.Add("nextButton", nextButton_);
  fields.Add("value", value_);
  fields.Add("options", options_);
  fields.Add("onValueChanged", ValueChanged);
}

void OptionBox::OnFieldsAnimated() {
  Selectable::OnFieldsAnimated();
  RefreshShownValue();
}

void OptionBox::OnCreated() {
  Follow<&OptionBox::RefreshShownValue>(App::Current().TranslationsChanged);
  // The buttons are widgets of their own, and don't know when the box is switched off.
  for (const auto& [button, direction] : {std::pair(prevButton_, -1), std::pair(nextButton_, 1)}) {
    if (!button) continue;
    // The step is copied into the action, because the loop variable is gone by the time of a
    // click.
    button->Clicked.Subscribe(this, [this, step = direction] {
      if (IsUsable()) Step(step);
    });
  }
}

void OptionBox::SetValue(int value) {
  if (value == value_ || options_.empty()) return;
  value_ = ClampIndex(value);
  // Listeners run after this, so they find the new option on show.
  RefreshShownValue();
  ValueChanged.Raise(value_);
}

void OptionBox::SetOptions(std::vector<OptionData> options) {
  options_ = std::move(options);
  RefreshShownValue();
}

void OptionBox::AddOptions(const std::vector<OptionData>& options) {
  options_.insert(options_.end(), options.begin(), options.end());
  RefreshShownValue();
}

void OptionBox::OnPointerClick(PointerEventData& event) {
  if (Accepts(event)) OnClickNext();
}

// Needs at least one option: otherwise the upper bound is -1, below the lower one, which
// std::clamp doesn't allow. Its callers check that first.
int OptionBox::ClampIndex(int index) const { return std::clamp(index, 0, OptionCount() - 1); }

void OptionBox::Step(int direction) {
  // Adding the count keeps the sum from being negative, which % would pass on. With 3 options, a
  // step back from 0 gives (0 + 3 - 1) % 3 = 2.
  if (!options_.empty()) SetValue((ClampIndex(value_) + OptionCount() + direction) % OptionCount());
}

void OptionBox::RefreshShownValue() {
  // Without options, a blank one empties the caption and switches the image off.
  const OptionData shown = options_.empty() ? OptionData() : options_[static_cast<size_t>(ClampIndex(value_))];
  const std::string& term = shown.TextTerm.Key;
  if (captionText_) captionText_->SetText(term.empty() ? shown.Text : ToString(LocalizedString{term}));
  if (!captionImage_) return;
  captionImage_->SetSprite(shown.Picture);
  captionImage_->SetEnabled(static_cast<bool>(shown.Picture));
}

}  // namespace game
