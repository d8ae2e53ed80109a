#pragma once

#include <optional>

#include "Definitions/UnitDefinitions.h"
#include "Match/Modes/SandboxTools.h"
#include "Rules/MatchRules.h"

namespace Ordovan::Hosting {

/// Does in a sandbox match what its player asks for with the tools.
class SandboxSupervisor final : public Match::SandboxTools {
public:
    explicit SandboxSupervisor(Rules::MatchRules& rules) : rules_(rules) {}

    const SandboxOptionsDefinition& Options() const override;
    bool TrySetOptions(const SandboxOptionsDefinition& options) override;
    int UnitCount() const override;
    int BuildingCount() const override;
    Match::SandboxSpawnResult TrySpawn(std::string_view unitType, Match::SandboxSpawnSide side, int count,
                                       const Match::WorldPosition& position) override;

private:
    std::optional<Match::WorldPosition> FindRoom(const UnitDefinition& unit,
                                                 const Match::WorldPosition& position) const;
    bool IsFree(const UnitDefinition& unit, const Match::WorldPosition& position) const;

    Rules::MatchRules& rules_;
};

}  // namespace Ordovan::Hosting
