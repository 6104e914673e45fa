#include "client/toolkit/buttons/limited_input_fields.h"

#include <utility>

#include "base/log.h"
#include "engine/app/app.h"
#include "engine/assets/codecs.h"
#include "engine/text/unicode.h"

namespace game {

void LimitedInputField::InitNameInput(int nameLengthMin, int nameLengthMax, std::string_view text) {
  nameLengthMin_ = nameLengthMin;
  nameLengthMax_ = nameLengthMax;
  SetCharacterLimit(nameLengthMax);
  ShowInitialText(text);
  isInputInitialized_ = true;
  SetInteractable(true);
}

bool LimitedInputField::IsWithinLimits(std::string_view text) const {
  const size_t length = CountUtf16Units(text);
  return std::cmp_greater_equal(length, nameLengthMin_) && std::cmp_less_equal(length, nameLengthMax_);
}

void LimitedInputField::OnStart() {
  if (!isInputInitialized_) SetInteractable(false);
}

void NameInputField::Describe(Fields& fields) {
  InputField::Describe(fields);
  fields.Add("capitalizeName", capitalizeName_);
  fields.Add("randomizeIfEmpty", randomizeIfEmpty_);
  fields.Add("Randomize", &NameInputField::Randomize);
}

void NameInputField::SetText(std::string_view text) {
  if (!capitalizeName_) return InputField::SetText(text);
  InputField::SetText(ToUpperCase(text, App::Current().GetDevice().Facts().Language));
}

void NameInputField::Randomize() {
  const std::string name = Services::Get<NameGenerator>().AutogenerateUserName(nameLengthMin_, nameLengthMax_);
  if (name.empty()) return Log::Warning("Unable to find username that satisfies length constraints.");
  SetText(name);
}

void NameInputField::ShowInitialText(std::string_view username) {
  if (!username.empty() && IsWithinLimits(username)) {
    SetText(username);
  } else if (randomizeIfEmpty_) {
    Randomize();
  }
}

void DescriptionInputField::ShowInitialText(std::string_view text) {
  if (IsWithinLimits(text)) SetText(text);
}

}  // namespace game
