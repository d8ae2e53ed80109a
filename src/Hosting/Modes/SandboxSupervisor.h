#pragma once

#include <optional>

#include "Core/Modes/SandboxTools.h"
#include "Definitions/UnitDefinitions.h"

namespace Ordovan::Hosting {

struct MatchRules;

/// Does in a sandbox match what its player asks for with the tools.
class SandboxSupervisor final : public Core::SandboxTools {
public:
    explicit SandboxSupervisor(MatchRules& rules) : rules_(rules) {}

    const SandboxOptionsDefinition& Options() const override;
    bool TrySetOptions(const SandboxOptionsDefinition& options) override;
    int UnitCount() const override;
    int BuildingCount() const override;
    Core::SandboxSpawnResult TrySpawn(std::string_view unitType, Core::SandboxSpawnSide side, int count,
                                      const Core::WorldPosition& position) override;

private:
    std::optional<Core::WorldPosition> FindRoom(const UnitDefinition& unit, const Core::WorldPosition& position) const;
    bool IsFree(const UnitDefinition& unit, const Core::WorldPosition& position) const;

    MatchRules& rules_;
};

}  // namespace Ordovan::Hosting
