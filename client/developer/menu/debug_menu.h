#pragma once

#include <vector>

#include "client/developer/menu/debug_element.h"
#include "client/flow/screen_parts.h"
#include "engine/scene/scene_component.h"

namespace game {

class Button;
class Image;

/// The testers' menu. Three fingers that rest on the screen open it, and so do the keys ` and '. It stays as it was
/// while it is closed. Only `DebugMenuFlowBehaviour` makes one, for players with the tag "debug".
///
///     DebugMenu:
///       debugMenuScreen: Menu              # what is shown and hidden
///       overviewParent: Overview
///       overviewList: Overview/List        # gets a copy of `overviewButton` for each element
///       overviewButton: element.yaml
///       elementsParent: Element            # shown in place of the overview, with the screen of one element in one of:
///       debugElementsParent: Element/Fixed
///       scrollView: Element/Scroll
///       debugElementsScrollParent: Element/Scroll/Items
///       permanentVisibleParent: Readouts   # for what the elements show while the menu is closed
///       progressBar: Hold                  # fills up while the fingers rest
///       backButton: Back
///       closeButton: Close
class DebugMenu final : public SceneComponent, public IDataInteractor, public IEventSender {
 public:
  static constexpr double FINGER_HOLD_TIME = 0.5;

  void Describe(Fields& fields) override;

  bool DebugMenuActive() const;
  void SetDebugMenuActive(bool isActive);
  const std::vector<Owned<IDebugElement>>& Elements() const { return debugElements_; }

 private:
  void OnStart() override;
  void OnFrame() override;
  void OnDestroyed() override;

  void CreateDebugElements();
  void AddToOverview(IDebugElement& element);
  void OnClickElement(IDebugElement& element, Button& button);
  static void ShowState(const IDebugElement& element, Button& button);
  void ShowElement(bool isShown);
  void OnBackPressed();
  void HandleInputTouches();
  void SetProgress(double progress);

  Ref<SceneObject> debugMenuScreen_;
  Ref<SceneObject> overviewParent_;
  Ref<SceneObject> overviewList_;
  Ref<SceneObject> overviewButton_;
  Ref<SceneObject> elementsParent_;
  Ref<SceneObject> debugElementsParent_;
  Ref<SceneObject> scrollView_;
  Ref<SceneObject> debugElementsScrollParent_;
  Ref<SceneObject> permanentVisibleParent_;
  Ref<Image> progressBar_;
  Ref<Button> backButton_;
  Ref<Button> closeButton_;

  std::vector<Owned<IDebugElement>> debugElements_;
  std::vector<IUpdatableDebugElement*> updatableElements_;
  Ref<IDebugElement> activeElement_;
  double lastInterval_ = 0;  // when the fingers began to rest
};

}  // namespace game
