#pragma once

// What the world's shader knows of ground: which soil lies where, and its grain.

namespace Ordovan::Engine {

inline constexpr const char* GroundText = R"(
#ifdef GROUND
uniform sampler2D soil0;
uniform sampler2D soil1;
uniform sampler2D soil2;
uniform vec3 deep0;
uniform vec3 bright0;
uniform vec3 deep1;
uniform vec3 bright1;
uniform vec3 deep2;
uniform vec3 bright2;
uniform vec3 darkTone;
uniform vec3 lightTone;
uniform vec3 burnt;

// Tiles a unit.
const float Tiling = 1.0 / 9.0;

// One soil lies over another where its share is above this, which depends on the grain of both: earth shows first
// between the blades. `blur` is how little of the grain can be seen.
float over(float share, float under, float above, float blur) {
    float edge = clamp(0.5 + (under - above) * 0.9, 0.0, 1.0);
    return smoothstep(edge - blur, edge + blur, share * (1.0 + 2.0 * blur) - blur);
}

// `cover` is the base map there, `slope` that of the relief. Leans the normal with it and with the grain.
vec3 groundAt(vec4 cover, vec2 slope, vec2 at, inout vec3 normal) {
    float tone = cover.a * 2.0 - 1.0;
    vec3 toned = tone > 0.0 ? mix(vec3(1.0), lightTone, tone) : mix(vec3(1.0), darkTone, -tone);
    // Nothing grows on what is steep.
    float steep = smoothstep(0.86, 0.72, normal.y * inversesqrt(dot(normal, normal)));
    float rock = max(cover.g, steep);
    vec2 dx = dFdx(at) * Tiling;
    vec2 dy = dFdy(at) * Tiling;
    // Units that a pixel covers.
    float width = sqrt(max(dot(dx, dx), dot(dy, dy))) / Tiling;
    float blur = clamp(0.1 + width, 0.1, 0.5);
    vec4 grain = texture(soil0, at * Tiling);
    // The same tile turned and three times as large, so that neither is seen to repeat.
    vec4 coarse = texture(soil0, vec2(at.x * 0.8 - at.y * 0.6, at.x * 0.6 + at.y * 0.8) * (Tiling * 0.31));
    coarse.xy = vec2(coarse.x * 0.8 + coarse.y * 0.6, coarse.y * 0.8 - coarse.x * 0.6) - vec2(0.2, -0.4);
    grain = mix(grain, coarse, 0.42);
    vec3 color = mix(deep0, bright0, grain.a) * toned;
    if (cover.r > 0.004) {
        vec4 next = textureGrad(soil1, at * Tiling, dx, dy);
        float share = over(cover.r, grain.b, next.b, blur);
        color = mix(color, mix(deep1, bright1, next.a) * mix(vec3(1.0), toned, 0.3), share);
        grain = mix(grain, next, share);
    }
    if (rock > 0.004) {
        vec4 next = textureGrad(soil2, at * Tiling * 0.6, dx * 0.6, dy * 0.6);
        float share = over(rock, grain.b, next.b, blur);
        color = mix(color, mix(deep2, bright2, next.a), share);
        grain = mix(grain, next, share);
    }
    normal.xz -= (slope + grain.xy * 2.0 - 1.0) * normal.y;
    return mix(color, burnt, cover.b);
}
#endif
)";

}  // namespace Ordovan::Engine
