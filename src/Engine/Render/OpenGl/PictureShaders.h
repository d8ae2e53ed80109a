#pragma once

// Shaders that work on the whole picture, and the one of the interface.

namespace Ordovan::Engine {

/// One triangle that covers everything, without any vertices of its own.
inline constexpr const char* CoverVertexText = R"(
out vec2 place;
void main() {
    place = vec2(gl_VertexID == 1 ? 2.0 : 0.0, gl_VertexID == 2 ? 2.0 : 0.0);
    gl_Position = vec4(place * 2.0 - 1.0, 0.0, 1.0);
}
)";

/// Half the size; the first step also leaves out what isn't bright.
inline constexpr const char* ShrinkFragmentText = R"(
in vec2 place;
uniform sampler2D picture;
uniform vec2 pixel;
out vec4 result;

vec3 look(float x, float y) {
    return texture(picture, place + vec2(x, y) * pixel).rgb;
}

void main() {
    vec3 light = (look(-1.0, -1.0) + look(1.0, -1.0) + look(-1.0, 1.0) + look(1.0, 1.0)) * 0.25;
#ifdef BRIGHT_ONLY
    float peak = max(light.r, max(light.g, light.b));
    float over = max(peak - 0.95, 0.0);
    // One glaring pixel must not flicker over half the screen.
    light = min(light * (over / max(peak, 0.001)), vec3(6.0));
#endif
    result = vec4(light, 1.0);
}
)";

/// Twice the size, softly; it is added to what is there.
inline constexpr const char* GrowFragmentText = R"(
in vec2 place;
uniform sampler2D picture;
uniform vec2 pixel;
out vec4 result;

vec3 look(float x, float y) {
    return texture(picture, place + vec2(x, y) * pixel).rgb;
}

void main() {
    vec3 light = look(0.0, 0.0) * 4.0 + (look(-1.0, 0.0) + look(1.0, 0.0) + look(0.0, -1.0) + look(0.0, 1.0)) * 2.0 +
                 look(-1.0, -1.0) + look(1.0, -1.0) + look(-1.0, 1.0) + look(1.0, 1.0);
    result = vec4(light / 16.0, 1.0);
}
)";

/// How much of the sky each pixel's surroundings hide, from the depths alone.
inline constexpr const char* OcclusionFragmentText = R"(
in vec2 place;
uniform sampler2D depths;
// Near, far, and the half picture's width and height at distance 1.
uniform vec4 lens;
out vec4 result;

float distanceAt(vec2 at) {
    float depth = texture(depths, at).r * 2.0 - 1.0;
    return 2.0 * lens.x * lens.y / (lens.y + lens.x - depth * (lens.y - lens.x));
}

vec3 pointAt(vec2 at) {
    float away = distanceAt(at);
    return vec3((at * 2.0 - 1.0) * lens.zw * away, away);
}

void main() {
    vec3 here = pointAt(place);
    if (here.z > lens.y * 0.9) {
        result = vec4(1.0);
        return;
    }
    vec3 normal = normalize(cross(dFdx(here), dFdy(here)));
    normal = normal.z > 0.0 ? -normal : normal;
    float turn = fract(52.9829189 * fract(dot(gl_FragCoord.xy, vec2(0.06711056, 0.00583715)))) * 6.2831853;
    const float reach = 2.2;
    float hidden = 0.0;
    const int looks = 10;
    for (int i = 0; i < looks; ++i) {
        float outward = (float(i) + 0.5) / float(looks);
        float angle = turn + float(i) * 2.3999632;
        vec2 at = place + vec2(cos(angle), sin(angle)) * sqrt(outward) * reach / (here.z * lens.zw * 2.0);
        vec3 way = pointAt(at) - here;
        float away2 = dot(way, way);
        float above = dot(way, normal) - 0.03 - here.z * 0.0025;
        hidden += max(above, 0.0) / (sqrt(away2) + 0.05) * clamp(1.0 - away2 / (reach * reach * 1.5), 0.0, 1.0);
    }
    result = vec4(clamp(1.0 - hidden * 1.7 / float(looks), 0.0, 1.0));
}
)";

/// The last step of the world: all light together, developed like a photograph.
inline constexpr const char* FinishFragmentText = R"(
in vec2 place;
uniform sampler2D picture;
uniform sampler2D bloom;
uniform sampler2D occlusion;
uniform vec2 occlusionPixel;
out vec4 result;

void main() {
    vec3 light = texture(picture, place).rgb;
#ifdef OCCLUSION
    float open = 0.0;
    for (int i = 0; i < 4; ++i) {
        vec2 to = vec2(i % 2 == 0 ? -0.75 : 0.75, i < 2 ? -0.75 : 0.75);
        open += texture(occlusion, place + to * occlusionPixel).r * 0.25;
    }
    // Hidden corners keep some warmth.
    light *= mix(vec3(0.30, 0.27, 0.30), vec3(1.0), open);
#endif
#ifdef BLOOM
    light += texture(bloom, place).rgb * colorFilter.w;
#endif
    vec2 off = place - 0.5;
    light *= 1.0 - grading.w * smoothstep(0.15, 0.75, dot(off, off) * 1.6);
    vec3 color = develop(light);
    // Less than one step of brightness, so that skies don't show bands.
    float grain = fract(52.9829189 * fract(dot(gl_FragCoord.xy, vec2(0.06711056, 0.00583715))));
    color += (grain - 0.5) / 255.0;
    result = vec4(color, 1.0);
}
)";

