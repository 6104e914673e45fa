#pragma once

#include <memory>

#include "client/connection/link_opener.h"
#include "protocol/client_settings.h"

namespace game {

/// Opens TCP connections with TLS. It shows the settings' client certificate, and accepts only a server that has the
/// pinned key. Sockets are served inside `Update`, on the caller's thread; only host names are resolved on another.
std::shared_ptr<ILinkOpener> MakeTlsLinkOpener(const ClientSettings& settings);

}  // namespace game
