#include "Networking/Sockets/NetThread.h"

namespace Ordovan::Networking {

/// The browser waits by itself.
struct NetThread::Inside {};

NetThread::NetThread() = default;
NetThread::~NetThread() = default;

}  // namespace Ordovan::Networking
