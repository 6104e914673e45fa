#include "client/menus/army/customize_army_screen.h"

#include <utility>

#include "client/content/documents.h"
#include "client/menus/army/army_slots.h"
#include "client/menus/army/unit_library.h"
#include "client/player/data/player_data_service.h"
#include "client/toolkit/lists/drag_handler.h"
#include "client/toolkit/lists/scroll_rect_paginator.h"
#include "client/units/army_selector.h"
#include "client/units/unit_data_key.h"
#include "engine/canvas/layout.h"
#include "engine/input/input.h"
#include "simulation/entities/entity_library.h"
#include "simulation/units/deployment_components.h"

namespace game {
namespace {

/// What all screens of one run have in common.
struct ArmyScreens {
  /// A closing screen is still there when the next one opens.
  void Add() {
    if (++Count > 1) return;
    WasMultiTouchEnabled = Input::Current().IsMultiTouchEnabled();
    Input::Current().SetMultiTouchEnabled(false);
  }
  void Remove() {
    if (--Count == 0) Input::Current().SetMultiTouchEnabled(WasMultiTouchEnabled);
  }

  int Count = 0;
  bool WasMultiTouchEnabled = true;
  int SelectedLibraryPage = 0;
};

ArmyScreens& Screens() { return App::Current().Global<ArmyScreens>(); }

/// All units that the player can field or win.
List<Shared<Entity>> ListUnits() {
  const auto library = GetDocument<EntityLibrary>();
  const LocalPlayerData& player = Services::Get<PlayerDataService>().Data();
  std::vector<Shared<Entity>> units;
  for (size_t position = 0; const Entity* entity = library->Next(&position);) {
    const auto* unit = entity->TryGetComponent<InventoryUnitComponent>();
    if (unit && (!unit->IsHidden() || player.GetUnit(entity->UID()))) units.emplace_back(library, entity);
  }
  return MakeList(std::move(units));
}

/// When a tester has closed the engine, there is no service any more.
void SaveArmies() {
  if (const auto player = Services::Find<PlayerDataService>()) player->SaveDirtyArmies();
}

}  // namespace

void CustomizeArmyScreen::Describe(Fields& fields) {
  fields.Add("libraryDisplay", libraryDisplay_);
  fields.Add("libraryPaginator", libraryPaginator_);
  fields.Add("armySelector", armySelector_);
  fields.Add("slotDisplay", slotDisplay_);
  fields.Add("armyDisplay", armyDisplay_);
}

void CustomizeArmyScreen::OnCreated() { Screens().Add(); }

void CustomizeArmyScreen::OnStart() {
  const auto inspect = [this](const Shared<Entity>& unit) { InspectUnit(unit); };
  libraryDisplay_->Events.UnitClicked.Subscribe(this, inspect);
  slotDisplay_->UnitClicked.Subscribe(this, inspect);
  libraryDisplay_->Events.BeganDraggingUnit.Subscribe(
      this, [this](const auto& unit) { slotDisplay_->OnStartedDragging(*unit); });
  libraryDisplay_->Events.StoppedDraggingUnit.Subscribe(this,
                                                        [this](const auto&) { slotDisplay_->OnStoppedDragging(); });
  libraryDisplay_->Events.RefusedUnit.Subscribe(this, [this](const auto& unit) { slotDisplay_->OnRefused(*unit); });
  armySelector_->ArmySelected.Subscribe<&CustomizeArmyScreen::ShowArmy>(this);

  armySelector_->FollowPlayer();
  libraryDisplay_->SetData(ListUnits());
  App::Current().PauseChanged.Subscribe(this, [](bool isPaused) {
    if (isPaused) Services::Get<PlayerDataService>().SaveDirtyArmies();
  });

  CanvasUpdater::Current().Update();
  libraryPaginator_->SetPage(Screens().SelectedLibraryPage, true);
  libraryPaginator_->PageChanged.Subscribe(this, [](int page) { Screens().SelectedLibraryPage = page; });
}

void CustomizeArmyScreen::OnDestroyed() {
  Screens().Remove();
  SaveArmies();
}

void CustomizeArmyScreen::OnTransitionStateChanged(OpenState state) {
  if (state != OpenState::Closing) return;
  for (const Ref<DragHandler>& handler : GetComponentsInChildren<DragHandler>()) handler->AbortDrag();
  SaveArmies();
}

void CustomizeArmyScreen::ReceiveInput(const std::string& inputEvent, const EventData&) {
  if (inputEvent != "Back") Screens().SelectedLibraryPage = 0;
}

void CustomizeArmyScreen::InspectUnit(const Shared<Entity>& unit) {
  dataChannel_->Set(UNIT_DATA, unit);
  SendEvent(INSPECT_UNIT_EVENT, {{UNIT_DATA, unit}});
}

void CustomizeArmyScreen::ShowArmy(const Shared<PlayerArmy>& army) {
  slotDisplay_->SetFromArmy(army.get());
  armyDisplay_->SetData(army);
}

}  // namespace game
