/*
 * Turns names and UIDs into documents, bundles and assets. Load starts one
 * MasterConfigurationLoader; requests made before it is done are parked, and OnMasterLoaded starts
 * them. Documents are then read directly, while bundles and assets run as routines over several
 * frames. An asset goes from the catalogue to its bundle or packaged path, and its receiver does
 * the final typed load. Dispose undoes all this, after which Load can start afresh.
 */
#include "client/content/resource_manager_service.h"

#include <utility>

#include "base/files.h"
#include "client/content/obb_service.h"
#include "client/content/resource_catalogue.h"
#include "schemas/entities.pb.h"
#include "simulation/entities/any_utils.h"
#include "simulation/entities/entity_library.h"

namespace game {
namespace {

constexpr double ASYNC_TIMEOUT_SECONDS = 5;

/// For a file that isn't in the expansion file.
std::filesystem::path GetContentPath(const ContentManifest::Item& item) {
  const bool isCached = item.FileStatus == FileStatusType::InCache;
  return (isCached ? GetContentCacheFolder() : App::Current().GetDevice().Folders().Packaged) / item.Stored.url();
}

}  // namespace

// The file name follows from this: "GameConfig" gives "game", which LoadConfiguration makes into
// "game.config".
std::string_view GetConfigurationName(std::string_view messageName) {
  constexpr std::pair<std::string_view, std::string_view> NAMES[] = {
      {"AllianceConfig", "alliance"},
      {"CampaignLibrary", "campaigns"},
      {"DeviceQualityProfiles", "qualityProfiles"},
      {"EntityLibrary", "entities"},
      {"FlowDefinition", "flow"},
      {"GameConfig", "game"},
      {"KeysConfig", "keys"},
      {"LoginRewardsConfig", "loginrewards"},
      {"MasterConfiguration", "master"},
      {"ObjectiveLibrary", "objectives"},
      {"ResourceManager", "resources"},
      {"ScheduledEvents", "scheduledEvents"},
      {"StoreConfig", "store"},
      {"TutorialData", "tutorial"},
      {"ZozizLibrary", "sieges"},
  };
  for (const auto& [message, name] : NAMES) {
    if (message == messageName) return name;
  }
  throw std::invalid_argument(fmt::format("[ConfigurationLookups] Cannot find configuration of type: {}", messageName));
}

class ResourceManagerService::LoadBlueprintsRequest final : public LoadRequest<std::shared_ptr<const EntityLibrary>> {
 public:
  LoadBlueprintsRequest(ResourceManagerService* service, std::string name)
      : LoadRequest(std::move(name)), service_(service) {}

 private:
  void DoLoad() override {
    core::EntityLibrary stored;
    ProtoUtils::Parse(service_->ReadConfiguration("entities.config"), &stored);
    SetResult(std::make_shared<EntityLibrary>(stored));
  }

  Ref<ResourceManagerService> service_;
};

ResourceManagerService::Request<std::shared_ptr<const EntityLibrary>> ResourceManagerService::LoadBlueprints() {
  // A name of its own, because "entities.config" is the key of the plain message in the same
  // lookup. One key for two kinds of request would make GetShared throw.
  return GetShared<LoadBlueprintsRequest>("entities.blueprints");
}

class ResourceManagerService::LoadBundleRequest final : public LoadRequest<Ref<Bundle>> {
 public:
  LoadBundleRequest(ResourceManagerService* service, std::string id) : LoadRequest(std::move(id)), service_(service) {}

  // Dispose calls this for each shared request, so bundles are closed on a reset. A request that
  // never got its bundle has nothing to close.
  void Unload() override {
    if (GetAsset()) GetAsset()->Unload();
    LoadRequest::Unload();
  }

 private:
  void DoLoad() override {
    for (const AssetBundleData& entry : service_->Catalogue().Document().bundles()) {
      if (entry.id() != AssetName()) continue;
      SetState(StateEnum::Downloading);
      return Run(service_->FetchBundle(entry, [this](Ref<Bundle> bundle) { SetResult(std::move(bundle)); }));
    }
    throw std::runtime_error("[LoadBundleRequest] Bundle not found: " + AssetName());
  }

