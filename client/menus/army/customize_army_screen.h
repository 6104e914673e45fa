#pragma once

#include "client/flow/screen_parts.h"
#include "client/toolkit/displays/compound_display.h"
#include "client/toolkit/effects/transition_listener.h"

namespace game {

class ArmySelector;
class ArmySlotCollectionDisplay;
class Entity;
class PlayerArmy;
class ScrollRectPaginator;
class UnitLibraryDisplay;

/// The screen on which the player builds armies. Changes go to the server when it closes, and when the application is
/// put into the background.
///
///     CustomizeArmyScreen:
///       libraryDisplay: Library/Items
///       libraryPaginator: Library
///       armySelector: Armies
///       slotDisplay: Slots
///       armyDisplay: Army       # a CompoundArmyDisplay, which gets the chosen army
class CustomizeArmyScreen final : public SceneComponent,
                                  public IEventSender,
                                  public IDataInteractor,
                                  public IInputReceiver,
                                  public IUITransitionListener {
 public:
  static constexpr const char* INSPECT_UNIT_EVENT = "Inspect";

  void Describe(Fields& fields) override;

  void InspectUnit(const Shared<Entity>& unit);

  void ReceiveInput(const std::string& inputEvent, const EventData& eventData) override;
  void OnTransitionStateChanged(OpenState state) override;

 private:
  void OnCreated() override;
  void OnStart() override;
  void OnDestroyed() override;

  void ShowArmy(const Shared<PlayerArmy>& army);

  Ref<UnitLibraryDisplay> libraryDisplay_;
  Ref<ScrollRectPaginator> libraryPaginator_;
  Ref<ArmySelector> armySelector_;
  Ref<ArmySlotCollectionDisplay> slotDisplay_;
  Ref<CompoundObjectDisplay<Shared<PlayerArmy>>> armyDisplay_;
};

}  // namespace game