/// Blends along edges of the finished picture.
inline constexpr const char* SmoothFragmentText = R"(
in vec2 place;
uniform sampler2D picture;
uniform vec2 pixel;
out vec4 result;

const vec3 seenShare = vec3(0.299, 0.587, 0.114);

float brightness(vec2 by) {
    return dot(texture(picture, place + by * pixel).rgb, seenShare);
}

void main() {
    vec3 middle = texture(picture, place).rgb;
    float center = dot(middle, seenShare);
    float nw = brightness(vec2(-1.0, 1.0));
    float ne = brightness(vec2(1.0, 1.0));
    float sw = brightness(vec2(-1.0, -1.0));
    float se = brightness(vec2(1.0, -1.0));
    float low = min(center, min(min(nw, ne), min(sw, se)));
    float high = max(center, max(max(nw, ne), max(sw, se)));
    if (high - low < max(0.04, high * 0.10)) {
        result = vec4(middle, 1.0);
        return;
    }
    vec2 along = vec2(sw + se - nw - ne, ne + se - nw - sw);
    float damp = max((nw + ne + sw + se) * 0.03, 0.008);
    along = clamp(along / (min(abs(along.x), abs(along.y)) + damp), -8.0, 8.0) * pixel;
    vec3 near = (texture(picture, place - along / 6.0).rgb + texture(picture, place + along / 6.0).rgb) * 0.5;
    vec3 ends = texture(picture, place - along * 0.5).rgb + texture(picture, place + along * 0.5).rgb;
    vec3 wide = ends * 0.25 + near * 0.5;
    float seen = dot(wide, seenShare);
    result = vec4(seen < low || seen > high ? near : wide, 1.0);
}
)";

/// The same for machines without a graphics card: few looks, most of them without any filter.
inline constexpr const char* QuickSmoothFragmentText = R"(
in vec2 place;
uniform sampler2D picture;
uniform vec2 pixel;
out vec4 result;

void main() {
    ivec2 size = textureSize(picture, 0);
    ivec2 last = size - 1;
    ivec2 at = ivec2(place * vec2(size));
    ivec2 low = max(at - 1, 0);
    ivec2 high = min(at + 1, last);
    // Green is most of what eyes see of brightness.
    float nw = texelFetch(picture, ivec2(low.x, high.y), 0).g;
    float ne = texelFetch(picture, high, 0).g;
    float sw = texelFetch(picture, low, 0).g;
    float se = texelFetch(picture, ivec2(high.x, low.y), 0).g;
    vec2 along = vec2(sw + se - nw - ne, ne + se - nw - sw);
    vec2 steep = abs(along);
    // Longer along flat edges; none where there is no edge.
    float reach = min(2.0, 0.5 * max(steep.x, steep.y) / (min(steep.x, steep.y) + 0.02));
    along *= 0.8 * pixel * reach / max(max(steep.x, steep.y), 0.12);
    result = (texture(picture, place - along) + texture(picture, place + along)) * 0.5;
    // What is thinner than a pixel is met here and missed there: fainter, its dots are a line again.
    float thin = result.g - clamp(result.g, min(min(nw, ne), min(sw, se)), max(max(nw, ne), max(sw, se)));
    result.rgb -= 0.6 * thin;
}
)";

inline constexpr const char* CopyFragmentText = R"(
in vec2 place;
uniform sampler2D picture;
out vec4 result;
void main() {
    result = vec4(texture(picture, place).rgb, 1.0);
}
)";

inline constexpr const char* InterfaceVertexText = R"(
layout(location = 0) in vec2 position;
layout(location = 1) in vec2 uv;
layout(location = 2) in vec4 color;
uniform vec2 screen;
out vec2 place;
out vec4 tint;
void main() {
    place = uv;
    tint = color;
    gl_Position = vec4(position / screen * 2.0 - 1.0, 0.0, 1.0);
}
)";

inline constexpr const char* InterfaceFragmentText = R"(
in vec2 place;
in vec4 tint;
uniform sampler2D picture;
// 0 plain colour, 1 only alpha, 2 picture as it is, 3 picture that the card has turned into light.
uniform float kind;
out vec4 result;

void main() {
    result = tint;
    if (kind > 0.5) {
        vec4 texel = texture(picture, place);
        if (kind < 1.5) {
            result.a *= texel.r;
        } else {
            vec3 shown = mix(texel.rgb * 12.92, 1.055 * pow(max(texel.rgb, 0.0031308), vec3(1.0 / 2.4)) - 0.055,
                             step(0.0031308, texel.rgb));
            result *= vec4(kind > 2.5 ? shown : texel.rgb, texel.a);
        }
    }
}
)";

}  // namespace Ordovan::Engine
