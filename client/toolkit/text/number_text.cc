/*
 * Writes numbers into a label in the format of the current language, and remembers the pattern and
 * the numbers in a component on the label's object. When the translations change, that component
 * formats them again, but only if the label still has exactly the text it wrote last. Otherwise it
 * would overwrite a text that came from elsewhere.
 */
#include "client/toolkit/text/number_text.h"

#include <utility>

#include "engine/app/app.h"
#include "engine/localization/number_format.h"
#include "engine/scene/scene_object.h"
#include "engine/text/label.h"

namespace game {

void ShowNumber(Label& label, int64_t number) { ShowNumbers(label, "{}", {number}); }

void ShowNumbers(Label& label, std::string_view pattern, std::vector<int64_t> numbers) {
  Ref<NumberText> text = label.GetComponent<NumberText>();
  // One component per object is used again, so a later call replaces the earlier pattern and
  // numbers.
  if (!text) text = label.Owner().AddComponent<NumberText>();
  text->Show(label, pattern, std::move(numbers));
}

void NumberText::Show(Label& label, std::string_view pattern, std::vector<int64_t> numbers) {
  label_ = &label;
  pattern_ = pattern;
  numbers_ = std::move(numbers);
  Write();
}

void NumberText::OnCreated() { App::Current().TranslationsChanged.Subscribe<&NumberText::OnTranslationsChanged>(this); }

void NumberText::Write() {
  text_.clear();
  std::string_view rest = pattern_;
  // The pattern needs a "{}" for each number, and they are filled from left to right: "{}/{}" with
  // 3 and 12 gives "3/12". What follows the last place is appended after the loop.
  for (const int64_t number : numbers_) {
    const size_t place = rest.find("{}");
    text_.append(rest.substr(0, place)).append(FormatNumber(number));
    rest.remove_prefix(place + 2);
  }
  label_->SetText(text_.append(rest));
}

void NumberText::OnTranslationsChanged() {
  // The label may have got another text since.
  if (label_ && label_->Text() == text_) Write();
}

}  // namespace game
