/*
 * Checks how the text of a server address is read and written: a host, then optionally a port
 * after a colon and, after a hash sign, a key, a secret behind a dot, or both. One test covers
 * accepted forms and their way back through ToString, the other covers text that must be refused.
 */
#include <gtest/gtest.h>

#include "Networking/Sockets/ServerAddress.h"

namespace Ordovan::Networking {
namespace {

const std::string Key = "BwtcZbmpVzMBBGyjYVfqDTIFkdHgK0l4bYlzm3TvYrk";

const std::string Secret = "0sBrW0rfA5gDqR4wX8wBkkY2v2iBp3FxM2bSuU1tVxD";

TEST(ServerAddressTests, ReadsWhatFriendsSendEachOther) {
    const std::vector<std::pair<std::string, ServerAddress>> cases{
        {"friend.example:7717#" + Key, {"friend.example", 7717, Key}},
        {" friend.example:1#" + Key + "\n", {"friend.example", 1, Key}},
        {"friend.example", {"friend.example", ServerAddress::DefaultPort, ""}},
        {"192.168.0.7:443", {"192.168.0.7", 443, ""}},
        {"[2001:db8::7]:443#" + Key, {"2001:db8::7", 443, Key}},
        {"[::1]", {"::1", ServerAddress::DefaultPort, ""}},
        {"friend.example:7717#" + Key + "." + Secret, {"friend.example", 7717, Key, Secret}},
        {"friend.example#." + Secret, {"friend.example", ServerAddress::DefaultPort, "", Secret}},
    };
    // The second check parses what ToString wrote and compares addresses, not texts, because
    // spaces around the input and a left-out port need not come back as they were typed.
    for (const auto& [text, address] : cases) {
        EXPECT_EQ(ServerAddress::Parse(text), address) << text;
        EXPECT_EQ(ServerAddress::Parse(address.ToString()), address) << text;
    }
}

TEST(ServerAddressTests, RefusesWhatIsNoAddress) {
    // Ports 0 and 65536 lie just outside the range, while port 1 is accepted above. A bare ::1 is
    // refused although [::1] is read, and a hash sign or dot must be followed by something. The
    // last three keys are one character too long or contain a plus sign.
    for (const std::string& text : {std::string(),
                                    std::string(":7717"),
                                    std::string("a:"),
                                    std::string("a:0"),
                                    std::string("a:65536"),
                                    std::string("a:7717/x"),
                                    std::string("https://a"),
                                    std::string("user@a"),
                                    std::string("a b"),
                                    std::string("[::1"),
                                    std::string("[::1]7"),
                                    std::string("::1"),
                                    std::string("[]"),
                                    std::string(254, 'a'),
                                    std::string("a#"),
                                    std::string("a#."),
                                    "a#" + Key + ".",
                                    "a#" + Key + "." + Key + ".",
                                    "a#." + Key + "A",
                                    "a#" + Key + "A",
                                    "a#" + Key.substr(1) + "+"}) {
        EXPECT_FALSE(ServerAddress::Parse(text)) << text;
    }
}

}  // namespace
}  // namespace Ordovan::Networking
