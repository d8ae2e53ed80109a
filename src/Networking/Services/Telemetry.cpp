/*
 * Turns facts, frame times and logged errors into small JSON events and posts them in batches.
 * SampleFrame and TellErrors end in Track, which writes each event as text at once and queues it
 * in events_. Update settles the answer to the last call before it may send again, so that sent_
 * holds no more than the one batch on its way. Lines can reach Ear::Hear from any thread, so Ear
 * has a lock of its own; the rest has none and belongs to a single thread.
 */
#include "Networking/Services/Telemetry.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <numeric>

#include "Base/Ids.h"
#include "Base/Json.h"
#include "Base/Text.h"

namespace Ordovan::Networking {

namespace {

constexpr double SendSeconds = 30;
constexpr double FrameWindow = 30;
constexpr std::size_t MaxEvents = 200;
constexpr std::size_t MaxBatch = 40;
constexpr std::size_t MaxBatchSize = 14'336;
constexpr std::size_t MaxErrors = 20;
constexpr std::size_t MaxFrames = 4'096;
constexpr std::size_t LeastFrames = 10;
constexpr double LargestNumber = 1'000'000'000;
constexpr std::size_t MaxText = 120;
constexpr std::size_t MaxErrorText = 400;
constexpr std::size_t MaxStack = 2'000;

// With 10 steps, 59.96 becomes 599.6, then 600, then 60.0; 1000 steps keep three decimals.
double Round(double value, double steps) {
    return std::nearbyint(value * steps) / steps;
}

/// The same for the same error, in every run of a version.
std::string HashOf(std::string_view text, std::string_view stack) {
    std::uint32_t hash = 2166136261u;
    // Of the stack only the first line counts, so stacks that differ further down give the same
    // hash.
    for (const std::string_view part : {stack.substr(0, stack.find('\n')), text}) {
        for (const char letter : part) {
            hash = (hash ^ static_cast<unsigned char>(letter)) * 16777619u;
        }
    }
    std::array<char, 9> digits{};
    std::snprintf(digits.data(), digits.size(), "%08x", hash);
    return digits.data();
}

/// Cut off between two characters, without control characters; lines and columns stay apart.
std::string Shorten(std::string_view text, std::size_t limit) {
    std::string kept;
    for (std::size_t at = 0; at < text.size();) {
        const auto character = DecodeUtf8(text, at);
        // Measured on what is kept, so dropped control characters use up none of the limit. Bytes
        // that can't be decoded end the text there.
        if (!character || Utf16Length(kept) >= limit) {
            break;
        }
        if (!IsControlCharacter(*character) || *character == U'\n' || *character == U'\t') {
            AppendUtf8(kept, *character);
        }
    }
    return kept;
}

/// Where a player keeps their files tells who they are.
std::string WithoutHome(std::string text) {
    const char* home = std::getenv("HOME");
    const std::string_view folder = home ? home : "";
    // A HOME that is missing, empty or just "/" changes nothing: an empty name would be found
    // everywhere, and "/" would turn each separator into "~". With /home/u, "/home/u/a.cpp"
    // becomes "~/a.cpp".
    for (std::size_t at = 0; folder.size() > 1 && (at = text.find(folder, at)) != std::string::npos; ++at) {
        text.replace(at, folder.size(), "~");
    }
    return text;
}

void Add(JsonWriter& json, std::string_view name, const Telemetry::Value& value) {
    if (const auto* text = std::get_if<std::string>(&value)) {
        json.Add(name, Shorten(*text, name == "stack" ? MaxStack : name == "msg" ? MaxErrorText : MaxText));
    } else if (const auto* number = std::get_if<double>(&value)) {
        // NaN fails this comparison as infinity does, so the event goes without that fact.
        if (std::fabs(*number) <= LargestNumber) {
            json.Add(name, Round(*number, 1000));
        }
    } else if (const auto* whole = std::get_if<std::int64_t>(&value)) {
        json.Add(name, *whole);
    } else {
        json.Add(name, std::get<bool>(value));
    }
}

}  // namespace

Telemetry::Telemetry(std::string version, std::string platform)
    : version_(std::move(version)), platform_(std::move(platform)), session_(FreshUid().ToString()) {}

Telemetry::~Telemetry() {
    if (ear_) {
        Log::Redirect(ear_->Former);
    }
}

void Telemetry::SetAllowed(bool allowed) {
    isAllowed_ = allowed;
    if (allowed && !ear_) {
        ear_ = std::make_shared<Ear>();
        // Lines that come at once wait until it is known where they go on to.
        const std::lock_guard lock(ear_->Guard);
        // The new sink shares the Ear and knows nothing of this object, so a thread still inside
        // Hear may outlast it.
        ear_->Former = Log::Redirect([ear = ear_](LogLevel level, std::string_view line) { ear->Hear(level, line); });
    }
    if (!allowed) {
        events_.clear();
        // A call may still be open; with this empty, its failure puts nothing back into the queue.
        sent_.clear();
        ResetFrames();
        if (ear_) {
            const std::lock_guard lock(ear_->Guard);
            ear_->Errors.clear();
        }
    }
}

void Telemetry::Ear::Hear(LogLevel level, std::string_view line) {
    // Copied under the lock but called without it: the former sink may be slow or log something
    // itself, and one thread can't lock Guard twice.
    const auto former = [this] {
        const std::lock_guard lock(Guard);
        return Former;
    }();
    if (former) {
        former(level, line);
    }
    if (level != LogLevel::Exception) {
        return;
    }
    const std::lock_guard lock(Guard);
    // The key is the whole line with its calls. Once twenty different errors are known, new ones
    // are dropped, while the known ones still count on.
    const auto known = Errors.find(line);
    if (known != Errors.end()) {
        ++known->second.Count;
    } else if (Errors.size() < MaxErrors) {
        // The calls that led to it follow on lines of their own.
        const std::size_t end = std::min(line.find('\n'), line.size());
        // Without a line break, the clamped start gives an empty rest; substr would throw on a
        // start past the end.
        const std::string_view calls = line.substr(std::min(end + 1, line.size()));
        Errors.emplace(line, Error{.Text = WithoutHome(std::string(line.substr(0, end))),
                                   .Stack = WithoutHome(std::string(calls)),
                                   .Count = 1});
    }
}

// Needs ear_, which SetAllowed has made before Update can get here. An error heard three times
// before it is first told makes one full event and one with repeat 2; five more later make only
// repeat 5.
void Telemetry::TellErrors() {
    const std::lock_guard lock(ear_->Guard);
    for (auto& [line, error] : ear_->Errors) {
        const std::string hash = HashOf(error.Text, error.Stack);
        if (!error.IsTold) {
            Track("error", {{"kind", "Exception"}, {"hash", hash}, {"msg", error.Text}, {"stack", error.Stack}});
            error.IsTold = true;
            --error.Count;
        }
        if (error.Count > 0) {
            Track("error", {{"hash", hash}, {"repeat", std::int64_t{error.Count}}});
            error.Count = 0;
        }
    }
}

void Telemetry::Track(std::string_view event, const Facts& facts) {
    if (!isAllowed_) {
        return;
    }
    if (events_.size() >= MaxEvents) {
        events_.pop_front();
    }
    events_.push_back(WriteJson([&](JsonWriter& json) {
        json.Add("e", event);
        for (const auto& [name, value] : facts) {
            Add(json, name, value);
        }
    }));
}

void Telemetry::SampleFrame(double now, double seconds, std::string_view mode, std::string_view tier) {
    constexpr double LongestFrame = 2;
    if (!isAllowed_ || seconds <= 0 || seconds > LongestFrame) {
        return;
    }
    if (frames_.empty()) {
        framesSince_ = now;
    }
    // Above about 136 frames a second (4096 / 30) the list fills up early; later frames don't
    // count, but the window still ends on time.
    if (frames_.size() < MaxFrames) {
        frames_.push_back(static_cast<float>(seconds));
    }
    if (now - framesSince_ >= FrameWindow) {
        FinishFrames(now - framesSince_, mode, tier);
    }
}

void Telemetry::ResetFrames() {
    frames_.clear();
}

void Telemetry::FinishFrames(double length, std::string_view mode, std::string_view tier) {
    // Emptied before the check, so that too few frames are dropped too and the next sample begins
    // a new window.
    std::vector<float> frames = std::exchange(frames_, {});
    if (frames.size() < LeastFrames) {
        return;
    }
    std::ranges::sort(frames);
    const double total = std::accumulate(frames.begin(), frames.end(), 0.0);
    const auto count = static_cast<double>(frames.size());
    // Sorted from fast to slow, so of 100 frames this is index 95, and of ten index 9, the
    // slowest. A time of 0.04 s makes low5 25.
    const double slow = frames[static_cast<std::size_t>(count * 0.95)];
    Track("fps", {{"avg", Round(count / total, 10)},
                  {"low5", Round(1 / slow, 10)},
                  {"maxms", Round(1000.0 * frames.back(), 10)},
                  {"frames", static_cast<std::int64_t>(frames.size())},
                  {"win", Round(length, 10)},
                  {"mode", std::string(mode)},
                  {"tier", std::string(tier)}});
}

void Telemetry::Update(double now, HttpClient* http) {
    if (const auto answer = call_.Take()) {
        Take(*answer, now);
    }
    // What was called off waits for its second chance, however much has come since.
    const bool isFull = events_.size() >= MaxBatch && !isRetry_;
    if (isAllowed_ && http && !call_.IsOpen() && (now >= sendAt_ || isFull)) {
        TellErrors();
        Send(now, *http);
    }
}

void Telemetry::Take(const HttpAnswer& answer, double now) {
    const bool isSent = answer.Failure == HttpFailure::None && answer.Status / 100 == 2;
    // The first failure puts the batch back in front, in its old order; a second one in a row
    // drops it, so that a batch the server keeps refusing can't block the queue.
    if (!isSent && !isRetry_) {
        events_.insert(events_.begin(), sent_.begin(), sent_.end());
        sendAt_ = now + SendSeconds;
        isRetry_ = true;
    } else {
        isRetry_ = false;
    }
    sent_.clear();
}

void Telemetry::Send(double now, HttpClient& http) {
    sendAt_ = now + SendSeconds;
    std::size_t size = 0;
    // The first event goes in whatever its size, or one too big would stay in front for good. The
    // 1 added to the size is for its comma.
    while (!events_.empty() && sent_.size() < MaxBatch &&
           (sent_.empty() || size + events_.front().size() < MaxBatchSize)) {
        size += events_.front().size() + 1;
        sent_.push_back(std::move(events_.front()));
        events_.pop_front();
    }
    if (sent_.empty()) {
        return;
    }
    std::string body =
        WriteJson([&](JsonWriter& json) { json.Add("s", session_).Add("v", version_).Add("p", platform_); });
    // The closing brace comes off so that the events, JSON already, can follow as they stand. The
    // last comma then becomes "]"; without events that would overwrite the "[", hence the return
    // above.
    body.pop_back();
    body += ",\"events\":[";
    for (const std::string& event : sent_) {
        body += event + ',';
    }
    body.back() = ']';
    body += '}';
    call_ = http.Send({.Path = "/v1/telemetry", .IsPost = true, .Body = SecretText(body)});
}

}  // namespace Ordovan::Networking
