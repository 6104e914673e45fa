/*
 * Lets templates fill a TooltipData and gives each copy of its owner a separate one, though the
 * field is a shared pointer. Variables and entities aren't among the described fields, so they
 * come from code.
 */
#include "client/toolkit/tooltips/tooltip_data.h"

#include "engine/assets/codecs.h"

namespace game {

void TooltipData::Describe(Fields& fields) {
  fields.Add("header", TooltipHeaderTerm);
  fields.Add("text", TooltipTextTerm);
  fields.Add("sprite", TooltipSprite);
}

void Codec<std::shared_ptr<TooltipData>>::Read(const YamlNode& node, std::shared_ptr<TooltipData>& data,
                                               AssetReader& reader) {
  // A fresh object, so nothing from the earlier data shows through for fields the node leaves out.
  data = std::make_shared<TooltipData>();
  Codec<TooltipData>::Read(node, *data, reader);
}

void Codec<std::shared_ptr<TooltipData>>::Copy(const std::shared_ptr<TooltipData>& from,
                                               std::shared_ptr<TooltipData>& to) {
  // Null stays null. The entities are shared pointers, so both copies still point to the same
  // ones.
  to = from ? std::make_shared<TooltipData>(*from) : nullptr;
}

void Codec<std::shared_ptr<TooltipData>>::VisitRefs(std::shared_ptr<TooltipData>& data, const RefVisitor& visit) {
  if (data) Codec<TooltipData>::VisitRefs(*data, visit);
}

}  // namespace game
