/*
 * Declares the SandboxTools implementation that works on the rules of one match, reached through a
 * single reference.
 */
#pragma once

#include <optional>

#include "Core/Modes/SandboxTools.h"
#include "Definitions/UnitDefinitions.h"

namespace Ordovan::Core {

// A forward declaration is enough for a reference; code that uses its members needs the full
// definition.
struct MatchRules;

/// Does in a sandbox match what its player asks for with the tools.
class SandboxSupervisor final : public SandboxTools {
public:
    explicit SandboxSupervisor(MatchRules& rules) : rules_(rules) {}

    const SandboxOptionsDefinition& Options() const override;
    bool TrySetOptions(const SandboxOptionsDefinition& options) override;
    int UnitCount() const override;
    int BuildingCount() const override;
    SandboxSpawnResult TrySpawn(std::string_view unitType, SandboxSpawnSide side, int count,
                                const WorldPosition& position) override;

private:
    std::optional<WorldPosition> FindRoom(const UnitDefinition& unit, const WorldPosition& position) const;
    bool IsFree(const UnitDefinition& unit, const WorldPosition& position) const;

    // Not owned: the rules must outlive this object, which can't be pointed at others later.
    MatchRules& rules_;
};

}  // namespace Ordovan::Core
