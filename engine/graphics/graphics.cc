#include "engine/graphics/graphics.h"

#include <GLES3/gl3.h>

#include <algorithm>

#include "base/scope_exit.h"
#include "engine/app/app.h"
#include "engine/graphics/gpu.h"

namespace game {
namespace {

constexpr PropertyId OBJECT_TO_WORLD = "_ObjectToWorld";
constexpr PropertyId TARGET_SIZE = "_TargetSize";

/// Some effects use their targets only in every other frame.
constexpr int MAX_IDLE_FRAMES = 10;
/// How much longer it keeps the screen's own buffers after a change of the samples. Players go back and forth between
/// menus with and without smooth edges, and new buffers can take longer than a frame.
constexpr int MORE_IDLE_FRAMES_OF_SCREEN = 600;

}  // namespace

Graphics& Graphics::Current() { return App::Current().Global<Graphics>(); }

Graphics::Graphics()
    : gpu_(CurrentScreen().Processor()), screen_(CreateAsset<RenderTarget>()), cover_(CreateAsset<Mesh>()) {
  // One triangle that is larger than the target has no seam across the picture.
  MeshData& cover = cover_->Edit();
  cover.Positions = {{-1, -1, 0}, {-1, 3, 0}, {3, -1, 0}};
  cover.Uv0 = {{0, 0, 0, 0}, {0, 2, 0, 0}, {2, 0, 0, 0}};
  cover.Indices = {0, 1, 2};
  SetView(view_, projection_);
}

RenderTarget& Graphics::ScreenTarget() {
  const Screen& screen = CurrentScreen();
  const TargetSpec spec{{screen.Size()}, true, screen.Samples()};
  if (screen_->Size() == screen.Size() && screen_->GetTargetSpec() != spec) {
    const RenderTarget* next = &Borrow(spec);
    const auto pooled = std::ranges::find(pool_, next, [](const Pooled& each) { return each.Target.get(); });
    std::swap(pooled->Target, screen_);
    pooled->IsBorrowed = false;
    pooled->IdleFrames = -MORE_IDLE_FRAMES_OF_SCREEN;
  }
  screen_->Configure(spec);
  return *screen_;
}

void Graphics::SetTarget(RenderTarget* target) { target_ = target; }

void Graphics::SetView(const Matrix4& view, const Matrix4& projection) {
  view_ = view;
  projection_ = projection;
  globals_.SetMatrix("_View", view);
  globals_.SetMatrix("_ViewProjection", projection * view);
  globals_.SetVector("_CameraPosition", glm::inverse(view)[3]);
}

void Graphics::Clear(std::optional<Color> color) {
  if (!IsDrawing()) return;
  GetTarget().BindForDrawing();
  gpu_->Apply({}, false);  // clearing heeds the switches for writing
  if (color) glClearColor(color->r, color->g, color->b, color->a);
  glClear(GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT | (color ? GL_COLOR_BUFFER_BIT : 0));
}

void Graphics::Draw(const DrawCall& call) {
  const Shader* shader = call.Look->GetShader().Get();
  const MeshData& mesh = call.Geometry->Data();
  if (!shader || call.FirstIndex >= mesh.Indices.size() || call.IndexCount == 0) return;
  const Shader::Pass& pass = shader->Passes().at(static_cast<size_t>(call.Pass));
  const size_t count = std::min(call.IndexCount, mesh.Indices.size() - call.FirstIndex);
  const bool isTriangles = mesh.Connects == MeshData::Topology::Triangles;
  ++counted_.DrawCalls;
  if (isTriangles) counted_.Triangles += static_cast<int64_t>(count / 3) * call.InstanceCount;
  if (!IsDrawing()) return;

  GpuProgram* program = shader->GetProgram(*gpu_, call.Pass, FindKeywordMask(*shader, call));
  if (!program) return;
  RenderTarget& target = GetTarget();
  const Vector2 size = target.Size();
  globals_.SetVector(TARGET_SIZE, {size, 1.0f / size});
  globals_.SetMatrix(OBJECT_TO_WORLD, call.ToWorld);
  // Making a target's buffers binds its texture, which must not happen after the samplers have theirs.
  target.PrepareFramebuffers();
  const Properties* const sources[] = {call.Own, &call.Look->Values(), &globals_, &shader->Defaults()};
  gpu_->Use(*program, sources);
  target.BindForDrawing();
  gpu_->Apply(call.State ? *call.State : call.Look->State().value_or(pass.State),
              glm::determinant(glm::mat3(call.ToWorld)) < 0);
  call.Geometry->Bind();
  glDrawElementsInstanced(isTriangles ? GL_TRIANGLES : GL_LINES, static_cast<GLsizei>(count), GL_UNSIGNED_INT,
                          reinterpret_cast<const void*>(call.FirstIndex * sizeof(uint32_t)), call.InstanceCount);
}

uint32_t Graphics::FindKeywordMask(const Shader& shader, const DrawCall& call) const {
  uint32_t mask = 0;
  for (size_t i = 0; i < shader.Keywords().size(); ++i) {
    const PropertyId keyword = shader.Keywords()[i];
    if (call.Look->Values().HasKeyword(keyword) || globals_.HasKeyword(keyword) ||
        (call.Own && call.Own->HasKeyword(keyword))) {
      mask |= 1u << i;
    }
  }
  return mask;
}

void Graphics::Blit(Texture* source, RenderTarget* destination, const Material* material, int pass) {
  if (!material && !copy_) copy_ = Material::Create("shaders/copy.shader");
  const ScopeExit restore([this, target = target_, view = view_, projection = projection_] {
    target_ = target;
    SetView(view, projection);
  });
  SetTarget(destination);
  SetView(Matrix4(1), Matrix4(1));
  blitValues_.SetTexture(MAIN_TEXTURE, source);
  Draw({.Geometry = cover_.get(), .Look = material ? material : copy_.get(), .Pass = pass, .Own = &blitValues_});
  blitValues_.SetTexture(MAIN_TEXTURE, nullptr);
}

Picture Graphics::ReadPixels(RenderTarget& target) {
  Picture picture(target.Size());
  if (!gpu_) return picture;
  target.BindForReading();
  glReadPixels(0, 0, picture.Size.x, picture.Size.y, GL_RGBA, GL_UNSIGNED_BYTE, picture.Pixels.data());
  return picture;
}

RenderTarget& Graphics::Borrow(const TargetSpec& spec) {
  auto found = std::ranges::find_if(
      pool_, [&](const Pooled& pooled) { return !pooled.IsBorrowed && pooled.Target->GetTargetSpec() == spec; });
  if (found == pool_.end()) found = pool_.insert(found, {CreateAsset<RenderTarget>()});
  found->Target->Configure(spec);
  found->IsBorrowed = true;
  found->IdleFrames = 0;
  return *found->Target;
}

void Graphics::GiveBack(RenderTarget& target) {
  for (Pooled& pooled : pool_) {
    if (pooled.Target.get() == &target) pooled.IsBorrowed = false;
  }
}

void Graphics::BeginFrame() {
  counted_ = {};
  globals_.SetVector("_Time", Vector4(Time().TimeSinceSceneLoad(), Time().UnscaledTime(), 0, 0));
  for (Pooled& pooled : pool_) pooled.IdleFrames += !pooled.IsBorrowed;
  std::erase_if(pool_, [](const Pooled& pooled) { return pooled.IdleFrames > MAX_IDLE_FRAMES; });
}

}  // namespace game
