#include "engine/graphics/gpu.h"

#include <GLES3/gl3.h>

#include <algorithm>
#include <string_view>
#include <utility>

#include "engine/graphics/texture.h"

namespace game {
namespace {

// Without highp for integers, some drivers use 16 bits.
constexpr const char* SHADER_PRELUDE = R"(#version 300 es
precision highp float;
precision highp int;
precision highp sampler2D;
precision highp sampler2DShadow;
uniform mat4 _ObjectToWorld;
uniform mat4 _View;
uniform mat4 _ViewProjection;
uniform vec3 _CameraPosition;
uniform vec4 _TargetSize;  // width, height, and 1 divided by each
uniform vec2 _Time;        // seconds of game time since the scene was loaded, and of unscaled time
)";

constexpr const char* VERTEX_PRELUDE = R"(#define VERTEX
#define VARYING out
layout(location = 0) in vec3 aPosition;
layout(location = 1) in vec3 aNormal;
layout(location = 2) in vec4 aTangent;
layout(location = 3) in vec4 aColor;
layout(location = 4) in vec4 aUv0;
layout(location = 5) in vec4 aUv1;
layout(location = 6) in float aBone;
)";
constexpr GLuint COLOR_LOCATION = 3;

constexpr const char* FRAGMENT_PRELUDE = R"(#define FRAGMENT
#define VARYING in
out vec4 outColor;
)";

GLenum ToGl(BlendFactor factor) {
  constexpr GLenum FACTORS[] = {GL_ZERO, GL_ONE, GL_SRC_COLOR, GL_DST_COLOR, GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA};
  return FACTORS[static_cast<int>(factor)];
}

GLenum ToGl(Comparison comparison) {
  constexpr GLenum COMPARISONS[] = {GL_ALWAYS, GL_LESS, GL_LEQUAL, GL_EQUAL, GL_GREATER};
  return COMPARISONS[static_cast<int>(comparison)];
}

GLenum ToGl(StencilChange change) {
  constexpr GLenum CHANGES[] = {GL_KEEP, GL_INCR, GL_DECR};
  return CHANGES[static_cast<int>(change)];
}

void SwitchGlFeature(GLenum feature, bool isOn) { isOn ? glEnable(feature) : glDisable(feature); }

std::string GetGlText(GLenum name) {
  const GLubyte* text = glGetString(name);
  return text ? reinterpret_cast<const char*>(text) : "";
}

void SendUniform(GLint location, GLenum type, std::span<const Vector4> values) {
  const float* numbers = &values[0].x;
  const auto count = static_cast<GLsizei>(values.size());
  switch (type) {
    case GL_FLOAT:
      return glUniform1fv(location, 1, numbers);
    case GL_FLOAT_VEC2:
      return glUniform2fv(location, 1, numbers);
    case GL_FLOAT_VEC3:
      return glUniform3fv(location, 1, numbers);
    case GL_FLOAT_VEC4:
      return glUniform4fv(location, count, numbers);
    case GL_FLOAT_MAT4:
      return glUniformMatrix4fv(location, count / 4, GL_FALSE, numbers);
    default:
      return glUniform1i(location, static_cast<GLint>(numbers[0]));
  }
}

}  // namespace

GpuProgram::GpuProgram(const std::string& macros, const std::string& code) : name_(glCreateProgram()) {
  const std::string body = macros + "#line 1\n" + code;
  AddStage(GL_VERTEX_SHADER, std::string(SHADER_PRELUDE) + VERTEX_PRELUDE + body);
  if (errors_.empty()) AddStage(GL_FRAGMENT_SHADER, std::string(SHADER_PRELUDE) + FRAGMENT_PRELUDE + body);
  if (!errors_.empty()) return;
  glLinkProgram(name_);
  GLint isLinked = GL_FALSE;
  glGetProgramiv(name_, GL_LINK_STATUS, &isLinked);
  if (isLinked) {
    ListUniforms();
  } else {
    char log[4096] = "";
    glGetProgramInfoLog(name_, sizeof log, nullptr, log);
    errors_ = *log ? log : "The two stages don't fit each other.";
  }
}

GpuProgram::~GpuProgram() { glDeleteProgram(name_); }

void GpuProgram::AddStage(unsigned stage, const std::string& text) {
  const GLuint shader = glCreateShader(stage);
  const char* characters = text.c_str();
  glShaderSource(shader, 1, &characters, nullptr);
  glCompileShader(shader);
  GLint isCompiled = GL_FALSE;
  glGetShaderiv(shader, GL_COMPILE_STATUS, &isCompiled);
  if (!isCompiled) {
    char log[4096] = "";
    glGetShaderInfoLog(shader, sizeof log, nullptr, log);
    errors_ = *log ? log : "The driver gives no reason.";
  }
  glAttachShader(name_, shader);
  glDeleteShader(shader);  // it lives on with the program
}

