#pragma once

// The identity of a match between people, as rooms and the match itself tell it: what is played, by which rules, on
// which map, and by whom.

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "Base/Json.h"
#include "Core/View/PlayerPicture.h"
#include "Networking/Wire/Fields.h"

namespace Ordovan::Networking {

enum class PartyMode : std::int32_t {
    /// Against each other.
    Versus,
    /// Together against a computer.
    Cooperative
};
/// "pvp" and "coop".
constexpr std::string_view ToWire(PartyMode mode) {
    return mode == PartyMode::Versus ? "pvp" : "coop";
}

struct MatchDescriptor {
    /// Of the server that runs it.
    Uid ProcessId;
    Core::MatchStamp Stamp;
    PartyMode Mode{};
    std::string Biome;
    /// The revisions of content and rules.
    std::string ContentIdentity;
    std::string RulesVersion;
    std::string BlueprintHash;
    double DeadlineSeconds = 0;
    /// In the order in which they joined.
    std::vector<Core::MatchPlayer> Players;

    /// Null for somebody who doesn't play.
    const Core::MatchPlayer* Find(std::int64_t owner) const;
    bool operator==(const MatchDescriptor&) const = default;
};

template <Way W>
void Describe(JsonFields<W>& fields, RecordFor<W, MatchDescriptor>& match);

/// Adds it to an object that is being written.
void AddDescriptor(JsonWriter& json, std::string_view key, const MatchDescriptor& match);
/// Throws FormatError.
MatchDescriptor ReadDescriptor(const Json& json);

}  // namespace Ordovan::Networking
