#include <dlfcn.h>
#include <netdb.h>

#include "Server/RunningServer.h"

namespace Ordovan::Server {
namespace {

using namespace Networking;

/// The name server, when it is asked for "friend.test".
std::atomic<bool> isSilent;
std::atomic<bool> isAsked;
std::atomic<bool> hasAnswered;

}  // namespace

/// Takes the place of the system's.
extern "C" int getaddrinfo(const char* name, const char* service, const addrinfo* hints, addrinfo** found) {
    static const auto system = reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"));
    if (!name || std::string_view(name) != "friend.test") {
        return system(name, service, hints, found);
    }
    isAsked = true;
    WaitUntil([] { return !isSilent; });
    hasAnswered = true;
    return EAI_NONAME;
}

namespace {

TEST(NamesTests, WhoeverQuitsDoesNotWaitForASilentNameServer) {
    isSilent = true;
    {
        NetThread net;
        const MatchSocket socket(net, {"friend.test", 1, {}});
        EXPECT_TRUE(WaitUntil([] { return isAsked.load(); }));
    }
    EXPECT_FALSE(hasAnswered);
    isSilent = false;
    EXPECT_TRUE(WaitUntil([] { return hasAnswered.load(); }));
}

}  // namespace
}  // namespace Ordovan::Server
