/*
 * Gathers the elements of all areas and hands them over in the order of the menu. That order comes
 * from the sort in TakeSorted, not from the order in which the areas are added.
 */
#include "client/developer/menu/debug_element_list.h"

#include <algorithm>
#include <tuple>

#include "client/developer/battle/element_list.h"
#include "client/developer/cheats/element_list.h"
#include "client/developer/readouts/element_list.h"
#include "client/developer/rendering/render_switches.h"
#include "client/developer/utilities/element_list.h"

namespace game {

std::vector<Owned<IDebugElement>> DebugElementList::TakeSorted() {
  // Equal priorities end up next to each other, which DebugMenu relies on to put its spacers
  // between groups.
  std::ranges::sort(elements_, {},
                    [](const Entry& entry) { return std::tuple(entry.Element->Priority(), entry.ClassName); });
  std::vector<Owned<IDebugElement>> sorted;
  for (Entry& entry : elements_) sorted.push_back(std::move(entry.Element));
  // The elements have been moved out, so the entries left behind are of no use.
  elements_.clear();
  return sorted;
}

std::vector<Owned<IDebugElement>> CreateDebugElements() {
  DebugElementList elements;
  AddBattleElements(elements);
  AddCheats(elements);
  AddReadouts(elements);
  AddRenderSwitches(elements);
  AddUtilities(elements);
  return elements.TakeSorted();
}

}  // namespace game
