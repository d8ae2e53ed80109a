#include "Base/Files.h"

#include <algorithm>
#include <cerrno>
#include <fcntl.h>
#include <limits>
#include <sys/stat.h>
#include <system_error>
#include <unistd.h>

#include "Base/Errors.h"

namespace Ordovan {

namespace {

[[noreturn]] void Fail(std::string_view what, const std::filesystem::path& path, const std::error_code& error) {
    throw IoError(std::string(what) + " " + path.string() + ": " + error.message());
}

std::error_code LastError() {
    return {errno, std::generic_category()};
}

class OpenFile {
public:
    OpenFile(const std::filesystem::path& path, int flags)
        : descriptor_(open(path.c_str(), flags | O_CLOEXEC | O_NONBLOCK, 0600)) {}
    ~OpenFile() {
        if (IsOpen()) {
            close(descriptor_);
        }
    }
    OpenFile(const OpenFile&) = delete;
    OpenFile& operator=(const OpenFile&) = delete;

    bool IsOpen() const { return descriptor_ >= 0; }
    int Descriptor() const { return descriptor_; }

private:
    int descriptor_;
};

/// A new name in a folder lasts only once the folder itself has reached the disk.
void SyncFolderOf(const std::filesystem::path& path) {
    const auto folder = path.has_parent_path() ? path.parent_path() : std::filesystem::path(".");
    const OpenFile file(folder, O_RDONLY | O_DIRECTORY);
    // EINVAL: this file system does so only for files.
    if (!file.IsOpen() || (fsync(file.Descriptor()) != 0 && errno != EINVAL)) {
        Fail("Can't save the folder", folder, LastError());
    }
}

/// Leaves `path` in place and lets `backup` name the same content.
void KeepAs(const std::filesystem::path& path, const std::filesystem::path& backup) {
    const std::filesystem::path link = backup.string() + ".link";
    std::error_code error;
    std::filesystem::remove(link, error);
    std::filesystem::create_hard_link(path, link, error);
    if (error) {
        // Some file systems have no hard links.
        WriteFileDurably(link, ReadFile(path, std::numeric_limits<std::size_t>::max()).value());
    }
    std::filesystem::rename(link, backup, error);
    if (error) {
        Fail("Can't keep a backup of", path, error);
    }
    // Renaming onto another name of the same file leaves both.
    std::filesystem::remove(link, error);
}

}  // namespace

std::optional<std::vector<std::uint8_t>> ReadFile(const std::filesystem::path& path, std::size_t limit) {
    const OpenFile file(path, O_RDONLY);
    if (!file.IsOpen()) {
        if (errno == ENOENT) {
            return std::nullopt;
        }
        Fail("Can't open", path, LastError());
    }
    struct stat facts {};
    if (fstat(file.Descriptor(), &facts) != 0 || !S_ISREG(facts.st_mode)) {
        throw IoError("Not a file: " + path.string());
    }
    constexpr std::size_t BlockSize = 65'536;
    std::vector<std::uint8_t> bytes;
    while (bytes.size() < limit) {
        const std::size_t filled = bytes.size();
        bytes.resize(std::min(limit, filled + BlockSize));
        const ssize_t count = read(file.Descriptor(), bytes.data() + filled, bytes.size() - filled);
        if (count < 0 && errno != EINTR) {
            Fail("Can't read", path, LastError());
        }
        bytes.resize(filled + static_cast<std::size_t>(std::max<ssize_t>(count, 0)));
        if (count == 0) {
            break;
        }
    }
    return bytes;
}

void WriteFileDurably(const std::filesystem::path& path, std::span<const std::uint8_t> bytes) {
    const OpenFile file(path, O_WRONLY | O_CREAT | O_TRUNC);
    if (!file.IsOpen()) {
        Fail("Can't create", path, LastError());
    }
    while (!bytes.empty()) {
        const ssize_t count = write(file.Descriptor(), bytes.data(), bytes.size());
        if (count >= 0) {
            bytes = bytes.subspan(static_cast<std::size_t>(count));
        } else if (errno != EINTR) {
            Fail("Can't write", path, LastError());
        }
    }
    if (fsync(file.Descriptor()) != 0) {
        Fail("Can't save", path, LastError());
    }
}

void ReplaceFile(const std::filesystem::path& source, const std::filesystem::path& destination,
                 const std::filesystem::path& backup) {
    std::error_code error;
    if (!backup.empty() && std::filesystem::exists(source, error) && std::filesystem::exists(destination, error)) {
        KeepAs(destination, backup);
    }
    std::filesystem::rename(source, destination, error);
    if (error) {
        Fail("Can't replace", destination, error);
    }
    SyncFolderOf(destination);
}

FileLock::FileLock(const std::filesystem::path& path)
    : descriptor_(open(path.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0644)) {
    if (descriptor_ < 0) {
        Fail("Can't lock", path, LastError());
    }
    struct flock all {};
    all.l_type = F_WRLCK;
    // Homes on a network may know no locks: better none than nothing saved.
    while (fcntl(descriptor_, F_SETLKW, &all) != 0 && errno == EINTR) {
    }
}

FileLock::~FileLock() {
    close(descriptor_);
}

}  // namespace Ordovan
