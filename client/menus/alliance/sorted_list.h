#pragma once

#include <vector>

#include "client/toolkit/displays/collection_display.h"
#include "client/toolkit/lists/sortable_column.h"

namespace game {

/// A list with headings that sort it. Each of them is optional.
template <class T, class TDisplay = IObjectDisplay<T>>
class BaseSortedList : public BaseObjectCollectionDisplay<T, TDisplay>, public IComparer<T> {
 protected:
  void OnCreated() override {
    for (const Ref<SortableColumn>& column : GetColumns()) {
      if (!column) continue;
      column->ValueChanged.Subscribe(this, [this](SortableColumn::State state) {
        if (state != SortableColumn::State::Off) this->ForceRebuild();
      });
    }
  }
  virtual std::vector<Ref<SortableColumn>> GetColumns() const = 0;

  /// For `Compare`: the order of two values, if that heading sorts, and otherwise 0.
  template <class GetValue>
  static int CompareBy(const Ref<SortableColumn>& column, const T& a, const T& b, GetValue getValue) {
    const auto state = column ? column->SortState() : SortableColumn::State::Off;
    if (state == SortableColumn::State::Off) return 0;
    const int order = CompareValues(getValue(a), getValue(b));
    return state == SortableColumn::State::Ascending ? order : -order;
  }
};

}  // namespace game
