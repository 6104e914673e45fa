/*
 * Writes model texts into a temporary folder, builds them into bytes and decodes those again, so
 * that each check of a mesh or skeleton also covers the file format. Tests first write the models
 * and palettes that theirs refers to, then build their own text, which lies one folder deeper.
 * Most look up the vertex nearest to a point and read its colour, bone or shading there. The last
 * two feed in mistaken texts and damaged bytes and expect errors.
 */
#include "engine/models/model.h"

#include <algorithm>
#include <cmath>
#include <string>

#include "base/yaml.h"
#include "engine/models/model_file.h"
#include "tests/engine/test_app.h"

namespace game {
namespace {

using testing::HasSubstr;
using testing::ThrowsMessage;

// Its joints are numbered Body 0, RightArm 1, LeftArm 2 and Hand 3, which the forged models at the
// end rely on.
constexpr const char* TWO_ARMS = R"(
bones:
  Body: {at: [0, 1, 0]}
  RightArm: {parent: Body, at: [1, 2, 0]}
  LeftArm: {parent: Body, at: [-1, 2, 0]}
points:
  Hand: {parent: RightArm, at: [2, 2, 0], turn: [0, 90, 0]}
)";

class ModelTest : public testing::Test {
 protected:
  // Replaces the text of the call before. The model lies in a subfolder, so that a test can put
  // files both next to it and above it.
  std::string Build(const std::string& text) {
    folder_.Write("units/test.model", text);
    return Model::Build({folder_.Path(), "units/test.model"});
  }
  ModelData Make(const std::string& text) { return DecodeModel(Build(text), "test"); }
  // The value of the detail is the index of its mesh.
  MeshData MakeMesh(const std::string& parts, Detail detail = Detail::Fine) {
    return Make("parts: [" + parts + "]").Meshes[static_cast<size_t>(detail)];
  }

  // Takes the first of several equally near vertices, as at the corner of a box, where each face
  // has its own. The mesh must not be empty, or the index would be past its end.
  static size_t FindVertexNear(const MeshData& mesh, Vector3 point) {
    const auto distance = [&](Vector3 position) { return glm::distance(position, point); };
    return static_cast<size_t>(std::ranges::min_element(mesh.Positions, {}, distance) - mesh.Positions.begin());
  }

