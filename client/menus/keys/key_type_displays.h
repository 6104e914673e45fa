// What the player is told about whole types of keys.
#pragma once

#include <string>
#include <vector>

#include "client/flow/screen_parts.h"
#include "client/menus/keys/key_styles.h"
#include "client/toolkit/displays/collection_display.h"
#include "client/toolkit/displays/style_libraries.h"

namespace game {

class DynamicLocalize;
class Image;

///     KeyTypeDisplay: {styles: styles/keys.yaml, keyIcon: Icon, keyName: Name}
class KeyTypeDisplay final : public BaseObjectDisplay<core::KeyType> {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnDataChanged() override;

  Ref<KeyStyleLibrary> styles_;
  Ref<Image> keyIcon_;
  Ref<DynamicLocalize> keyName_;
};

class KeyTypeCollectionDisplay final : public BaseObjectCollectionDisplay<core::KeyType> {};

/// Shows what keys there are in campaigns or arenas, and whose units they hold. The key maker opens it.
/// menus/keys/key_info.yaml shows its fields.
class KeyInfoPopup final : public SceneComponent, public IInputReceiver {
 public:
  static constexpr DataKey<List<core::KeyType>> KEY_INFO_DATA_KEY{"keyinfo"};
  static constexpr DataKey<bool> KEY_INFO_PVP_KEY{"keyinfo_pvp"};

  void Describe(Fields& fields) override;
  void ReceiveInput(const std::string& inputEvent, const EventData& eventData) override;

 private:
  void OnCreated() override;
  std::string AppendHouses(const std::string& text) const;

  Ref<HouseStyleLibrary> houseStyles_;
  Ref<SceneObject> housesContainer_;
  Ref<SceneObject> houseTemplate_;
  Ref<DynamicLocalize> keyHousesLabel_;
  Term keyHousesPve_, keyHousesPvp_;
  Ref<KeyTypeCollectionDisplay> keyCollectionDisplay_;
  std::vector<core::House> houses_;
};

}  // namespace game
