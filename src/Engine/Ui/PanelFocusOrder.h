#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "Engine/Ui/Controls/Selectable.h"

namespace Ordovan::Engine {

/// Panels in the order in which a player goes through them without a mouse, around and around. Those that have nothing
/// to offer at the moment are passed over.
///
///     order.Register("Queue", 1, [&] { return queue.HasRows(); }, [&] { ui.WalkTo(queue.FirstRow()); });
///     canvas.OnKey = [&](Key key) { return key == Key::PageDown && order.Next(); };
class PanelFocusOrder {
public:
    /// In place of the panel that had this id. Those of the same order go by their ids.
    void Register(std::string id, int order, std::function<bool()> isAvailable, std::function<void()> focus);
    void Unregister(std::string_view id);
    void Clear();

    /// The panel that was reached last; empty for none.
    const std::string& Current() const { return current_; }

    /// False when there is no panel to go to.
    bool Next() { return Step(1); }
    bool Previous() { return Step(-1); }

    /// Lets a column be walked up and down as a ring.
    static void ChainVertical(const std::vector<Selectable*>& items);

private:
    struct Entry {
        std::string Id;
        int Order = 0;
        std::function<bool()> IsAvailable;
        std::function<void()> Focus;
    };

    bool Step(int direction);

    std::vector<Entry> entries_;
    std::string current_;
};

}  // namespace Ordovan::Engine
