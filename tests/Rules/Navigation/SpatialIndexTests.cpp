/*
 * Covers three helpers for moving groups: the index that finds bodies near a place, the push that
 * keeps neighbours apart, and the block of places a group is sent to. The index yields a query of
 * candidates by whole cells, and the push then works out from such a query who is really close.
 * Results follow the order of the keys and not that of the input.
 */
#include <cmath>
#include <gtest/gtest.h>

#include "Base/Errors.h"
#include "Rules/Navigation/Formation.h"
#include "Rules/Navigation/Separation.h"
#include "Rules/Navigation/SpatialIndex.h"

namespace Ordovan::Rules {
namespace {

constexpr Uid Match{1, 2};

EntityKey Unit(std::int64_t id) {
    return {Match, EntityKind::Unit, id};
}

std::vector<std::int64_t> IdsOf(const SpatialQuery& query) {
    std::vector<std::int64_t> ids;
    for (const SpatialBody& body : query.Candidates) {
        ids.push_back(body.Key.Id);
    }
    return ids;
}

TEST(SpatialIndex, FindsTheBodiesOfTheTouchedCellsInTheOrderOfTheirKeys) {
    SpatialIndex index(16);
    // Belongs to cell -1: positions are rounded down, not toward zero.
    index.Update({Unit(3), {-0.5, 0, 0}});
    index.Update({Unit(2), {15.999, 0, 0}});
    index.Update({Unit(1), {1, 0, 1}});
    index.Update({Unit(4), {16, 0, 0}});
    // A radius of 0 still yields the whole cell, even the unit at 15.999. The one at 16 is already
    // in the next cell.
    EXPECT_EQ(IdsOf(index.Query({8, 0, 8}, 0)), (std::vector<std::int64_t>{1, 2}));
    EXPECT_EQ(IdsOf(index.Query({0, 0, 8}, 1)), (std::vector<std::int64_t>{1, 2, 3}));

    index.Update({Unit(1), {200, 0, 200}});
    // An update under a known key moves the body, so the count stays at 4.
    index.Update({Unit(3), {2, 0, 2}});
    EXPECT_EQ(index.Count(), 4u);
    EXPECT_EQ(IdsOf(index.Query({8, 0, 8}, 0)), (std::vector<std::int64_t>{2, 3}));

    const SpatialQuery cut = index.Query({100, 0, 100}, 150, 3);
    EXPECT_TRUE(cut.Truncated);
    EXPECT_EQ(IdsOf(cut), (std::vector<std::int64_t>{1, 2, 3}));
}

TEST(SpatialIndex, RefusesBoundlessQueries) {
    SpatialIndex index(1);
    // Spans cells -31 to 31, which is 63 a side; the radius of 32 below would touch 65 a side.
    EXPECT_NO_THROW(index.Query({0.5, 0, 0.5}, 31.4));
    EXPECT_THROW(index.Query({0.5, 0, 0.5}, 32), ArgumentRangeError);
    EXPECT_THROW(index.Query({}, -1), ArgumentRangeError);
    EXPECT_THROW(index.Query({}, 1, 1025), ArgumentRangeError);
}

TEST(Separation, PushesAwayFromNeighboursOfTheSameLayer) {
    const SpatialBody body{Unit(1), {0, 0, 0}};
    // Only unit 2 counts. The others are the body itself, one of the other layer, one exactly at
    // the radius of 5 and a building.
    SpatialQuery nearby{{body,
                         {Unit(2), {2.5, 0, 0}},
                         {Unit(3), {0, 9, 1}, true},
                         {Unit(4), {0, 0, 5}},
                         {{Match, EntityKind::Building, 1}, {0, 0, 1}}}};
    // At half the radius the push is 0.5, below the limit of 1. The next call has a limit of 0.25,
    // which cuts it.
    EXPECT_EQ(Separation::Calculate(body, nearby, 5, 1), (WorldPosition{-0.5, 0, 0}));
    EXPECT_EQ(Separation::Calculate(body, nearby, 5, 0.25), (WorldPosition{-0.25, 0, 0}));
    const auto ignore = [](const SpatialBody& other) { return other.Key.Id == 2; };
    EXPECT_EQ(Separation::Calculate(body, nearby, 5, 1, ignore), WorldPosition{});
    // A query that was cut short may lack a close neighbour, so it is refused.
    nearby.Truncated = true;
    EXPECT_THROW(Separation::Calculate(body, nearby, 5, 1), ArgumentError);
}

TEST(Separation, PartsUnitsOnOneSpotInOppositeDirections) {
    const SpatialBody one{Unit(7), {5, 0, 5}};
    const SpatialBody other{Unit(12), {5, 0, 5}};
    const SpatialQuery nearby{{one, other}};
    const WorldPosition push = Separation::Calculate(one, nearby, 5, 10);
    const WorldPosition back = Separation::Calculate(other, nearby, 5, 10);
    // 7 * 137.5 + 12 * 47.5 + 17 + 31 degrees.
    EXPECT_NEAR(push.X, std::cos(1580.5 * 3.14159265358979 / 180), 1e-9);
    EXPECT_NEAR(push.Z, std::sin(1580.5 * 3.14159265358979 / 180), 1e-9);
    // Both sides work out the same angle from the two ids, and one of them turns it round.
    EXPECT_EQ(back, (WorldPosition{-push.X, 0, -push.Z}));
}

TEST(Formation, CentresTheBlockOnItsMass) {
    const std::vector<EntityKey> keys{Unit(5), Unit(1), Unit(4), Unit(2), Unit(3)};
    const auto slots = CreateFormation(keys, {100, 3, 200}, 10);
    ASSERT_EQ(slots.size(), 5u);
    EXPECT_EQ(slots[0].Key, Unit(1));
    // Five units stand in rows of three and two. Their offsets average 8 across and 4 deep, so the
    // first goes to 100 - 8 and 200 - 4, and the last to 100 + 10 - 8 and 200 + 10 - 4.
    EXPECT_NEAR(slots[0].Goal.X, 92, 1e-9);
    EXPECT_NEAR(slots[0].Goal.Z, 196, 1e-9);
    EXPECT_NEAR(slots[4].Goal.X, 102, 1e-9);
    EXPECT_NEAR(slots[4].Goal.Z, 206, 1e-9);

    // A quarter turn sends what was across along +z.
    const auto turned = CreateFormation(keys, {100, 3, 200}, 10, 3.14159265358979 / 2);
    // The first place was 8 and 4 before the centre; the turn makes that +4 along x and -8 along
    // z.
    EXPECT_NEAR(turned[0].Goal.X, 104, 1e-9);
    EXPECT_NEAR(turned[0].Goal.Z, 192, 1e-9);
}

TEST(Formation, RefusesWhatIsNoGroup) {
    const auto refuses = [](const std::vector<EntityKey>& keys, const WorldPosition& center = {}) {
        EXPECT_THROW(CreateFormation(keys, center, 10), ArgumentError);
    };
    std::vector<EntityKey> tooMany;
    for (int id = 1; id <= 31; ++id) {
        tooMany.push_back(Unit(id));
    }
    refuses({});
    refuses(tooMany);
    refuses({Unit(1), Unit(2), Unit(1)});
    // The second key comes from another match.
    refuses({Unit(1), {{9, 9}, EntityKind::Unit, 2}});
    refuses({Unit(1), Unit(2)}, {1000000, 0, 0});
}

}  // namespace
}  // namespace Ordovan::Rules
