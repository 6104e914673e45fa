#pragma once

#include <string>
#include <vector>

#include "client/flow/screen_parts.h"
#include "engine/scene/scene_component.h"

namespace game {

/// On a screen on the way into ranked matches: sends "Default" if those chapters of the tutorial are done. Otherwise it
/// sends "Explanation", with the tip in the entries of tip_data.h.
///
///     TutorialPvpScreen: {chaptersToShowExplanation: [versus], explanationTipId: versus}
class TutorialPvpScreen final : public SceneComponent, public IEventSender {
 public:
  static constexpr const char* DEFAULT_OUTPUT = "Default";
  static constexpr const char* EXPLANATION_OUTPUT = "Explanation";

  void Describe(Fields& fields) override;

 private:
  void OnStart() override;

  std::vector<std::string> chaptersToShowExplanation_;
  std::string explanationTipId_;
};

}  // namespace game
