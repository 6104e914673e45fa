#pragma once

#include "client/flow/screen_parts.h"
#include "client/menus/alliance/alliance_converters.h"
#include "client/menus/army/army_displays.h"
#include "client/menus/keys/key_type_displays.h"
#include "schemas/protocol/alliance_chat.pb.h"

namespace game {

class AllianceChatMsgsToChatMsgListConverter final
    : public BaseConverterDisplay<Shared<dtos::alliancemessaging::ChatMsgs>,
                                  List<Shared<dtos::alliancemessaging::ChatMsg>>> {
  List<Shared<dtos::alliancemessaging::ChatMsg>> Convert(
      const Shared<dtos::alliancemessaging::ChatMsgs>& batch) const override {
    return batch ? MakeList(Share(batch->msgs())) : nullptr;
  }
};

///     ArmyFullEvents: {ignoreChangeOfArmy: true, armyFull: [...], armyNotFull: [...]}
class ArmyFullEvents final : public ArmyFillEvents {
 public:
  void Describe(Fields& fields) override { DescribeEvents(fields, "armyFull", "armyNotFull"); }
  bool IsFull() const { return IsFilled(); }
};

/// Announces the key maker, with the keys that are charged there.
///
///     KeymakerUnlockedPopup: {keyCollectionDisplay: Keys}
class KeymakerUnlockedPopup final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnStart() override;

  Ref<KeyTypeCollectionDisplay> keyCollectionDisplay_;
};

}  // namespace game
