#pragma once

// Engineers take buildings over, neutral ones and those of enemies. Somebody sends them there; once one has come near
// enough, the building changes hands at once, and the engineer is used up.
//
//     NeutralRules neutral(economy, production, visibility);
//     if (neutral.TryBeginCapture(actor, engineer, derrick)) ...   // now bring the engineer there
//     neutral.Tick();                                              // twice a second

#include <map>
#include <vector>

#include "Core/Battlefield/Snapshots.h"
#include "Core/Economy/ProductionRules.h"
#include "Core/Vision/TeamVisibility.h"

namespace Ordovan::Core {

class NeutralRules {
public:
    NeutralRules(EconomyRules& economy, ProductionRules& production, const TeamVisibility& visibility);

    /// In place of what the engineer was to capture before. Refused for allies' buildings, for mines and for what the
    /// actor can't see.
    bool TryBeginCapture(const ActorHandle& actor, const EntityKey& engineer, const EntityKey& building);
    void CancelCapture(const EntityKey& engineer) { captures_.erase(engineer); }
    bool IsCapturing(const EntityKey& engineer) const { return captures_.contains(engineer); }
    /// Whether a building can be captured from there.
    bool IsInReach(const EntityKey& building, const WorldPosition& place) const;
    void Tick();

    /// Everybody's, by engineer.
    std::vector<NeutralCaptureSnapshot> SnapshotCaptures() const;

private:
    struct Capture {
        ActorHandle Actor;
        EntityKey Building;
        /// When it was ordered.
        std::int64_t BuildingOwner = 0;
    };

    bool IsPossible(const EntityKey& engineer, const Capture& capture) const;
    void TakeOver(const EntityKey& engineer, const Capture& capture);

    MatchBinding match_;
    EconomyRules& economy_;
    ProductionRules& production_;
    const TeamVisibility& visibility_;
    /// By engineer.
    std::map<EntityKey, Capture> captures_;
};

}  // namespace Ordovan::Core
