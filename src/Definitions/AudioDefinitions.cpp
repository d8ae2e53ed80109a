/*
 * Holds the sound cues in one table, built at the first lookup and then kept for the life of the
 * process. TryGet and All both go through Table(), which hands the rows from Rows() to a
 * DefinitionTable, so callers share the same stored rows and must not expect changes while the
 * game runs. Validate stands beside the table: it takes a single row, touches no shared state and
 * throws at the first value out of bounds.
 */
#include "Definitions/AudioDefinitions.h"

#include <cmath>

#include "Base/Errors.h"
#include "Definitions/DefinitionTable.h"

namespace Ordovan {

namespace {

// clang-format off
std::vector<AudioCueDefinition> Rows() {
    using AudioCueSection::Cue, AudioCueSection::Weapon, AudioCueSection::Motor, AudioCueSection::Ambience;
    // AudioCueSection and AudioGroup both have an enumerator called Music, and the next line
    // brings the group's one into this scope. Importing the section's Music as well would make the
    // two names clash, so it gets the name Track, and the other four sections are imported one by
    // one instead of with using enum.
    constexpr AudioCueSection Track = AudioCueSection::Music;
    using enum AudioGroup;
    using enum AudioPriority;
    // Values are matched to the fields of AudioCueDefinition by position, so moving a field in the
    // struct means moving its column here. Trailing fields may be left out and keep their
    // defaults. Bomb needs Heavy, the last field, so it must spell out an empty Title and Style
    // first, while the music rows stop after Style and stay not heavy. The ids and titles are
    // views of string literals, which live as long as the program; a view of a temporary string
    // would dangle.
    return {
        // Id                 Section   Group    Priority, recordings, volume, pitch, range, cooldown
        {"GameStart",         Cue,      Voice,   High,   1, 0.85,    1,   0,    0},
        {"BuildStart",        Cue,      Voice,   High,   1,    1,    1,   0,  1.5},
        {"BuildDone",         Cue,      Voice,   High,   2,    1,    1,   0,    1},
        {"UnitReady",         Cue,      Voice,   High,   2,    1,    1,   0,  1.5},
        {"UnitLost",          Cue,      Voice,   High,   2,    1,    1,   0,  2.5},
        {"BaseAttacked",      Cue,      Voice,   High,   2,    1,    1,   0,   12},
        {"HarvesterAttacked", Cue,      Voice,   High,   2,    1,    1,   0,   12},
        {"LowFunds",          Cue,      Voice,   High,   2,    1,    1,   0,    3},
        {"Denied",            Cue,      Voice,   High,   1,    1,    1,   0,    2},
        {"NewOptions",        Cue,      Voice,   High,   1,    1,    1,   0,    5},
        {"Reinforcements",    Cue,      Voice,   High,   2,    1,    1,   0,    5},
        {"BuildingCaptured",  Cue,      Voice,   High,   2,    1,    1,   0,    2},
        {"GameOver",          Cue,      Voice,   High,   1,    1,    1,   0,    3},
        {"YouWin",            Cue,      Voice,   High,   1,    1,    1,   0,    3},
        {"AllyAttacked",      Cue,      Voice,   High,   2,    1,    1,   0,   12},
        {"LowPower",          Cue,      Voice,   High,   2,    1,    1,   0,   20},
        {"OrbitalReady",      Cue,      Voice,   High,   1,    1,    1,   0,    5},
        {"NuclearWarning",    Cue,      Voice,   High,   1,    1,    1,   0,    5},
        {"AirdropInbound",    Cue,      Voice,   High,   1,    1,    1,   0,    4},
        {"StructureSold",     Cue,      Voice,   High,   2,    1,    1,   0,    1},
        {"RankUp",            Cue,      Voice,   High,   1,    1,    1,   0,  0.5},
        {"Promotion",         Cue,      Sfx,     Normal, 1,  0.6,    1, 140,    0},
        {"CratePickup",       Cue,      Sfx,     Normal, 1, 0.85,    1, 140,  0.5},
        {"Thunder",           Cue,      Ambient, Normal, 3,  0.5,  0.9,   0,   18},
        {"RepairBuilding",    Cue,      Sfx,     Normal, 1,  0.8,    1,   0,  0.2},
        {"CashRegister",      Cue,      Ui,      Normal, 1, 0.75,    1,   0,  0.2},
        {"KlaxonAlarm",       Cue,      Sfx,     Normal, 1,  0.9,    1, 250,    3},
        {"UiClick",           Cue,      Ui,      Normal, 1, 0.45,    1,   0, 0.05},
        {"UiPlace",           Cue,      Ui,      Normal, 1,  0.7,    1,   0,  0.2},
        {"UiDenied",          Cue,      Ui,      Normal, 1,  0.6,    1,   0,  0.2},
        {"OrderInfantry",     Cue,      Voice,   High,   4, 0.85,    1,   0,  1.2},
        {"OrderVehicle",      Cue,      Voice,   High,   4, 0.85,    1,   0,  1.2},
        {"AttackInfantry",    Cue,      Voice,   High,   4, 0.85,    1,   0,  1.2},
        {"AttackVehicle",     Cue,      Voice,   High,   4, 0.85,    1,   0,  1.2},
        {"SelectInfantry",    Cue,      Voice,   High,   4, 0.85,    1,   0,  1.8},
        {"SelectVehicle",     Cue,      Voice,   High,   4, 0.85,    1,   0,  1.8},
        {"OrderDog",          Cue,      Voice,   High,   3, 0.85,    1,   0,  1.2},
        {"AttackDog",         Cue,      Voice,   High,   3,  0.9,    1,   0,  1.2},
        {"SelectDog",         Cue,      Voice,   High,   3, 0.85,    1,   0,  1.8},
        {"SelectEngineer",    Cue,      Voice,   High,   4, 0.85,    1,   0,  1.8},
        {"OrderEngineer",     Cue,      Voice,   High,   4, 0.85,    1,   0,  1.2},
        {"ActionEngineer",    Cue,      Voice,   High,   4,  0.9,    1,   0,  1.2},
        {"SelectMedic",       Cue,      Voice,   High,   4, 0.85,    1,   0,  1.8},
        {"OrderMedic",        Cue,      Voice,   High,   4, 0.85,    1,   0,  1.2},
        {"ActionMedic",       Cue,      Voice,   High,   4,  0.9,    1,   0,  1.2},
        {"Bullets",           Weapon,   Sfx,     Low,    8,  0.5,    1,  90,    0},
        {"Cannon",            Weapon,   Sfx,     Low,    5,  0.9,    1, 140,    0},
        {"Rockets",           Weapon,   Sfx,     Low,    4, 0.75,    1, 130,    0},
        {"AARockets",         Weapon,   Sfx,     Low,    3,  0.7,    1, 130,    0},
        {"Grenade",           Weapon,   Sfx,     Low,    3,  0.8,    1, 110,    0},
        {"Flame",             Weapon,   Sfx,     Low,    3, 0.75,    1, 100,    0},
        {"Bite",              Weapon,   Sfx,     Low,    3,  0.7,    1,  70,    0},
        {"BombRelease",       Weapon,   Sfx,     Low,    2,  0.6,    1, 130,    0},
        {"Bomb",              Weapon,   Sfx,     Normal, 2, 0.95,    1, 180,    0, "", "", true},
        {"OrbitalLance",      Weapon,   Sfx,     Normal, 1, 0.95,    1, 220,    0, "", "", true},
        {"Explosion",         Weapon,   Sfx,     Normal, 6,  0.9,    1, 140,    0, "", "", true},
        {"Tank",              Motor,    Ambient, Low,    1, 0.35,    1,  95,    0},
        {"Helicopter",        Motor,    Ambient, Low,    1,  0.5,    1, 110,    0},
        {"Jet",               Motor,    Ambient, Low,    1, 0.45,    1, 120,    0},
        {"HarvesterDrill",    Motor,    Ambient, Low,    1, 0.55,    1,  85,    0},
        {"Rain",              Ambience, Ambient, Low,    1, 0.18, 0.98,   0,    0},
        {"Snow",              Ambience, Ambient, Low,    1,  0.2, 0.95,   0,    0},
        {"Night",             Ambience, Ambient, Low,    1, 0.22,    1,   0,    0},
        {"Wind",              Ambience, Ambient, Low,    1, 0.18, 0.95,   0,    0},
        {"Crystals",          Ambience, Ambient, Low,    1, 0.35,    1,  70,    0},
        {"Music.PeaceTime.1", Track,    Music,   Normal, 1, 0.45,    1,   0,    0, "Covert Ops", "PeaceTime"},
        {"Music.PeaceTime.2", Track,    Music,   Normal, 1, 0.45,    1,   0,    0, "Electro Warfare Pulse",
         "PeaceTime"},
        {"Music.PeaceTime.3", Track,    Music,   Normal, 1, 0.45,    1,   0,    0, "Cyber Recon", "PeaceTime"},
        {"Music.PeaceTime.4", Track,    Music,   Normal, 1, 0.45,    1,   0,    0, "Suspense Patrol", "PeaceTime"},
        {"Music.Combat.1",    Track,    Music,   Normal, 1,  0.5,    1,   0,    0, "Heavy Battle March", "Combat"},
        {"Music.Combat.2",    Track,    Music,   Normal, 1,  0.5,    1,   0,    0, "Warfare Action", "Combat"},
        {"Music.Combat.3",    Track,    Music,   Normal, 1, 0.45,    1,   0,    0, "Cyber Assault", "Combat"},
        {"Music.Combat.4",    Track,    Music,   Normal, 1,  0.5,    1,   0,    0, "War Drums Assault", "Combat"},
        {"Music.Combat.5",    Track,    Music,   Normal, 1,  0.5,    1,   0,    0, "Tactical Stinger", "Combat"},
    };
}
// clang-format on

const DefinitionTable<AudioCueDefinition>& Table() {
    // The static is initialised once, at the first call, even when several threads arrive
    // together. The table is allocated and never deleted, so no destructor runs at exit and code
    // that still looks up a cue during shutdown finds the rows in place.
    static const auto& table = *new DefinitionTable<AudioCueDefinition>("Audio cue not found: ", Rows());
    return table;
}

// Takes the parameter name before the message, while ArgumentRangeError is given the message
// first. Both are plain character pointers, so swapping them by mistake would still compile.
void Require(bool allowed, const char* parameter, const char* message) {
    if (!allowed) {
        throw ArgumentRangeError(message, parameter);
    }
}

}  // namespace

// The checks run from top to bottom and the first failure throws, so a row with several bad values
// reports only the first of them.
void Validate(const AudioCueDefinition& cue) {
    Require(!cue.Id.empty(), "id", "Audio cue id must be non-null and non-empty.");
    // NaN already fails the comparison with zero, but positive infinity would pass it, which is
    // why isfinite is asked too. A volume of exactly 0 is accepted.
    Require(std::isfinite(cue.Volume) && cue.Volume >= 0, "volume",
            "Audio cue volume must be finite and non-negative.");
    // Unlike volume, zero is refused here: a pitch of 0.9, as Thunder has, passes, and 0 throws.
    Require(std::isfinite(cue.Pitch) && cue.Pitch > 0, "pitch",
            "Audio cue pitch must be finite and greater than zero.");
    // Zero must stay allowed, because it stands for the usual range and not for a sound that
    // reaches nowhere.
    Require(std::isfinite(cue.Range) && cue.Range >= 0, "range", "Audio cue range must be finite and non-negative.");
    // Zero is allowed and means no wait between two plays, as for the weapon sounds; UiClick uses
    // 0.05 seconds.
    Require(std::isfinite(cue.Cooldown) && cue.Cooldown >= 0, "cooldown",
            "Audio cue cooldown must be finite and non-negative.");
    // A cue needs at least one recording to choose from, so 0 and negative counts are refused.
    Require(cue.SourceVariants >= 1, "sourceVariants", "Audio cue source variant count must be at least one.");
}

namespace AudioDefinitions {

// Contains in the header is built on this call and reads a null result as an unknown id, so a miss
// has to stay a null pointer and not become an exception.
const AudioCueDefinition* TryGet(std::string_view id) {
    return Table().TryGet(id);
}

const std::vector<AudioCueDefinition>& All() {
    return Table().All();
}

}  // namespace AudioDefinitions

}  // namespace Ordovan
