#pragma once

#include <map>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "engine/graphics/properties.h"
#include "engine/graphics/render_state.h"

namespace game {

/// A compiled pass of a shader.
class GpuProgram {
 public:
  GpuProgram(const std::string& macros, const std::string& code);
  GpuProgram(const GpuProgram&) = delete;
  GpuProgram& operator=(const GpuProgram&) = delete;
  ~GpuProgram();

  /// The compiler's messages if it failed, with the line numbers of the code.
  const std::string& Errors() const { return errors_; }

 private:
  friend class Gpu;

  struct Uniform {
    PropertyId Id;
    int Location;
    unsigned Type;
    size_t Vectors;             // for an array or a matrix; otherwise 0
    int TextureUnit;            // for a sampler; otherwise -1
    std::vector<Vector4> Sent;  // the value that OpenGL has
  };

  void AddStage(unsigned stage, const std::string& text);
  void ListUniforms();

  unsigned name_;
  std::string errors_;
  std::vector<Uniform> uniforms_;
};

/// The OpenGL ES context of a thread, which all its `App`s share. It knows what OpenGL is set to, and leaves out calls
/// that would change nothing. Only `Graphics` uses it.
class Gpu {
 public:
  /// The context has to be current for as long as this exists.
  Gpu();
  Gpu(const Gpu&) = delete;
  Gpu& operator=(const Gpu&) = delete;
  ~Gpu();

  /// As the driver reports them, such as "llvmpipe (LLVM 15.0.6, 256 bits)".
  std::string Model() const;
  std::string Vendor() const;
  std::string Version() const;
  /// The version of the shaders' language, such as "OpenGL ES GLSL ES 3.20".
  std::string ShaderVersion() const;
  /// How many targets can be drawn to at once.
  int MaxTargets() const;

  /// The same text is compiled only once.
  GpuProgram& Compile(const std::string& macros, const std::string& code);
  /// Gives each uniform the value of the first source that has one. Sources may be null. This may bind another
  /// framebuffer, so bind the target afterwards.
  void Use(GpuProgram& program, std::span<const Properties* const> sources);
  /// A mirrored object turns its triangles inside out.
  void Apply(const RenderState& state, bool isMirrored);

 private:
  void BindTexture(const GpuProgram::Uniform& sampler, Texture* texture);

  std::map<std::string, GpuProgram> programs_;
  const GpuProgram* program_ = nullptr;
  std::optional<RenderState> state_;
  bool isMirrored_ = false;
  unsigned whiteTexture_ = 0;
};

}  // namespace game
