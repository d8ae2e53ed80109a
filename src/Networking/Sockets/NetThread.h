#pragma once

// Where sockets do their waiting, beside the game. One is enough for a program. Those who use it never wait: they look
// once a frame whether something has come.

#include <memory>

namespace Ordovan::Networking {

class NetThread {
public:
    NetThread();
    /// Cuts every connection that is left. Match sockets must be gone by then.
    ~NetThread();
    NetThread(const NetThread&) = delete;
    NetThread& operator=(const NetThread&) = delete;

    /// For the sockets.
    struct Inside;
    Inside& In() { return *inside_; }

private:
    std::unique_ptr<Inside> inside_;
};

}  // namespace Ordovan::Networking
