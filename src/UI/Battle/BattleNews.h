#pragma once

#include <vector>

#include "UI/Battle/BattlePanel.h"

namespace Ordovan::UI {

/// Reads from one picture of the match to the next what the player would else notice too late: storms, strikes on their
/// way, harvesters without work and units that find no room.
///
///     for (const BattleNews::Item& item : news.Read(picture)) Show(item);
class BattleNews {
public:
    struct Item {
        std::string Text;
        /// None where there is nothing to look at.
        std::optional<Match::WorldPosition> Place{};
        Engine::Color Tone = Palette::Bad;
        double Seconds = 4;
        /// It happens there now: the player should go and look.
        bool IsUrgent = false;
    };

    explicit BattleNews(const BattleDesk& desk) : desk_(desk), workedAt_(desk.Match.Picture()->ElapsedSeconds) {}

    /// What matters most comes last.
    std::vector<Item> Read(const Match::PlayerPicture& picture);

private:
    void ReadStorm(const Match::ViewProjection& view);
    /// Without them there is no income, which nobody notices in a fight.
    void ReadHarvesters(const Match::PlayerPicture& picture);
    void ReadStrikes(const Match::PlayerPicture& picture);
    void ReadQueues(const Match::PlayerPicture& picture);

    const BattleDesk& desk_;
    std::vector<Item> items_;
    bool isStormy_ = false;
    bool hasHarvesters_ = false;
    /// When a harvester last had something to do.
    double workedAt_;
    bool isCrystalGoneTold_ = false;
    /// A producer whose finished unit finds no room.
    std::optional<Match::EntityKey> stuck_;
};

}  // namespace Ordovan::UI