  TemporaryFolder folder_;
};

TEST_F(ModelTest, ShapesAreClosedAndFaceOutwards) {
  // The volumes follow from the sizes. The mirrored box is 2 large, and 2 sides times 3 in a ring
  // times 2 in a row make 24. A box of 2 by 3 by 2 that tapers to 0 is a pyramid: 4 * 3 / 3 = 4. A
  // tube with four sides and radius 1 has a square of area 2 as its section, so a length of 5 that
  // ends in a point gives 2 * 5 / 3 = 3.33.
  const struct {
    std::string Part;
    float Volume;
  } cases[] = {
      {"box: [1, 2, 3], bevel: 0", 6},
      {"box: [1, 2, 3], bevel: .02", 6},
      {"box: [2, 3, 2], bevel: 0, taper: 0", 4},
      {"box: 1, bevel: 0, scale: [-2, 1, 1], mirror: true, ring: 3, row: [2, 5]", 24},
      {"ball: [2, 2, 4], sides: 48", 8.38f},
      {"lathe: [[1, 0], [0, 3]], sides: 48", 3.14f},
      {"lathe: [[0, 3], [1, 0]], sides: 48", 3.14f},
      {"tube: [[0, 0, 0, 1], [0, 1, 0, 1]], sides: 4", 2},
      {"tube: [[0, 0, 0, 1], [3, 0, 4, 0]], sides: 4", 3.33f},
      {"plate: [[0, 0], [1, 0], [1, 1], [0, 1]], thickness: 1", 0.84f},
      {"bricks: [6, 4, 1], rows: 2, columns: 2", 23.6f},
  };
  for (const auto& [part, expected] : cases) {
    for (const Detail detail : {Detail::Coarse, Detail::Fine}) {
      // Far from the origin, a hole or a triangle that faces inwards changes the sum greatly.
      const MeshData mesh = MakeMesh("{color: team, at: [7, 8, 9], " + part + "}", detail);
      float volume = 0;
      for (size_t i = 0; i < mesh.Indices.size(); i += 3) {
        const auto at = [&](size_t corner) { return mesh.Positions[mesh.Indices[i + corner]]; };
        const Vector3 normal = glm::cross(at(1) - at(0), at(2) - at(0));
        // The signed volume of the tetrahedron between the triangle and the origin. Over a closed
        // surface, what lies outside the shape cancels out, and the sum is positive if the
        // triangles face outwards.
        volume += glm::dot(at(0), normal) / 6;
        // The stored normals have to agree with the winding. Zero passes, since a triangle without
        // area has no direction.
        ASSERT_GE(glm::dot(normal, mesh.Normals[mesh.Indices[i]]), 0) << part;
      }
      EXPECT_NEAR(volume, expected, expected * 0.05f) << part;
    }
  }
}

TEST_F(ModelTest, PlacesAPartByScaleThenTurnThenPosition) {
  folder_.Write("rod.model", "parts: [{box: [1, 1, 1], at: [0, 0, 1], color: team}]");
  // The rod reaches from 0.5 to 1.5 along z. The scale makes that 1 to 3, the turn lays it along
  // x, and the position lifts it by 5. In another order the bounds would differ.
  const Bounds bounds = MakeMesh("{use: rod.model, scale: [1, 1, 2], turn: [0, 90, 0], at: [0, 5, 0]}").Measure();
  EXPECT_LT(glm::distance(bounds.Min, {1, 4.5f, -0.5f}), 0.001f);
  EXPECT_LT(glm::distance(bounds.Max, {3, 5.5f, 0.5f}), 0.001f);
}

TEST_F(ModelTest, SharesSkeletonsAndSwapsSidesInMirrors) {
  folder_.Write("skeleton.model", TWO_ARMS);
  folder_.Write("glove.model", "use: skeleton.model\nparts: [{box: 1, at: [3, 2, 0], color: team, bone: RightArm}]");
  const ModelData model = Make(R"(
use: ../skeleton.model
bones: {RightArm: {at: [1.5, 2, 0]}, Head: {parent: Body}}
bone: Head
parts: [{use: glove.model, mirror: true}, {box: 1, color: team}])");

  const std::vector<Joint>& joints = model.Traits.Joints;
  // Both models use the skeleton, but its four joints come in once, and Head is the fifth.
  ASSERT_EQ(joints.size(), 5u);
  EXPECT_EQ(model.Traits.BoneCount, 4u);
  // The model overrides only the position of the right arm, so its parent remains the body.
  EXPECT_EQ(joints[1].Position.x, 1.5f);
  EXPECT_EQ(joints[1].Parent, 0);
  // Points come after all bones, although Hand is declared before Head is added.
  EXPECT_EQ(joints[4].Name, "Hand");
  const MeshData& mesh = model.Meshes[0];
  const auto boneNear = [&](Vector3 point) { return joints[mesh.Bones[FindVertexNear(mesh, point)]].Name; };
  EXPECT_EQ(boneNear({3, 2, 0}), "RightArm");
  // The mirrored copy of the glove follows the opposite arm, though its part names the right one.
  EXPECT_EQ(boneNear({-3, 2, 0}), "LeftArm");
  // A part that names no bone gets the one that the model sets for all its parts.
  EXPECT_EQ(boneNear({0, 0, 0}), "Head");
}

TEST_F(ModelTest, PaintsFromTheNearestPaletteAndDarkensTheFoot) {
  folder_.Write("palette.model", "palette: {cloth: '#FF0000', gold: {color: '#00FF00', metal: true}}");
  folder_.Write("units/palette.model", "palette: {cloth: '#0000FF'}");
  const MeshData mesh = MakeMesh(R"({box: 1, bevel: 0, color: cloth}, {box: 1, bevel: 0, at: [5, 0, 0], color: gold},
                                    {box: 1, bevel: 0, at: [10, 0, 0], color: team, glow: 1})");
  // Both palettes have cloth, and the one in the model's own folder wins. Gold is found only in
  // the outer one. The lowest byte is 0 for a fixed colour and 255 for the team's.
  EXPECT_EQ(mesh.Colors[FindVertexNear(mesh, {0, 1, 0})].Pack(), 0x0000FF00u);
  EXPECT_EQ(mesh.Colors[FindVertexNear(mesh, {0, -1, 0})].b, 214);  // 84%
  const size_t metal = FindVertexNear(mesh, {5, 1, 0}), glowing = FindVertexNear(mesh, {10, -1, 0});
  EXPECT_EQ(mesh.Colors[metal].Pack(), 0x00FF0000u);
  EXPECT_EQ(mesh.Uv0[metal].z, 1);
  // This is a corner at the foot too, but what glows isn't darkened.
  EXPECT_EQ(mesh.Colors[glowing].Pack(), 0xFFFFFFFFu);
  EXPECT_EQ(mesh.Uv0[glowing].y, 1);
  EXPECT_EQ(mesh.Tangents[glowing], Vector4(0));
}

TEST_F(ModelTest, OnlyTheLooseEndOfSceneryMovesInTheWind) {
  const MeshData mesh = Make(R"({style: scenery, palette: {gold: {color: '#FFBE32', metal: true}}, parts: [
                                 {plate: [[0, 0], [2, 0], [2, .1]], at: [0, 5, 0], color: gold, sway: .4}]})")
                            .Meshes[0];
  // For scenery this value holds the sway instead of the metal, so the gold's 1 must not show up
  // here. It grows from 0 at the start of the plate to the full 0.4 at its far end.
  EXPECT_NEAR(mesh.Uv0[FindVertexNear(mesh, {2, 5, 0})].z, 0.4f, 0.01f);
  EXPECT_NEAR(mesh.Uv0[FindVertexNear(mesh, {0, 5, 0})].z, 0, 0.02f);
}

