#pragma once

#include <ctime>
#include <sys/syscall.h>
#include <unistd.h>

namespace Ordovan::Server {

/// What the clocks of this thread have gained on all others, as those of a phone that was asleep: the server's go on.
inline thread_local std::time_t secondsSlept = 0;

}  // namespace Ordovan::Server

/// In place of the system's, for the whole program: only one file may include this.
extern "C" int clock_gettime(clockid_t clock, timespec* time) noexcept {
    const long result = syscall(SYS_clock_gettime, clock, time);
    time->tv_sec += Ordovan::Server::secondsSlept;
    return static_cast<int>(result);
}
