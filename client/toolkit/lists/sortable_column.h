#pragma once

#include <vector>

#include "engine/assets/wired_event.h"
#include "engine/canvas/image.h"
#include "engine/widgets/selectable.h"

//     /Header:
//       SortableColumnGroup: {allowSwitchOff: false}
//       /Rating:
//         SortableColumn:
//           group: Header                          # otherwise the nearest group above it
//           graphic: Arrow
//           ascendingSprite: ui/icons/arrow_up.svg
//           descendingSprite: ui/icons/arrow_down.svg
//           changeOrder: DescendingThenAscending
//           state: Off
//           onValueChanged: []
//
// selectable.h has the other fields, and kit/column.yaml is a finished one.

namespace game {

class SortableColumnGroup;

/// The heading of a table's column. Clicks take it through both directions of sorting, and then switch it off.
class SortableColumn final : public Selectable, public IPointerClickHandler, public ISubmitHandler {
 public:
  enum class State { Off, Ascending, Descending };
  friend constexpr const char* EnumNames(State) { return "Off Ascending Descending"; }
  enum class ChangeOrder { AscendingThenDescending, DescendingThenAscending };
  friend constexpr const char* EnumNames(ChangeOrder) { return "AscendingThenDescending DescendingThenAscending"; }

  void Describe(Fields& fields) override;

  State SortState() const { return state_; }
  /// Where its group needs it to go on sorting, `Off` becomes its first direction.
  void Set(State state, bool sendCallback = true);

  const Ref<SortableColumnGroup>& Group() const { return group_; }
  /// If it is sorting, the other columns of that group stop.
  void SetGroup(Ref<SortableColumnGroup> group);

  void OnPointerClick(PointerEventData& event) override;
  void OnSubmit(BaseEventData& event) override;

  WiredEvent<State> ValueChanged;

 private:
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

  State FirstDirection() const;
  void Cycle();
  void ShowArrow();

  Ref<Image> graphic_;
  Ref<Sprite> ascendingSprite_;
  Ref<Sprite> descendingSprite_;
  Ref<SortableColumnGroup> group_;
  State state_ = State::Off;
  ChangeOrder changeOrder_ = ChangeOrder::AscendingThenDescending;
};

/// Lets at most one of its active columns sort.
class SortableColumnGroup final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

  void RegisterSortableColumn(SortableColumn* column);
  void UnregisterSortableColumn(SortableColumn* column);
  /// Switches the other columns off. Throws std::invalid_argument if this one isn't registered.
  void NotifySortableColumnSet(const SortableColumn& column);
  bool AnySortableColumnSet() const;
  /// Also where switching off isn't allowed.
  void SetAllSortableColumnsOff();

  /// Whether the column that sorts can stop without another one starting.
  bool AllowSwitchOff = false;

 private:
  void SwitchOffAllBut(const SortableColumn* kept);

  std::vector<Ref<SortableColumn>> sortableColumns_;
};

}  // namespace game
