#pragma once

#include <cstdint>
#include <functional>
#include <map>

#include "Content/Model.h"

namespace Ordovan::Presentation {

/// One model for each entry of a list that comes anew with every picture. Models stay while their entry does.
///
///     models.Begin();
///     for (const auto& crate : *view.Crates) models.Next(crate.Id, model).SetLocalPosition(...);
///     models.Finish();
class StandIns {
public:
    explicit StandIns(Engine::Node& parent) : parent_(parent) {}

    void Begin() { ++round_; }
    /// The entry's model, placed when it is first asked for.
    Engine::Node& Next(std::int64_t id, const Content::Model& model);
    /// Takes away what was not asked for since Begin, or leaves that to `dismiss`.
    void Finish(const std::function<void(Engine::Node&)>& dismiss = &Engine::Node::Destroy);

    /// Null when the entry has none.
    Engine::Node* Find(std::int64_t id) const;
    int Count() const { return static_cast<int>(placed_.size()); }

private:
    struct Placed {
        Engine::Node* Root = nullptr;
        std::int64_t Round = 0;
    };

    Engine::Node& parent_;
    std::int64_t round_ = 0;
    std::map<std::int64_t, Placed> placed_;
};

}  // namespace Ordovan::Presentation
