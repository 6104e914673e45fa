/*
 * Creates services on demand for the current App and takes them down together. A lookup searches
 * the stored services first and then falls back on the factory, which may ask for further services
 * in the same way. Those are stored before the one that needs them, and ResetAll builds on that
 * order. Once the App has closed the services, a lookup still finds what exists but creates
 * nothing.
 */
#include "engine/app/services.h"

#include <algorithm>
#include <exception>
#include <stdexcept>

#include "base/log.h"
#include "base/scope_exit.h"
#include "engine/app/app.h"
#include "engine/app/engine_callback_service.h"
#include "engine/core/guard.h"

namespace game {

ServiceFactories::ServiceFactories() { Add<EngineCallbackService>(&EngineCallbackService::Create); }

void ServiceFactories::Add(Entry entry) {
  // Replacing an entry in place keeps its position, which decides the order in
  // GetInitializationServices.
  const auto same = std::ranges::find_if(entries_, [&](const Entry& old) { return *old.Type == *entry.Type; });
  if (same == entries_.end()) {
    entries_.push_back(std::move(entry));
  } else {
    *same = std::move(entry);
  }
}

Object* Services::Get(const std::type_info& type) {
  Services& services = App::Current().GetServices();
  if (const Stored* stored = services.FindStored(type)) return stored->Instance.Service.Get();
  if (services.isClosed_) return nullptr;
  ServiceFactories::Instance instance = services.Create(type);
  // Stored only after the factory has returned, so a factory that throws leaves nothing behind.
  // The empty instance of a type without a factory is stored too: the next call finds it and
  // returns null without logging again.
  services.serviceCollection_.push_back({type, std::move(instance)});
  return services.serviceCollection_.back().Instance.Service.Get();
}

Object& Services::Require(const std::type_info& type) {
  Object* service = Get(type);
  if (!service) throw std::logic_error(fmt::format("[Services] There is no {}.", GetClassName(type)));
  return *service;
}

Object* Services::FindExisting(const std::type_info& type) {
  const Stored* stored = App::Current().GetServices().FindStored(type);
  return stored ? stored->Instance.Service.Get() : nullptr;
}

std::vector<Ref<IInitializationService>> Services::GetInitializationServices() {
  std::vector<Ref<IInitializationService>> all;
  for (const ServiceFactories::Entry& entry : App::Current().GetServices().factories_.entries_) {
    // Require creates the service if nobody has asked for it yet.
    if (entry.NeedsInitialization) all.push_back(Ref<Object>(&Require(*entry.Type)).As<IInitializationService>());
  }
  return all;
}

void Services::ResetAll() {
  Services& services = App::Current().GetServices();
  // A Dispose that calls ResetAll again returns here, and the outer loop carries on.
  if (std::exchange(services.isResetting_, true)) return;
  std::exception_ptr firstError;
  // An index survives the reallocation that a new service may cause, and the size is read anew so
  // that this service is disposed as well.
  for (size_t i = 0; i < services.serviceCollection_.size(); ++i) {  // a disposal may still create one
    Object* service = services.serviceCollection_[i].Instance.Service.Get();
    try {
      if (auto* disposable = dynamic_cast<IDisposable*>(service)) disposable->Dispose();
    } catch (...) {
      if (firstError) {
        LogCurrentException(service, "Dispose");
      } else {
        firstError = std::current_exception();
      }
    }
  }
  // The last first, because a destructor may use the services that its factory asked for.
  while (!services.serviceCollection_.empty()) services.serviceCollection_.pop_back();
  services.isResetting_ = false;
  if (firstError) std::rethrow_exception(firstError);
}

const Services::Stored* Services::FindStored(const std::type_info& type) const {
  const auto found = std::ranges::find(serviceCollection_, std::type_index(type), &Stored::Type);
  return found == serviceCollection_.end() ? nullptr : &*found;
}

ServiceFactories::Instance Services::Create(const std::type_info& type) {
  const auto& entries = factories_.entries_;
  const auto factory = std::ranges::find_if(entries, [&](const auto& entry) { return *entry.Type == type; });
  if (factory == entries.end()) {
    Log::Error("[Services] Could not find factory for {}, please create one.", GetClassName(type));
    return {};
  }
  // creating_ holds the types whose factories are running. If A's factory asks for B and B's asks
  // for A, it holds A and B when A is wanted again, and this throws instead of recursing without
  // end.
  if (std::ranges::count(creating_, std::type_index(type)) > 0) {
    throw std::logic_error(fmt::format("[Services] {} is needed to make itself.", GetClassName(type)));
  }
  creating_.emplace_back(type);
  const ScopeExit done([this] { creating_.pop_back(); });
  return factory->Create();
}

}  // namespace game