TEST_F(ModelTest, LessLightReachesWhatIsCoveredOrOnTheFloor) {
  const auto light = [&](const std::string& more, Vector3 point) {
    // The ball has a radius of 1 and its centre at 1, so it touches the floor at y = 0.
    const MeshData mesh = MakeMesh("{ball: 2, at: [0, 1, 0], color: team}" + more);
    return mesh.Uv0[FindVertexNear(mesh, point)].x;
  };
  EXPECT_EQ(light("", {0, 2, 0}), 1);
  EXPECT_LT(light("", {0, 0, 0}), 0.4f);
  // The underside of the slab is at 2.15, just above the top of the ball.
  EXPECT_LT(light(", {box: [3, .1, 3], at: [0, 2.2, 0], color: team}", {0, 2, 0}), 0.6f);
}

TEST_F(ModelTest, VariesCopiesButGivesTheSameBytesEveryTime) {
  const std::string text = R"(parts:
- {drum: [2, 3], color: team}
- {ball: 1, rough: .1, at: [0, 9, 0], color: team, only: fine})";
  EXPECT_EQ(Build(text), Build(text));
  const ModelData model = Make(text);
  // The ball at a height of 9 is for the fine mesh only, so the coarse one ends with the drum.
  EXPECT_LT(model.Meshes[0].Measure().Max.y, 4);
  EXPECT_GT(model.Meshes[1].Measure().Max.y, 9);
  const MeshData& mesh = model.Meshes[0];
  // Two places on the rim of the same drum, which has a single colour in the text.
  EXPECT_NE(mesh.Colors[FindVertexNear(mesh, {0, 4, 2})], mesh.Colors[FindVertexNear(mesh, {2, 4, -1})]);
}

