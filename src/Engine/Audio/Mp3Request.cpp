#include "Engine/Audio/Mp3Request.h"

#include <array>
#include <memory>
#include <mpg123.h>
#include <stop_token>

#include "Base/Errors.h"

namespace Ordovan::Engine {

namespace {

struct DeleteDecoder {
    void operator()(mpg123_handle* decoder) const { mpg123_delete(decoder); }
};

AudioSamples Decode(const std::filesystem::path& file, const std::stop_token& stop) {
    const std::unique_ptr<mpg123_handle, DeleteDecoder> decoder(mpg123_new(nullptr, nullptr));
    const auto fail = [&] { throw IoError("Can't decode " + file.string() + ": " + mpg123_strerror(decoder.get())); };
    AudioSamples samples;
    long rate = 0;
    int encoding = 0;
    mpg123_param(decoder.get(), MPG123_ADD_FLAGS, MPG123_QUIET, 0);
    if (mpg123_open(decoder.get(), file.c_str()) != MPG123_OK ||
        mpg123_getformat(decoder.get(), &rate, &samples.Channels, &encoding) != MPG123_OK) {
        fail();
    }
    // From here on it must not change.
    mpg123_format_none(decoder.get());
    mpg123_format(decoder.get(), rate, samples.Channels, MPG123_ENC_SIGNED_16);
    samples.Rate = static_cast<int>(rate);

    std::array<std::int16_t, 32'768> block;
    int state = MPG123_OK;
    while (state == MPG123_OK && !stop.stop_requested()) {
        std::size_t bytes = 0;
        state = mpg123_read(decoder.get(), reinterpret_cast<unsigned char*>(block.data()), sizeof(block), &bytes);
        samples.Values.insert(samples.Values.end(), block.begin(), block.begin() + bytes / sizeof(block[0]));
    }
    if (state != MPG123_OK && state != MPG123_DONE) {
        fail();
    }
    return samples;
}

}  // namespace

Mp3Request::Mp3Request(std::filesystem::path file) {
    std::packaged_task<AudioSamples(std::stop_token)> work(
        [file = std::move(file)](const std::stop_token& stop) { return Decode(file, stop); });
    result_ = work.get_future();
    worker_ = std::jthread(std::move(work));
}

bool Mp3Request::IsFinished() const {
    return result_.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
}

}  // namespace Ordovan::Engine
