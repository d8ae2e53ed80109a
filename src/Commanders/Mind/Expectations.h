#pragma once

// Whom a commander expects to come: the most that were ever in sight together, and what the enemy's base tells whoever
// looks at it. So it trains those who beat them, and pays for nothing against what doesn't come.

#include <optional>

namespace Ordovan::Commanders {

class AiBlackboard;

class Expectations {
public:
    /// Call it once the board knows who is in sight now.
    void Update(const AiBlackboard& board);

    int Aircraft() const { return aircraft_; }
    /// So many soldiers a guard needs against all that may come on the ground.
    int Army() const { return army_; }
    /// What all of them are worth in a fight, in credits.
    double Strength() const { return strength_; }

    /// A factory makes them, or some have been seen, and few soldiers with them.
    bool AreTanksComing() const { return areTanksComing_; }
    /// Many soldiers, and no tanks.
    bool IsCrowdComing() const;
    /// Somebody has just looked at the enemy's base: what isn't known of it isn't there.
    bool KnowsBase() const { return knowsBase_; }

    /// What an enemy has to spend, in credits, and nobody has seen: an army may stand hidden somewhere.
    static double Unseen(const AiBlackboard& board);

    /// What guards an enemy's yard, in credits, as the last visitor saw it. None before, and once the army has set out
    /// because of it.
    std::optional<double> YardGuard() const { return hasLooked_ ? yardGuard_ : std::nullopt; }
    void ForgetYardGuard() { yardGuard_.reset(); }

private:
    void LookAtYard(const AiBlackboard& board);
    /// Whoever has only barracks has spent the rest on soldiers, wherever they are.
    int SoldiersOutOfSight(const AiBlackboard& board) const;

    /// Cheap ones count less.
    int seenSoldiers_ = 0;
    int soldiers_ = 0;
    /// So many soldiers stop the tanks that have been seen.
    int forTanks_ = 0;
    int aircraft_ = 0;
    int army_ = 0;
    double strength_ = 0;
    bool areTanksComing_ = false;
    bool knowsBase_ = false;
    bool hasLooked_ = false;
    std::optional<double> yardGuard_;
    /// When an enemy's yard came into sight, and when it was last seen.
    std::optional<double> visitedAt_;
    double sawYardAt_ = 0;
};

}  // namespace Ordovan::Commanders
