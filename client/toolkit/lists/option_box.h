#pragma once

#include <string>
#include <vector>

#include "engine/assets/wired_event.h"
#include "engine/canvas/image.h"
#include "engine/localization/term.h"
#include "engine/text/label.h"
#include "engine/widgets/button.h"

//     OptionBox:
//       captionText: Text
//       captionImage: Icon
//       prevButton: Previous
//       nextButton: Next
//       options: [{term: any_rating}, {text: "500", image: ui/icons/trophy.svg}]
//       value: 0
//       onValueChanged: []
//
// selectable.h has the other fields, and kit/option_box.yaml is a finished one.

namespace game {

/// Shows one of several options, and steps through them in a circle. A click on the box itself steps forward.
class OptionBox final : public Selectable, public IPointerClickHandler, public ICancelHandler {
 public:
  struct OptionData {
    void Describe(Fields& fields);

    std::string Text = {};
    Ref<Sprite> Picture = {};
    /// Takes the place of the text, and follows the language.
    Term TextTerm = {};
  };

  void Describe(Fields& fields) override;
  void OnFieldsAnimated() override;

  int Value() const { return value_; }
  /// The index is clamped. Does nothing without options.
  void SetValue(int value);

  // Changing the options leaves the value as it is, and raises nothing.
  const std::vector<OptionData>& Options() const { return options_; }
  void SetOptions(std::vector<OptionData> options);
  void AddOptions(const std::vector<OptionData>& options);
  void ClearOptions() { SetOptions({}); }

  void OnClickNext() { Step(1); }
  void OnClickPrev() { Step(-1); }
  void OnPointerClick(PointerEventData& event) override;
  void OnCancel(BaseEventData&) override { Select(); }

  WiredEvent<int> ValueChanged;

 private:
  void OnCreated() override;

  int OptionCount() const { return static_cast<int>(options_.size()); }
  int ClampIndex(int index) const;
  void Step(int direction);
  void RefreshShownValue();

  Ref<Label> captionText_;
  Ref<Image> captionImage_;
  Ref<Button> prevButton_;
  Ref<Button> nextButton_;
  int value_ = 0;
  std::vector<OptionData> options_;
};

}  // namespace game
