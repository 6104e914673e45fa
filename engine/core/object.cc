#include "engine/core/object.h"

#include <cxxabi.h>
#include <fmt/format.h>

#include <cstdlib>
#include <stdexcept>
#include <string_view>

#include "engine/app/app.h"

namespace game {

std::string GetClassName(const std::type_info& type) {
  const std::unique_ptr<char, void (*)(void*)> demangled(abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr),
                                                         std::free);
  std::string name = demangled ? demangled.get() : type.name();
  for (const std::string_view scope : {"game::", "(anonymous namespace)::"}) {
    for (size_t at = name.find(scope); at != std::string::npos; at = name.find(scope)) name.erase(at, scope.size());
  }
  return name;
}

void Object::Retire::operator()(Object* object) const {
  object->Die();
  std::unique_ptr<Object> dead(object);
  if (App* app = App::FindCurrent()) app->FreeAtEndOfFrame(std::move(dead));
}

void Object::Die() {
  isAlive_ = false;
  if (!life_) return;
  life_->Target = nullptr;
  if (life_->Refs == 0) delete life_;
  life_ = nullptr;
}

void RefBase::Retarget(Object* twin) {
  const std::ptrdiff_t offset = static_cast<char*>(pointer_) - reinterpret_cast<char*>(Target());
  *this = RefBase(twin, reinterpret_cast<char*>(twin) + offset);
}

void RefBase::ThrowEmpty(const std::type_info& pointerType) {
  std::string name = GetClassName(pointerType);
  name.pop_back();  // the star; a pointer has a type_info even where its class is only declared
  throw std::logic_error(fmt::format("[Ref] The {} is missing or was destroyed.", name));
}

void RefBase::Free(Object::Life* life) { delete life; }

}  // namespace game
