#include <fstream>
#include <iterator>

#include "Base/WaitUntil.h"
#include "Bootstrap/RealGame.h"
#include "Server/RunningServer.h"

namespace Ordovan::Bootstrap {
namespace {

/// The game of a player who lets a server know how it runs.
class UsageReportTests : public RealGame {
protected:
    void SetUp() override {
        RealGame::SetUp();
        Engine::StoredSettings settings(folder.Path());
        settings.SetInt(UI::SettingsWindow::ReportsKey, 1);
        settings.SetText("ov.server", server.Address().ToString());
        settings.Flush();
    }
    bool IsTold(std::string_view fact) const {
        std::ifstream file(server.Folder() / "reports.jsonl");
        return std::string(std::istreambuf_iterator<char>(file), {}).find(fact) != std::string::npos;
    }

    Server::RunningServer server;
};

TEST_F(UsageReportTests, TheEndOfAMatchIsToldAtOnceAndTheRestAsTheGameCloses) {
    Play("easy");
    battle->Match().Forfeit();
    WaitUntil([&] { return IsTold(R"("e":"match_end","mode":"normal","online":false,"result":"loss")"); });
    EXPECT_TRUE(game->CurrentBattle()) << "the player still reads the result";

    Begin("hard");
    application->RunFrame();
    application.reset();
    EXPECT_TRUE(Ordovan::WaitUntil([&] { return IsTold(R"("diff":"hard")"); }));
    EXPECT_TRUE(Ordovan::WaitUntil([&] { return IsTold(R"("result":"quit","reason":"left")"); }));
}

}  // namespace
}  // namespace Ordovan::Bootstrap
