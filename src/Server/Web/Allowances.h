#pragma once

// How much of the server one address may take, so that nobody can shut out the others.

#include <chrono>
#include <cstdint>
#include <functional>
#include <list>
#include <map>
#include <memory>
#include <optional>
#include <string>

#include "Base/Event.h"

namespace Ordovan::Server {

struct Limits {
    /// More than strangers have addresses, as a rule: then each of them has a place, and none is pushed out.
    int Connections = 1024;
    /// Several friends may share one address, and a browser opens half a dozen.
    int ConnectionsPerAddress = 32;
    /// Accounts made, passwords and recovery codes tried.
    int SignInsPerAddress = 20;
    std::chrono::seconds SignInPeriod{600};
    /// Requests that wait for the worker: half of those that it lets wait.
    int WaitingPerAddress = 4;
};

/// What one address takes.
struct Visitor {
    int Places = 0;
    int Waiting = 0;
    int SignIns = 0;
    std::chrono::steady_clock::time_point PeriodEnd;
    /// Somebody with an account has come from there.
    bool IsFriend = false;
};

/// A connection that has found a place, for as long as somebody holds on to this.
struct Place {
    std::string Address;
    const Visitor& Whose;
    /// Ends the connection when others need the place more.
    std::function<void()> Cut{};
    /// Players in a match keep theirs.
    bool IsKept = false;
    /// Gives it back.
    Subscription End{};
};

class Allowances {
public:
    explicit Allowances(Limits limits) : limits_(limits) {}

    /// Null when the address has too many. When there is no room left, strangers lose a place before friends do, and
    /// those who take the most before all others.
    std::shared_ptr<Place> TryConnect(const std::string& address);
    /// Somebody there has proved who they are.
    void Befriend(const std::string& address) { visitors_[address].IsFriend = true; }
    /// Counts a request that waits for the worker, for as long as the answer lives.
    std::optional<Subscription> TryWait(const std::string& address);
    bool TrySignIn(const std::string& address);

private:
    /// For somebody who has `own` places already.
    bool TryMakeRoom(const Visitor& newcomer, std::int64_t own);
    void ForgetIdle();

    Limits limits_;
    std::map<std::string, Visitor> visitors_;
    /// The oldest first.
    std::list<Place*> places_;
};

}  // namespace Ordovan::Server
