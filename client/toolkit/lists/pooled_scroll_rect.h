#pragma once

#include <deque>
#include <functional>
#include <optional>
#include <vector>

#include "engine/widgets/scroll_view.h"

//     PooledScrollRect: {content: Items}      # the fields of a ScrollView; kit/pooled_list.yaml is a finished one
//     /Items:
//       RectTransform: {anchors: TopEdge}
//       VerticalLayoutGroup: {expandWidth: true}
//       ContentSizeFitter: {height: Preferred}

namespace game {

/// A vertical list of any length that keeps objects only for the items in view. Items may differ in height. It doesn't
/// know how long the list is, so a scroll bar would be of no use.
///
///     list->CreateItemCallback = [this](int index, Ref<SceneObject> pooled) -> Ref<SceneObject> {
///       if (index >= std::ssize(lines_)) return nullptr;
///       const Ref<SceneObject> row = pooled ? pooled : Instantiate(*rowTemplate_);
///       row->GetComponent<LineDisplay>()->SetData(lines_[index]);
///       return row;
///     };
class PooledScrollRect final : public ScrollView {
 public:
  /// Returns the object that shows an item, or none past the last item. It is offered an inactive object to reuse, if
  /// there is one. If it returns another, the offered one is its own from then on.
  std::function<Ref<SceneObject>(int index, Ref<SceneObject> pooledObject)> CreateItemCallback;

  /// Recycles all items. The list then starts again with the first.
  void Clear();
  /// To be called when items were appended.
  void CheckForNewItems() { maxIndex_.reset(); }
  /// Shows the list with that item at the bottom.
  void ForceToBottom(int lastIndex);

  void OnDrag(PointerEventData& event) override;
  void OnScroll(PointerEventData& event) override;

 private:
  enum class ChildPosition { First, Last };
  struct VirtualListItem {
    Ref<RectTransform> Rect;
    int Index;
  };

  void OnLateFrame() override;

  bool IsReady() const { return CreateItemCallback && Content() && Owner().IsActive(); }
  /// The height of an item's edge in the viewport's space.
  float TopOf(const VirtualListItem& item) const;
  float BottomOf(const VirtualListItem& item) const { return TopOf(item) - item.Rect->Size().y; }

  /// Adds the items that are in view, or that will be when the content has moved up by that distance.
  void Fill(float comingMove);
  void RemoveHiddenItems();
  int GetNextIndex(ChildPosition position) const;
  bool CanAddChildAt(ChildPosition position, float margin) const;
  bool CanRemoveChildAt(ChildPosition position) const;
  /// Returns whether there is such an item.
  bool AddChild(ChildPosition position, int index);
  void RemoveChild(ChildPosition position);
  void Recycle(const VirtualListItem& item);
  /// Runs the content's layout, and moves the content so that the item stays where it was.
  void LayOutAround(const VirtualListItem& item);
  void MoveContentUp(float distance);

  std::vector<Ref<SceneObject>> pool_;
  std::deque<VirtualListItem> virtualItems_;  // from top to bottom
  std::optional<int> maxIndex_;               // the first index without an item, once it is known
};

}  // namespace game
