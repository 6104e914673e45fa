// Tips for units that aren't played like others.
#pragma once

#include "client/toolkit/buttons/button_event_sender.h"
#include "client/toolkit/object_display.h"

namespace game {

class Entity;

struct UnitHelpUtils {
  static bool HasHelp(const Entity& unit);
  /// The unit's texts and pictures, for a popup. Only if it has help.
  static EventData GetHelpPopupData(const Entity& unit);
};

/// Hides its object unless the unit has help. The event "Help" then takes the texts to a popup.
///
///     UnitHelpButton: {}
///     Button: {onClick: [OpenHelp]}
class UnitHelpButton final : public BaseObjectDisplay<Shared<Entity>>, public IEventSender {
 public:
  static constexpr const char* HELP_OUTPUT = "Help";

  void Describe(Fields& fields) override;

 private:
  void OnDataChanged() override;
  void OpenHelp();
};

}  // namespace game
