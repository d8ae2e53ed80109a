#include "UI/Battle/Base/Superweapons.h"

#include <algorithm>
#include <cmath>

#include "Definitions/GameDefinition.h"
#include "UI/Look/HudLayout.h"

namespace Ordovan::UI {

using namespace Match;
using namespace Engine;

namespace {

constexpr float TileHeight = 74;

}  // namespace

struct Superweapons::Weapon {
    std::string_view Ability;
    /// The model that stands for it.
    std::string_view Picture;
    std::string_view Word;
    /// What fits on a button for fingers.
    std::string_view ShortWord;
    std::string_view Hint;
    /// What the button says with which a finger confirms it.
    std::string_view Confirm;
    CommandKind Order;
    double Radius;
    double Cooldown;
};

const std::array<Superweapons::Weapon, 3> Superweapons::All{{
    {"ion", "CommunicationsCenter", "ionCannon", "ionCannon_touch", "ionCannonHint", "strikeConfirm",
     CommandKind::IonStrike, GameDefinition::Default.IonRadius, GameDefinition::Default.IonCooldown},
    {"nuke", "Missile", "nuke", "nuke", "nukeHint", "strikeConfirm", CommandKind::IonStrike,
     GameDefinition::Default.NukeRadius, GameDefinition::Default.NukeCooldown},
    {"airdrop", "Parachute", "airdrop", "airdrop_touch", "airdropHint", "airdropConfirm", CommandKind::Airdrop,
     GameDefinition::Default.AirdropRadius, GameDefinition::Default.AirdropCooldown},
}};

Superweapons::Superweapons(const BattleDesk& desk, Element& parent, PointerNote& note, TargetTool& target)
    : desk_(desk), note_(note), target_(target), row_(desk.Look.AddRow(parent)) {
    if (desk.Look.Touch) {
        row_.SetLayout(StackLayout{.Direction = Axis::Horizontal, .Spacing = 2});
    }
    row_.SetPointerTarget(true);
    row_.SetActive(false);
    std::ranges::transform(All, tiles_.begin(), [this](const Weapon& weapon) { return AddTile(weapon); });
}

Superweapons::Tile Superweapons::AddTile(const Weapon& weapon) {
    const Look& look = desk_.Look;
    auto& surface = row_.Add<Button>(std::string(weapon.Ability), {}, Palette::Raised);
    surface.SetShape({.Radius = 4, .Line = Palette::Line, .Shade = {0.82f, 0.82f, 0.84f}});
    const float height = look.Touch ? FingerSize : TileHeight;
    surface.SetSizeHint(
        {.MinWidth = look.Touch ? FingerSize : 0, .MinHeight = height, .PreferredHeight = height, .FlexibleWidth = 1});
    // Their nukes work otherwise.
    const std::string theirs = std::string(weapon.Hint) + "_syndicate";
    surface.SetHint(look.Side == Faction::Syndicate && HasText(theirs) ? theirs : std::string(weapon.Hint));
    surface.OnClick = [this, place = static_cast<std::size_t>(&weapon - All.data())] { Use(tiles_[place]); };
    auto& picture = surface.Add<Image>("Picture", Placement::Between({0, 0}, {1, 1}, {4, 20}, {-4, -14}),
                                       look.Icons.For(weapon.Picture, look.Side), Color{}, ImageMode::KeepAspect);
    picture.SetPointerTarget(false);
    Phrase& name = look.AddPhrase(surface, Type::Heading, look.Touch ? weapon.ShortWord : weapon.Word,
                                  Placement::Between({0, 1}, {1, 1}, {2, -14}, {-2, -2}));
    TextStyle style = StyleOf(Type::Heading);
    style.Size = 9;
    style.Tracking = 0;
    style.Wrap = false;
    style.SmallestSize = 6;
    style.Align = Anchor::Center;
    name.SetStyle(style);
    Label& time = look.AddLabel(surface, Type::SmallFigure, Placement::Between({0, 0}, {1, 0}, {2, 7}, {-2, 22}));
    time.SetAlign(Anchor::Center);
    Meter& charge = look.AddMeter(surface, Placement::Between({0, 0}, {1, 0}, {5, 3}, {-5, 6}));
    surface.SetActive(false);
    return {&weapon, &surface, &time, &charge};
}

void Superweapons::Show(const PlayerPicture& picture) {
    if (picture.Phase == MatchPhase::Ended) {
        return;
    }
    bool any = false;
    for (Tile& tile : tiles_) {
        const auto& abilities = *picture.View->OwnAbilities;
        const auto ability = std::ranges::find(abilities, tile.Kind->Ability, &AbilitySnapshot::Ability);
        const bool isShown = ability != abilities.end() && ability->Unlocked;
        tile.Surface->SetActive(isShown);
        any |= isShown;
        if (isShown) {
            Fill(tile, *ability, picture.View->ServerTime);
        }
    }
    row_.SetActive(any);
}

void Superweapons::Fill(Tile& tile, const AbilitySnapshot& ability, double now) const {
    // A hair less, or what has still to be charged for 300 s would take 301 now and then.
    const int left = static_cast<int>(std::ceil(std::max(0.0, ability.ReadyAt - now - 0.001)));
    if (tile.Refusal == ability.Reason && tile.SecondsLeft == left) {
        return;
    }
    tile.Refusal = ability.Reason;
    tile.SecondsLeft = left;
    const bool isLow = ability.Reason == SafeRefusal::LowPower;
    tile.Time->SetText(ability.Available ? Text("ready") : isLow ? "⚡" : MinutesText(left));
    tile.Time->SetColor(ability.Available ? Palette::Good : isLow ? Palette::Bad : Palette::Soft);
    tile.Charge->SetShare(ability.Available ? 1 : 1 - static_cast<float>(left / tile.Kind->Cooldown));
    tile.Charge->SetTone(ability.Available ? Palette::Good : desk_.Look.Accent);
}

void Superweapons::Update() {
    if (desk_.Look.Touch) {
        // For fingers, it has a room of its own beside the sidebar.
        row_.Parent()->SetActive(!desk_.IsFingerPlacing());
    }
    for (const Tile& tile : tiles_) {
        const bool isAimed = target_.Purpose() == tile.Kind->Ability;
        tile.Surface->SetColor(isAimed ? Mix(Palette::Raised, desk_.Look.Accent, 0.4f) : Palette::Raised);
    }
}

void Superweapons::Use(const Tile& tile) {
    if (tile.Refusal != SafeRefusal::None) {
        desk_.Audio.PlayCue("UiDenied");
        note_.Tell(RefusalText(tile.Refusal), desk_.Now());
        return;
    }
    const Weapon& weapon = *tile.Kind;
    const auto launch = [this, &weapon](const WorldPosition& place) {
        const bool isStrike = weapon.Order == CommandKind::IonStrike;
        desk_.Match.Submit(weapon.Order, Payload::At{place, isStrike ? std::string(weapon.Ability) : ""});
    };
    target_.Arm(std::string(weapon.Ability), weapon.Radius, launch, weapon.Confirm);
}

}  // namespace Ordovan::UI
