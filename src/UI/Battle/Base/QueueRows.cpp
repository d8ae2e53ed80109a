#include "UI/Battle/Base/QueueRows.h"

#include <algorithm>

#include "Engine/Ui/Text/LabelFit.h"

namespace Ordovan::UI {

using namespace Match;
using namespace Engine;

void QueueRows::Show(std::vector<UnitInWorks> works, float width) {
    const bool isOther = !std::ranges::equal(works, shown_, [](const UnitInWorks& a, const UnitInWorks& b) {
        return a.Building == b.Building && a.Item.UnitType == b.Item.UnitType;
    });
    shown_ = std::move(works);
    if (isOther) {
        column_.DestroyChildren();
        bars_.clear();
        for (std::size_t place = 0; place < shown_.size(); ++place) {
            Add(place, width);
        }
    }
    for (std::size_t place = 0; place < bars_.size(); ++place) {
        const ProductionItemSnapshot& item = shown_[place].Item;
        bars_[place]->SetShare(static_cast<float>(item.ProgressFraction));
        bars_[place]->SetTone(item.BlockedByCapacity ? Palette::Warning : desk_.Look.Accent);
    }
}

void QueueRows::Add(std::size_t place, float width) {
    const Look& look = desk_.Look;
    const float height = RowHeight(look);
    auto& row = column_.Add<Image>("Row", {}, Palette::Raised);
    row.SetShape({.Radius = 4, .Line = Palette::Line});
    row.SetSizeHint({.PreferredHeight = height});
    constexpr float Before = 6;
    constexpr float Between = 4;
    row.SetLayout(StackLayout{
        .Direction = Axis::Horizontal, .Spacing = Between, .Padding = {Before, 0, 0, 0}, .Align = Anchor::Left});
    Element& facts = look.AddColumn(row);
    facts.SetLayout(StackLayout{.Spacing = 3, .ExpandWidth = true});
    facts.SetSizeHint({.PreferredWidth = 0, .FlexibleWidth = 1});
    Label& name = look.AddLabel(facts, Type::Caption);
    name.SetText(LabelFit::FitToWidth(NameOf(look.Side, shown_[place].Item.UnitType), width - Before - Between - height,
                                      [&](const std::string& text) { return name.Measure(text).x; }));
    name.SetColor(Palette::Bright);
    bars_.push_back(&look.AddMeter(facts));
    PushButton& cancel = look.AddButton(row, Glyph::Cancel, "queueCancel", [this, place] { TakeBack(place); });
    cancel.SetKind(ButtonKind::Quiet);
    cancel.SetSizeHint({.MinWidth = height, .MinHeight = height});
}

void QueueRows::TakeBack(std::size_t place) const {
    desk_.Match.Submit(CommandKind::CancelProduction, Payload::Cancellation{shown_[place].Building, shown_[place].Place,
                                                                            shown_[place].Item.UnitType.ToString()});
}

void QueueRows::TakeBackLast(Name unit) const {
    for (std::size_t place = shown_.size(); place > 0; --place) {
        if (shown_[place - 1].Item.UnitType == unit) {
            TakeBack(place - 1);
            return;
        }
    }
}

}  // namespace Ordovan::UI
