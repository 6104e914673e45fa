// A shader is a `.shader` file in GLSL ES 3.00 that holds both stages:
//
//     #include "lighting.glsl"
//     #pragma queue transparent               // background, opaque (the default), transparent, overlay, or a number
//     #pragma keywords TEXTURED               // macros that materials can switch on
//     #pragma pass Main blend=add cull=off    // defines PASS_MAIN; without such a line there is one opaque pass
//
//     uniform vec4 _Color = vec4(1, 1, 1, 1); // a uniform with a default is a property of materials
//     uniform sampler2D _MainTex = white;
//     VARYING vec2 vUv;
//
//     #ifdef VERTEX
//     void main() { gl_Position = _ViewProjection * _ObjectToWorld * vec4(aPosition, 1); vUv = aUv0.xy; }
//     #else
//     void main() { outColor = _Color * texture(_MainTex, vUv); }
//     #endif
//
// The options of a pass, with the default first:
//
//     cull=back|front|off   blend=off|alpha|premultiplied|add|multiply   test=on|off|behind   write=on|off (of depth)
//     manual                a camera draws it only if it asks for the pass by name
//
// A sampler without a texture reads white. gpu.cc declares what every shader can use.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "base/yaml.h"
#include "engine/assets/file_kind.h"
#include "engine/graphics/properties.h"
#include "engine/graphics/render_state.h"

namespace game {

class Gpu;
class GpuProgram;

/// Cameras draw in the order of these numbers. From `TRANSPARENT_QUEUE` on, they draw far things first.
inline constexpr int BACKGROUND_QUEUE = 1000;
inline constexpr int OPAQUE_QUEUE = 2000;
inline constexpr int TRANSPARENT_QUEUE = 3000;
inline constexpr int OVERLAY_QUEUE = 4000;

class Shader final : public Asset {
 public:
  struct Pass {
    std::string Name;
    RenderState State;
    bool IsManual = false;
  };

  static Owned<Asset> Load(const AssetFile& file);

  const std::vector<Pass>& Passes() const { return passes_; }
  int Queue() const { return queue_; }
  const Properties& Defaults() const { return defaults_; }
  const std::vector<PropertyId>& Keywords() const { return keywordIds_; }

  /// The program of a pass, with bit i of the mask for keyword i. It is compiled when it is first asked for. If that
  /// fails, the compiler's messages are logged once with their files and lines, and the result is null.
  GpuProgram* GetProgram(Gpu& gpu, int pass, uint32_t keywordMask) const;

 private:
  struct Variant {
    int Pass;
    uint32_t KeywordMask;
    GpuProgram* Program;
  };

  void ReadFile(Bundle& holder, const std::string& name, std::string_view text);
  void ReadPragma(const std::vector<std::string_view>& words, const SourceLine& where);
  /// Notes the default value of a uniform, and returns the line without it.
  std::string ReadUniform(std::string_view line, const SourceLine& where);
  /// Replaces the compiler's line numbers with our files and lines.
  std::string LocateMessages(const std::string& log) const;

  std::string code_;
  std::vector<SourceLine> lines_;  // where each line of the code comes from
  std::vector<std::string> files_;
  std::vector<Pass> passes_;
  std::vector<std::string> keywords_;
  std::vector<PropertyId> keywordIds_;
  Properties defaults_;
  int queue_ = OPAQUE_QUEUE;
  mutable std::vector<Variant> variants_;
};

}  // namespace game
