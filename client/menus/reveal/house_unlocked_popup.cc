#include "client/menus/reveal/house_unlocked_popup.h"

#include <algorithm>
#include <array>

#include "base/log.h"
#include "client/toolkit/text/dynamic_localize.h"
#include "engine/animation/animator.h"
#include "engine/assets/codecs.h"
#include "engine/audio/audio_manager.h"

namespace game {
namespace {

constexpr char ANIM_PARAM_LOCKED[] = "Locked";
constexpr char ANIM_PARAM_UNLOCK[] = "Unlock";
constexpr char ANIM_PARAM_UNLOCKED[] = "Unlocked";
constexpr char ANIM_PARAM_HIGHLIGHT[] = "Highlight";

// In seconds. Each step is followed by the wait of its place: the house, its first and its second link.
constexpr double INITIAL_DELAY = 0.75;
constexpr double CONNECTION_DELAY = 2;
constexpr double BLOCK_DELAY = 1;

}  // namespace

void HouseUnlockedPopup::Describe(Fields& fields) {
  fields.Add("title", title_);
  fields.Add("message", message_);
  fields.Add("houseStyles", houseStyles_);
  fields.Add("houseWill", houseWill_);
  fields.Add("houseEntropy", houseEntropy_);
  fields.Add("houseSpirit", houseSpirit_);
  fields.Add("houseRage", houseRage_);
  fields.Add("connectionWillEntropy", connectionWillEntropy_);
  fields.Add("connectionWillSpirit", connectionWillSpirit_);
  fields.Add("connectionRageEntropy", connectionRageEntropy_);
  fields.Add("connectionRageSpirit", connectionRageSpirit_);
  fields.Add("blockWillRage", blockWillRage_);
  fields.Add("blockSpiritEntropy", blockSpiritEntropy_);
  fields.Add("houseAudio", houseAudio_);
  fields.Add("connectionAudio", connectionAudio_);
  fields.Add("blockAudio", blockAudio_);
}

std::vector<HouseUnlockedPopup::Part> HouseUnlockedPopup::Parts() const {
  using enum core::House;
  return {{houseWill_, {Will}, houseAudio_},
          {houseEntropy_, {Entropy}, houseAudio_},
          {houseSpirit_, {Spirit}, houseAudio_},
          {houseRage_, {Rage}, houseAudio_},
          {connectionWillEntropy_, {Will, Entropy}, connectionAudio_},
          {connectionWillSpirit_, {Will, Spirit}, connectionAudio_},
          {connectionRageSpirit_, {Rage, Spirit}, connectionAudio_},
          {connectionRageEntropy_, {Rage, Entropy}, connectionAudio_},
          {blockWillRage_, {Will, Rage}, blockAudio_},
          {blockSpiritEntropy_, {Spirit, Entropy}, blockAudio_}};
}

void HouseUnlockedPopup::ReceiveInput(const std::string&, const EventData& eventData) {
  if (!eventData->Has(DATA_NEW_HOUSE.ID)) return;
  oldHouses_ = eventData->Get(DATA_OLD_HOUSES);
  newHouse_ = eventData->Get(DATA_NEW_HOUSE);
  const HouseStyle* style = houseStyles_->GetEntry(newHouse_);
  if (!style) {
    return Log::Warning("[HouseUnlockedPopup] following house not supportd: {}", core::House_Name(newHouse_));
  }
  title_->SetVariable("ARG0", style->HouseNameTerm);
  message_->SetVariable("ARG0", style->HouseNameTerm);
  for (const Part& part : Parts()) {
    const bool isOld = std::ranges::includes(oldHouses_, part.Houses);
    part.Look->SetTrigger(isOld ? ANIM_PARAM_UNLOCKED : ANIM_PARAM_LOCKED);
    part.Look->SetBool(ANIM_PARAM_HIGHLIGHT, false);
  }
  StopAllRoutines();
  Start(Unlock());
}

void HouseUnlockedPopup::OnPlayingUITransition(float, OpenState state) {
  if (state == OpenState::Opened) isOpened_ = true;
}

Routine HouseUnlockedPopup::Unlock() {
  while (!isOpened_) co_await NextFrame();
  co_await Seconds(INITIAL_DELAY);
  std::set<core::House> houses = oldHouses_;
  houses.insert(newHouse_);
  constexpr std::array DELAYS = {CONNECTION_DELAY, CONNECTION_DELAY, BLOCK_DELAY, 0.0};
  for (size_t step = 0; const Part& part : Parts()) {
    if (!part.Houses.contains(newHouse_)) continue;
    const double delay = DELAYS.at(step++);
    if (!std::ranges::includes(houses, part.Houses)) continue;
    part.Look->Owner().SetAsLastSibling();  // the swords of both feuds clash at the same place
    part.Look->SetBool(ANIM_PARAM_HIGHLIGHT, part.Houses.size() == 1);
    part.Look->SetTrigger(ANIM_PARAM_UNLOCK);
    AudioManager::Play(part.Sound);
    co_await Seconds(delay);
  }
}

}  // namespace game
