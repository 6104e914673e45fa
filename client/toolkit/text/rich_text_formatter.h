// Makes the variables of the `DynamicLocalize` on its object stand out, without tags in the translations.
//
//     RichTextFormatter: {formatting: styles/highlights.yaml}
//
// That is a data asset, in which the first match wins. Other variables keep the label's colour.
//
//     RichTextFormattingGroup:
//       formattings:
//         - {keys: [NUM, GOLD], style: {color: "#FFC83A", bolded: true}}
//         - {anyKey: true, style: {color: "#7CD4FF"}}
#pragma once

#include <string>
#include <vector>

#include "engine/assets/asset.h"
#include "engine/math/color.h"
#include "engine/scene/scene_component.h"

namespace game {

struct RichTextFormatting {
  struct Style {
    void Describe(Fields& fields);

    Color Tint = WHITE;
    bool Bolded = false;
  };

  void Describe(Fields& fields);
  /// The key is canonical, such as "{NUM}".
  bool MatchKey(std::string_view key) const;

  bool AnyKey = false;
  std::vector<std::string> Keys;
  Style Look;
};

class RichTextFormattingGroup final : public Asset {
 public:
  void Describe(Fields& fields) override;
  /// Null if none matches.
  const RichTextFormatting* FindFormatting(std::string_view key) const;

 private:
  std::vector<RichTextFormatting> formattings_;
};

class RichTextFormatter final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

  RichTextFormatting::Style GetVariableStyle(std::string_view key) const;
  std::string DecorateVariable(std::string_view variableKey, std::string_view replacement) const;

 private:
  void OnEnabled() override;
  void OnDisabled() override;

  Ref<RichTextFormattingGroup> formatting_;
};

}  // namespace game
