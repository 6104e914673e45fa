#pragma once

#include <memory>
#include <vector>

#include "engine/assets/fields.h"
#include "engine/canvas/sprite.h"
#include "engine/localization/term.h"
#include "master_data/localized_string.h"

namespace game {

class Entity;

/// What a tooltip shows. In a template: `{header: unit_armor, text: unit_armor_help, sprite: ui/icons/helmet.svg}`
struct TooltipData {
  void Describe(Fields& fields);

  Term TooltipHeaderTerm;
  Term TooltipTextTerm;
  std::vector<LocalizedString::Variable> TextVariables;
  Ref<Sprite> TooltipSprite;
  /// A unit, a power or an obstacle.
  std::shared_ptr<const Entity> TooltipEntity;
  /// The owner of a power.
  std::shared_ptr<const Entity> TooltipEntitySecondary;
};

/// Each copy of a template gets data of its own.
template <>
struct Codec<std::shared_ptr<TooltipData>> {
  static void Read(const YamlNode& node, std::shared_ptr<TooltipData>& data, AssetReader& reader);
  static void Copy(const std::shared_ptr<TooltipData>& from, std::shared_ptr<TooltipData>& to);
  static void VisitRefs(std::shared_ptr<TooltipData>& data, const RefVisitor& visit);
};

}  // namespace game
