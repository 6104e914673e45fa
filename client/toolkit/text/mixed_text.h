// Draws some variables of a localised label in another font or style, each as a label of its own over an empty space.
// The translation marks them with a per cent sign: "Victory over {%NAME}!"
//
//     DynamicLocalize: {term: victory_over}
//     MixedText: {engineTextTemplate: kit/mixed_text_name.yaml}
//
// The root of that template has a `Label`, and
//
//     MixedTextSettings:
//       referenceFontSize: 36      # the size of the surrounding text that the template is made for
//       letterToRepeat: a          # the space is made of this letter, invisibly
//       letterWidth: 20            # its width at that size
#pragma once

#include <string>
#include <vector>

#include "engine/math/rect.h"
#include "engine/scene/scene_component.h"

namespace game {

class Label;

class MixedTextSettings final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

  Label& GetEngineText() const;
  float GetEngineFontSize(float scale) const;

  float ReferenceFontSize = 36;
  float LetterWidth = 20;
  std::string LetterToRepeat = "a";
};

class MixedText final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

 private:
  /// A variable that it draws.
  struct Inset {
    std::string Key;
    std::string Text;
  };

  void OnEnabled() override;
  void OnDisabled() override;

  std::string UpdateText(std::string text);
  std::string MakeSpace(const Inset& inset) const;
  void MarkDirty(Label&) { isDirty_ = true; }
  void PlaceTexts();
  void ShowInset(size_t slot, const Inset& inset, const Rect& space);
  void DestroyTextsFrom(size_t slot);

  Ref<MixedTextSettings> engineTextTemplate_;
  Ref<Label> richTextLabel_;
  std::vector<Inset> insets_;
  std::vector<Ref<Label>> spawnedEngineTexts_;
  bool isDirty_ = false;
};

}  // namespace game
