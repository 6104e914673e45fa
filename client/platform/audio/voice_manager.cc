#include "client/platform/audio/voice_manager.h"

#include <utility>

#include "engine/app/app.h"
#include "engine/audio/audio_manager.h"

namespace game {

Ref<VoiceManager>& VoiceManager::Instance() { return App::Current().Global<Ref<VoiceManager>>(); }

std::shared_ptr<VoiceManager::VoiceSession> VoiceManager::PlayVoice(Ref<AudioAsset> asset) {
  const auto session = std::make_shared<VoiceSession>();
  session->Asset = std::move(asset);
  if (const Ref<VoiceManager>& manager = Instance()) {
    session->TicketNumber = manager->nextTicket_++;
    manager->queue_.push_back(session);
  }
  return session;
}

void VoiceManager::RemoveVoice(const std::shared_ptr<VoiceSession>& session) {
  const Ref<VoiceManager>& manager = Instance();
  if (!manager || !session) return;
  std::erase(manager->queue_, session);
  if (session == manager->currentVoiceSession_) manager->FinishCurrent();
}

void VoiceManager::OnEnabled() {
  if (!Instance()) Instance() = this;
}

void VoiceManager::OnFrame() {
  if (currentPlayerSession_ && currentPlayerSession_->GetState() != AudioPlayer::Session::State::FINISHED) return;
  FinishCurrent();
  PlayNext();
}

void VoiceManager::PlayNext() {
  if (queue_.empty()) return;
  currentVoiceSession_ = std::move(queue_.front());
  queue_.pop_front();
  currentVoiceSession_->Status = Status::PLAYING;
  currentPlayerSession_ = AudioManager::Play(currentVoiceSession_->Asset);
}

void VoiceManager::FinishCurrent() {
  const AudioSession playback = std::exchange(currentPlayerSession_, nullptr);
  if (playback && playback->Player()) playback->Player()->Stop();
  if (const auto session = std::exchange(currentVoiceSession_, nullptr)) session->Status = Status::FINISHED;
}

}  // namespace game
