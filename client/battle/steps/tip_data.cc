/*
 * Packs a tip's header, texts and image references into a new data channel, copying the repeated
 * fields into vectors because the keys are typed so.
 */
#include "client/battle/steps/tip_data.h"

#include "schemas/client/tutorial.pb.h"

namespace game {

EventData MakeTipData(const client::TutorialData::TutorialTipData& tip) {
  const std::vector<std::string> texts(tip.stiptexts().begin(), tip.stiptexts().end());
  const std::vector<std::string> images(tip.stipimagereferences().begin(), tip.stipimagereferences().end());
  return std::make_shared<DataChannel>(
      DataChannel{{TIP_TITLE, tip.stipheader()}, {TIP_TEXTS, texts}, {TIP_IMAGES, images}});
}

}  // namespace game
