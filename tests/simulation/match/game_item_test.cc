/*
 * Checks how a GameItem keeps the history of an entity as timed component snapshots and finds them
 * again by component type and time. The tests also cover the item's lifetime, and components that
 * live in memory without a stored message. Levels serve as labels that tell one snapshot from
 * another.
 */
#include "simulation/match/game_item.h"

#include <gmock/gmock.h>

#include "simulation/entities/entity_extensions.h"
#include "simulation/match/preview_components.h"
#include "simulation/units/level_component.h"
#include "tests/components.h"

namespace game {
namespace {

using testing::ElementsAre;

/// A snapshot of a LevelComponent. The level identifies the snapshot.
ComponentSnapshot LevelAt(double time, int32_t level) {
  auto component = std::make_shared<LevelComponent>();
  component->SetLevel(level);
  return {Fixed(time), ComponentSnapshot::Type::Change, component};
}

// Zero stands for no snapshot, so the test data numbers its levels from 1.
int32_t LevelOf(const ComponentSnapshot* snapshot) { return snapshot ? snapshot->Get<LevelComponent>()->Level() : 0; }

TEST(GameItem, FindsTheSnapshotsAroundATime) {
  TypeCache::RequireTypes();
  // Two snapshots share the time 3. The later one, level 4, has to win in both directions.
  GameItem item("unit", 1, std::nullopt, {LevelAt(1, 1), LevelAt(2, 2), LevelAt(3, 3), LevelAt(3, 4)});
  item.Add({3, ComponentSnapshot::Type::First, std::make_shared<PreviewInfoComponent>()});

  struct Case {
    double time;
    int32_t before, after;
  };
  // A snapshot exactly at the requested time counts as before, and after is strictly later: time 1
  // gives levels 1 and 2, and time 3 gives level 4 and nothing.
  for (const Case& each : {Case{0.5, 0, 1}, {1, 1, 2}, {1.5, 1, 2}, {2.5, 2, 4}, {3, 4, 0}, {9, 4, 0}}) {
    SCOPED_TRACE(each.time);
    const auto found = item.GetBeforeAfter<LevelComponent>(Fixed(each.time));
    EXPECT_EQ(LevelOf(found.before), each.before);
    EXPECT_EQ(LevelOf(found.after), each.after);
    EXPECT_EQ(LevelOf(item.GetBefore<LevelComponent>(Fixed(each.time))), each.before);
  }
  EXPECT_EQ(item.GetLast<PreviewGraphicComponent>(), nullptr);
  EXPECT_THROW(item.GetLast<PreviewInfoComponent>()->Get<LevelComponent>(), std::logic_error);

  // This one arrives late but has an earlier time. GetLast still finds level 4 at time 3, whereas
  // LastSnapshots reports level 5, the most recent addition of its type.
  item.Add(LevelAt(2.5, 5));
  EXPECT_EQ(LevelOf(item.GetLast<LevelComponent>()), 4);
  std::vector<const ComponentSnapshot*> last;
  item.LastSnapshots([&](const ComponentSnapshot& snapshot) { last.push_back(&snapshot); });
  ASSERT_THAT(last, ElementsAre(testing::_, item.GetLast<PreviewInfoComponent>()));
  EXPECT_EQ(LevelOf(last[0]), 5);
}

TEST(GameItem, ExistsFromItsStartToItsEnd) {
  GameItem item("unit", 1);
  EXPECT_FALSE(item.ExistsAt(Fixed(0.5)));
  EXPECT_TRUE(item.ExistsAt(1));
  EXPECT_TRUE(item.ExistsAt(Fixed::MaxValue));
  item.EndTime = 2;
  // The end time itself still belongs to the lifetime, just as the start does.
  EXPECT_TRUE(item.ExistsAt(2));
  EXPECT_FALSE(item.ExistsAt(Fixed(2.5)));
}

TEST(PreviewGraphicComponent, TellsAnEmptyGraphicFromNone) {
  // Without the component there is no value. A component whose message sets no graphic still
  // yields one.
  EXPECT_EQ(GetPreviewGraphic(std::make_unique<Entity>("unit").get()), std::nullopt);
  EXPECT_EQ(GetPreviewGraphic(std::make_unique<Entity>(StoredEntity("unit", core::PreviewGraphicComponent())).get()),
            "");
}

// A component without a message. Clone has to pass the color on, because the constant member
// cannot be set afterwards.
class Highlight final : public UnstoredComponent<Highlight>, public IViewComponent {
 public:
  explicit Highlight(int32_t color) : Color(color) {}
  std::unique_ptr<Component> Clone() const override { return std::make_unique<Highlight>(Color); }

  const int32_t Color;
};

TEST(GameItem, HoldsViewComponentsThatHaveNoMessage) {
  RegisterUnstoredComponent<Highlight>("Highlight");
  const GameItem item("unit", 0, std::nullopt, {{0, ComponentSnapshot::Type::Change, std::make_shared<Highlight>(7)}});
  ASSERT_NE(item.GetLast<Highlight>(), nullptr);
  const Highlight* highlight = item.GetLast<Highlight>()->Get<Highlight>();
  EXPECT_EQ(highlight->Color, 7);
  EXPECT_EQ(ComponentAs<IViewComponent>(highlight), highlight);
  // The lookup by interface gives null for an interface that the component does not implement.
  EXPECT_EQ(ComponentAs<IObservable>(highlight), nullptr);

  Entity entity(StoredEntity("unit", Level(1)));
  entity.AddComponentClone(*highlight);
  entity.WriteComponents();
  EXPECT_TRUE(entity.HasComponent<Highlight>());
  // The stored form still has one component, the level: writing the components leaves the
  // highlight out, although the entity has it.
  EXPECT_EQ(entity.StoredForm().scomponents_size(), 1);
}

}  // namespace
}  // namespace game
