#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <string_view>

namespace Ordovan::Engine {

/// Small choices of the player on this device: numbers and words under names, in one text file.
///
///     StoredSettings settings(PersistentFolder());
///     const int tier = settings.GetInt("ov.graphicsTier", 0);
///     settings.SetFloat("ov.uiScale", 1.25f);
///     settings.Flush();
class StoredSettings {
public:
    /// A file that is missing or damaged gives what can be read of it. Without a folder nothing is kept.
    explicit StoredSettings(const std::filesystem::path& folder);

    int GetInt(std::string_view name, int otherwise) const;
    /// Empty where there is none.
    std::string GetText(std::string_view name) const;
    float GetFloat(std::string_view name, float otherwise) const;
    void SetInt(std::string_view name, int value);
    void SetFloat(std::string_view name, float value);
    /// One word: it ends at the first blank.
    void SetText(std::string_view name, std::string_view value);

    /// Something is still to be written.
    bool HasChanges() const { return !changed_.empty(); }
    /// Writes what has changed; only then does it last. What another window has written meanwhile stays. Throws
    /// IoError, and may be tried again.
    void Flush();

private:
    using Values = std::map<std::string, std::string, std::less<>>;

    void Set(std::string_view name, std::string value);
    Values Read() const;

    std::filesystem::path file_;
    /// As they are written in the file.
    Values values_;
    /// Not written yet.
    Values changed_;
};

}  // namespace Ordovan::Engine
