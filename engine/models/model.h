// A model is a `.model` file: YAML that puts simple shapes on bones. It is meshed when the content is built. Sizes are
// in metres and angles in degrees. A model stands on y = 0 and faces along z, so its right hand is at positive x.
//
//     use: ../parts/man.model         # starts as a copy of that file, which is beside this one or from the top folder
//     style: unit                     # unit (the default) has an outline; scenery is cheaper, and shades the ground
//     blob: 0.9                       # the radius of the round shadow below it; none by default
//     teamColor: "#6FB83F"            # unless the renderer has one; blue by default
//     bones:                          # each after its parent; `at` is the joint, in the model's space
//       Plume: {parent: Head, at: [0, 2, 0]}
//     points:                         # where effects and other things can be attached
//       Muzzle: {parent: RightArm, at: [.6, .9, 1], turn: [-10, 0, 0]}
//     bone: Body                      # for parts that name none; by default the first
//     palette: {plum: "#583486", brass: {color: "#FFBE32", metal: true}, shield: {color: team, metal: true}}
//     parts:
//     - {lathe: [[.42, 1.64], [.37, 1.82], [0, 1.99]], color: team, bone: Head}
//     - {use: ../parts/axe.model, at: [.6, .85, .36], bone: RightArm, mirror: true}
//
// A part is one of these:
//
//     box: [x, y, z]             around its middle, with cut edges of the width `bevel`; `taper: [x, z]` scales its top
//     ball: [x, y, z]            diameters
//     lathe: [[radius, y], ...]  a profile that is turned about y
//     tube: [[x, y, z, radius], ...]
//     plate: [[x, y], ...]       an outline, all of which can be seen from its middle, with a `thickness`
//     bricks: [x, y, z]          a wall of single stones that stands on y = 0, in `rows` and `columns`
//     drum: [radius, y]          a round one
//     use: other.model           the parts of that model, on this model's bones
//
// Any part can have these, which apply in this order:
//
//     scale, turn, at            a turn is about z, then x, then y
//     row: [count, step]         copies along x
//     mirror: true               a copy at negative x, in which bones called Right... and Left... change places
//     ring: count                copies around y
//     bone: Name
//     only: fine | coarse        for one level of detail
//
// A shape needs a `color`: "#RRGGBB", `team`, or a name from the file's `palette` or from a `palette.model` in its
// folder or one above. It can also have:
//
//     top: color                 for the faces that look up
//     glow: 0 to 1               shines by itself
//     vary: 0 to 1               how much each copy differs in brightness; 0.06 for stones
//     rough: metres              moves each corner at random
//     sway: metres               how far the wind moves its end, away from its origin; only for scenery
//     sides: count               around a ball, lathe or tube; by default it depends on the level of detail
//     shading: flat | up         shows the facets, or is lit like the ground, as grass is
//     outline: false             for details that lie on other shapes, such as eyes
#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/assets/asset.h"
#include "engine/assets/file_kind.h"
#include "engine/graphics/mesh.h"
#include "engine/models/model_data.h"

namespace game {

/// The meshes and the skeleton of a `.model` file. `ModelRenderer` shows it.
class Model final : public Asset {
 public:
  static std::string Build(const AssetSource& source);
  static Owned<Asset> Load(const AssetFile& file);

  const ModelTraits& Traits() const { return traits_; }
  /// Besides the usual lists, `Colors` has the share of team colour as opacity, `Tangents` the direction in which the
  /// outline lies, and `Uv0` the share of ambient light that arrives, the glow, and the metal or the sway.
  Mesh& GetMesh(Detail detail) const { return *meshes_[static_cast<size_t>(detail)]; }
  /// The box around both meshes.
  Bounds RestBounds() const { return Encapsulate(meshes_[0]->GetBounds(), meshes_[1]->GetBounds()); }
  /// For each bone, the box around its vertices, in the bone's space.
  const std::vector<Bounds>& BoneBounds() const { return boneBounds_; }

 private:
  void MeasureBones();

  ModelTraits traits_;
  std::array<Owned<Mesh>, DETAIL_COUNT> meshes_;
  std::vector<Bounds> boneBounds_;
};

}  // namespace game
