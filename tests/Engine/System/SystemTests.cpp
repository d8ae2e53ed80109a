/*
 * Tests two services of the desktop, the folder for lasting data and the opening of links, by
 * steering them through environment variables. The first test moves the data home into a temporary
 * folder. The second puts a script of its own in front of the search path and reads what it was
 * given.
 */
#include <cstdlib>
#include <fstream>
#include <gtest/gtest.h>

#include "Base/TemporaryFolder.h"
#include "Base/WaitUntil.h"
#include "Engine/System/Folders.h"
#include "Engine/System/OpenLink.h"

namespace Ordovan::Engine {
namespace {

TEST(FoldersTests, ThePersistentFolderExists) {
    const TemporaryFolder folder;
    setenv("XDG_DATA_HOME", folder.Path().c_str(), 1);
    // The empty last part stands for a closing separator. Paths are compared part by part, so a
    // result without it would not be equal.
    EXPECT_EQ(PersistentFolder(), folder.Path() / "Ordovan" / "");
    EXPECT_TRUE(std::filesystem::is_directory(PersistentFolder()));
}

TEST(OpenLinkTests, TheAddressReachesTheBrowserAsItIs) {
    // Our own "browser": writes down what it is asked to open.
    const TemporaryFolder folder;
    const auto browser = folder.Path() / "xdg-open";
    // The script writes to one name and then renames the file. Once "asked" exists it is complete,
    // and the test cannot read half an address.
    std::ofstream(browser) << "#!/bin/sh\nprintf '%s' \"$*\" > '" << folder.Path().string() << "/part'\n"
                           << "mv '" << folder.Path().string() << "/part' '" << folder.Path().string() << "/asked'\n";
    std::filesystem::permissions(browser, std::filesystem::perms::owner_all);
    // Copied into a string, since the pointer from getenv may become invalid when the variable is
    // set.
    const std::string path = std::getenv("PATH");
    setenv("PATH", (folder.Path().string() + ':' + path).c_str(), 1);

    // Full of characters that a shell would act on. They arrive unchanged only if no shell
    // interprets the address on its way.
    const std::string address = "https://example.org/?a=1&b=$(touch x);'\"";
    OpenLink(address);
    // The browser is a process of its own, so its answer has to be waited for. PATH is put back
    // only afterwards.
    EXPECT_TRUE(WaitUntil([&] { return std::filesystem::exists(folder.Path() / "asked"); }));
    setenv("PATH", path.c_str(), 1);
    std::string asked;
    std::getline(std::ifstream(folder.Path() / "asked"), asked);
    EXPECT_EQ(asked, address);
}

}  // namespace
}  // namespace Ordovan::Engine
