/*
 * Plays sounds through OpenAL on a fixed set of voices that are made with the device. `Start`
 * takes a free voice, and `FadeOut` or `PlayToEnd` gives it up; `Update` frees it when its fade is
 * over or its source has stopped. Voices that play the same short sound share one decoded buffer.
 * A long sound has its own queue of small buffers, which `DecodeAhead` refills. OpenAL's context
 * is set per thread here, so it is made current before sources and buffers are touched.
 */
#include "engine/audio/audio_output.h"

#define AL_ALEXT_PROTOTYPES
#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

namespace game {
namespace {

/// How long a voice stays after its gain was set to 0. The device's thread has mixed the fade by then.
constexpr double VOICE_FADE_SECONDS = 0.1;
/// The angle at which OpenAL plays a sound on only one of two speakers.
constexpr float FULL_PAN_ANGLE = std::numbers::pi_v<float> / 3;
constexpr float MAX_VOICE_GAIN = 10;
/// Longer sounds are decoded while they play.
constexpr int LONGEST_DECODED_SOUND = 5 * SAMPLE_RATE;
constexpr int STREAM_BUFFER_SAMPLES = SAMPLE_RATE / 4;

void FillBuffer(unsigned buffer, const Sound& sound) {
  alBufferData(buffer, sound.Channels == 1 ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16, sound.Values.data(),
               static_cast<ALsizei>(sound.Values.size() * sizeof(int16_t)), SAMPLE_RATE);
}

}  // namespace

struct AudioOutput::Context {
  explicit Context(ALCdevice* device) : Device(device) {}
  ~Context() {
    // The order matters: a context must not be current when it is destroyed, and must be gone
    // before its device is closed.
    if (alcGetThreadContext() == Handle) alcSetThreadContext(nullptr);
    if (Handle) alcDestroyContext(Handle);
    if (Device) alcCloseDevice(Device);
  }

  /// Several outputs may take turns on one thread.
  void MakeCurrent() const {
    if (alcGetThreadContext() != Handle) alcSetThreadContext(Handle);
  }

