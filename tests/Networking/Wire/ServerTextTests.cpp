/*
 * Sends a bootstrap, command receipts and a recipient's private text through their writers and
 * readers, with no network in between. What comes back must equal what was sent, or what the
 * reader is meant to make of it. Then single spots of a good text are altered and the reader has
 * to throw FormatError. WatchedBattle supplies the matches, while the receipts are built by hand.
 */
#include <gtest/gtest.h>

#include "Base/Errors.h"
#include "Networking/WatchedBattle.h"
#include "Networking/Wire/BootstrapText.h"
#include "Networking/Wire/PrivateText.h"
#include "Networking/Wire/ReceiptText.h"

namespace Ordovan::Networking {

using namespace Match;
using namespace Commanders;
namespace {

std::string Replace(std::string text, std::string_view what, std::string_view by) {
    const std::size_t at = text.find(what);
    // EXPECT_NE records a failure and goes on, but replace then throws std::out_of_range for npos.
    // So a pattern that has dropped out of the text can't pass for a refusal by the reader. Only
    // the first match is changed.
    EXPECT_NE(at, std::string::npos) << what;
    return text.replace(at, what.size(), by);
}

TEST(ServerTextTests, EveryMapKeepsItsHash) {
    for (const char* biome : {"temperate", "desert", "arctic", "river", "wasteland"}) {
        const Bootstrap sent = WatchedBattle(biome).Bootstrap();
        const Bootstrap read = ReadBootstrap(WriteBootstrap(sent), sent.Match, sent.Owner);
        EXPECT_EQ(read.Map->BlueprintHash(), sent.Map->BlueprintHash());
        EXPECT_EQ(read.Binding, sent.Binding);
        EXPECT_EQ(read.LastSequence, sent.LastSequence);
    }
}

TEST(ServerTextTests, OnlyTheMatchThatThePlayerWasAdmittedToIsTaken) {
    const Bootstrap sent = WatchedBattle().Bootstrap();
    const std::string text = WriteBootstrap(sent);
    EXPECT_THROW(ReadBootstrap(text, sent.Match, -1), FormatError);
    MatchDescriptor other = sent.Match;
    other.ProcessId = {5, 5};
    EXPECT_THROW(ReadBootstrap(text, other, sent.Owner), FormatError);
    // Patterns that end in a colon push a digit in front of the number that is there, so an epoch
    // of 1 would become 91. The last case adds a field to the payload.
    const std::pair<std::string_view, std::string_view> cases[] = {
        {R"("protocolVersion":1)", R"("protocolVersion":2)"},
        {R"("recipient-snapshot","recipient-private")", R"("recipient-private","recipient-snapshot")"},
        {R"("epoch":)", R"("epoch":9)"},
        {R"("sessionId":"session")", R"("sessionId":"")"},
        {R"("role":"ai")", R"("role":"human")"},
        {R"("sizeX":)", R"("sizeX":1)"},
        {R"("gridWidth":)", R"("gridWidth":1)"},
        {R"("payload":{)", R"("payload":{"more":0,)"},
    };
    for (const auto& [what, by] : cases) {
        EXPECT_THROW(ReadBootstrap(Replace(text, what, by), sent.Match, sent.Owner), FormatError) << by;
    }
}

TEST(ServerTextTests, AnOrderGetsItsAnswer) {
    // Each pair is what is sent and what is read. RateLimited comes back as Malformed and without
    // its LowPower, while a refusal without a reason stays a refusal.
    const std::pair<CommandReceipt, CommandReceipt> cases[] = {
        {{1, CommandStatus::Accepted}, {1, CommandStatus::Accepted}},
        {{2, CommandStatus::NoOp}, {2, CommandStatus::NoOp}},
        {{3, CommandStatus::Refused, SafeRefusal::LowPower}, {3, CommandStatus::Refused, SafeRefusal::LowPower}},
        {{4, CommandStatus::Refused}, {4, CommandStatus::Refused}},
        {{5, CommandStatus::RateLimited, SafeRefusal::LowPower}, {5, CommandStatus::Malformed}},
        {{0, CommandStatus::Refused, SafeRefusal::InvalidPlacement, CommandKind::AttackMove},
         {0, CommandStatus::Refused, SafeRefusal::InvalidPlacement, CommandKind::AttackMove}},
    };
    for (const auto& [sent, expected] : cases) {
        EXPECT_EQ(ReadReceipt(Json::Read(WriteReceipt(sent), 4096)), expected);
    }
    EXPECT_EQ(
        ReadReceipt(Json::Read(R"({"type":"command","receipt":{"sequence":6,"status":"noop","reason":null}})", 99)),
        (CommandReceipt{6, CommandStatus::NoOp}));
    // A reason is matched to the letter, so lowpower fails, and it may not stand beside accepted.
    // The key itself has to be there: null is read above, a missing reason isn't.
    for (const std::string_view wrong :
         {R"({"type":"command","receipt":{"sequence":1,"status":"accepted","reason":"LowPower"}})",
          R"({"type":"command","receipt":{"sequence":1,"status":"refused","reason":"None"}})",
          R"({"type":"command","receipt":{"sequence":1,"status":"refused","reason":"lowpower"}})",
          R"({"type":"command","receipt":{"sequence":0,"status":"accepted","reason":null}})",
          R"({"type":"command","receipt":{"sequence":1,"status":"","reason":null}})",
          R"({"type":"command","receipt":{"sequence":0,"status":"refused","reason":null,"kind":99}})",
          R"({"type":"command","receipt":{"sequence":1,"status":"accepted"}})"}) {
        EXPECT_THROW(ReadReceipt(Json::Read(wrong, 4096)), FormatError) << wrong;
    }
}

TEST(ServerTextTests, APrivateTextIsReadStrictly) {
    WatchedBattle battle;
    battle.Play(100);
    const auto drawn = battle.Draw();
    const RecipientBinding binding = battle.Bootstrap().Binding;
    const std::string text = WritePrivateText(binding, 3, *drawn, {});
    // Each call begins with a fresh result, so a text that throws halfway can't colour the next
    // case.
    const auto read = [&](const std::string& changed) {
        PrivateText result{.Picture = *drawn, .View = *drawn->View};
        ReadPrivateText(binding, Json::Read(changed, MaxServerTextSize), result);
        return result;
    };
    EXPECT_NO_THROW(read(text));
    // The nines go in front of the digits there, so credits of 500 would read 9999999999500. Too
    // much is cut to 1e9 and not refused, unlike the minus sign among the cases below.
    EXPECT_EQ(read(Replace(text, R"("credits":)", R"("credits":9999999999)")).Picture.Economy.Credits, 1e9)
        << "more than anybody can count";
    // What an older server doesn't know
    EXPECT_NO_THROW(read(text.substr(0, text.find(R"(,"possession":{)")) + '}'));
    // Progress fails just above 1. A 0 in front of true or false is no JSON at all, so there
    // Json::Read can already throw.
    const std::pair<std::string_view, std::string_view> cases[] = {
        {R"("phase":"running")", R"("phase":"Running")"},
        {R"("sessionGeneration":1)", R"("sessionGeneration":2)"},
        {R"("resourcePolicy":)", R"("more":0,"resourcePolicy":)"},
        {R"("definitionId":")", R"("definitionId":"No)"},
        {R"("isValid":true)", R"("isValid":false)"},
        {R"("buildProgress":1)", R"("buildProgress":1.01)"},
        {R"("isHarvesting":)", R"("isHarvesting":0)"},
        {R"("credits":)", R"("credits":-)"},
    };
    for (const auto& [what, by] : cases) {
        EXPECT_THROW(read(Replace(text, what, by)), FormatError) << by;
    }
}

}  // namespace
}  // namespace Ordovan::Networking
