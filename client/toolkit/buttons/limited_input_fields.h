#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/widgets/input_field.h"

namespace game {

/// An input field with limits for the length of its text, in UTF-16 units. It is locked until it has got them.
class LimitedInputField : public InputField {
 public:
  /// Sets the limits, shows the text if it is within them, and unlocks the field.
  void InitNameInput(int nameLengthMin, int nameLengthMax, std::string_view text);
  bool IsInputInitialized() const { return isInputInitialized_; }
  virtual void SetText(std::string_view text) { InputField::SetText(text); }

 protected:
  bool IsWithinLimits(std::string_view text) const;
  virtual void ShowInitialText(std::string_view text) = 0;

  int nameLengthMin_ = 0;
  int nameLengthMax_ = 0;

 private:
  void OnStart() override;

  bool isInputInitialized_ = false;
};

/// The service that makes up names. The library that has the word lists provides it.
struct NameGenerator final : Object {
  /// Returns an empty text if it finds none.
  std::function<std::string(int minLength, int maxLength)> AutogenerateUserName;
};

/// For the name of a player or an alliance. input_field.h has the other fields.
///
///     NameInputField: {label: Text, capitalizeName: false, randomizeIfEmpty: false}      # both true by default
class NameInputField final : public LimitedInputField {
 public:
  void Describe(Fields& fields) override;

  /// In capitals, if it has `capitalizeName`.
  void SetText(std::string_view text) override;
  /// Shows a made-up name within the limits.
  void Randomize();

  bool IsNameValidLength(std::string_view name) const { return IsWithinLimits(name); }
  bool IsNameValidLength() const { return IsWithinLimits(Text()); }

 private:
  void ShowInitialText(std::string_view username) override;

  bool capitalizeName_ = true;
  bool randomizeIfEmpty_ = true;
};

///     DescriptionInputField: {label: Text, multiLine: true}
class DescriptionInputField final : public LimitedInputField {
 public:
  bool IsTextValidLength(std::string_view text) const { return IsWithinLimits(text); }
  bool IsTextValidLength() const { return IsWithinLimits(Text()); }

 private:
  void ShowInitialText(std::string_view text) override;
};

}  // namespace game
