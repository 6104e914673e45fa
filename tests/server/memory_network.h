// Links in memory, on a test's clock, that misbehave in ways that a seed decides.
#pragma once

#include <algorithm>
#include <array>
#include <chrono>
#include <deque>
#include <memory>
#include <random>
#include <string>
#include <utility>
#include <vector>

#include "base/utc_time.h"
#include "protocol/link.h"

namespace game::server {

/// Chances are for each write. Bytes never overtake each other.
struct LinkFaults {
  std::chrono::milliseconds MinDelay{0};
  std::chrono::milliseconds MaxDelay{0};
  bool SplitsWrites = false;  // into two pieces that arrive separately
  double StallChance = 0;     // the write, and so all later ones in its direction, waits for up to `MaxStall`
  std::chrono::milliseconds MaxStall{3000};
  double CutChance = 0;  // the link breaks somewhere within the write
};

/// What lies between the two ends of a link.
class Wire {
 public:
  enum Side : size_t { CLIENT = 0, SERVER = 1 };

  /// Breaks the link. Bytes on their way are lost, and both ends are told.
  void Cut() {
    for (Direction& direction : to_) direction = {.Listener = direction.Listener, .IsClosing = true};
  }
  /// Holds back everything on its way to that side, or lets it flow again.
  void Stall(Side receiver, bool isStalled = true) { to_[receiver].IsStalled = isStalled; }
  /// Whether neither end has closed the link, and it isn't cut.
  bool IsIntact() const { return !to_[CLIENT].IsClosing && !to_[SERVER].IsClosing; }
  size_t BytesOnTheWayTo(Side receiver) const { return to_[receiver].Size; }

 private:
  friend class MemoryNetwork;

  struct Piece {
    UtcTime Due;
    std::string Bytes;
    bool CutsLink;
  };
  struct Direction {
    ILinkListener* Listener = nullptr;
    std::deque<Piece> Pieces = {};
    size_t Size = 0;
    bool IsStalled = false;
    bool IsClosing = false;  // after the pieces
  };

  std::array<Direction, 2> to_;
};

class MemoryNetwork {
 public:
  struct Ends {
    std::unique_ptr<ILink> Client;
    std::unique_ptr<ILink> Server;
    std::shared_ptr<Wire> Between;
  };

  /// The network and the time must outlive the links.
  MemoryNetwork(const UtcTime& now, uint64_t seed) : now_(now), random_(seed) {}

  /// Applies to all links, from the next write on.
  LinkFaults Faults;

  Ends Connect(const std::string& clientAddress) {
    const std::shared_ptr<Wire> wire = wires_.emplace_back(std::make_shared<Wire>());
    return {std::make_unique<End>(this, wire, Wire::CLIENT, "server"),
            std::make_unique<End>(this, wire, Wire::SERVER, clientAddress), wire};
  }

  void CutAll() {
    for (const std::shared_ptr<Wire>& wire : wires_) wire->Cut();
  }

  /// Hands over all that is due. Listeners may open and close links meanwhile.
  void Deliver() {
    for (size_t i = 0; i < wires_.size(); ++i) {
      for (const Wire::Side side : {Wire::SERVER, Wire::CLIENT}) DeliverTo(*wires_[i], side);
    }
    std::erase_if(wires_, [](const std::shared_ptr<Wire>& wire) { return wire.use_count() == 1; });
  }

 private:
  class End final : public ILink {
   public:
    End(MemoryNetwork* network, std::shared_ptr<Wire> wire, Wire::Side side, std::string peerAddress)
        : network_(network), wire_(std::move(wire)), side_(side), peerAddress_(std::move(peerAddress)) {}
    ~End() override {
      wire_->to_[side_] = {.IsClosing = true};
      Outgoing().IsClosing = true;
    }

    void Listen(ILinkListener* listener) override { wire_->to_[side_].Listener = listener; }
    void Write(std::string_view bytes) override { network_->Send(Outgoing(), bytes); }
    size_t Unsent() const override { return Outgoing().Size; }
    void Abort() override {
      wire_->to_[side_].Listener = nullptr;
      wire_->Cut();
    }
    std::string PeerAddress() const override { return peerAddress_; }

   private:
    Wire::Direction& Outgoing() const { return wire_->to_[1 - side_]; }

    MemoryNetwork* network_;
    std::shared_ptr<Wire> wire_;
    Wire::Side side_;
    std::string peerAddress_;
  };

  // Not the standard distributions, which differ between libraries.
  bool Happens(double chance) { return static_cast<double>(random_() >> 11) * 0x1p-53 < chance; }
  std::chrono::milliseconds Between(std::chrono::milliseconds min, std::chrono::milliseconds max) {
    return min +
           std::chrono::milliseconds(random_() % static_cast<uint64_t>(std::max(min, max).count() - min.count() + 1));
  }

  void Send(Wire::Direction& direction, std::string_view bytes) {
    if (direction.IsClosing) return;
    const bool cuts = Happens(Faults.CutChance);
    const size_t split = cuts || Faults.SplitsWrites ? random_() % (bytes.size() + 1) : bytes.size();
    UtcTime due = now_ + Between(Faults.MinDelay, Faults.MaxDelay);
    if (Happens(Faults.StallChance)) due += Between({}, Faults.MaxStall);
    direction.Pieces.push_back({due, std::string(bytes.substr(0, split)), cuts});
    if (split < bytes.size()) direction.Pieces.push_back({due, std::string(bytes.substr(split)), false});
    direction.Size += bytes.size();
  }

  void DeliverTo(Wire& wire, Wire::Side side) {
    Wire::Direction& direction = wire.to_[side];
    while (direction.Listener && !direction.IsStalled) {
      if (direction.Pieces.empty()) {
        if (direction.IsClosing) std::exchange(direction.Listener, nullptr)->OnClosed();
        return;
      }
      if (direction.Pieces.front().Due > now_) return;
      const Wire::Piece piece = std::move(direction.Pieces.front());
      direction.Pieces.pop_front();
      direction.Size -= piece.Bytes.size();
      if (!piece.Bytes.empty()) direction.Listener->OnBytes(piece.Bytes);
      if (piece.CutsLink) wire.Cut();
    }
  }

  const UtcTime& now_;
  std::mt19937_64 random_;
  std::vector<std::shared_ptr<Wire>> wires_;
};

}  // namespace game::server
