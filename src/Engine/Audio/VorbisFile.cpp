#include "Engine/Audio/VorbisFile.h"

#include <algorithm>

#define STB_VORBIS_HEADER_ONLY
#include <stb_vorbis.h>

#include "Base/Errors.h"

namespace Ordovan::Engine {

void VorbisFile::Close::operator()(stb_vorbis* decoder) const {
    stb_vorbis_close(decoder);
}

VorbisFile::VorbisFile(const std::filesystem::path& path) {
    int error = 0;
    decoder_.reset(stb_vorbis_open_filename(path.c_str(), &error, nullptr));
    if (!decoder_) {
        throw IoError("Can't read " + path.string() + " as sound: error " + std::to_string(error));
    }
    const stb_vorbis_info info = stb_vorbis_get_info(decoder_.get());
    rate_ = static_cast<int>(info.sample_rate);
    channels_ = info.channels;
}

void VorbisFile::Seek(double seconds) {
    const unsigned length = stb_vorbis_stream_length_in_samples(decoder_.get());
    const auto sample = static_cast<unsigned>(std::clamp(seconds * rate_, 0.0, static_cast<double>(length)));
    stb_vorbis_seek(decoder_.get(), sample);
}

AudioSamples VorbisFile::Read(double seconds) {
    AudioSamples samples{.Rate = rate_, .Channels = channels_, .Values = {}};
    samples.Values.resize(static_cast<std::size_t>(seconds * rate_) * static_cast<std::size_t>(channels_));
    const int frames = stb_vorbis_get_samples_short_interleaved(decoder_.get(), channels_, samples.Values.data(),
                                                                static_cast<int>(samples.Values.size()));
    samples.Values.resize(static_cast<std::size_t>(frames * channels_));
    return samples;
}

AudioSamples VorbisFile::ReadAll(const std::filesystem::path& path) {
    VorbisFile file(path);
    return file.Read(stb_vorbis_stream_length_in_seconds(file.decoder_.get()) + 0.01);
}

}  // namespace Ordovan::Engine
