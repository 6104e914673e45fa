#pragma once

#include <set>
#include <string>
#include <vector>

#include "client/flow/screen_parts.h"
#include "client/toolkit/displays/style_libraries.h"
#include "client/toolkit/effects/transition_listener.h"
#include "engine/scene/scene_component.h"

namespace game {

class Animator;
class AudioAsset;
class DynamicLocalize;

/// Shows how the new house stands to those that the player had. Each field is an animator with the triggers "Locked",
/// "Unlocked" and "Unlock"; those of houses have the bool "Highlight" too.
///
///     HouseUnlockedPopup:
///       title: Title
///       message: Message
///       houseStyles: styles/houses.yaml
///       houseWill: Will                     # and houseEntropy, houseSpirit, houseRage
///       connectionWillEntropy: WillEntropy  # and connectionWillSpirit, connectionRageEntropy, connectionRageSpirit
///       blockWillRage: WillRage             # and blockSpiritEntropy
///       houseAudio: unlocked.yaml           # and connectionAudio, blockAudio
class HouseUnlockedPopup final : public SceneComponent, public IInputReceiver, public IUITransitionListener {
 public:
  static constexpr DataKey<std::set<core::House>> DATA_OLD_HOUSES{"OLD_HOUSES"};
  static constexpr DataKey<core::House> DATA_NEW_HOUSE{"NEW_HOUSES"};

  void Describe(Fields& fields) override;
  void ReceiveInput(const std::string& inputEvent, const EventData& eventData) override;
  void OnPlayingUITransition(float progress, OpenState state) override;

 private:
  /// A house, or what stands between two of them.
  struct Part {
    Ref<Animator> Look;
    std::set<core::House> Houses;
    Ref<AudioAsset> Sound;
  };

  std::vector<Part> Parts() const;
  Routine Unlock();

  Ref<DynamicLocalize> title_;
  Ref<DynamicLocalize> message_;
  Ref<HouseStyleLibrary> houseStyles_;
  Ref<Animator> houseWill_, houseEntropy_, houseSpirit_, houseRage_;
  Ref<Animator> connectionWillEntropy_, connectionWillSpirit_, connectionRageEntropy_, connectionRageSpirit_;
  Ref<Animator> blockWillRage_, blockSpiritEntropy_;
  Ref<AudioAsset> houseAudio_, connectionAudio_, blockAudio_;

  std::set<core::House> oldHouses_;
  core::House newHouse_ = core::NoHouse;
  bool isOpened_ = false;
};

}  // namespace game
