/*
 * Compares an OrderedTable with a std::map over a long random run, and then pins down the order in
 * which entries are visited after removals.
 */
#include "simulation/entities/ordered_table.h"

#include <gmock/gmock.h>

#include <map>
#include <random>
#include <string>
#include <string_view>

namespace game {
namespace {

TEST(OrderedTableTest, FindsWhatItHoldsWhileEntriesComeAndGo) {
  OrderedTable<int, int> table;
  std::map<int, int> expected;
  std::minstd_rand random(1);
  for (int step = 0; step < 20000; ++step) {
    // Keys first accumulate, and then go again.
    const int key = static_cast<int>(random() % 500);
    // Insertions grow rarer with each step: about three in four at step 5000, one in four at step
    // 15000. Inserting a key that exists must return false and keep the old value, as emplace
    // does.
    if (static_cast<int>(random() % 20000) > step) {
      ASSERT_EQ(table.Insert(key, step), expected.emplace(key, step).second);
    } else {
      ASSERT_EQ(table.Remove(key), expected.erase(key) == 1);
    }
    ASSERT_EQ(table.Size(), expected.size());
    // Looking up all 500 keys is slow, so it is done at every hundredth step.
    if (step % 100 != 0) continue;
    for (int each = 0; each < 500; ++each) {
      const int* found = table.Find(each);
      const auto wanted = expected.find(each);
      ASSERT_EQ(found != nullptr, wanted != expected.end()) << each;
      if (found) {
        ASSERT_EQ(*found, wanted->second);
      }
    }
  }
}

TEST(OrderedTableTest, NewEntriesTakeTheLatestVacatedSlot) {
  OrderedTable<std::string_view, int> table;
  for (const char* key : {"a", "b", "c", "d"}) table.Insert(key, 0);
  table.Remove("a");
  table.Remove("c");
  // The slots of "a" and "c" are free, and "c" went last. So "e" takes the third slot, "f" the
  // first, and "g" is appended, which gives f, b, e, d, g.
  for (const char* key : {"e", "f", "g"}) table.Insert(key, 0);
  std::string order;
  size_t position = 0;
  while (const auto* entry = table.Next(&position)) order += entry->first;
  EXPECT_EQ(order, "fbedg");
}

}  // namespace
}  // namespace game
