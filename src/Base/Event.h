#pragma once

// Events and the subscriptions that end them.
//
//     Event<int> Scored;
//     Subscription listening = Scored.Subscribe([](int points) { ... });
//     Scored.Raise(3);
//
// The handler is called until `listening` is gone. Whoever listens may subscribe, unsubscribe or even destroy the
// event while it is raised; a listener removed meanwhile is not called any more.

#include <functional>
#include <memory>
#include <utility>
#include <vector>

namespace Ordovan {

/// Ends what it stands for when it goes. Movable; an empty one does nothing.
class [[nodiscard]] Subscription {
public:
    Subscription() = default;
    explicit Subscription(std::function<void()> end) : end_(std::move(end)) {}
    Subscription(Subscription&& other) noexcept : end_(std::exchange(other.end_, nullptr)) {}
    Subscription& operator=(Subscription&& other) noexcept {
        if (this != &other) {
            End();
            end_ = std::exchange(other.end_, nullptr);
        }
        return *this;
    }
    ~Subscription() { End(); }

    void End() {
        if (const auto end = std::exchange(end_, nullptr)) {
            end();
        }
    }

private:
    std::function<void()> end_;
};

template <typename... Arguments>
class Event {
public:
    using Handler = std::function<void(Arguments...)>;

    Subscription Subscribe(Handler handler) {
        auto listener = std::make_shared<Handler>(std::move(handler));
        listeners_->push_back(listener);
        return Subscription([list = std::weak_ptr(listeners_), gone = std::weak_ptr(listener)] {
            const auto listeners = list.lock();
            const auto target = gone.lock();
            if (listeners && target) {
                std::erase(*listeners, target);
                *target = nullptr;
            }
        });
    }

    void Raise(Arguments... arguments) const {
        const auto copy = *listeners_;
        for (const auto& listener : copy) {
            if (const Handler handler = *listener) {
                handler(arguments...);
            }
        }
    }

private:
    std::shared_ptr<std::vector<std::shared_ptr<Handler>>> listeners_ =
        std::make_shared<std::vector<std::shared_ptr<Handler>>>();
};

}  // namespace Ordovan
