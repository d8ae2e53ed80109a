#pragma once

// How the game runs on its players' machines: a few figures for whoever runs the server, and only from players who have
// switched that on. Nothing waits for it, and what can't be sent is forgotten.
//
//     telemetry.SetAllowed(true);
//     telemetry.Track("match_start", {{"mode", "blitz"}, {"touch", false}});
//     ...once a frame:
//     telemetry.SampleFrame(now, frameSeconds, "blitz", "high");
//     telemetry.Update(now, online.Http());

#include <cstdint>
#include <deque>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

#include "Base/Log.h"
#include "Networking/Sockets/HttpClient.h"

namespace Ordovan::Networking {

class Telemetry {
public:
    using Value = std::variant<bool, std::int64_t, double, std::string>;
    /// Names of up to 24 small letters, digits and "_".
    using Facts = std::vector<std::pair<std::string_view, Value>>;

    Telemetry(std::string version, std::string platform);
    ~Telemetry();
    Telemetry(const Telemetry&) = delete;
    Telemetry& operator=(const Telemetry&) = delete;

    /// Without leave, nothing is noted, and what was noted is forgotten.
    void SetAllowed(bool allowed);
    bool IsAllowed() const { return isAllowed_; }

    void Track(std::string_view event, const Facts& facts);
    /// One frame of a match that isn't paused; every half minute they make one event.
    void SampleFrame(double now, double seconds, std::string_view mode, std::string_view tier);
    void ResetFrames();
    /// Sends what is due to the server that the player is on; null while they are on none.
    void Update(double now, HttpClient* http);
    /// Everything is due with the next update: the game may not have many more.
    void Hurry() { sendAt_ = 0; }
    bool IsSending() const { return call_.IsOpen(); }

private:
    struct Error {
        std::string Text;
        std::string Stack;
        int Count = 0;
        bool IsTold = false;
    };

    /// Hears errors, which may come from any thread. Whoever is just writing to the log holds on to it.
    struct Ear {
        void Hear(LogLevel level, std::string_view line);

        std::mutex Guard;
        std::map<std::string, Error, std::less<>> Errors;
        /// Where the lines go on to.
        Log::Sink Former;
    };

    void TellErrors();
    void FinishFrames(double length, std::string_view mode, std::string_view tier);
    void Take(const HttpAnswer& answer, double now);
    void Send(double now, HttpClient& http);

    std::string version_;
    std::string platform_;
    std::string session_;
    bool isAllowed_ = false;
    std::deque<std::string> events_;
    std::vector<float> frames_;
    double framesSince_ = 0;
    double sendAt_ = 0;
    HttpCall call_;
    std::vector<std::string> sent_;
    bool isRetry_ = false;

    /// Null until it is first allowed to listen.
    std::shared_ptr<Ear> ear_;
};

}  // namespace Ordovan::Networking
