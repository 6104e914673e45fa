/*
 * Turns a `.model` file, which is YAML, into a skeleton and a flat list of painted shapes. The
 * reader's constructor works in a fixed order: traits and bones of the file and of those it uses,
 * then attachment points, then parts, which need the finished bones and style. Parsed files are
 * kept, since later steps come back to them and hold pointers to their nodes. Placement travels
 * down in a context that is copied for each part, so nested uses, rows, rings and mirrors
 * multiply. Wrong input ends the reading through `Fail` on the node at fault.
 */
#include "engine/models/model_source.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <glm/gtc/matrix_transform.hpp>
#include <initializer_list>
#include <map>
#include <numbers>
#include <string>
#include <string_view>

#include "base/text.h"
#include "base/yaml.h"
#include "engine/assets/codecs.h"
#include "engine/core/chance.h"
#include "engine/math/rotations.h"

namespace game {
namespace {

namespace fs = std::filesystem;

constexpr size_t MAX_MODEL_PARTS = 4000;
constexpr float MAX_MODEL_NUMBER = 1000;
constexpr float STONE_VARIATION = 0.06f;
constexpr float STONE_BEVEL = 0.085f;
// How deep the stones of a drum are, inwards from its radius.
constexpr float DRUM_THICKNESS = 0.6f;

// Lists of keys are separated by spaces.
constexpr std::string_view MODEL_KEYS = "use style blob teamColor bones points bone palette parts";
constexpr std::string_view PLACEMENT_KEYS = "scale turn at row mirror ring bone only";
constexpr std::string_view SURFACE_KEYS = "color top glow vary rough sway shading outline";
/// Each kind of part, followed by the keys that only it has. The first five are in the order of `Shape::Kind`.
constexpr std::string_view PART_KINDS[] = {"box bevel taper", "ball sides",          "lathe sides",       "tube sides",
                                           "plate thickness", "bricks rows columns", "drum rows columns", "use"};

// Fails at the first key that is in none of the lists, so that a misspelt key is reported instead
// of being ignored.
void RequireModelKeys(const YamlNode& map, std::initializer_list<std::string_view> lists) {
  for (const YamlNode& entry : map.AsMap()) {
    const auto hasKey = [&](std::string_view list) { return std::ranges::count(Split(list, ' '), entry.Key) > 0; };
    if (std::ranges::none_of(lists, hasKey)) entry.Fail(fmt::format("there is no key '{}' here", entry.Key));
  }
}

template <class Number>
Number ReadModelNumber(const YamlNode& node, Number min, Number max) {
  const Number number = node.AsNumber<Number>();
  if (number < min || number > max) node.FailExpecting(fmt::format("a number from {} to {}", min, max));
  return number;
}

template <class Number>
Number ReadModelNumber(const YamlNode& map, std::string_view key, Number fallback, Number min, Number max) {
  const YamlNode* node = map.Find(key);
  return node ? ReadModelNumber(*node, min, max) : fallback;
}

/// A list of that many numbers, or one number for all.
Vector4 ReadModelVector(const YamlNode& node, size_t length, float min = -MAX_MODEL_NUMBER) {
  // Has to come before the loop, which reads `Children` by index. A single number skips it and is
  // used for each component, so `scale: 2` gives 2, 2, 2. Components beyond the length stay 0.
  if (!node.IsScalar() && node.AsList().size() != length) node.FailExpecting(fmt::format("{} numbers", length));
  Vector4 vector(0);
  for (size_t i = 0; i < length; ++i) {
    vector[static_cast<int>(i)] = ReadModelNumber(node.IsScalar() ? node : node.Children[i], min, MAX_MODEL_NUMBER);
  }
  return vector;
}

Vector3 ReadModelVector(const YamlNode& map, std::string_view key, Vector3 fallback) {
  const YamlNode* node = map.Find(key);
  return node ? Vector3(ReadModelVector(*node, 3)) : fallback;
}

// The lower limit keeps sizes above zero, so no shape is flat or inside out by its size.
Vector3 ReadModelSize(const YamlNode& node, size_t length) { return ReadModelVector(node, length, 0.001f); }

bool ReadModelSwitch(const YamlNode& map, std::string_view key, bool fallback) {
  const YamlNode* node = map.Find(key);
  return node ? node->AsBool() : fallback;
}

/// An entry of a palette: a colour, or a map with one.
Paint ReadPaint(const YamlNode& node) {
  const YamlNode* color = node.IsMap() ? node.Find("color") : &node;
  if (node.IsMap()) RequireModelKeys(node, {"color metal"});
  if (!color) node.Fail("'color' is missing");
  Paint paint{.IsMetal = node.IsMap() && ReadModelSwitch(node, "metal", false)};
  if (color->AsText() == "team") {
    paint.IsTeam = true;
  } else {
    const Color value = ReadColor(*color);
    paint.Rgb = {value.r, value.g, value.b};
  }
  return paint;
}

Shape ReadShape(const YamlNode& part, const YamlNode& values, Shape::Kind kind) {
  using enum Shape::Kind;
  Shape shape;
  shape.Is = kind;
  if (kind == Box || kind == Ball) {
    shape.Size = ReadModelSize(values, 3);
  } else {
    for (const YamlNode& point : values.AsList()) {
      // Without this, a plain number would pass as a point with equal coordinates: `lathe: [1, 2]`
      // would become the points 1, 1 and 2, 2.
      if (!point.IsList()) values.FailExpecting("a list of points");
      shape.Points.push_back(ReadModelVector(point, kind == Tube ? 4 : 2));
    }
    const size_t needed = kind == Plate ? 3 : 2;
    if (shape.Points.size() < needed) values.FailExpecting(fmt::format("at least {} points", needed));
    // Lathes and tubes get the fallback here too, since the key check in `AddPart` allows
    // `thickness` only for plates.
    shape.Size.z = ReadModelNumber(part, "thickness", 0.1f, 0.001f, MAX_MODEL_NUMBER);
  }
  if (const YamlNode* bevel = part.Find("bevel")) shape.Bevel = ReadModelNumber(*bevel, 0.0f, MAX_MODEL_NUMBER);
  if (const YamlNode* taper = part.Find("taper")) shape.Taper = ReadModelVector(*taper, 2, 0);
  if (const YamlNode* sides = part.Find("sides")) shape.Sides = ReadModelNumber(*sides, 3, 64);
  return shape;
}

Matrix4 TurnAboutY(float turns) { return glm::rotate(Matrix4(1), 2 * std::numbers::pi_v<float> * turns, WORLD_UP); }

// Only the start of the name counts: `LeftHand` becomes `RightHand`, while `Head` stays as it is.
std::string SwapLeftAndRight(const std::string& bone) {
  if (bone.starts_with("Left")) return "Right" + bone.substr(4);
  return bone.starts_with("Right") ? "Left" + bone.substr(5) : bone;
}

class ModelReader {
 public:
  explicit ModelReader(const AssetSource& source) : folder_(source.Folder) {
    const File& file = Open(source.Name);
    ReadTraits(file);
    // Points wait until the bones of all used files are known. So the bones fill the first
    // `BoneCount` places of the joints, and a point can name a bone from whichever of these files.
    for (const YamlNode* point : points_) AddJoint(*point, "parent at turn");
    // The name of the default bone is looked up only now, because a file's `bone` is read before
    // its `bones`. The outermost file that names one wins, as it is read last.
    AddParts(file, {.Bone = defaultBone_ ? FindBone(*defaultBone_, false) : uint8_t{0}});
  }

