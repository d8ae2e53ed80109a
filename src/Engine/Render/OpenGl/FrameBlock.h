#pragma once

#include "Engine/Math.h"

namespace Ordovan::Engine {

/// What all shaders of one frame share, laid out as `Frame` in FrameBlockText.
struct FrameBlock {
    Matrix4 ToClip;
    Matrix4 ToShadowMap;
    Matrix4 ToCookie;
    /// Position and time.
    Vector4 Eye;
    /// Where it comes from, and the share that its shadow takes.
    Vector4 ToSun;
    /// Colour, and the width of a shadow texel in units.
    Vector4 Sun;
    Vector4 Sky;
    /// And how much more there is for whatever has the colour of a team.
    Vector4 Equator;
    /// And how far the land below the eye has risen.
    Vector4 Ground;
    /// Colour, and 1 while there is any.
    Vector4 Fog;
    /// Start, 1 / length, the texels of the shadow map, and how thick the mist on the ground is.
    Vector4 FogRange;
    /// Corner in x and z, 1 / cell, and how many lamps to look for in each.
    Vector4 Lamps;
    /// Corner of the pools of light in x and z, and 1 / their size; 0 when there are none.
    Vector4 Pools;
    /// Brightness, contrast, saturation, vignette.
    Vector4 Grading;
    /// Colour, and how much bloom is added.
    Vector4 Filter;
    /// 1 / size of what the shroud covers, 1 while there is one, and how pale it is.
    Vector4 Shroud;
    /// 1 / size of the land that swells, the span from its lowest to its highest ground, and 1 / its texels.
    Vector4 Swell;
};

inline constexpr const char* FrameBlockText = R"(
layout(std140) uniform Frame {
    mat4 toClip;
    mat4 toShadowMap;
    mat4 toCookie;
    vec4 eye;
    vec4 toSun;
    vec4 sun;
    vec4 sky;
    vec4 equator;
    vec4 ground;
    vec4 fog;
    vec4 fogRange;
    vec4 lamps;
    vec4 pools;
    vec4 grading;
    vec4 colorFilter;
    vec4 shroudScale;
    vec4 swellScale;
};

// Without a sine, which costs more than all else here when there is no graphics card.
float random(vec2 cell) {
    vec2 part = fract(cell * vec2(0.1031, 0.1137));
    part += dot(part, part.yx + 33.33);
    return fract((part.x + part.y) * part.x);
}

float noise(vec2 at) {
    vec2 cell = floor(at);
    vec2 part = at - cell;
    part *= part * (3.0 - 2.0 * part);
    return mix(mix(random(cell), random(cell + vec2(1, 0)), part.x),
               mix(random(cell + vec2(0, 1)), random(cell + vec2(1, 1)), part.x), part.y);
}

// What lies over land that nobody has seen: one calm tone, which gives nothing away.
const vec3 Unknown = vec3(0.010, 0.013, 0.019);

// From light to what a screen shows.
vec3 encode(vec3 light) {
#ifdef DIRECT
    // Done for each thing that is drawn, not once a picture: one root is near enough.
    return max(1.2345 * sqrt(light) - 0.2173 * light - 0.0231, 0.0);
#else
    vec3 root = sqrt(light);
    vec3 fourth = sqrt(root);
    return max(0.585122381 * root + 0.783140355 * fourth - 0.368262736 * sqrt(fourth), 0.0);
#endif
}

// The finished colour: exposure, a soft shoulder for what is too bright, contrast and saturation.
vec3 develop(vec3 light) {
    light *= colorFilter.rgb * grading.x;
    // Half as one colour, which keeps its hue, and half channel by channel, which runs from red to yellow to white.
    const float shoulder = 0.7;
    const float span = 1.0 - shoulder;
    float peak = max(max(light.r, light.g), max(light.b, 0.001));
    vec4 over = max(vec4(light, peak) - shoulder, 0.0);
    vec4 pressed = min(vec4(light, peak), shoulder) + over * span / (over + span);
    light = mix(light * (pressed.a / peak), pressed.rgb, 0.5);
    vec3 color = encode(light);
    // A gentle S around the middle.
    color = mix(color, color * color * (3.0 - 2.0 * color), grading.y - 1.0);
    // Shadows lean toward blue, what is bright toward the sun.
    float bright = dot(color, vec3(0.299, 0.587, 0.114));
    color += mix(vec3(-0.034, -0.006, 0.050), vec3(0.026, 0.010, -0.020), bright) * min(bright * 4.0, 1.0);
    color = mix(vec3(dot(color, vec3(0.299, 0.587, 0.114))), color, grading.z);
    return clamp(color, 0.0, 1.0);
}
)";

}  // namespace Ordovan::Engine
