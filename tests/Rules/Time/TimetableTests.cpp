#include <gtest/gtest.h>
#include <string>

#include "Rules/Time/Timetable.h"

namespace Ordovan::Rules {
namespace {

TEST(Timetable, DoesWhatIsDueInOrder) {
    Timetable timetable;
    std::string order;
    const auto note = [&](char name) { return [&order, name] { order += name; }; };
    timetable.Add(2, note('b'));
    timetable.Add(2, note('c'));
    timetable.Add(1, note('a'));
    timetable.Add(3, note('e'));
    timetable.Add(2, [&] { timetable.Add(2, note('d')); });
    timetable.Run(0.9);
    EXPECT_EQ(order, "");
    timetable.Run(2);
    EXPECT_EQ(order, "abcd") << "work may plan more work";
    EXPECT_EQ(timetable.Size(), 1u);
}

TEST(Timetable, WhatFailsIsNotTriedAgain) {
    Timetable timetable;
    int landed = 0;
    timetable.Add(1, [] { throw 1; });
    timetable.Add(1, [&] { ++landed; });
    EXPECT_THROW(timetable.Run(1), int);
    timetable.Run(1);
    EXPECT_EQ(landed, 1);
}

}  // namespace
}  // namespace Ordovan::Rules