TEST_F(ModelTest, MistakesNameFileAndLine) {
  folder_.Write("broken.model", "parts:\n- {box: 1, color: team}\n- {box: 1, color: mauve}");
  // This and the model under test use each other, which must end in an error instead of a
  // recursion without end.
  folder_.Write("back.model", "parts: [{use: units/test.model}]");
  // One ring of 100 is allowed, but a ring of 100 such rings makes 10000 parts.
  folder_.Write("many.model", "parts: [{box: 1, color: team, ring: 100}]");
  // Each text comes with a piece of its message. Where only file and line are given, the rest of
  // the wording is left open.
  const std::pair<std::string, std::string> cases[] = {
      {"part: []", "test.model:2: there is no key 'part' here"},
      {"parts:\n- {box: 1, color: team, sides: 5}", "test.model:3: there is no key 'sides' here"},
      {"parts: [{box: 1, ball: 1, color: team}]", "test.model:2: there is no key 'ball' here"},
      {"parts: [{cone: 1}]", "test.model:2: a part is a box"},
      {"parts: [{box: 1}]", "test.model:2: 'color' is missing"},
      {"parts: [{box: [1, 0, 1], color: team}]", "test.model:2: "},
      {"parts: [{box: 1, color: team, row: 3}]", "test.model:2: "},
      {"parts: [{tube: [[0, 0, 0, 1]], color: team}]", "test.model:2: 'tube' expects at least 2 points"},
      {"parts: [{box: 1, color: team, bone: Tail}]", "test.model:2: there is no bone 'Tail'"},
      {"parts: [{use: broken.model}]", "broken.model:3: there is no colour 'mauve'"},
      {"parts: [{use: nothing.model}]", "test.model:2: there is no model 'nothing.model'"},
      {"parts: [{use: back.model}]", "back.model:1: 'units/test.model' uses itself"},
      {"parts: [{use: many.model, ring: 100}]", "a model has at most 4000 parts"},
      {"bones: {Head: {parent: Body}, Body: {}}", "test.model:2: there is no bone 'Body'"},
      {"bones: {Head: {}}\npoints: {Head: {}}", "test.model:3: 'Head' is a bone already"},
      {"palette: {unused: '#12'}", "test.model:2: "},
  };
  for (const auto& mistake : cases) {
    // The comment in front moves each text down by one line, so its first line is reported as 2.
    // The models written above have no such line and count from 1.
    EXPECT_THAT([&] { Build("# A model.\n" + mistake.first); }, ThrowsMessage<SourceError>(HasSubstr(mistake.second)));
  }
}

TEST_F(ModelTest, RefusesDamagedBytes) {
  // The few sides keep the bytes few, since the loop decodes twice for each of them.
  const std::string bytes =
      Build(std::string(TWO_ARMS) + "parts: [{tube: [[0, 0, 0, 1], [0, 1, 0, 0]], sides: 3, color: team}]");
  for (size_t i = 0; i < bytes.size(); ++i) {
    // Covers all lengths from nothing to one byte too few.
    EXPECT_THROW(DecodeModel(bytes.substr(0, i), "test"), std::runtime_error);
    std::string changed = bytes;
    // Flipping all bits makes sure that the byte differs, whatever it was.
    changed[i] = static_cast<char>(~changed[i]);
    EXPECT_THROW(DecodeModel(changed, "test"), std::runtime_error);
  }

  // These have a correct checksum.
  void (*const forgeries[])(ModelData&) = {
      [](ModelData& model) { model.Meshes[1].Indices[0] = 999; },
      [](ModelData& model) { model.Meshes[0].Bones[0] = 3; },
      [](ModelData& model) { model.Traits.Joints[1].Parent = 1; },
      [](ModelData& model) { model.Traits.BoneCount = 5; },
      [](ModelData& model) { model.Traits.Style = ModelStyle{2}; },
      [](ModelData& model) { model.Traits.Joints[0].Position.x = NAN; },
  };
  // In turn: an index beyond the vertices, a vertex on joint 3, which is a point and no bone, a
  // joint that is its own parent, more bones than joints, an unknown style, and a position that
  // isn't a number. Each starts from a freshly decoded model, so that it is the only thing wrong.
  for (const auto forge : forgeries) {
    ModelData model = DecodeModel(bytes, "test");
    forge(model);
    EXPECT_THAT([&] { DecodeModel(EncodeModel(model), "test"); },
                ThrowsMessage<std::runtime_error>("[Model] 'test' is damaged."));
  }
}

}  // namespace
}  // namespace game
