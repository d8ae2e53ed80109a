#pragma once

// What the game uses of OpenAL Soft's extensions. A browser has no device without speakers, and never loses its own.

#include <AL/al.h>
#include <AL/alc.h>

#define AL_SOURCE_RADIUS 0x1031
#define ALC_CONNECTED 0x313
#define ALC_HRTF_SOFT 0x1992
#define ALC_FORMAT_CHANNELS_SOFT 0x1990
#define ALC_FORMAT_TYPE_SOFT 0x1991
#define ALC_STEREO_SOFT 0x1501
#define ALC_FLOAT_SOFT 0x1406

inline ALCdevice* alcLoopbackOpenDeviceSOFT(const ALCchar*) {
    return nullptr;
}
inline void alcRenderSamplesSOFT(ALCdevice*, ALCvoid*, ALCsizei) {}
