#pragma once

#include <deque>

#include "UI/Battle/BattlePanel.h"

namespace Ordovan::UI {

/// News, a line each, for those who play without sound: new units, salvage, what a strike has done, a storm.
/// Above them stands that progress can't be saved, as long as that is so.
class NewsList final : public BattlePanel {
public:
    explicit NewsList(const BattleDesk& desk);

    void Present(const Match::PlayerPicture& picture) override;
    void Update() override;

private:
    struct News {
        std::string Text;
        /// How often it has happened since it is shown.
        int Count = 1;
        double Until = 0;
    };

    /// On the clock that stands still in a pause: the menu covers them then.
    double Now() const;
    HudLayout::NewsPlace FindPlace() const;
    void Tell(const std::string& text);
    void TellOfStorm(const Match::ViewProjection& view);
    void TellOfCrates(const Match::PlayerPicture& picture, const Match::ViewProjection& before);
    void TellOfStrikes(const Match::PlayerPicture& picture);

    const BattleDesk& desk_;
    OwnedCanvas canvas_;
    Engine::Element& lines_;
    Phrase* saving_ = nullptr;
    std::deque<News> news_;
    std::vector<Engine::Label*> labels_;
    std::shared_ptr<const Match::ViewProjection> before_;
    bool isStormy_ = false;
    Subscription salvaged_;
};

}  // namespace Ordovan::UI
