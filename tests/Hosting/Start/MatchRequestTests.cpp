#include <gtest/gtest.h>
#include <sstream>

#include "Base/Enums.h"
#include "Hosting/Start/MatchRequest.h"

namespace Ordovan::Hosting {
namespace {

using Match::MatchKind;

MatchRequest Read(const std::string& words) {
    MatchRequest request;
    std::istringstream rest(words);
    for (std::string word; rest >> word;) {
        EXPECT_TRUE(request.Read(word)) << word;
    }
    request.Complete();
    return request;
}

TEST(MatchRequestTests, ItsWordsAskForTheSameMatch) {
    for (const MatchKind kind : AllOf<MatchKind>()) {
        for (const bool storms : {true, false}) {
            MatchRequest request = *MatchRequest::TryNormalize(kind, "river", 2'147'483'647, "hard");
            request.IonStorms = storms;
            request.HumanFaction = Faction::Syndicate;
            EXPECT_EQ(Read(request.ToWords()), request) << request.ToWords();
        }
    }
    EXPECT_EQ(Read("7 normal against=syndicate"),
              (MatchRequest{.Biome = Read("7").Biome, .Seed = 7, .AiFaction = Faction::Syndicate}));
    EXPECT_EQ(Read("training 3").Biome, "temperate") << "as from the lobby";
    for (const char* word : {"", "-7", "lava", "against=", "against=nobody", "2147483648", "7.5"}) {
        EXPECT_FALSE(MatchRequest().Read(word)) << word;
    }
}

}  // namespace
}  // namespace Ordovan::Hosting
