#include "client/menus/unused/tutorial_pvp_screen.h"

#include <algorithm>

#include "base/log.h"
#include "client/battle/steps/tip_data.h"
#include "client/player/tutorial/tutorial_service.h"
#include "engine/assets/codecs.h"

namespace game {

void TutorialPvpScreen::Describe(Fields& fields) {
  fields.Add("chaptersToShowExplanation", chaptersToShowExplanation_);
  fields.Add("explanationTipId", explanationTipId_);
}

void TutorialPvpScreen::OnStart() {
  const TutorialService& tutorial = Services::Get<TutorialService>();
  const bool areDone = std::ranges::all_of(chaptersToShowExplanation_,
                                           [&](const std::string& chapter) { return tutorial.IsChapterDone(chapter); });
  const TutorialService::Tip* tip = areDone ? nullptr : tutorial.GetTipById(explanationTipId_);
  if (!areDone && !tip) Log::Error("[TutorialPvpScreen] There is no tip '{}'", explanationTipId_);
  // A missing tip must not keep anyone from playing.
  tip ? SendEvent(EXPLANATION_OUTPUT, MakeTipData(*tip)) : SendEvent(DEFAULT_OUTPUT);
}

}  // namespace game