  Ref<ResourceManagerService> service_;
};

// Once the content is up to date, the callback runs inside this call and progress isn't reported.
// While a load is under way, further callers just add their callbacks, and the URL of the first
// one counts.
void ResourceManagerService::Load(std::string masterUrl, Object* owner, std::function<void()> loadedCallback,
                                  std::function<void(const LoadProgress&)> progressCallback) {
  if (masterLoaded_) return loadedCallback();
  masterLoadedCallback_.Subscribe(owner, std::move(loadedCallback));
  // Two loaders would delete each other's files.
  const bool isFirst = !masterLoader_;
  if (isFirst) masterLoader_ = MakeOwned<MasterConfigurationLoader>();
  if (progressCallback) masterLoader_->OnLoadProgress.Subscribe(owner, std::move(progressCallback));
  if (!isFirst) return;
  // Subscribed before the loader starts, so its end can't be missed.
  masterLoader_->OnLoaded.Subscribe<&ResourceManagerService::OnMasterLoaded>(this);
  masterLoader_->Load(std::move(masterUrl));
}

void ResourceManagerService::OnMasterLoaded() {
  // Set first, because RequireFile finds nothing without it. Requests made while the loop below
  // runs also start at once and don't wait for a second round.
  masterLoaded_ = true;
  // A separate list, because loading a request can add others to requestLookup_ or lead to
  // Dispose, which empties it.
  std::vector<std::shared_ptr<BaseLoadRequest>> waiting;
  for (const auto& [name, request] : requestLookup_) waiting.push_back(request);
  for (auto& request : std::exchange(waitingAssets_, {})) waiting.push_back(std::move(request));
  // One request that fails mustn't hold up the others.
  for (const auto& request : waiting) {
    // The flag is checked each time, since a request's callbacks may dispose the service. The rest
    // are then left unstarted.
    if (masterLoaded_) Guard(this, "loading " + request->AssetName(), [&] { request->Load(); });
  }
  // Comes after the parked requests have been started, so documents asked for earlier have had
  // their turn at being read.
  masterLoadedCallback_.RaiseGuarded("the content's arrival");
  masterLoadedCallback_.Clear();
}

void ResourceManagerService::Dispose() {
  masterLoaded_ = false;
  // The map is moved out first, so whatever Unload sets off can't change it during the loop.
  for (const auto& [name, request] : std::exchange(requestLookup_, {})) request->Unload();
  waitingAssets_.clear();
  catalogue_.reset();
  masterLoadedCallback_.Clear();
  masterLoader_.reset();
}

void ResourceManagerService::RequireName(std::string_view assetName) {
  if (assetName.empty()) throw std::invalid_argument("[ResourceManagerService] Asset name cannot be null or empty");
}

// Before the content is up to date no name is found, so this throws then too. The entry belongs to
// the loader's manifest and mustn't be kept beyond Dispose.
const ContentManifest::Item& ResourceManagerService::RequireFile(const std::string& name,
                                                                 const std::string& assetName) const {
  const ContentManifest::Item* item = masterLoaded_ ? masterLoader_->Configuration()->GetItem(name) : nullptr;
  if (!item) throw std::runtime_error(fmt::format("Master item '{}' not found.", name));
  if (item->FileStatus == FileStatusType::NotAvailable) {
    throw std::runtime_error(fmt::format(
        "[BundleLoadRequest] File status 'NotAvailable' for asset '{}' not supported on runtime.", assetName));
  }
  if (item->FileStatus == FileStatusType::InStreamingAssets && IsOnAndroid()) {
    throw std::runtime_error(
        fmt::format("Android asset '{}' can't be loaded on runtime from streaming assets. Make sure it's cached and "
                    "marked as such.",
                    assetName));
  }
  return *item;
}

std::string ResourceManagerService::ReadConfiguration(const std::string& fileName) const {
  const ContentManifest::Item& item = RequireFile(fileName, fileName);
  // The manifest and the expansion file's index must agree here: value() throws if the index has
  // no such file.
  if (item.FileStatus == FileStatusType::InObb)
    return Services::Get<ObbService>().GetFileBytes(item.Stored.url()).value();
  return ReadFile(GetContentPath(item));
}

// Built at the first need and kept until Dispose, so references into it last no longer than that.
const ResourceCatalogue& ResourceManagerService::Catalogue() {
  if (catalogue_) return *catalogue_;
  const auto request = LoadConfiguration<ResourceManager>();
  // With the content up to date, the document is read inside LoadConfiguration. A request still
  // unfinished here has therefore failed or come too early, and waiting wouldn't help.
  if (!request->IsFinished())
    throw std::runtime_error("[ResourceManagerService] The catalogue of assets couldn't be read.");
  catalogue_ = std::make_shared<ResourceCatalogue>(request->GetAsset());
  return *catalogue_;
}

// Bundle ids share one lookup with the names of documents, so an id mustn't equal a name such as
// "game.config".
ResourceManagerService::Request<Ref<Bundle>> ResourceManagerService::LoadBundle(std::string bundleId) {
  return GetShared<LoadBundleRequest>(std::move(bundleId));
}

// Takes the entry by value because the routine outlives the call, and Dispose may drop the
// catalogue meanwhile. Dependencies are awaited one after another, and the bundle is opened last,
// when they are all there. They mustn't lead back to this bundle, which can't finish before they
// do.
Routine ResourceManagerService::FetchBundle(AssetBundleData entry, std::function<void(Ref<Bundle>)> receive) {
  for (const std::string& id : entry.dependencies()) {
    const Request<Ref<Bundle>> dependency = LoadBundle(id);
    while (!dependency->IsFinished()) co_await NextFrame();
  }
  // The manifest lists bundles under the platform's name, while the catalogue's URL leaves it out.
  const ContentManifest::Item& item = RequireFile(fmt::format("{}/{}", GetPlatformName(), entry.url()), entry.id());
  receive(item.FileStatus == FileStatusType::InObb ? Services::Get<ObbService>().GetAssetBundle(item.Stored.url())
                                                   : App::Current().GetAssets().OpenBundle(GetContentPath(item)));
}

// Not a coroutine itself, which is why a bad UID or path throws inside the call. It picks the
// routine and passes it copies, so nothing in there refers to the catalogue across frames. Tags
// and quality are read here, so later changes don't affect a request under way.
Routine ResourceManagerService::FetchAsset(std::string uid, bool isAsync, AssetReceiver receive) {
  const AssetPreferences& preferences = App::Current().Global<AssetPreferences>();
  const ResourceAssetLOD& place = Catalogue().Locate(uid, preferences.Tags, preferences.ModelQuality);
  const std::string& url = place.url();
  if (!place.bundleid().empty()) {
    // The name in the bundle is the last part of the URL: "Assets/Bundles/ui/a.png" gives "a.png".
    // Without a slash, rfind gives npos, npos + 1 is 0, and the whole URL is used.
    return FetchBundledAsset(std::move(uid), place.bundleid(), url.substr(url.rfind('/') + 1), isAsync,
                             std::move(receive));
  }
  constexpr std::string_view FOLDER = "Resources/";
  // The last such folder counts: "Assets/Resources/ui/Resources/a.png" gives "a.png".
  const size_t folder = url.rfind(FOLDER);
  if (folder == url.npos) {
    throw std::runtime_error(
        fmt::format("Asset '{0}' is not located in a asset-bundle and not located in a Resources folder, so there is "
                    "no way to load it!",
                    url));
  }
  std::string path = url.substr(folder + FOLDER.size());
  // The extension stays where it fits, because a sound and its data asset may differ in nothing else.
  if (!App::Current().GetAssets().Packaged().Files().contains(path)) path = path.substr(0, path.rfind('.'));
  return FetchPackagedAsset(std::move(path), isAsync, std::move(receive));
}

Routine ResourceManagerService::FetchPackagedAsset(std::string path, bool isAsync, AssetReceiver receive) {
  Bundle& packaged = App::Current().GetAssets().Packaged();
  if (!isAsync) {
    // The engine's queue does one load in each frame, so the icons of a list would appear one by one.
    co_await NextFrame();
    co_return receive(&packaged, path);
  }
  const std::shared_ptr<const AssetRequest> load = packaged.LoadAsync(path);
  while (!load->IsDone) co_await NextFrame();
  // A null holder tells the receiver that nothing was found. Otherwise it fetches the asset by
  // name and type.
  receive(load->Result ? &packaged : nullptr, path);
}

// The wait for the bundle has no limit; only the asynchronous load of the asset has one. If that
// starts at game time 12, it is awaited until 17.
Routine ResourceManagerService::FetchBundledAsset(std::string uid, std::string bundleId, std::string name, bool isAsync,
                                                  AssetReceiver receive) {
  const Request<Ref<Bundle>> bundle = LoadBundle(bundleId);
  while (!bundle->IsFinished()) co_await NextFrame();
  if (isAsync) {
    const std::shared_ptr<const AssetRequest> load = bundle->GetAsset()->LoadAsync(name);
    const double end = Time().GameTime() + ASYNC_TIMEOUT_SECONDS;
    while (!load->IsDone && Time().GameTime() <= end) co_await NextFrame();
    if (!load->IsDone) {
      Log::Error(
          "[LoadAssetRequest] Timeout. Cannot load asset '{}' ({}) from bundle '{}' asynchronously. Loading "
          "synchronously instead.",
          name, uid, bundleId);
    }
  }
  // Serves all cases, since the receiver loads by name. After a timeout, this is the synchronous
  // load that the log announces.
  receive(bundle->GetAsset().Get(), name);
}

}  // namespace game
