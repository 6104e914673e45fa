#pragma once

#include <string>
#include <vector>

#include "client/flow/screen_parts.h"
#include "client/menus/keys/bonus_key_forge.h"
#include "client/menus/keys/forge_display.h"

namespace game {

class DynamicLocalize;

/// The player's forges and the two bonus keys. The input that opens it says what the player was doing, and a button
/// goes on with that. menus/keys/key_maker.yaml shows its fields.
class KeyMakerScreen final : public SceneComponent, public IEventSender, public IDataInteractor, public IInputReceiver {
 public:
  static constexpr DataKey<std::string> LAST_USED_INPUT_KEY{"keymaker_lastinput"};
  static constexpr char CAMPAIGN_INPUT[] = "Campaign";
  static constexpr char PVP_INPUT[] = "PvP";
  static constexpr char EVENT_INPUT[] = "Event";
  static constexpr char RESUME_INPUT[] = "Resume";
  static constexpr char BACK_INPUT[] = "Back";

  static constexpr char GACHA_OUTPUT[] = "Gacha";
  static constexpr char CRAFT_KEY_OUTPUT[] = "Craft_Key";
  static constexpr char KEY_INFO_OUTPUT[] = "Key_Info";

  void Describe(Fields& fields) override;
  void ReceiveInput(const std::string& inputEvent, const EventData& eventData) override;

  void ShowCraftingDialog(const Shared<Forge>& forge, const Shared<core::GachaKey>& key);
  void UseKey(const std::string& forgeId);
  void UseBonusKey(dtos::inventory::ProgressType keyType);
  void ShowBonusKeyInfo(const std::string& keyId);

 private:
  /// What the popup says about the keys of one way to play.
  struct KeyTypeInfo {
    void Describe(Fields& fields);

    Term TitleTerm, SubtitleTerm, DescriptionTerm;
    std::vector<core::KeyType> KeyTypes;
  };

  void OnStart() override;
  void ShowForges();
  void ShowBonusKeys();
  void ShowContinueButton() const;
  void ShowCampaignKeysInfo() { ShowKeyInfo(campaignKeysInfo_, false); }
  void ShowPvpKeysInfo() { ShowKeyInfo(pvpKeysInfo_, true); }
  void ShowKeyInfo(const KeyTypeInfo& info, bool pvp);

  Ref<ForgeCollectionDisplay> pveForgesDisplay_;
  Ref<ForgeCollectionDisplay> pvpForgesDisplay_;
  Ref<BonusKeyForgeDisplay> storyBonusKey_;
  Ref<BonusKeyForgeDisplay> versusBonusKey_;
  Ref<SceneObject> nextZozizButton_, nextBattleButton_;
  Ref<DynamicLocalize> nextZozizLabel_;
  KeyTypeInfo campaignKeysInfo_;
  KeyTypeInfo pvpKeysInfo_;
  std::string highlightedForge_;
};

}  // namespace game
