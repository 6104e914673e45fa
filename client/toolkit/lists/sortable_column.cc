/*
 * Keeps a column's sort state in step with clicks, its arrow and the other columns of its group. A
 * click or submit goes through Cycle to Set, which stores the state, lets the group switch the
 * others off, and then shows the arrow and raises ValueChanged. The group calls Set on those
 * others in turn, so their events come before that of the column that was set. Columns are
 * registered with the group only while they are enabled.
 */
#include "client/toolkit/lists/sortable_column.h"

#include <fmt/format.h>

#include <algorithm>
#include <stdexcept>
#include <utility>

#include "base/scope_exit.h"
#include "engine/assets/codecs.h"

namespace game {

void SortableColumn::Describe(Fields& fields) {
  Selectable::Describe(fields);
  fields.Add("graphic", graphic_);
  fields.Add("ascendingSprite", ascendingSprite_);
  fields.Add("descendingSprite", descendingSprite_);
  fields.Add("group", group_);
  fields.Add("state", state_);
  fields.Add("changeOrder", changeOrder_);
  fields.Add("onValueChanged", ValueChanged);
}

void SortableColumn::OnCreated() {
  if (!group_) group_ = GetComponentInParents<SortableColumnGroup>();
}

void SortableColumn::OnEnabled() {
  Selectable::OnEnabled();
  if (group_) group_->RegisterSortableColumn(this);
  ShowArrow();
}

void SortableColumn::OnDisabled() {
  if (group_) group_->UnregisterSortableColumn(this);
  Selectable::OnDisabled();
}

void SortableColumn::Set(State state, bool sendCallback) {
  if (std::exchange(state_, state) == state) return;
  // An inactive column isn't registered, and NotifySortableColumnSet would throw for it.
  if (group_ && IsActiveAndEnabled()) {
    // The new state is already stored, so the group counts this column as off. If it was the last
    // one sorting, it starts over. A column that is switched off in favour of another stays off,
    // because that one is set by then.
    if (!group_->AllowSwitchOff && !group_->AnySortableColumnSet()) state_ = FirstDirection();
    if (state_ != State::Off) group_->NotifySortableColumnSet(*this);
  }
  ShowArrow();
  if (sendCallback) ValueChanged.Raise(state_);
}

void SortableColumn::SetGroup(Ref<SortableColumnGroup> group) {
  if (group == group_) return;
  if (group_) group_->UnregisterSortableColumn(this);
  group_ = std::move(group);
  if (!group_ || !IsActiveAndEnabled()) return;
  group_->RegisterSortableColumn(this);
  if (state_ != State::Off) group_->NotifySortableColumnSet(*this);
}

void SortableColumn::OnPointerClick(PointerEventData& event) {
  if (Accepts(event)) Cycle();
}

void SortableColumn::OnSubmit(BaseEventData&) {
  if (IsUsable()) Cycle();
}

SortableColumn::State SortableColumn::FirstDirection() const {
  return changeOrder_ == ChangeOrder::AscendingThenDescending ? State::Ascending : State::Descending;
}

void SortableColumn::Cycle() {
  const State first = FirstDirection(), second = first == State::Ascending ? State::Descending : State::Ascending;
  // With DescendingThenAscending this goes Off, Descending, Ascending, Off. Set turns the last
  // into Descending if the group needs a column to sort.
  Set(state_ == State::Off ? first : state_ == first ? second : State::Off);
}

void SortableColumn::ShowArrow() {
  if (!graphic_) return;
  Color color = graphic_->GetColor();
  // The arrow is hidden by its alpha, so the sprite chosen below for Off doesn't show.
  color.a = state_ == State::Off ? 0 : 1;
  graphic_->SetColor(color);
  graphic_->SetSprite(state_ == State::Ascending ? ascendingSprite_ : descendingSprite_);
}

void SortableColumnGroup::Describe(Fields& fields) { fields.Add("allowSwitchOff", AllowSwitchOff); }

void SortableColumnGroup::RegisterSortableColumn(SortableColumn* column) {
  if (std::ranges::count(sortableColumns_, column, &Ref<SortableColumn>::Get) > 0) return;
  sortableColumns_.emplace_back(column);
}

void SortableColumnGroup::UnregisterSortableColumn(SortableColumn* column) {
  std::erase(sortableColumns_, Ref<SortableColumn>(column));
}

void SortableColumnGroup::NotifySortableColumnSet(const SortableColumn& column) {
  if (std::ranges::count(sortableColumns_, &column, &Ref<SortableColumn>::Get) == 0) {
    throw std::invalid_argument(fmt::format("[SortableColumnGroup] Toggle {0} is not part of ToggleGroup {1}",
                                            column.DebugName(), DebugName()));
  }
  SwitchOffAllBut(&column);
}

bool SortableColumnGroup::AnySortableColumnSet() const {
  return std::ranges::any_of(sortableColumns_, [](const Ref<SortableColumn>& column) {
    return column && column->SortState() != SortableColumn::State::Off;
  });
}

void SortableColumnGroup::SetAllSortableColumnsOff() {
  // Without this, Set would put the last sorting column back to its first direction. The old value
  // returns even if a handler throws.
  const ScopeExit restore([this, allowed = std::exchange(AllowSwitchOff, true)] { AllowSwitchOff = allowed; });
  SwitchOffAllBut(nullptr);
}

void SortableColumnGroup::SwitchOffAllBut(const SortableColumn* kept) {
  // A copy, because handlers may change the group.
  for (const Ref<SortableColumn>& column : std::vector(sortableColumns_)) {
    if (column && column.Get() != kept) column->Set(SortableColumn::State::Off);
  }
}

}  // namespace game
