#pragma once

// How much of the server one address may take, so that nobody can shut out the others.

#include <chrono>
#include <map>
#include <optional>
#include <string>

#include "Base/Event.h"

namespace Ordovan::Server {

struct Limits {
    int Connections = 256;
    /// Several friends may share one address, and a browser opens half a dozen.
    int ConnectionsPerAddress = 32;
    /// Accounts made, passwords and recovery codes tried.
    int SignInsPerAddress = 20;
    std::chrono::seconds SignInPeriod{600};
    /// Requests that wait for the worker: half of those that it lets wait.
    int WaitingPerAddress = 4;
};

class Allowances {
public:
    explicit Allowances(Limits limits) : limits_(limits) {}

    /// Counts a connection for as long as the answer lives; none when there are too many.
    std::optional<Subscription> TryConnect(const std::string& address);
    /// Counts a request that waits for the worker, in the same way.
    std::optional<Subscription> TryWait(const std::string& address);
    bool TrySignIn(const std::string& address);

private:
    struct Visitor {
        int Connections = 0;
        int Waiting = 0;
        int SignIns = 0;
        std::chrono::steady_clock::time_point PeriodEnd;
    };

    Subscription Count(const std::string& address, int Visitor::*number);
    void ForgetIdle();

    Limits limits_;
    std::map<std::string, Visitor> visitors_;
};

}  // namespace Ordovan::Server