  ModelSource TakeResult() { return std::move(model_); }

 private:
  struct File {
    fs::path Name;
    YamlNode Root;
  };

  /// What a part gets from the parts that use it.
  struct Context {
    Matrix4 ToModel{1};
    uint8_t Bone = 0;
    bool IsMirrored = false;
    std::optional<Detail> Only = {};
  };

  // Parses a file at its first use only. The reference stays valid while more files are opened,
  // because a `std::map` doesn't move its entries; `points_` and `defaultBone_` rely on that too.
  const File& Open(const fs::path& name) {
    if (const auto found = files_.find(name); found != files_.end()) return found->second;
    File file{name, LoadYaml(folder_ / name)};
    RequireModelKeys(file.Root, {MODEL_KEYS});
    // Reads each colour just to check it, so that a bad entry fails even if no part uses it.
    if (const YamlNode* palette = file.Root.Find("palette")) std::ranges::for_each(palette->AsMap(), ReadPaint);
    return files_.emplace(name, std::move(file)).first->second;
  }

  /// Calls the action with the file that a `use` names.
  template <class Action>
  void VisitUsed(const File& user, const YamlNode& use, Action action) {
    // The folder of the using file is tried first, then the root folder. In `units/raider.model`,
    // `use: parts/sword.model` means `units/parts/sword.model` if that exists, else
    // `parts/sword.model`. Normal paths give a file one name, which the cache and the search for
    // circles compare.
    fs::path name = (user.Name.parent_path() / use.AsText()).lexically_normal();
    if (!fs::is_regular_file(folder_ / name)) name = fs::path(use.AsText()).lexically_normal();
    if (name.extension() != ".model" || !fs::is_regular_file(folder_ / name)) {
      use.Fail(fmt::format("there is no model '{}'", use.AsText()));
    }
    // The user goes on the list before the check, so that a file that names itself is caught as
    // well. Since it is taken off afterwards, two parts may use the same file; only a circle
    // fails.
    users_.push_back(user.Name);
    if (std::ranges::count(users_, name) > 0) use.Fail(fmt::format("'{}' uses itself", use.AsText()));
    action(Open(name));
    users_.pop_back();
  }

