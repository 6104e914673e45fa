/*
 * Brings built files up to date, redoing only what is stale. BuildAssets lists the jobs, deletes
 * outputs that no job claims, drops the finished jobs, and lets worker threads take the rest from
 * a shared counter. A failing job records its mistake in itself instead of throwing. As a thread
 * writes only to the job that it took, the list needs no lock, and the mistakes are gathered once
 * the threads have ended.
 */
#include "engine/assets/asset_build.h"

#include <fmt/format.h>

#include <algorithm>
#include <atomic>
#include <map>
#include <set>
#include <thread>

#include "base/files.h"
#include "base/yaml.h"

namespace game {
namespace {

namespace fs = std::filesystem;

struct BuildJob {
  AssetSource Source;
  const FileKind* Kind;  // null for a file that is only copied
  fs::path Output;
  // Stays empty if the job succeeds.
  std::string Mistake;
};

std::vector<BuildJob> ListBuildJobs(const fs::path& sources, const fs::path& output, const ClassRegistry& classes) {
  std::vector<BuildJob> jobs;
  for (const fs::path& file : ListFiles(sources)) {
    if (file.filename().string().starts_with('.')) continue;  // such as the locks of editors
    const std::string name = file.lexically_relative(sources).generic_string();
    const FileKind* kind = classes.FindFileKind(name);
    if (kind && !kind->Build) kind = nullptr;
    // The built extension is appended, not swapped in: if it were ".bin", "a.png" would become
    // "a.png.bin", and "a.jpg" could not collide with it.
    jobs.push_back({{sources, name}, kind, output / (kind ? name + std::string(kind->BuiltExtension) : name), {}});
  }
  return jobs;
}

/// Returns whether there were any.
bool RemoveFilesWithoutSource(const fs::path& output, const std::vector<BuildJob>& jobs) {
  std::set<fs::path> wanted;
  for (const BuildJob& job : jobs) wanted.insert(job.Output);
  bool hasRemoved = false;
  for (const fs::path& file : ListFiles(output)) {
    // A ".tmp" file left by an interrupted build normally has no job either, so it goes here too
    // and counts as a removal.
    if (!wanted.contains(file)) hasRemoved |= fs::remove(file);
  }
  return hasRemoved;
}

void DropFinishedJobs(std::vector<BuildJob>* jobs, fs::file_time_type builderTime, bool hasSourceGone) {
  const auto isFinished = [&](const BuildJob& job) {
    // The output must be strictly newer. Equal times count as stale, because the source may have
    // changed just after the build within the clock's resolution.
    return fs::exists(job.Output) &&
           fs::last_write_time(job.Output) > std::max(builderTime, fs::last_write_time(job.Source.Path()));
  };
  // Collected before anything is erased, since one stale job decides about the others of its kind.
  std::set<const FileKind*> changedKinds;
  for (const BuildJob& job : *jobs) {
    if (hasSourceGone || !isFinished(job)) changedKinds.insert(job.Kind);
  }
  std::erase_if(*jobs, [&](const BuildJob& job) {
    // Files of a kind that uses others are kept or dropped together. If one of three such files
    // was edited, all three are built again, because the other two may contain it. A removed
    // source has the same effect.
    return job.Kind && job.Kind->UsesOthers ? !changedKinds.contains(job.Kind) : isFinished(job);
  });
}

void RunBuildJob(BuildJob* job) {
  try {
    fs::remove(job->Output);  // so that a mistake is found again by the next build
    const std::string bytes = job->Kind ? job->Kind->Build(job->Source) : ReadFile(job->Source.Path());
    // Renaming keeps a build that is interrupted from leaving half a file that looks finished.
    const fs::path unfinished = job->Output.string() + ".tmp";
    WriteFile(unfinished, bytes);
    fs::rename(unfinished, job->Output);
  } catch (const SourceError& error) {
    job->Mistake = error.what();
  } catch (const std::exception& error) {
    job->Mistake = fmt::format("{}:1: {}", job->Source.Path().string(), error.what());
  }
}

}  // namespace

std::vector<std::string> BuildAssets(const fs::path& sources, const fs::path& output, const ClassRegistry& classes,
                                     fs::file_time_type builderTime) {
  std::vector<BuildJob> jobs = ListBuildJobs(sources, output, classes);
  const bool hasSourceGone = RemoveFilesWithoutSource(output, jobs);
  DropFinishedJobs(&jobs, builderTime, hasSourceGone);
  for (const BuildJob& job : jobs) fs::create_directories(job.Output.parent_path());

  std::atomic<size_t> next = 0;
  // No more threads than jobs. hardware_concurrency may return 0 when it doesn't know, hence the
  // minimum of 1.
  std::vector<std::jthread> workers(std::min<size_t>(jobs.size(), std::max(1u, std::thread::hardware_concurrency())));
  for (std::jthread& worker : workers) {
    worker = std::jthread([&] {
      // The atomic increment gives each index to one thread only. A thread ends when its index is
      // past the last job.
      for (size_t i = next++; i < jobs.size(); i = next++) RunBuildJob(&jobs[i]);
    });
  }
  // Destroying a jthread joins it, so the jobs can be read without a race from here on.
  workers.clear();

  std::vector<std::string> mistakes;
  for (const BuildJob& job : jobs) {
    // Several jobs may fail over the same used file with the same message.
    if (!job.Mistake.empty() && std::ranges::count(mistakes, job.Mistake) == 0) mistakes.push_back(job.Mistake);
  }
  return mistakes;
}

}  // namespace game
