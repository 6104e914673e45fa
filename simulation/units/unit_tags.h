// Tag components: they have no data, and classify an entity by being present.
#pragma once

#include "schemas/units.pb.h"
#include "simulation/entities/component.h"
#include "simulation/units/unit_markers.h"

namespace game {

// Derives from no marker interface, so this tag alone makes its entity neither a unit nor a
// construct.
class PowerComponent final : public ComponentOf<PowerComponent, core::PowerComponent> {};

class EnvironmentComponent final : public ComponentOf<EnvironmentComponent, core::EnvironmentComponent> {};

class FortressPieceComponent final : public ComponentOf<FortressPieceComponent, core::FortressPieceComponent>,
                                     public IViewComponent {};

class TechComponent final : public ComponentOf<TechComponent, core::TechComponent>, public IViewComponent {};

class BioComponent final : public ComponentOf<BioComponent, core::BioComponent>, public IViewComponent {};

// Being an IUnit, this tag is enough to make its entity a unit, without a DummyUnitComponent.
class DroneComponent final : public ComponentOf<DroneComponent, core::DroneComponent>,
                             public IUnit,
                             public IViewComponent {};

/// Makes an entity count as a unit when none of its other components does.
class DummyUnitComponent final : public ComponentOf<DummyUnitComponent, core::DummyUnitComponent>, public IUnit {};

// The one tag here with both markers: its entity counts as a construct and as a unit, so code that
// handles the two cases separately can meet it in both.
class PylonComponent final : public ComponentOf<PylonComponent, core::PylonComponent>,
                             public IConstruct,
                             public IUnit {};

// Makes its entity a construct, but not a unit as the pylon's tag does.
class FastConstructComponent final : public ComponentOf<FastConstructComponent, core::FastConstructComponent>,
                                     public IConstruct {};

class HeavyConstructComponent final : public ComponentOf<HeavyConstructComponent, core::HeavyConstructComponent>,
                                      public IConstruct {};

// Says nothing about being a unit: a squad member is one only if another of its components is an
// IUnit.
class SquadMemberComponent final : public ComponentOf<SquadMemberComponent, core::SquadMemberComponent> {};

}  // namespace game