  // The skeleton.

  void ReadTraits(const File& file) {
    const YamlNode& root = file.Root;
    ModelTraits& traits = model_.Traits;
    // Used files come first, so that what this file says replaces what they say.
    if (const YamlNode* use = root.Find("use")) VisitUsed(file, *use, [&](const File& used) { ReadTraits(used); });
    if (const YamlNode* style = root.Find("style")) {
      traits.Style = static_cast<ModelStyle>(ReadEnumerator(*style, "unit scenery"));
    }
    traits.BlobRadius = ReadModelNumber(root, "blob", traits.BlobRadius, 0.0f, MAX_MODEL_NUMBER);
    if (const YamlNode* color = root.Find("teamColor")) traits.TeamColor = ToColor32(ReadColor(*color));
    if (const YamlNode* bone = root.Find("bone")) defaultBone_ = bone;
    if (const YamlNode* bones = root.Find("bones")) {
      for (const YamlNode& bone : bones->AsMap()) {
        AddJoint(bone, "parent at");
        traits.BoneCount = traits.Joints.size();
        if (traits.BoneCount > MAX_BONES) bone.Fail(fmt::format("a model has at most {} bones", MAX_BONES));
      }
    }
    if (const YamlNode* points = root.Find("points")) {
      for (const YamlNode& point : points->AsMap()) points_.push_back(&point);
    }
  }

