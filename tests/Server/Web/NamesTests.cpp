#include <boost/asio/ip/tcp.hpp>
#include <dlfcn.h>
#include <netdb.h>

#include "Server/RunningServer.h"

namespace Ordovan::Server {
namespace {

using namespace Networking;
using boost::asio::ip::tcp;

/// Where "friend.test" leads: ports of this machine.
std::vector<std::uint16_t> homes;
/// The name server, when it is asked for that.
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
    for (const std::uint16_t port : homes) {
        system("127.0.0.1", ToText(port).c_str(), hints, found);
        found = &(*found)->ai_next;
    }
    hasAnswered = true;
    return 0;
}

namespace {

class NamesTests : public testing::Test {
protected:
    NamesTests() : door_(context_, {boost::asio::ip::address_v4::loopback(), 0}) {
        homes = {door_.local_endpoint().port()};
        isSilent = isAsked = hasAnswered = false;
    }

    boost::asio::io_context context_;
    tcp::acceptor door_;
};

TEST_F(NamesTests, AServerIsReachedThoughOneOfItsAddressesIsSilent) {
    RunningServer server;
    // Somebody already waits at the door, and there is no room for another.
    door_.listen(0);
    tcp::socket first(context_);
    first.connect(door_.local_endpoint());
    door_.wait(tcp::acceptor::wait_read);

    homes.push_back(server.Address().Port);
    ServerAddress address = server.Address();
    address.Host = "friend.test";
    EXPECT_EQ(server.Status("/v1/me", {}, {}, &address), 401);
}

TEST_F(NamesTests, WhoeverQuitsDoesNotWaitForASilentNameServer) {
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

TEST_F(NamesTests, WhatWasGivenUpIsNotSentOnceTheNameServerAnswers) {
    RunningServer server;
    isSilent = true;
    {
        const MatchSocket socket(server.Net(), {"friend.test", 1, {}});
        EXPECT_TRUE(WaitUntil([] { return isAsked.load(); }));
    }
    // Whoever asks for another server has their answer meanwhile, and the end has come to pass by then.
    EXPECT_EQ(server.Status("/v1/me"), 401);
    isSilent = false;
    EXPECT_TRUE(WaitUntil([] { return hasAnswered.load(); }));
    EXPECT_EQ(server.Status("/v1/me"), 401);
    door_.non_blocking(true);
    boost::system::error_code error;
    door_.accept(error);
    EXPECT_EQ(error, boost::asio::error::would_block);
}

}  // namespace
}  // namespace Ordovan::Server