void GpuProgram::ListUniforms() {
  GLint count = 0;
  glGetProgramiv(name_, GL_ACTIVE_UNIFORMS, &count);
  int nextUnit = 0;
  for (GLuint i = 0; i < static_cast<GLuint>(count); ++i) {
    char text[256];
    GLint length = 0;
    GLenum type = 0;
    glGetActiveUniform(name_, i, sizeof text, nullptr, &length, &type, text);
    const std::string_view name = text;  // an array's ends with "[0]"
    const bool isSampler = type == GL_SAMPLER_2D || type == GL_SAMPLER_2D_SHADOW;
    const bool isArray = name.ends_with(']');
    const bool isSingle = type == GL_FLOAT || type == GL_FLOAT_VEC2 || type == GL_FLOAT_VEC3 || type == GL_INT;
    if (type != GL_FLOAT_VEC4 && type != GL_FLOAT_MAT4 && (isArray || !(isSingle || isSampler))) {
      errors_ = std::string(name) + " has a type that properties can't fill.";
    }
    const int vectors = type == GL_FLOAT_MAT4 ? 4 * length : isArray ? length : 0;
    uniforms_.push_back({name.substr(0, name.find('[')),
                         glGetUniformLocation(name_, text),
                         type,
                         static_cast<size_t>(vectors),
                         isSampler ? nextUnit++ : -1,
                         {}});
  }
}

Gpu::Gpu() {
  glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
  glFrontFace(GL_CW);
  glVertexAttrib4f(COLOR_LOCATION, 1, 1, 1, 1);
  const Color32 white{255, 255, 255, 255};
  glGenTextures(1, &whiteTexture_);
  glBindTexture(GL_TEXTURE_2D, whiteTexture_);
  glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, 1, 1, 0, GL_RGBA, GL_UNSIGNED_BYTE, &white);
}

Gpu::~Gpu() { glDeleteTextures(1, &whiteTexture_); }

std::string Gpu::Model() const { return GetGlText(GL_RENDERER); }

std::string Gpu::Vendor() const { return GetGlText(GL_VENDOR); }

std::string Gpu::Version() const { return GetGlText(GL_VERSION); }

std::string Gpu::ShaderVersion() const { return GetGlText(GL_SHADING_LANGUAGE_VERSION); }

int Gpu::MaxTargets() const {
  GLint count = 0;
  glGetIntegerv(GL_MAX_DRAW_BUFFERS, &count);
  return count;
}

GpuProgram& Gpu::Compile(const std::string& macros, const std::string& code) {
  return programs_.try_emplace(macros + code, macros, code).first->second;
}

void Gpu::Use(GpuProgram& program, std::span<const Properties* const> sources) {
  if (std::exchange(program_, &program) != &program) glUseProgram(program.name_);
  for (GpuProgram::Uniform& uniform : program.uniforms_) {
    const Properties::Value* value = nullptr;
    for (auto source = sources.begin(); source != sources.end() && !value; ++source) {
      if (*source) value = (*source)->Find(uniform.Id);
    }
    Vector4 single = value ? value->Numbers : Vector4(0);
    std::span<const Vector4> values(&single, 1);
    if (uniform.TextureUnit >= 0) {
      BindTexture(uniform, value ? value->Image.Get() : nullptr);
      single = Vector4(static_cast<float>(uniform.TextureUnit));
    } else if (uniform.Vectors) {
      if (!value || value->Array.empty()) continue;
      values = std::span(value->Array).first(std::min(uniform.Vectors, value->Array.size()));
    }
    if (std::ranges::equal(values, uniform.Sent)) continue;
    uniform.Sent.assign(values.begin(), values.end());
    SendUniform(uniform.Location, uniform.Type, values);
  }
}

void Gpu::BindTexture(const GpuProgram::Uniform& sampler, Texture* texture) {
  // First the unit, because preparing a texture binds it.
  glActiveTexture(GL_TEXTURE0 + static_cast<GLenum>(sampler.TextureUnit));
  glBindTexture(GL_TEXTURE_2D, texture ? texture->Prepare() : whiteTexture_);
}

void Gpu::Apply(const RenderState& state, bool isMirrored) {
  if (std::exchange(isMirrored_, isMirrored) != isMirrored) glFrontFace(isMirrored ? GL_CCW : GL_CW);
  if (std::exchange(state_, state) == state) return;
  SwitchGlFeature(GL_CULL_FACE, state.Culls != Cull::Off);
  glCullFace(state.Culls == Cull::Front ? GL_FRONT : GL_BACK);

  SwitchGlFeature(GL_BLEND, state.Source != BlendFactor::One || state.Destination != BlendFactor::Zero);
  // What covers the picture makes it more opaque. Light and shade leave its opacity as it is.
  const bool covers = state.Destination == BlendFactor::OneMinusSourceAlpha;
  glBlendFuncSeparate(ToGl(state.Source), ToGl(state.Destination), covers ? GL_ONE : GL_ZERO,
                      covers ? GL_ONE_MINUS_SRC_ALPHA : GL_ONE);
  glColorMask(state.WritesColor, state.WritesColor, state.WritesColor, state.WritesColor);

  SwitchGlFeature(GL_DEPTH_TEST, state.DepthTest != Comparison::Always || state.WritesDepth);
  glDepthFunc(ToGl(state.DepthTest));
  glDepthMask(state.WritesDepth);

  SwitchGlFeature(GL_STENCIL_TEST, state.StencilTest != Comparison::Always || state.Stencil != StencilChange::Keep);
  glStencilFunc(ToGl(state.StencilTest), state.StencilValue, 0xFF);
  glStencilOp(GL_KEEP, GL_KEEP, ToGl(state.Stencil));
}

}  // namespace game