  /// A joint that a used file has already is changed.
  void AddJoint(const YamlNode& node, std::string_view keys) {
    RequireModelKeys(node, {keys});
    std::vector<Joint>& joints = model_.Traits.Joints;
    const auto index = static_cast<size_t>(std::ranges::find(joints, node.Key, &Joint::Name) - joints.begin());
    if (index == MAX_JOINTS) node.Fail(fmt::format("a model has at most {} bones and points", MAX_JOINTS));
    // A point may change a point of the same name from a used file, but not a bone, which parts
    // may already follow as such.
    if (index < model_.Traits.BoneCount && std::ranges::count(points_, &node) > 0) {
      node.Fail(fmt::format("'{}' is a bone already", node.Key));
    }
    if (index == joints.size()) joints.push_back({.Name = node.Key});
    Joint& joint = joints[index];
    if (const YamlNode* parent = node.Find("parent")) {
      joint.Parent = FindBone(*parent, false);
      // A new bone can't get here with a later parent, as `FindBone` knows only the bones before
      // it. This catches a bone of a used file that is given itself or a later bone as its parent.
      if (joint.Parent >= index) parent->Fail("a bone has to come after its parent");
    }
    // The present values are the fallback, so a file can move a used joint without repeating its
    // turn.
    joint.Position = ReadModelVector(node, "at", joint.Position);
    joint.Angles = ReadModelVector(node, "turn", joint.Angles);
  }

  uint8_t FindBone(const YamlNode& node, bool isMirrored) const {
    const std::string name = isMirrored ? SwapLeftAndRight(node.AsText()) : node.AsText();
    for (uint8_t i = 0; i < model_.Traits.BoneCount; ++i) {
      if (model_.Traits.Joints[i].Name == name) return i;
    }
    node.Fail(fmt::format("there is no bone '{}'", name));
  }

  // Colours.

  Paint FindPaint(const File& file, const YamlNode& node) {
    const std::string& name = node.AsText();
    if (name == "team" || name.starts_with('#')) return ReadPaint(node);
    const auto findIn = [&](const File& holder) {
      const YamlNode* palette = holder.Root.Find("palette");
      return palette ? palette->Find(name) : nullptr;
    };
    const YamlNode* entry = findIn(file);
    // Climbs from the file's folder to the root, and the nearest palette with the name wins. For
    // `units/raider.model` these are `units/palette.model`, then `palette.model`. A used file is
    // searched from its own place, not from its user's.
    for (fs::path place = file.Name; !entry && place.has_relative_path();) {
      place = place.parent_path();
      const fs::path shared = place / "palette.model";
      if (files_.contains(shared) || fs::exists(folder_ / shared)) entry = findIn(Open(shared));
    }
    if (!entry) node.Fail(fmt::format("there is no colour '{}'", name));
    return ReadPaint(*entry);
  }

  ModelPart ReadSurface(const File& file, const YamlNode& node, bool isStone) {
    ModelPart part;
    const YamlNode* color = node.Find("color");
    if (!color) node.Fail("'color' is missing");
    part.Sides = FindPaint(file, *color);
    part.Top = node.Find("top") ? FindPaint(file, *node.Find("top")) : part.Sides;
    part.Glow = ReadModelNumber(node, "glow", 0.0f, 0.0f, 1.0f);
    part.Variation = ReadModelNumber(node, "vary", isStone ? STONE_VARIATION : 0, 0.0f, 1.0f);
    part.Roughness = ReadModelNumber(node, "rough", 0.0f, 0.0f, MAX_MODEL_NUMBER);
    part.Sway = ReadModelNumber(node, "sway", 0.0f, 0.0f, 1.0f);
    // Vertices have only room for one of the two.
    const bool isScenery = model_.Traits.Style == ModelStyle::Scenery;
    if (isScenery) part.Sides.IsMetal = part.Top.IsMetal = false;
    if (!isScenery) part.Sway = 0;
    if (const YamlNode* shading = node.Find("shading")) {
      part.Shades = static_cast<ModelPart::Shading>(ReadEnumerator(*shading, "smooth flat up"));
    }
    // Glowing parts have no outline unless they ask for one.
    part.HasOutline = ReadModelSwitch(node, "outline", part.Glow == 0);
    return part;
  }

  // Parts.

