#include "UI/Screens/SettingsWindow.h"

#include "Base/Text.h"
#include "Engine/System/Host.h"
#include "Engine/System/OpenLink.h"
#include "Engine/System/ScreenSizes.h"

namespace Ordovan::UI {

using namespace Engine;

namespace {

constexpr float CaptionWidth = 150;

std::string Percent(float share) {
    return ToText(static_cast<int>(std::lround(100 * share))) + "%";
}

constexpr std::pair<AudioGroup, std::string_view> Volumes[] = {
    {AudioGroup::Master, "settings_master"},    {AudioGroup::Music, "settings_music"},
    {AudioGroup::Voice, "settings_voice"},      {AudioGroup::Sfx, "settings_effects"},
    {AudioGroup::Ambient, "settings_ambience"},
};

}  // namespace

SettingsWindow::SettingsWindow(const Look& look, const SettingsDesk& desk)
    : look_(look), desk_(desk), window_(look, "settings_title", 540), credits_(look, "settings_credits", 460) {
    window_.ClosingKey = Key::O;
    AddPicture();
    look_.AddSwitch(window_.Body(), "settings_shake", Presentation::CameraShake::IsAllowed(desk_.Stored),
                    [this](bool on) { Presentation::CameraShake::Allow(desk_.Stored, on); });
    AddInterface();
    look_.AddDivider(window_.Body());
    AddVolumes();
    AddMusic();
    look_.AddDivider(window_.Body());
    AddReports();
    if (desk_.Website.Exists()) {
        AddPages();
    }
    look_.AddButton(window_.Body(), "settings_credits", [this] { credits_.Open(); });
    for (const std::string_view key : {"credits_game", "credits_voices", "credits_font"}) {
        look_.AddPhrase(credits_.Body(), Type::Body, key);
    }
    if (const std::string notices = Host::Notices(); !notices.empty()) {
        look_.AddButton(credits_.Body(), "credits_notices", [notices] { OpenLink(notices); });
    }
}

Element& SettingsWindow::AddLine(std::string_view key) {
    Element& line = window_.Body().Add("Line");
    lines_.push_back({line, look_.AddPhrase(line, Type::Body, key)});
    Element& controls = look_.AddRow(line);
    controls.SetSizeHint({.FlexibleWidth = 1});
    return controls;
}

void SettingsWindow::Arrange() {
    if (isNarrow_ == window_.IsNarrow()) {
        return;
    }
    isNarrow_ = window_.IsNarrow();
    for (const Line& line : lines_) {
        line.Whole.SetLayout(*isNarrow_
                                 ? StackLayout{.Spacing = 10, .ExpandWidth = true}
                                 : StackLayout{.Direction = Axis::Horizontal, .Spacing = 8, .Align = Anchor::Left});
        line.Caption.SetSizeHint(*isNarrow_ ? SizeHint{}
                                            : SizeHint{.MinWidth = CaptionWidth, .PreferredWidth = CaptionWidth});
    }
    window_.Fit();
}

void SettingsWindow::AddPicture() {
    auto& quality = ChoiceRow::AddTo(
        AddLine("settings_graphics"), look_, {"settings_auto", "settings_low", "settings_medium", "settings_high"},
        [this](int tier) { desk_.Quality.SetTier(static_cast<Presentation::GraphicsQuality>(tier), true); });
    quality.SetSizeHint({.FlexibleWidth = 1});
    quality.SetChosen(static_cast<int>(desk_.Quality.Requested()));
    if (desk_.Window && desk_.Window->CanFullscreen()) {
        AddDisplay(*desk_.Window);
    }
}

void SettingsWindow::AddDisplay(Engine::Window& display) {
    auto& mode = ChoiceRow::AddTo(AddLine("settings_display"), look_, {"settings_window", "settings_fullscreen"},
                                  [&](int choice) {
                                      display.SetFullscreen(choice == 1);
                                      desk_.Changed();
                                  });
    mode.SetSizeHint({.FlexibleWidth = 1});
    mode_ = &mode;
    if (!desk_.ChoosesSize) {
        return;
    }
    size_ =
        AddSteps(AddLine("settings_resolution"), {Glyph::Left, "settings_smaller"}, {Glyph::Right, "settings_larger"},
                 [&](int steps) {
                     const ScreenSizes sizes(display.Resolutions(), {display.Width(), display.Height()});
                     display.SetResolution(sizes.Next(steps));
                     desk_.Changed();
                 })
            .Value;
}

void SettingsWindow::Open() {
    ShowValues();
    Arrange();
    window_.Open();
}

void SettingsWindow::Update() {
    if (IsOpen()) {
        Arrange();
        ShowValues();
    }
}

void SettingsWindow::ChangeScale(int steps) {
    window_.Resize(*(steps < 0 ? scale_.Down : scale_.Up), [&] {
        desk_.Scale.StepBy(steps);
        Arrange();
        ShowValues();
    });
    desk_.Changed();
}

void SettingsWindow::ShowValues() {
    window_.SetTitle(desk_.IsPausing() ? "settings_paused" : "settings_title");
    if (mode_) {
        mode_->SetChosen(desk_.Window->IsFullscreen());
    }
    if (size_) {
        size_->SetText(ToText(desk_.Window->Width()) + " × " + ToText(desk_.Window->Height()));
    }
    scale_.Value->SetText(Percent(desk_.Scale.Fitting()));
    scale_.Down->SetInteractable(desk_.Scale.CanStepBy(-1));
    scale_.Up->SetInteractable(desk_.Scale.CanStepBy(1));
    if (edges_.Value) {
        const int percent = desk_.Edges.Percent();
        edges_.Value->SetText(ToText(percent) + "%");
        edges_.Down->SetInteractable(percent > 0);
        edges_.Up->SetInteractable(percent < ScreenEdges::MostPercent);
    }
    for (const auto& [group, label] : levels_) {
        const std::string level = Percent(desk_.Audio.Volumes.Level(group));
        const bool isMuted = desk_.Audio.Volumes.IsMuted(group);
        label->SetText(isMuted ? Text("settings_muted", {level}) : level);
        label->SetColor(isMuted ? Palette::Bad : Palette::Bright);
    }
    const Presentation::MusicPlayer& music = desk_.Audio.Music;
    piece_->SetText(music.IsStopped() ? "—" : music.Current().Title);
    playing_->SetGlyph(music.IsStopped() ? Glyph::Play : Glyph::Stop);
    musicCredits_->SetText(Text("credits_music", {titles_}) + "\n" + Text("credits_musicians"));
}

SettingsWindow::Steps SettingsWindow::AddSteps(Element& row, std::pair<Glyph, std::string_view> down,
                                               std::pair<Glyph, std::string_view> up,
                                               const std::function<void(int)>& step) {
    PushButton& less = look_.AddButton(row, down.first, down.second, [step] { step(-1); });
    Label& value = look_.AddLabel(row, Type::SmallFigure);
    value.SetAlign(Anchor::Center);
    value.SetSizeHint({.MinWidth = 100});
    return {&less, &value, &look_.AddButton(row, up.first, up.second, [step] { step(1); })};
}

void SettingsWindow::AddInterface() {
    scale_ = AddSteps(AddLine("settings_interface"), {Glyph::Minus, "settings_smaller"},
                      {Glyph::Plus, "settings_larger"}, [this](int steps) { ChangeScale(steps); });
    if (look_.Touch) {
        edges_ = AddSteps(AddLine("settings_edges"), {Glyph::Minus, "settings_smaller"},
                          {Glyph::Plus, "settings_larger"}, [this](int steps) {
                              desk_.Edges.StepBy(steps);
                              desk_.Changed();
                          });
    }

    auto& language =
        ChoiceRow::AddTo(AddLine("settings_language"), look_, {"language_en", "language_ro"}, [this](int choice) {
            SetLanguage(static_cast<UiLocale>(choice));
            desk_.Changed();
        });
    language.SetSizeHint({.FlexibleWidth = 1});
    language.SetChosen(static_cast<int>(CurrentLanguage()));
}

void SettingsWindow::AddReports() {
    look_.AddSwitch(window_.Body(), "settings_reports", desk_.Stored.GetInt(ReportsKey, 0) == 1, [this](bool on) {
        desk_.Stored.SetInt(ReportsKey, on);
        desk_.Changed();
    });
}

void SettingsWindow::AddPages() {
    constexpr std::pair<Website::Page, std::string_view> Pages[] = {{Website::Page::Help, "settings_help"},
                                                                    {Website::Page::Feedback, "settings_feedback"},
                                                                    {Website::Page::BugReport, "settings_bug"}};
    Element& row = look_.AddRow(window_.Body());
    for (const auto& [page, key] : Pages) {
        look_.AddButton(row, key, [this, page = page] { desk_.Website.Open(page); }).Share();
    }
}

void SettingsWindow::AddVolumes() {
    for (const auto& [group, key] : Volumes) {
        Element& row = AddLine(key);
        look_
            .AddSlider(row,
                       [this, group = group](float value) {
                           desk_.Audio.Volumes.SetLevel(group, value);
                           desk_.Changed();
                       })
            .SetValue(desk_.Audio.Volumes.Level(group));
        Label& level = look_.AddLabel(row, Type::SmallFigure);
        level.SetSizeHint({.MinWidth = 96});
        level.SetAlign(Anchor::Right);
        levels_.emplace_back(group, &level);
        if (group == AudioGroup::Master) {
            // The figures stand below each other.
            row.Add("No mute").SetSizeHint({.MinWidth = look_.ControlHeight, .MinHeight = look_.ControlHeight});
        } else {
            AddMute(row, group);
        }
    }
}

void SettingsWindow::AddMute(Element& row, AudioGroup group) {
    Presentation::GroupVolumes& volumes = desk_.Audio.Volumes;
    auto button = std::make_shared<PushButton*>();
    const auto show = [&volumes, group, button] {
        const bool isMuted = volumes.IsMuted(group);
        (*button)->SetGlyph(isMuted ? Glyph::Muted : Glyph::Sound);
        (*button)->SetHint(isMuted ? "settings_unmute" : "settings_mute");
    };
    *button = &look_.AddButton(row, Glyph::Sound, "settings_mute", [this, &volumes, group, show] {
        volumes.SetMuted(group, !volumes.IsMuted(group));
        show();
        desk_.Changed();
    });
    show();
}

void SettingsWindow::AddMusic() {
    Element& row = AddLine("settings_piece");
    Presentation::MusicPlayer& music = desk_.Audio.Music;
    piece_ = &look_.AddLabel(row, Type::Body);
    piece_->SetSizeHint({.FlexibleWidth = 1});
    look_.AddButton(row, Glyph::Previous, "settings_previous", [&music] { music.Previous(); });
    playing_ =
        &look_.AddButton(row, Glyph::Stop, "settings_playing", [&music] { music.SetStopped(!music.IsStopped()); });
    look_.AddButton(row, Glyph::Next, "settings_next", [&music] { music.Next(); });
    for (const AudioCueDefinition& cue : AudioDefinitions::All()) {
        if (cue.Section == AudioCueSection::Music) {
            titles_ += (titles_.empty() ? "\"" : ", \"") + std::string(cue.Title) + '"';
        }
    }
    musicCredits_ = &look_.AddLabel(window_.Body(), Type::Caption);
}

}  // namespace Ordovan::UI
