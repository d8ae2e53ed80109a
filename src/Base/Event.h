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

    Event() = default;
    Event(const Event&) = delete;
    Event& operator=(const Event&) = delete;

    Subscription Subscribe(Handler handler) {
        auto listener = std::make_shared<Listener>(Listener{std::move(handler)});
        listeners_->push_back(listener);
        return Subscription([list = std::weak_ptr(listeners_), weak = std::weak_ptr(listener)] {
            const auto gone = weak.lock();
            if (!gone) {
                return;
            }
            gone->Listening = false;  // also for a raise that outlives the event
            if (const auto listeners = list.lock()) {
                std::erase(*listeners, gone);
            }
        });
    }

    void Raise(Arguments... arguments) const {
        // The copy also keeps each handler alive while it runs.
        const Listeners copy = *listeners_;
        for (const auto& listener : copy) {
            if (listener->Listening) {
                listener->Call(arguments...);
            }
        }
    }

private:
    struct Listener {
        Handler Call;
        bool Listening = true;
    };
    using Listeners = std::vector<std::shared_ptr<Listener>>;

    std::shared_ptr<Listeners> listeners_ = std::make_shared<Listeners>();
};

}  // namespace Ordovan