  ALCdevice* Device;
  ALCcontext* Handle = nullptr;
};

std::unique_ptr<AudioOutput> AudioOutput::OpenDevice() {
  return Open(std::make_unique<Context>(alcOpenDevice(nullptr)), {});
}

std::unique_ptr<AudioOutput> AudioOutput::OpenLoopback() {
  return Open(std::make_unique<Context>(alcLoopbackOpenDeviceSOFT(nullptr)),
              {ALC_FORMAT_CHANNELS_SOFT, ALC_STEREO_SOFT, ALC_FORMAT_TYPE_SOFT, ALC_FLOAT_SOFT});
}

std::unique_ptr<AudioOutput> AudioOutput::Open(std::unique_ptr<Context> context, std::vector<int> attributes) {
  if (!context->Device) return nullptr;
  // OpenAL reads the list up to the 0, which must therefore stay last.
  attributes.insert(attributes.end(),
                    {ALC_FREQUENCY, SAMPLE_RATE, ALC_OUTPUT_LIMITER_SOFT, ALC_TRUE, ALC_HRTF_SOFT, ALC_FALSE, 0});
  context->Handle = alcCreateContext(context->Device, attributes.data());
  return std::unique_ptr<AudioOutput>(context->Handle ? new AudioOutput(std::move(context)) : nullptr);
}

AudioOutput::AudioOutput(std::unique_ptr<Context> context) : context_(std::move(context)) {
  context_->MakeCurrent();
  // Distance changes nothing in OpenAL, so the loudness of a voice comes from its settings alone.
  alDistanceModel(AL_NONE);
  // The others are for sounds that fade out while new ones have taken their place.
  while (voices_.size() < 3 * VOICE_COUNT) {
    Voice voice;
    alGenSources(1, &voice.Source);
    // A device may offer fewer sources than the 144 asked for. The output then works with those it
    // got.
    if (!alIsSource(voice.Source)) break;
    alSourcei(voice.Source, AL_DIRECT_CHANNELS_SOFT, AL_TRUE);  // stereo goes to the speakers as it is
    // OpenAL would otherwise cap the gain at 1.
    alSourcef(voice.Source, AL_MAX_GAIN, MAX_VOICE_GAIN);
    voices_.push_back(std::move(voice));
  }
}

AudioOutput::~AudioOutput() {
  context_->MakeCurrent();
  for (Voice& voice : voices_) {
    Free(&voice);
    alDeleteSources(1, &voice.Source);
  }
  // OpenAL refuses to delete a buffer that a source still uses, so the sources go first.
  for (const auto& [sound, buffer] : buffers_) alDeleteBuffers(1, &buffer);
}

std::optional<size_t> AudioOutput::Start(const std::shared_ptr<const StoredSound>& sound, int sample,
                                         const VoiceSettings& settings) {
  const auto voice = std::ranges::find(voices_, Voice::State::Free, &Voice::Is);
  if (voice == voices_.end()) return std::nullopt;
  context_->MakeCurrent();
  voice->Is = Voice::State::Taken;
  // While a voice holds the sound, `Update` can't take its buffer for that of an unloaded one.
  voice->Playing = sound;
  // OpenAL fades in what doesn't start at its first sample. A loop needs that too, since it needn't begin in silence.
  if (settings.Loops) sample = std::max(sample, 1);
  if (sound->SampleCount() > LONGEST_DECODED_SOUND) {
    BeginStream(&*voice, sample, settings.Loops);
  } else {
    alSourcei(voice->Source, AL_BUFFER, static_cast<ALint>(GetBuffer(sound)));
    alSourcei(voice->Source, AL_SAMPLE_OFFSET, sample);
  }
  // This must follow `BeginStream`, because looping is set differently for a streamed voice.
  Apply(&*voice, settings);
  alSourcePlay(voice->Source);
  return static_cast<size_t>(voice - voices_.begin());
}

void AudioOutput::Change(size_t voice, const VoiceSettings& settings) {
  if (settings == voices_[voice].Settings) return;
  context_->MakeCurrent();
  Apply(&voices_[voice], settings);
}

void AudioOutput::FadeOut(size_t index) {
  Voice& voice = voices_[index];
  // All but the gain stays the same, so that pitch and place don't jump during the fade.
  Change(index, {0, voice.Settings.Pitch, voice.Settings.Pan, voice.Settings.Loops});
  voice.Is = Voice::State::Fading;
  voice.FadeLeft = VOICE_FADE_SECONDS;
}

void AudioOutput::PlayToEnd(size_t index) {
  if (voices_[index].Settings.Loops) return FadeOut(index);  // it would never end
  voices_[index].Is = Voice::State::Ending;
}

// Cuts the voices off without a fade, including those that callers still hold. Their indices must
// not be used after this.
void AudioOutput::StopAll() {
  context_->MakeCurrent();
  for (Voice& voice : voices_) Free(&voice);
}

void AudioOutput::DecodeAhead() {
  context_->MakeCurrent();
  for (Voice& voice : voices_) {
    if (voice.Streamed) ContinueStream(&voice);
  }
}

void AudioOutput::Update(double seconds) {
  // This comes first because it restarts a long sound that ran dry. The check for stopped sources
  // below would otherwise free its voice too early.
  DecodeAhead();
  for (Voice& voice : voices_) {
    if (voice.Is == Voice::State::Fading) {
      // Most of a long frame may have passed before the fade began.
      voice.FadeLeft -= std::min(seconds, VOICE_FADE_SECONDS / 2);
      // One update takes off at most 0.05 of the 0.1 seconds, so a fading voice lasts for at least
      // two updates.
      if (voice.FadeLeft <= 0) Free(&voice);
    } else if (voice.Is == Voice::State::Ending) {
      ALint state = AL_STOPPED;
      alGetSourcei(voice.Source, AL_SOURCE_STATE, &state);
      if (state != AL_PLAYING) Free(&voice);
    }
  }
  // An expired sound is held by no voice, so no source uses its buffer any more.
  std::erase_if(buffers_, [](const auto& entry) {
    if (!entry.first.expired()) return false;
    alDeleteBuffers(1, &entry.second);
    return true;
  });
}

void AudioOutput::SetPaused(bool isPaused) {
  isPaused ? alcDevicePauseSOFT(context_->Device) : alcDeviceResumeSOFT(context_->Device);
}

bool AudioOutput::IsConnected() const {
  // If the device can't answer the query, the value stays as it is and the device counts as
  // connected.
  ALCint isConnected = ALC_TRUE;
  alcGetIntegerv(context_->Device, ALC_CONNECTED, 1, &isConnected);
  return isConnected;
}

void AudioOutput::Mix(std::span<float> values) {
  // OpenAL counts a left and right pair as one sample, so 960 values are 480 samples.
  alcRenderSamplesSOFT(context_->Device, values.data(), static_cast<ALCsizei>(values.size() / 2));
}

// The map orders its keys by owner. A key thus keeps its place after its sound is gone, and a new
// sound isn't mistaken for the old one.
unsigned AudioOutput::GetBuffer(const std::shared_ptr<const StoredSound>& sound) {
  const auto [entry, isNew] = buffers_.try_emplace(sound);
  if (isNew) {
    alGenBuffers(1, &entry->second);
    FillBuffer(entry->second, SoundReader(sound).Read(sound->SampleCount()));
  }
  return entry->second;
}

void AudioOutput::BeginStream(Voice* voice, int sample, bool loops) {
  Stream& stream = voice->Streamed.emplace(Stream{SoundReader(voice->Playing, sample), {}});
  // 2.5 seconds in parts of a quarter second make 10 buffers.
  stream.Buffers.resize(static_cast<size_t>(std::lround(SECONDS_AHEAD * SAMPLE_RATE / STREAM_BUFFER_SAMPLES)));
  alGenBuffers(static_cast<ALsizei>(stream.Buffers.size()), stream.Buffers.data());
  for (const unsigned buffer : stream.Buffers) QueueNextPart(voice, buffer, loops);
  // The offset counts from the first queued part, and the reader is already at the right sample.
  // For a start at 30000 it is just 1, which is enough to get the fade-in.
  alSourcei(voice->Source, AL_SAMPLE_OFFSET, std::min(sample, 1));
}

void AudioOutput::ContinueStream(Voice* voice) {
  ALint count = 0;
  alGetSourcei(voice->Source, AL_BUFFERS_PROCESSED, &count);
  if (count == 0) return;
  for (; count > 0; --count) {
    unsigned buffer = 0;
    alSourceUnqueueBuffers(voice->Source, 1, &buffer);
    QueueNextPart(voice, buffer, voice->Settings.Loops);
  }
  // It has run dry if a frame took too long.
  ALint state = AL_PLAYING;
  alGetSourcei(voice->Source, AL_SOURCE_STATE, &state);
  alGetSourcei(voice->Source, AL_BUFFERS_QUEUED, &count);
  // A stopped source with parts in its queue ran dry, while one with an empty queue has reached
  // its end.
  if (state == AL_STOPPED && count > 0) alSourcePlay(voice->Source);
}

void AudioOutput::QueueNextPart(Voice* voice, unsigned buffer, bool loops) {
  SoundReader& reader = voice->Streamed->Reader;
  Sound part = reader.Read(STREAM_BUFFER_SAMPLES);
  // A loop goes back to the start once a read gives nothing more.
  if (part.Values.empty() && loops) {
    reader.Seek(0);
    part = reader.Read(STREAM_BUFFER_SAMPLES);
  }
  // At the end of a sound the buffer stays out of the queue. The stream still lists it, so `Free`
  // deletes it.
  if (part.Values.empty()) return;
  FillBuffer(buffer, part);
  alSourceQueueBuffers(voice->Source, 1, &buffer);
}

void AudioOutput::Apply(Voice* voice, const VoiceSettings& settings) {
  voice->Settings = settings;
  alSourcef(voice->Source, AL_GAIN, settings.Gain);
  alSourcef(voice->Source, AL_PITCH, settings.Pitch);
  // On a stream, OpenAL's own looping would repeat the queued parts and not report them as
  // processed. `QueueNextPart` does the looping there.
  alSourcei(voice->Source, AL_LOOPING, settings.Loops && !voice->Streamed);
  // OpenAL's listener stays at the origin, and looks along -z.
  const float angle = settings.Pan * FULL_PAN_ANGLE;
  // Pan 0 lies straight ahead at (0, 0, -1). Pan 1 is 60 degrees to the right, at about (0.87, 0,
  // -0.5).
  alSource3f(voice->Source, AL_POSITION, std::sin(angle), 0, -std::cos(angle));
}

void AudioOutput::Free(Voice* voice) {
  // A source must be stopped before its buffers can be detached, and they must be detached before
  // they are deleted. It does no harm to a voice that is free already.
  alSourceStop(voice->Source);
  alSourcei(voice->Source, AL_BUFFER, 0);
  voice->Is = Voice::State::Free;
  voice->Playing.reset();
  if (!voice->Streamed) return;
  alDeleteBuffers(static_cast<ALsizei>(voice->Streamed->Buffers.size()), voice->Streamed->Buffers.data());
  voice->Streamed.reset();
}

}  // namespace game