  void AddParts(const File& file, const Context& context) {
    if (const YamlNode* use = file.Root.Find("use")) {
      VisitUsed(file, *use, [&](const File& used) { AddParts(used, context); });
    }
    if (const YamlNode* parts = file.Root.Find("parts")) {
      for (const YamlNode& part : parts->AsList()) {
        for (const Context& copy : ListCopies(part, context)) AddPart(file, part, copy);
      }
    }
  }

  std::vector<Context> ListCopies(const YamlNode& part, const Context& outer) const {
    if (!part.IsMap()) part.FailExpecting("a part, such as {box: [1, 1, 1], color: team}");
    const YamlNode* row = part.Find("row");
    // Reading both numbers first makes sure that a list has two entries before its first is taken
    // as the count.
    const float step = row ? ReadModelVector(*row, 2).y : 0;
    const int rowCount = row ? ReadModelNumber(row->AsList()[0], 1, 100) : 1;
    const int ringCount = ReadModelNumber(part, "ring", 1, 1, 100);
    const int sideCount = ReadModelSwitch(part, "mirror", false) ? 2 : 1;
    const Vector3 position = ReadModelVector(part, "at", Vector3(0));
    // Scales first and turns afterwards, so the scale is along the part's own axes.
    const Matrix4 posed = glm::scale(glm::mat4_cast(FromEulerAngles(ReadModelVector(part, "turn", Vector3(0)))),
                                     ReadModelVector(part, "scale", Vector3(1)));

    std::vector<Context> copies;
    for (int i = 0; i < rowCount * sideCount * ringCount; ++i) {
      // The index runs through the row first, then the sides, then the ring. With a row of 3, a
      // mirror and a ring of 4 there are 24 copies; number 10 is the second in its row, mirrored,
      // and turned by a quarter.
      const bool isMirrored = i / rowCount % sideCount == 1;
      const Matrix4 around = TurnAboutY(static_cast<float>(i / rowCount / sideCount) / static_cast<float>(ringCount));
      const Vector3 place = position + WORLD_RIGHT * (step * static_cast<float>(i % rowCount));
      Context& copy = copies.emplace_back(outer);
      // Read from the right: the part is posed, moved to its place, mirrored, turned about the
      // vertical axis, and then put where its user is. As the mirror comes after the move, it
      // swaps sides across the middle of the user's space rather than flipping the part on the
      // spot.
      copy.ToModel *= glm::translate(glm::scale(around, {isMirrored ? -1 : 1, 1, 1}), place) * posed;
      // A mirror within a mirror cancels out, and then the names of bones are no longer swapped
      // either.
      copy.IsMirrored ^= isMirrored;
      if (const YamlNode* bone = part.Find("bone")) copy.Bone = FindBone(*bone, copy.IsMirrored);
      if (const YamlNode* only = part.Find("only")) {
        copy.Only = static_cast<Detail>(ReadEnumerator(*only, "coarse fine"));
      }
    }
    return copies;
  }

  void AddPart(const File& file, const YamlNode& node, const Context& context) {
    CountPart(node);
    const auto findValues = [&](std::string_view keys) { return node.Find(keys.substr(0, keys.find(' '))); };
    // If a part has the keys of two kinds, the first in the table is taken, and the key check
    // below then fails on the other.
    const auto kind = std::ranges::find_if(PART_KINDS, findValues);
    if (kind == std::end(PART_KINDS)) node.Fail("a part is a box, ball, lathe, tube, plate, bricks, drum or use");
    const YamlNode& values = *findValues(*kind);
    if (values.Key == "use") {
      RequireModelKeys(node, {*kind, PLACEMENT_KEYS});
      // Only the parts of such a file are taken. Its style, bones and points are ignored, and the
      // bones that its parts name are looked up in this model's skeleton.
      return VisitUsed(file, values, [&](const File& used) { AddParts(used, context); });
    }

    RequireModelKeys(node, {*kind, PLACEMENT_KEYS, SURFACE_KEYS});
    const bool isStone = values.Key == "bricks" || values.Key == "drum";
    ModelPart part = ReadSurface(file, node, isStone);
    part.ToModel = context.ToModel;
    part.Bone = context.Bone;
    part.Only = context.Only;
    if (isStone) return AddStones(node, values, part);
    // Bricks and drums have returned by now, so the index is one of the first five, which match
    // `Shape::Kind`.
    part.Form = ReadShape(node, values, static_cast<Shape::Kind>(kind - std::begin(PART_KINDS)));
    model_.Parts.push_back(std::move(part));
  }

