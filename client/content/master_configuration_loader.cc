#include "client/content/master_configuration_loader.h"

#include <algorithm>
#include <fstream>
#include <functional>
#include <memory>
#include <set>
#include <utility>

#include "base/disk_space.h"
#include "base/files.h"
#include "base/log.h"
#include "base/md5.h"
#include "client/content/obb_service.h"
#include "engine/app/app.h"
#include "engine/app/routine_runner.h"

namespace game {
namespace {

namespace fs = std::filesystem;

constexpr std::string_view BUILD_NUMBER_PREFS_KEY = "PrevAppBuildNumber";
constexpr double RETRY_SECONDS = 1;
constexpr double PERMISSION_SECONDS = 10;
constexpr uintmax_t SPACE_FOR_MANIFEST = 64 * 1024;

/// Writes a download to disk. The file gets its name only when it is whole.
class DownloadHandlerFile final : public IHttpSink {
 public:
  explicit DownloadHandlerFile(fs::path file) : file_(std::move(file)), unfinished_(file_.string() + ".part") {
    std::error_code ignored;  // writing fails then, and the download is tried again
    for (const fs::path& old : {file_, unfinished_}) fs::remove_all(old, ignored);  // it may be a folder
    fs::create_directories(file_.parent_path(), ignored);
    stream_.open(unfinished_, std::ios::binary);
  }

  /// On a full disk, each attempt would fetch most of the file in vain.
  void ReceiveContentLength(int64_t bytes) override {
    hasSpace_ = HasSpace(file_.parent_path(), static_cast<uintmax_t>(bytes));
  }
  bool ReceiveData(std::string_view chunk) override {
    return hasSpace_ && stream_.write(chunk.data(), std::ssize(chunk)).good();
  }
  void CompleteContent() override {
    stream_.close();
    if (!stream_) throw std::runtime_error("[DownloadHandlerFile] Can't write " + unfinished_.string());
    fs::rename(unfinished_, file_);
  }

