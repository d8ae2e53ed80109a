/*
 * Maps the kind of match to privileges, taken from the sandbox mode's options.
 */
#include "Rules/Construction/BuildPrivileges.h"

#include "Base/Errors.h"
#include "Definitions/ModeDefinitions.h"

namespace Ordovan::Rules {

BuildPrivileges BuildPrivileges::FromMode(MatchKind kind, std::optional<std::int64_t> sandboxOwner) {
    if (kind != MatchKind::Sandbox) {
        return {};
    }
    // Without an owner IsFor says yes to everybody, so a missing one must not pass silently.
    if (!sandboxOwner) {
        throw ArgumentError("Sandbox privileges require the explicit sandbox owner.", "sandboxOwner");
    }
    return {.InstantBuild = ModeDefinitions::Sandbox.Options.Instant,
            .UnlockAllTech = ModeDefinitions::Sandbox.Options.UnlockTech,
            .SandboxOwner = sandboxOwner};
}

}  // namespace Ordovan::Rules
