#pragma once

// The browser's version of the game, handed out as files. Only what lay in the folder at the start can be asked for, by
// its own name: no path is ever put together from a request.

#include <filesystem>
#include <map>
#include <string>
#include <string_view>

namespace Ordovan::Server {

struct Page {
    std::filesystem::path File;
    /// The same, made smaller by gzip. Empty if it doesn't lie beside it.
    std::filesystem::path Packed;
    /// For browsers, such as "text/html".
    std::string Type;
    /// Another one when the file has changed.
    std::string Version;
};

class Pages {
public:
    /// Without such a folder there are none.
    explicit Pages(const std::filesystem::path& folder);

    /// "/" is the first page. Null for any other file.
    const Page* Find(std::string_view path) const;

private:
    std::map<std::string, Page, std::less<>> pages_;
};

}  // namespace Ordovan::Server
