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

#ifdef DETAILED
#define LOOK(soil, size) textureGrad(soil, at * (size), dx * (size), dy * (size))
#else
// One level for all soils, which is quick, and sharp where one looks along the ground.
#define LOOK(soil, size) textureLod(soil, at * (size), level)
#endif

// One soil lies over another where its share is above this, which depends on the grain of both: earth shows first
// between the blades. `blur` is how little of the grain can be seen.
float over(float share, float under, float above, float blur) {
    float edge = clamp(0.5 + (under - above) * 0.9, 0.0, 1.0);
    return smoothstep(edge - blur, edge + blur, share * (1.0 + 2.0 * blur) - blur);
}

// `cover` is the base map there, `slope` that of the relief, `dx` and `dy` lead to the next pixels. Leans the normal with
// the relief and with the grain.
vec3 groundAt(vec4 cover, vec2 slope, vec3 point, vec2 dx, vec2 dy, inout vec3 normal) {
    vec2 at = point.xz;
    // Nothing grows on what is steep.
    float steep = smoothstep(0.86, 0.72, normal.y * inversesqrt(dot(normal, normal)));
    float rock = max(cover.g, steep);
    float across = dot(dx, dx);
    float along = dot(dy, dy);
    // Units that a pixel covers.
    float width = sqrt(max(across, along));
    float blur = clamp(0.08 + 0.6 * width, 0.08, 0.5);
#ifndef DETAILED
    // Half a level finer than its pixels ask for: they are drawn twice as large.
    float level = 0.25 * log2(across * along) + log2(Tiling * float(textureSize(soil0, 0).x)) - 0.5;
#endif
    vec4 grain = LOOK(soil0, Tiling);
    // Patches of another tone end between two tufts, not in a haze.
    float tone = cover.a * 2.0 - 1.0 + (grain.b - 0.5) * 0.16;
    float depth = smoothstep(0.3 - blur * 0.4, 0.3 + blur * 0.4, abs(tone)) * 0.7 + min(abs(tone), 1.0) * 0.3;
    vec3 toned = mix(vec3(1.0), tone > 0.0 ? lightTone : darkTone, depth);
    vec3 color = mix(deep0, bright0, grain.a) * toned;
    if (cover.r > 0.004) {
        vec4 next = LOOK(soil1, Tiling);
        float share = over(cover.r, grain.b, next.b, blur);
        color = mix(color, mix(deep1, bright1, next.a) * mix(vec3(1.0), toned, 0.3), share);
        grain = mix(grain, next, share);
    }
    if (rock > 0.004) {
        vec4 next = LOOK(soil2, Tiling * 0.6);
        float share = over(rock, grain.b, next.b, blur);
        // Faces of rock are smoother than rubble, and show its layers. Where the sun doesn't reach, they have what the
        // land throws back at them.
        vec3 stone = mix(deep2, bright2, mix(next.a, 0.5, steep * 0.6));
        float layers = sin(point.y * 0.95 + next.b) + sin(point.y * 0.37);
        float lee = clamp(0.35 - dot(normal, toSun.xyz) * inversesqrt(dot(normal, normal)), 0.0, 1.0);
        // Their tops are bare and pale.
        float top = (1.0 - steep) * smoothstep(3.0, 6.0, point.y) * smoothstep(0.6, 0.85, cover.g);
        stone *= 1.0 + steep * (0.09 * clamp(1.0 - 2.0 * width, 0.1, 1.0) * layers + 2.3 * lee) + 0.8 * top;
        color = mix(color, stone, share);
        grain = mix(grain, next, share);
    }
#ifdef DETAILED
    // Whoever stands there sees what lies between the grains.
    float near = clamp(1.3 - 50.0 * width, 0.0, 1.0);
    if (near > 0.0) {
        vec4 fine = LOOK(soil1, Tiling * 4.3);
        color *= 1.0 + near * (fine.a - 0.5) * 0.9;
        slope += near * (fine.xy * 2.0 - 1.0) * 0.7;
    }
#endif
    normal.xz -= (slope + grain.xy * 2.0 - 1.0) * normal.y;
    return mix(color, burnt, smoothstep(0.1, 0.8, cover.b + (0.5 - grain.b) * 0.2) * min(cover.b * 4.0, 1.0));
}
#endif
)";

}  // namespace Ordovan::Engine