  /// Every other row is shifted by half a stone, and each stone juts out a little more or less.
  void AddStones(const YamlNode& node, const YamlNode& values, const ModelPart& whole) {
    const bool isDrum = values.Key == "drum";
    const Vector3 size = ReadModelSize(values, isDrum ? 2 : 3);
    const int rows = ReadModelNumber(node, "rows", 3, 1, 100);
    // A drum needs three columns, because the tangent that gives the width of its stones has no
    // usable value for fewer.
    const auto columns = static_cast<float>(ReadModelNumber(node, "columns", 3, isDrum ? 3 : 1, 100));
    const float height = size.y / static_cast<float>(rows);
    // The seed follows from the model alone, and differs between two walls of it, since each adds
    // at least one stone.
    Chance chance(static_cast<uint32_t>(model_.Parts.size()));
    const auto addStone = [&](const Matrix4& frame, Vector3 place, float width, float depth) {
      CountPart(node);
      ModelPart& stone = model_.Parts.emplace_back(whole);
      stone.ToModel *= glm::translate(frame, place);
      stone.Form.Size = {width, height, depth};
      stone.Form.Bevel = STONE_BEVEL;
    };
    for (int row = 0; row < rows; ++row) {
      const float y = (static_cast<float>(row) + 0.5f) * height;
      // A single column isn't shifted, as that would only cut its stone in two.
      const float shift = row % 2 == 1 && columns > 1 ? 0.5f : 0;
      for (float column = isDrum ? shift : -shift; column < columns; ++column) {
        if (isDrum) {
          // This width is the side of a polygon drawn around the circle, so neighbours meet at the
          // outer face. A radius of 2 with 8 columns gives about 1.66.
          addStone(TurnAboutY(column / columns), {0, y, size.x - DRUM_THICKNESS / 2 + chance.Between(-0.03f, 0.04f)},
                   2 * size.x * std::tan(std::numbers::pi_v<float> / columns), DRUM_THICKNESS);
        } else {
          // Cuts the shifted rows off at the ends of the wall. With 3 columns on a width of 6,
          // such a row starts with a stone from 0 to 1/6, which is 1 wide and centred at -2.5, and
          // has four stones instead of three.
          const float left = std::max(column / columns, 0.0f), right = std::min((column + 1) / columns, 1.0f);
          addStone(Matrix4(1), {(left + right - 1) / 2 * size.x, y, 0}, (right - left) * size.x,
                   size.z * chance.Between(0.94f, 1.07f));
        }
      }
    }
  }

  /// Copies of copies multiply, and a slip of the finger mustn't hang the build.
  void CountPart(const YamlNode& node) {
    // Uses and whole walls count as well as single stones: bricks with 3 rows and 3 columns count
    // 11, one for the wall and 3 + 4 + 3 for its stones.
    if (++partCount_ > MAX_MODEL_PARTS) node.Fail(fmt::format("a model has at most {} parts", MAX_MODEL_PARTS));
  }

  fs::path folder_;
  std::map<fs::path, File> files_;
  std::vector<fs::path> users_;  // the files whose `use` is being followed
  std::vector<const YamlNode*> points_;
  const YamlNode* defaultBone_ = nullptr;
  size_t partCount_ = 0;
  ModelSource model_;
};

}  // namespace

ModelSource ReadModelSource(const AssetSource& source) { return ModelReader(source).TakeResult(); }

}  // namespace game
