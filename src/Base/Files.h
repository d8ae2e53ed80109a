#pragma once

// Whole files, written so that a crash or a power cut never leaves half of one. Everything throws IoError.
//
//     WriteFileDurably("profile.tmp", bytes);
//     ReplaceFile("profile.tmp", "profile.json", "profile.old.json");

#include <cstddef>
#include <cstdint>
#include <filesystem>
#include <optional>
#include <span>
#include <vector>

namespace Ordovan {

/// At most `limit` bytes from the start of the file; none when there is no such file. Pipes and the like are refused:
/// they could keep us waiting for ever.
std::optional<std::vector<std::uint8_t>> ReadFile(const std::filesystem::path& path, std::size_t limit);

/// Creates or overwrites the file, which is nobody else's to read; on return the bytes have reached the disk.
void WriteFileDurably(const std::filesystem::path& path, std::span<const std::uint8_t> bytes);

/// Moves `source` to `destination` in one step: at every moment one of the two contents stands there. What stood there
/// before becomes `backup`, if one is named.
void ReplaceFile(const std::filesystem::path& source, const std::filesystem::path& destination,
                 const std::filesystem::path& backup = {});

/// Keeps other programs that lock the same file waiting, as long as it lives and where the file system can. The file is
/// made where it is missing, and stays.
class FileLock {
public:
    explicit FileLock(const std::filesystem::path& path);
    ~FileLock();
    FileLock(const FileLock&) = delete;
    FileLock& operator=(const FileLock&) = delete;

private:
    int descriptor_;
};

}  // namespace Ordovan
