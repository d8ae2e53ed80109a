/*
 * Measures what a user interface costs in four cases: nothing changes, one text changes, the scale
 * changes, and a point is tested against the elements. Each benchmark builds its own panel, which
 * is updated and drawn once before the timing starts, so that its first drawing isn't counted. The
 * results are handed to DoNotOptimize so that the compiler can't drop the work.
 */
#include <benchmark/benchmark.h>

#include "Engine/Ui/Controls/Button.h"
#include "Engine/Ui/Label.h"
#include "Engine/Ui/UserInterface.h"

namespace Ordovan::Engine {
namespace {

/// A panel of 100 rows with a button, its caption and a value each: 300 elements and a few more around them.
class Panel {
public:
    Panel() {
        Frame();
        Element& list = canvas_.Add("List", Placement::Fill());
        list.SetLayout(StackLayout{.Spacing = 2, .ExpandWidth = true});
        for (int i = 0; i < 100; ++i) {
            auto& row = list.Add<Button>("Row", {}, Color::Hex(0x262C22));
            row.SetSizeHint({.PreferredHeight = 24});
            row.Add<Label>("Caption", Placement::Fill(4), "Artillery " + std::to_string(i), TextStyle{.Size = 12});
            values_.push_back(&row.Add<Label>("Value", Placement::Fill(4), "1,250", TextStyle{.Size = 12}));
        }
        ui_.Draw();
    }

    void Frame() { ui_.Update(input_, {1920, 1080}, 0.016f); }
    Label& Value() { return *values_.front(); }
    Canvas& Root() { return canvas_; }
    UserInterface& Ui() { return ui_; }

private:
    UserInterface ui_;
    InputDevices input_;
    // Comes out of ui_, which therefore has to be declared first.
    Canvas& canvas_ = ui_.AddCanvas("Panel", 0);
    std::vector<Label*> values_;
};

void UnchangedPanel(benchmark::State& state) {
    Panel panel;
    for (auto _ : state) {
        panel.Frame();
        benchmark::DoNotOptimize(panel.Ui().Draw().Revision);
    }
}
BENCHMARK(UnchangedPanel);

void OneTextChanges(benchmark::State& state) {
    Panel panel;
    int value = 0;
    for (auto _ : state) {
        panel.Frame();
        // Counts 1, 2, 3 up to 9999 and then 0, so the text differs from the last one in each
        // iteration.
        panel.Value().SetText(std::to_string(++value % 10000));
        benchmark::DoNotOptimize(panel.Ui().Draw().Revision);
    }
}
BENCHMARK(OneTextChanges);

void EverythingIsLaidOutAnew(benchmark::State& state) {
    Panel panel;
    float scale = 1;
    for (auto _ : state) {
        // Goes 1.25, 1, 1.25 and so on, so that no iteration sets the scale that is already there.
        scale = scale == 1 ? 1.25f : 1;
        panel.Ui().SetScale(scale);
        benchmark::DoNotOptimize(panel.Ui().Draw().Revision);
    }
}
BENCHMARK(EverythingIsLaidOutAnew);

void AskingWhatIsBelowThePointer(benchmark::State& state) {
    Panel panel;
    for (auto _ : state) {
        benchmark::DoNotOptimize(panel.Ui().IsOverInterface({500, 500}));
    }
}
BENCHMARK(AskingWhatIsBelowThePointer);

}  // namespace
}  // namespace Ordovan::Engine
