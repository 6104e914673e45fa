#pragma once

#include "engine/canvas/rect_transform.h"
#include "engine/widgets/toggle.h"

//     ToggleGroup: {}
//     HorizontalLayoutGroupWithEvents: {expandWidth: true, expandHeight: true}
//     TabBar: {highlight: Highlight}       # a child that ignores the layout; kit/tabs.yaml is a finished bar

namespace game {

/// Makes tabs of the toggles on its children. It puts them into the group beside it, switches the first on if none is,
/// and slides a highlight to the one that is on. That one's animator, if it has any, gets the bool "Selected".
class TabBar final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnCreated() override;
  void OnStart() override;
  void OnLateFrame() override;
  void OnChildrenChanged() override { GroupTabs(); }

  void GroupTabs();
  void Select(Ref<Toggle> tab);
  void PlaceHighlight();

  Ref<RectTransform> highlight_;
  float slideTime_ = 0.22f;

  Ref<Toggle> selected_;
  Rect slideStart_;  // in its own space
  float slideProgress_ = 1;
};

}  // namespace game
