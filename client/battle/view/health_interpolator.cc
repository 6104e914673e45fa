/*
 * Turns changes of health into effects on the graphic and into a record for the listeners of
 * `Changed`. `SetValue` compares the new fraction with the last one, informs the visualizers and
 * publishes. Graphic and faction can change independently of health, so their handlers repeat what
 * is needed from the stored state.
 */
#include "client/battle/view/health_interpolator.h"

#include <utility>

#include "client/battle/view/faction_interpolator.h"
#include "client/battle/view/game_view_item.h"
#include "client/battle/view/highlight.h"
#include "client/battle/view/state_interpolators.h"
#include "client/battle/view/transform_interpolator.h"

namespace game {

HealthInterpolator::HealthInterpolator(GameView& view, GameViewItem& viewItem)
    : BaseInterpolator(view, viewItem),
      graphicsInterpolator_(viewItem.GetInterpolator<GraphicsInterpolator>()),
      transformInterpolator_(viewItem.GetInterpolator<TransformInterpolator>()),
      factionInterpolator_(viewItem.GetInterpolator<FactionInterpolator>()),
      levelInterpolator_(viewItem.GetInterpolator<LevelInterpolator>()),
      healthVisualizers_(*this, graphicsInterpolator_, Inactive::Include),
      criticalVisualizers_(*this, graphicsInterpolator_, Inactive::Include) {
  ShowOnlyChanges();
  graphicsInterpolator_.GraphicLoaded.Subscribe<&HealthInterpolator::OnGraphicLoaded>(this);
  factionInterpolator_.Updated.Subscribe<&HealthInterpolator::OnFactionUpdated>(this);
}

void HealthInterpolator::SetValue(const HealthComponent& value) {
  // Comes before the comparison below, so a critical hit shows even if the fraction stays the
  // same.
  if (value.LastReceivedDamageCritical()) criticalVisualizers_.ForEach([](auto& shown) { shown.Critical(); });

  const Fixed fraction = value.HealthPercentage();
  const Fixed previous = std::exchange(currentHealth_, fraction);
  if (fraction == previous) return;

  const bool hide = value.LastReceivedDamageHide();
  // Only a visible loss flashes: a fall from 0.8 to 0.5 does, a rise from 0.5 to 0.8 doesn't. The
  // graphic is null until it has loaded, hence the last check.
  if (!hide && fraction < previous && graphicsInterpolator_.Graphic()) {
    HighlightExtensions::Highlight(*graphicsInterpolator_.Graphic(), Highlight::Type::Hit, 0);
  }
  healthVisualizers_.ForEach([&](auto& shown) { shown.SetHealth(fraction, hide); });
  // Must follow the exchange above, because the record takes its health from `currentHealth_`.
  Publish(value);
}

void HealthInterpolator::Publish(const HealthComponent& value) {
  // Filled in whole and kept, so that a later change of faction can send it again with just two
  // fields renewed.
  data_ = {.ViewItem = &ViewItem(),
           .Health = static_cast<float>(currentHealth_),
           .HealthPoints = static_cast<float>(value.Health()),
           .Critical = value.LastReceivedDamageCritical(),
           .Transform = transformInterpolator_.Transform(),
           .FactionID = factionInterpolator_.FactionID(),
           .LocalFaction = factionInterpolator_.LocalFaction(),
           .Offset = static_cast<float>(value.HealthBarOffset()),
           .Level = levelInterpolator_.Level(),
           .Type = value.Stored().healthbartype(),
           .HapticFeedbackType = value.Stored().hapticfeedbackondeathtype()};
  Changed.Raise(data_);
}

/// A graphic may arrive after the last change of health.
void HealthInterpolator::OnGraphicLoaded(GraphicsInterpolator&) {
  // Passes true, as for hidden damage, because the graphic is only catching up with a known value.
  // At zero health the visualizers aren't told.
  if (currentHealth_ > 0) healthVisualizers_.ForEach([&](auto& shown) { shown.SetHealth(currentHealth_, true); });
}

void HealthInterpolator::OnFactionUpdated() {
  // Stored even if nothing is sent yet. The first `Publish` reads the faction afresh anyway.
  data_.FactionID = factionInterpolator_.FactionID();
  data_.LocalFaction = factionInterpolator_.LocalFaction();
  // The faction is shown before the health, and a record without an item would be of no use to anybody.
  if (data_.ViewItem) Changed.Raise(data_);
}

}  // namespace game
