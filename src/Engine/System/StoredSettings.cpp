#include "Engine/System/StoredSettings.h"

#include <sstream>

#include "Base/Bytes.h"
#include "Base/Errors.h"
#include "Base/Files.h"
#include "Base/Log.h"
#include "Base/Text.h"

namespace Ordovan::Engine {

namespace {

constexpr std::size_t MaxFileSize = 1 << 20;

template <typename Number>
Number Find(const std::map<std::string, std::string, std::less<>>& values, std::string_view name, Number otherwise) {
    const auto value = values.find(name);
    return value == values.end() ? otherwise : ParseNumber<Number>(value->second).value_or(otherwise);
}

}  // namespace

StoredSettings::StoredSettings(const std::filesystem::path& folder)
    : file_(folder.empty() ? folder : folder / "settings.txt") {
    try {
        values_ = Read();
    } catch (const IoError& error) {
        Log::Warning("OV Settings", error.what());
    }
}

StoredSettings::Values StoredSettings::Read() const {
    const auto bytes = ReadFile(file_, MaxFileSize).value_or(std::vector<std::uint8_t>());
    std::istringstream lines(std::string(bytes.begin(), bytes.end()));
    Values values;
    for (std::string name, value; lines >> name >> value;) {
        values[name] = value;
    }
    return values;
}

int StoredSettings::GetInt(std::string_view name, int otherwise) const {
    return Find(values_, name, otherwise);
}

std::string StoredSettings::GetText(std::string_view name) const {
    const auto value = values_.find(name);
    return value == values_.end() ? std::string() : value->second;
}

float StoredSettings::GetFloat(std::string_view name, float otherwise) const {
    return Find(values_, name, otherwise);
}

void StoredSettings::SetInt(std::string_view name, int value) {
    Set(name, ToText(value));
}

void StoredSettings::SetFloat(std::string_view name, float value) {
    Set(name, ToText(value));
}

void StoredSettings::SetText(std::string_view name, std::string_view value) {
    Set(name, std::string(value.substr(0, value.find_first_of(" \t\r\n"))));
}

void StoredSettings::Set(std::string_view name, std::string value) {
    const auto [entry, isNew] = values_.try_emplace(std::string(name));
    if (isNew || entry->second != value) {
        entry->second = value;
        changed_.insert_or_assign(std::string(name), std::move(value));
    }
}

void StoredSettings::Flush() {
    if (changed_.empty() || file_.empty()) {
        return;
    }
    const FileLock lock(file_.parent_path() / "settings.lock");
    Values written = Read();
    for (const auto& [name, value] : changed_) {
        written.insert_or_assign(name, value);
    }
    ByteWriter text;
    for (const auto& [name, value] : written) {
        if (value.empty()) {
            continue;
        }
        text.WriteText(name + ' ' + value + '\n');
    }
    const std::filesystem::path fresh = file_.string() + ".new";
    WriteFileDurably(fresh, text.Bytes());
    ReplaceFile(fresh, file_);
    changed_.clear();
}

}  // namespace Ordovan::Engine
