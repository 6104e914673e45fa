// Labels on a unit's graphic that show one number of an ability or a status effect. Each turns its object to the
// camera, and leaves its text as it is while the entity lacks the component.
//
//     DamageLeechDisplay: {damageBoostLabel: Number}
//     DpsDynamoDisplay: {boostLabel: Number}
//     TachyonTerminationDisplay: {clockLabel: Number}
#pragma once

#include <optional>
#include <string>

#include "client/battle/view/graphic_parts.h"
#include "engine/scene/scene_component.h"

namespace game {

class Label;

class BaseNumberDisplay : public SceneComponent, public IViewItemInteractor {
 protected:
  Ref<Label> label_;

 private:
  /// None if the entity lacks the component.
  virtual std::optional<std::string> ReadNumber(const GameViewItem& item) const = 0;
  void OnLateFrame() override;
};

/// "+25%"
class DamageLeechDisplay final : public BaseNumberDisplay {
 public:
  void Describe(Fields& fields) override;

 private:
  std::optional<std::string> ReadNumber(const GameViewItem& item) const override;
};

/// "+25%"
class DpsDynamoDisplay final : public BaseNumberDisplay {
 public:
  void Describe(Fields& fields) override;

 private:
  std::optional<std::string> ReadNumber(const GameViewItem& item) const override;
};

/// The seconds that are left.
class TachyonTerminationDisplay final : public BaseNumberDisplay {
 public:
  void Describe(Fields& fields) override;

 private:
  std::optional<std::string> ReadNumber(const GameViewItem& item) const override;
};

}  // namespace game