 private:
  fs::path file_;
  fs::path unfinished_;
  std::ofstream stream_;
  bool hasSpace_ = true;
};

/// A manifest that can't be read counts as absent. Otherwise one damaged file would block every later start.
std::optional<MasterConfiguration> ReadLocalManifest(const std::function<std::optional<std::string>()>& read) {
  try {
    const std::optional<std::string> bytes = read();
    if (MasterConfiguration manifest; bytes && manifest.ParseFromString(*bytes)) return manifest;
  } catch (const std::exception& error) {
    Log::Warning("[MasterConfigurationLoader] {}", error.what());
  }
  return std::nullopt;
}

std::optional<MasterConfiguration> ReadManifestIn(const fs::path& folder) {
  const fs::path file = folder / MANIFEST_FILE;
  return ReadLocalManifest([&] { return fs::exists(file) ? std::optional(ReadFile(file)) : std::nullopt; });
}

/// Also removes whatever else stands where the cache has its folder.
bool EmptyCache() {
  std::error_code error;
  fs::remove_all(GetContentCacheFolder(), error);
  if (error) Log::Warning("[MasterConfigurationLoader] Can't empty the cache: {}", error.message());
  return !error;
}

/// A new build that brings content of its own starts with an empty cache.
LocalManifests ReadLocalManifests() {
  Device& device = App::Current().GetDevice();
  LocalManifests local;
  local.Streaming = ReadManifestIn(device.Folders().Packaged);
  local.Obb = ReadLocalManifest([] { return Services::Get<ObbService>().GetFileBytes(MANIFEST_FILE); });
  const std::string buildNumber = std::to_string(device.Application().BuildNumber);
  if ((local.Streaming || local.Obb) && device.Settings().GetString(BUILD_NUMBER_PREFS_KEY) != buildNumber) {
    if (EmptyCache()) device.Settings().SetString(BUILD_NUMBER_PREFS_KEY, buildNumber);
  }
  local.Cached = ReadManifestIn(GetContentCacheFolder());
  return local;
}

/// Bundles are too large to be read at every start, so nobody notices if the disk damages one.
bool IsBundle(const std::string& url) { return url.ends_with(".engine3d"); }

/// Empty if the file can't be read.
std::string GetDigest(const fs::path& file) {
  try {
    return ToMD5(ReadFile(file));
  } catch (const std::exception&) {
    return "";
  }
}

/// Whether a file of the application differs from the manifest beside it. Checksums of another kind tell nothing.
bool IsDamagedPackage(const MasterConfigurationItem& item) {
  constexpr size_t MD5_LENGTH = 32;
  return item.checksum().size() == MD5_LENGTH &&
         GetDigest(App::Current().GetDevice().Folders().Packaged / item.url()) != item.checksum();
}

bool IsPackaged(const ContentManifest::Item& item) { return item.FileStatus == FileStatusType::InStreamingAssets; }

bool IsMissing(const ContentManifest::Item& item) {
  return item.FileStatus == FileStatusType::NotAvailable && item.IsValidConfigForPlatform();
}

/// Whether the file can't be used before it is written to the cache.
bool NeedsStorage(const ContentManifest::Item& item) { return IsMissing(item) || (IsOnAndroid() && IsPackaged(item)); }

}  // namespace

void MasterConfigurationLoader::Load(std::string masterUrl) { RoutineRunner::Run(Run(std::move(masterUrl))); }

Routine MasterConfigurationLoader::Run(std::string masterUrl) {
  Routine permission = WaitForObbPermission();
  co_await permission;
  Routine manifest = DownloadServerMasterConfig(masterUrl);
  co_await manifest;

  while (!PrepareCache()) {
    OnLoadProgress.RaiseGuarded("OnLoadProgress", LoadProgress{.IsStorageFailing = true});
    co_await Seconds(RETRY_SECONDS);
  }
  while (IsOnAndroid() && std::ranges::any_of(configuration_->Items(), IsPackaged)) {
    CopyPackagedFiles();
    co_await NextFrame();
  }
  Routine files = DownloadMissingFiles(masterUrl.substr(0, masterUrl.rfind(MANIFEST_FILE)));
  co_await files;
  OnLoaded.Raise();
}

Routine MasterConfigurationLoader::WaitForObbPermission() {
  Device& device = App::Current().GetDevice();
  const fs::path& file = device.Folders().MainExpansion;
  if (!IsOnAndroid() || !fs::exists(file) || std::ifstream(file).is_open()) co_return;
  Log::Info("[MasterConfigurationLoader] Can't access OBB file, requesting permissions.");
  const auto isAnswered = std::make_shared<bool>(false);
  device.System().RequestPermission("android.permission.READ_EXTERNAL_STORAGE",
                                    [isAnswered](bool) { *isAnswered = true; });
  const double end = Time().GameTime() + PERMISSION_SECONDS;
  while (!*isAnswered && Time().GameTime() < end) co_await NextFrame();
}

Routine MasterConfigurationLoader::DownloadServerMasterConfig(std::string masterUrl) {
  while (true) {
    const std::shared_ptr<HttpRequest> request = App::Current().GetDevice().Http().Get(masterUrl);
    while (!request->IsDone()) co_await NextFrame();
    if (!request->Succeeded()) {
      Log::Info("[MasterConfigurationLoader] DownloadServerMasterConfig Cannot load master config from url: {} : {}",
                masterUrl, request->ErrorText());
    } else if (MasterConfiguration stored; stored.ParseFromString(request->Body()) && stored.items_size() > 0) {
      configuration_.emplace(stored);
      progress_.IsHavingProblems = false;
      co_return;
    } else {
      Log::Info("[MasterConfigurationLoader] DownloadServerMasterConfig Cannot parse master config: it is damaged");
    }
    progress_.IsHavingProblems = true;
    OnLoadProgress.RaiseGuarded("OnLoadProgress", progress_);
    co_await Seconds(RETRY_SECONDS);
  }
}

bool MasterConfigurationLoader::PrepareCache() {
  const LocalManifests local = ReadLocalManifests();
  configuration_->UpdateItemFileStatuses(local);
  digests_.emplace(GetContentCacheFolder() += ".digests");
  FindDamagedFiles();
  try {
    RemoveUnusedFiles();
    // All files left in the cache match the new manifest, so it is safe to store it before the downloads.
    const std::string manifest = configuration_->ToStored().SerializeAsString();
    if (!local.Cached || local.Cached->SerializeAsString() != manifest) {
      ReplaceFile(GetContentCacheFolder() / MANIFEST_FILE, manifest);
    }
    return true;
  } catch (const std::exception& error) {
    Log::Warning("[MasterConfigurationLoader] Can't write to the cache: {}", error.what());
    if (std::ranges::none_of(configuration_->Items(), NeedsStorage)) return true;
    if (HasSpace(GetContentCacheFolder(), SPACE_FOR_MANIFEST)) EmptyCache();  // something in it may be in the way
    return false;
  }
}

void MasterConfigurationLoader::FindDamagedFiles() {
  for (ContentManifest::Item& item : configuration_->Items()) {
    const std::string& url = item.Stored.url();
    if (IsBundle(url)) continue;
    const bool isDamaged = IsPackaged(item) ? IsDamagedPackage(item.Stored)
                                            : item.FileStatus == FileStatusType::InCache && digests_->Has(url) &&
                                                  GetDigest(GetContentCacheFolder() / url) != digests_->GetString(url);
    if (!isDamaged) continue;
    Log::Warning("[MasterConfigurationLoader] '{}' is damaged, and will be fetched again.", url);
    item.FileStatus = FileStatusType::NotAvailable;
  }
}

void MasterConfigurationLoader::RememberDigest(const std::string& url) {
  if (IsBundle(url)) return;
  digests_->SetString(url, GetDigest(GetContentCacheFolder() / url));
  digests_->Save();
}

void MasterConfigurationLoader::RemoveUnusedFiles() {
  const fs::path folder = GetContentCacheFolder();
  std::set<fs::path> used = {folder / MANIFEST_FILE};
  for (const ContentManifest::Item& item : configuration_->Items()) {
    if (item.FileStatus == FileStatusType::InCache) used.insert(folder / item.Stored.url());
  }
  for (const fs::path& file : ListFiles(folder)) {
    if (!used.contains(file)) fs::remove(file);
  }
}

/// The next one. All at once would take longer than the system lets an application stand still.
void MasterConfigurationLoader::CopyPackagedFiles() {
  ContentManifest::Item& item = *std::ranges::find_if(configuration_->Items(), IsPackaged);
  const std::string& url = item.Stored.url();
  try {
    ReplaceFile(GetContentCacheFolder() / url, ReadFile(App::Current().GetDevice().Folders().Packaged / url));
    item.FileStatus = FileStatusType::InCache;
    RememberDigest(url);
  } catch (const std::exception&) {
    Log::Error("[ConfigItem] Failed: {}", url);
    item.FileStatus = FileStatusType::NotAvailable;  // the download waits until it can be stored
  }
}

Routine MasterConfigurationLoader::DownloadMissingFiles(std::string rootUrl) {
  const auto getSize = [](const ContentManifest::Item& item) {
    return static_cast<uint64_t>(std::max(item.Stored.size(), 0));
  };
  for (const ContentManifest::Item& item : configuration_->Items()) {
    if (!IsMissing(item)) continue;
    ++progress_.TotalFiles;
    progress_.BytesTotal += getSize(item);
  }
  for (ContentManifest::Item& item : configuration_->Items()) {
    if (!IsMissing(item)) continue;
    ++progress_.CurrentFile;
    Routine download = DownloadFile(rootUrl + item.Stored.url(), GetContentCacheFolder() / item.Stored.url());
    co_await download;
    item.FileStatus = FileStatusType::InCache;
    RememberDigest(item.Stored.url());
    progress_.BytesLoaded += getSize(item);
  }
}

Routine MasterConfigurationLoader::DownloadFile(std::string url, fs::path file) {
  while (true) {
    const std::shared_ptr<HttpRequest> request =
        App::Current().GetDevice().Http().Download(url, std::make_shared<DownloadHandlerFile>(file));
    while (!request->IsDone()) {
      if (request->BytesReceived() > 0) progress_.IsHavingProblems = progress_.IsStorageFailing = false;
      LoadProgress now = progress_;
      now.BytesLoaded += static_cast<uint64_t>(request->BytesReceived());
      OnLoadProgress.RaiseGuarded("OnLoadProgress", now);
      co_await NextFrame();
    }
    progress_.IsStorageFailing = request->Error() == HttpError::Rejected;
    progress_.IsHavingProblems = !request->Succeeded() && !progress_.IsStorageFailing;
    if (request->Succeeded()) break;
    Log::Info("[MasterConfigurationLoader] File load error:{} url: {}", request->ErrorText(), url);
    co_await Seconds(RETRY_SECONDS);
  }
  OnLoadProgress.RaiseGuarded("OnLoadProgress", progress_);
}

}  // namespace game
