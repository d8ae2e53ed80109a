#include <gtest/gtest.h>

#include "UI/Screens/Website.h"

namespace Ordovan::UI {
namespace {

TEST(WebsiteTests, MessagesSayWhichGameWritesThem) {
    const Website site("https://example.org");
    EXPECT_TRUE(site.Exists());
    EXPECT_EQ(site.AddressOf(Website::Page::Help, "Linux"), "https://example.org/help/");
    const std::string address = site.AddressOf(Website::Page::BugReport, "Mac OS X&é");
    EXPECT_TRUE(address.starts_with("https://example.org/contact/?type=bug&v=")) << address;
    EXPECT_TRUE(address.ends_with("&platform=Mac%20OS%20X%26%C3%A9")) << address;
    EXPECT_TRUE(site.AddressOf(Website::Page::Feedback, "").find("?type=feedback&") != std::string::npos);
}

}  // namespace
}  // namespace Ordovan::UI
