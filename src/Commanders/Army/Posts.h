#pragma once

// Where those who don't attack stand: before the yard, among the towers or apart from each other, by who may come. In
// the opening, dogs are at the derricks.

#include <vector>

#include "Commanders/Mind/AiBlackboard.h"

namespace Ordovan::Commanders {

class Posts {
public:
    /// So near to the yard, a crowd is everybody's affair.
    static constexpr double YardRadius = 100;

    /// Where soldiers wait for whoever comes.
    static WorldPosition WaitingPlace(const AiBlackboard& board);

    /// All go there together, so that intruders meet all of them at once.
    void Gather(AiBlackboard& board, const std::vector<EntityState>& units);
    /// Out of the way of charging vehicles, to both sides of the yard and before it: no strike reaches them all.
    static void Shelter(AiBlackboard& board, const std::vector<EntityState>& units);
    /// At the yard, they fight whoever gets there.
    static void FallBack(AiBlackboard& board, const std::vector<EntityState>& units);
    /// In the opening, takes two dogs out of `units` for each derrick that is the commander's or soon will be. They
    /// bite the engineers who come to take it, and find the mines before the own one does. Only for who has a base.
    static void WatchDerricks(const AiBlackboard& board, std::vector<EntityState>& units);
    /// Takes half of `units` behind the yard until an enemy has come to it, vehicles soon will, or a crowd on foot is
    /// near. Else one strike would kill the whole guard, and leave the base to a few tanks.
    static std::vector<EntityState> TakeReserve(AiBlackboard& board, std::vector<EntityState>& units);

private:
    /// On the match clock.
    double nextGatheringAt_ = 0;
};

}  // namespace Ordovan::Commanders
