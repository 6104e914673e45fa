// An entity's name, description and graphics. The texts are localisation keys.
#pragma once

#include <string>

#include "schemas/units.pb.h"
#include "simulation/entities/component.h"
#include "simulation/math/stored_fixed.h"

namespace game {

class NameComponent final : public ComponentOf<NameComponent, core::NameComponent> {
 public:
  const std::string& Name() const { return Stored().sname(); }
};

class DescriptionComponent final : public ComponentOf<DescriptionComponent, core::DescriptionComponent> {
 public:
  const std::string& Description() const { return Stored().sdescription(); }
  const std::string& DescriptionHeader() const { return Stored().sdescriptionheader(); }
};

class SubtitleComponent final : public ComponentOf<SubtitleComponent, core::SubtitleComponent> {
 public:
  const std::string& Subtitle() const { return Stored().ssubtitle(); }
};

class IconComponent final : public ComponentOf<IconComponent, core::IconComponent> {
 public:
  const std::string& Icon() const { return Stored().sicon(); }
};

/// The graphic that represents the entity on the battlefield.
class GraphicComponent final : public ComponentOf<GraphicComponent, core::GraphicComponent>, public IViewComponent {
 public:
  const std::string& Graphic() const { return Stored().sgraphic(); }
  void SetGraphic(const std::string& graphic) { MutableStored()->set_sgraphic(graphic); }
};

/// The name used in logs and errors. Copies get "(Clone)" appended.
class DebugNameComponent final : public ComponentOf<DebugNameComponent, core::DebugNameComponent> {
 public:
  const std::string& DebugName() const { return Stored().debugname(); }
  void SetDebugName(const std::string& name) { MutableStored()->set_debugname(name); }

 private:
  void CopyRuntime(const DebugNameComponent& from) override { SetDebugName(from.DebugName() + "(Clone)"); }
};

/// The help pages for a unit.
class UnitHelpComponent final : public ComponentOf<UnitHelpComponent, core::UnitHelpComponent> {
 public:
  const google::protobuf::RepeatedPtrField<std::string>& Images() const { return Stored().simages(); }
};

/// The 3D model shown on a unit's menu screens.
class GachaModelComponent final : public ComponentOf<GachaModelComponent, core::GachaModelComponent> {
 public:
  const std::string& Model() const { return Stored().smodel(); }
  Fixed3 ModelExtents() const { return ToFixed(Stored().smodelextents()); }  // half the size
  Fixed ModelExtentsOffset() const { return ToFixed(Stored().smodelextentsoffset()); }
  Fixed CameraHeightOffset() const { return ToFixed(Stored().scameraheightoffset()); }
};

}  // namespace game
