#pragma once

// The tuning of a match that belongs to no single unit or building: GameDefinition::Default.IonDamage.

#include <array>
#include <string_view>

namespace Ordovan {

/// What a computer commander is given at one difficulty.
struct AIHandicap {
    std::string_view Difficulty;
    /// Credits a second.
    double BonusIncome = 0;
    double BuildTimeMultiplier = 1;
};

/// Distances in world units, times in seconds, money in credits.
struct GameDefinition {
    static const GameDefinition Default;

    int MapWidth = 768;
    int MapHeight = 768;
    int GridSize = 8;

    double MovementTickRate = 0.1;

    double StartingCredits = 5000;
    double StartingMaxStorage = 20000;

    double IonCooldown = 120;
    double IonDamage = 350;
    double IonRadius = 44;
    double IonDelay = 1.5;

    double NukeCooldown = 180;
    double NukeDamage = 630;
    double NukeRadius = 64;
    double NukeDelay = 3;

    double AirdropCooldown = 90;
    int AirdropCount = 4;
    std::string_view AirdropUnit = "Minigunner";
    double AirdropDelay = 1.8;
    /// Of the ring on which the soldiers come down.
    double AirdropRadius = 10;

    double HealRadius = 24;
    /// Hit points a second.
    double HealRate = 18;
    double RepairRadius = 28;
    /// Hit points a second.
    double RepairRate = 45;
    /// Share of the damaged unit's hit points.
    double RepairVehicleFractionPerSecond = 0.025;
    double BuildingRepairDuration = 12;

    double AirCruiseHeight = 32;
    /// Above the highest rock.
    double AirRockClearance = 12;
    /// How near a unit must be to board a transport.
    double LoadRadius = 12;

    std::array<AIHandicap, 3> AIHandicaps{{{"easy", 0, 1.5}, {"normal", 0, 1}, {"hard", 40, 0.8}}};

    /// Null for a difficulty that the table does not know.
    constexpr const AIHandicap* TryHandicap(std::string_view difficulty) const {
        for (const AIHandicap& handicap : AIHandicaps) {
            if (handicap.Difficulty == difficulty) {
                return &handicap;
            }
        }
        return nullptr;
    }
};

inline constexpr GameDefinition GameDefinition::Default{};

}  // namespace Ordovan
