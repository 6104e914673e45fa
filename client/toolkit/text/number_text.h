#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/scene_component.h"

namespace game {

class Label;

/// Shows numbers the way the player's language writes them: "12,500" or "12.500". They follow a change of the language,
/// for as long as the label shows them. Texts with words in them are terms, see `DynamicLocalize`.
///
///     ShowNumber(*price_, 12500);
///     ShowNumbers(*amount_, "{}/{}", {3, 12});
void ShowNumber(Label& label, int64_t number);
void ShowNumbers(Label& label, std::string_view pattern, std::vector<int64_t> numbers);

/// What `ShowNumbers` adds to the object of a label.
class NumberText final : public SceneComponent {
 public:
  void Show(Label& label, std::string_view pattern, std::vector<int64_t> numbers);

 private:
  void OnCreated() override;
  void Write();
  void OnTranslationsChanged();

  Ref<Label> label_;
  std::string pattern_;
  std::vector<int64_t> numbers_;
  std::string text_;  // that it has written
};

}  // namespace game
