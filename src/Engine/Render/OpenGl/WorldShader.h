#pragma once

// The one shader of all materials; #defines cut out what a material doesn't need.

namespace Ordovan::Engine {

/// Where a vertex is: as its instance or, if it has one, as its bone.
inline constexpr const char* PoseText = R"(
layout(location = 0) in vec3 position;
layout(location = 4) in vec4 row0;
layout(location = 5) in vec4 row1;
layout(location = 6) in vec4 row2;
// Finish, bone, smoothness and metallic.
layout(location = 9) in uvec4 part;
layout(location = 11) in float firstBone;

uniform sampler2D bones;
uniform sampler2D swells;

// By hand, as GroundSwell::HeightAt: without a graphics card, a sampler rounds to whole steps of the relief, and thin
// marks sink into the wing that they lie on.
float swellAt(vec2 at) {
    ivec2 last = textureSize(swells, 0) - 1;
    vec2 spot = clamp(at * swellScale.xy, 0.0, 1.0) * vec2(last);
    ivec2 here = ivec2(spot);
    ivec2 next = min(here + 1, last);
    vec2 share = spot - vec2(here);
    float near = mix(texelFetch(swells, here, 0).r, texelFetch(swells, ivec2(next.x, here.y), 0).r, share.x);
    float far = mix(texelFetch(swells, ivec2(here.x, next.y), 0).r, texelFetch(swells, next, 0).r, share.x);
    return (mix(near, far, share.y) - 128.0 / 255.0) * swellScale.z;
}

// Everything goes up and down with the ground below it, but is lit as it stands on the plain.
vec3 lifted(vec3 point) {
    return swellScale.z > 0.0 ? point + vec3(0.0, swellAt(point.xz), 0.0) : point;
}

mat3x4 findPose() {
    if (part.y == 0u || firstBone < 0.0) {
        return mat3x4(row0, row1, row2);
    }
    int bone = int(firstBone) + int(part.y) - 1;
    ivec2 at = ivec2(bone % 256 * 3, bone / 256);
    return mat3x4(texelFetch(bones, at, 0), texelFetch(bones, at + ivec2(1, 0), 0),
                  texelFetch(bones, at + ivec2(2, 0), 0));
}
)";

inline constexpr const char* WorldVertexText = R"(
layout(location = 1) in vec3 normal;
layout(location = 2) in vec2 uv;
layout(location = 3) in vec4 color;
layout(location = 7) in vec4 ownTint;
layout(location = 8) in vec4 ownGlow;
layout(location = 10) in vec4 paint;

uniform vec4 tint;
uniform vec3 glow;
uniform vec4 finish;

out vec3 world;
out vec3 worldNormal;
out vec2 place;
// With several samples a pixel, its middle may lie beside a thin triangle: reckoned there, a blade of grass would have
// less than no colour, and be a black dot.
centroid out vec4 surfaceTint;
centroid out vec3 surfaceGlow;
centroid out float smoothness;
centroid out float metallic;
// 1 for what has the colour of a team.
centroid out float owned;
out vec3 shadowPlace;
out vec2 cookiePlace;

vec3 decode(vec3 c) {
    return c * (c * (c * 0.305306011 + 0.682171111) + 0.012522878);
}

void main() {
    mat3x4 pose = findPose();
    world = vec4(position, 1.0) * pose;
    // Right for uneven scales too: the cross products of the axes are the inverse, turned over.
    mat4x3 axes = transpose(pose);
    worldNormal = cross(axes[1], axes[2]) * normal.x + cross(axes[2], axes[0]) * normal.y +
                  cross(axes[0], axes[1]) * normal.z;
    place = uv;
    surfaceTint = (ownTint.a < 0.0 ? tint : ownTint) * vec4(decode(color.rgb), color.a);
    surfaceGlow = glow;
    bool hasOwnGleam = part.z + part.w > 0u;
    smoothness = hasOwnGleam ? float(part.z) / 255.0 : finish.x;
    metallic = hasOwnGleam ? float(part.w) / 255.0 : finish.y;
    owned = paint.r + paint.g + paint.b < 2.99 ? 1.0 : 0.0;
    // See ModelFinish.
    if (part.x == 1u) {
        surfaceTint.rgb *= decode(paint.rgb);
    } else if (part.x == 2u) {
        surfaceGlow += ownGlow.rgb;
    } else if (part.x == 3u) {
        surfaceGlow += surfaceTint.rgb;
        surfaceTint.rgb = vec3(0.0);
        smoothness = 0.0;
    } else if (part.x == 4u) {
        surfaceGlow += 0.2 * surfaceTint.rgb;
        smoothness = 0.85;
    }
#ifdef GROUND
    if (swellScale.z > 0.0) {
        vec2 step = vec2(0.5 / (swellScale.x * swellScale.w), 0.0);
        // Steeper than it is: from above, light alone tells the shape of the land.
        vec2 rise = 1.4 * vec2(swellAt(world.xz + step.xy) - swellAt(world.xz - step.xy),
                               swellAt(world.xz + step.yx) - swellAt(world.xz - step.yx)) / (2.0 * step.x);
        // But short steep banks, as between two houses, would look like soot.
        worldNormal.xz -= rise * (worldNormal.y / (1.0 + 2.5 * length(rise)));
    }
#endif
#ifdef CARRIED
    // So near, the steps of the relief would tear it.
    vec3 drawn = world + vec3(0.0, ground.w, 0.0);
#else
    vec3 drawn = lifted(world);
#endif
#ifdef SMOKE
    // Steps of two beside the place in the picture: how hot it is, and how far it has worn away.
    vec2 state = floor(uv * 0.5 + 0.25);
    place = uv - 2.0 * state;
    surfaceGlow = vec3(state / 64.0, 0.0);
#endif
#ifdef SHADOWS
    // A step off the surface keeps it from shading itself.
    vec3 off = worldNormal * inversesqrt(max(dot(worldNormal, worldNormal), 1e-12));
    float lean = 1.0 - clamp(dot(off, toSun.xyz), 0.0, 1.0);
    shadowPlace = (toShadowMap * vec4(drawn + off * sun.w * (0.6 + 1.6 * lean), 1.0)).xyz;
#endif
#ifdef COOKIE
    cookiePlace = (toCookie * vec4(world, 1.0)).xy;
#endif
    gl_Position = toClip * vec4(drawn, 1.0);
}
)";

inline constexpr const char* WorldFragmentText = R"(
in vec3 world;
in vec3 worldNormal;
in vec2 place;
centroid in vec4 surfaceTint;
centroid in vec3 surfaceGlow;
centroid in float smoothness;
centroid in float metallic;
centroid in float owned;
in vec3 shadowPlace;
in vec2 cookiePlace;

uniform sampler2D baseMap;
uniform sampler2D detailMap;
uniform sampler2DShadow shadowMap;
uniform sampler2D cookie;
uniform sampler2D shroud;
uniform usampler2D lampCells;
uniform sampler2D lampFacts;
uniform sampler2D poolMap;

// Tiling and offset.
uniform vec4 basePlace;
uniform vec2 detailTiling;
// Smoothness, metallic, highlights, cutoff.
uniform vec4 finish;
uniform vec4 deepColor;
uniform vec4 shallowColor;

out vec4 result;

// With what the surface has of relief of its own.
vec3 leaning;

#ifdef SHADOWS
// The share of the sun that reaches here.
float sunShare() {
    vec3 at = shadowPlace;
    vec2 fromEdge = min(at.xy, 1.0 - at.xy);
    float inside = clamp(min(fromEdge.x, fromEdge.y) * 24.0, 0.0, 1.0);
    if (inside <= 0.0 || at.z >= 1.0) {
        return 1.0;
    }
#if SHADOWS == 1
    float light = texture(shadowMap, at);
#else
    float texel = 1.0 / fogRange.z;
    // Five by five texels with a tent over them, in nine looks that the card blends.
    vec2 grid = at.xy * fogRange.z + 0.5;
    vec2 whole = floor(grid);
    vec2 part = grid - whole;
    vec2 base = (whole - 0.5) * texel;
    vec3 weightX = vec3(4.0 - 3.0 * part.x, 7.0, 1.0 + 3.0 * part.x);
    vec3 weightY = vec3(4.0 - 3.0 * part.y, 7.0, 1.0 + 3.0 * part.y);
    vec3 x = vec3((3.0 - 2.0 * part.x) / weightX.x - 2.0, (3.0 + part.x) / 7.0, part.x / weightX.z + 2.0) * texel;
    vec3 y = vec3((3.0 - 2.0 * part.y) / weightY.x - 2.0, (3.0 + part.y) / 7.0, part.y / weightY.z + 2.0) * texel;
    float light = 0.0;
    for (int row = 0; row < 3; ++row) {
        vec3 looks = vec3(texture(shadowMap, vec3(base + vec2(x.x, y[row]), at.z)),
                          texture(shadowMap, vec3(base + vec2(x.y, y[row]), at.z)),
                          texture(shadowMap, vec3(base + vec2(x.z, y[row]), at.z)));
        light += dot(looks, weightX) * weightY[row];
    }
    light /= 144.0;
#endif
    return 1.0 - (1.0 - light) * inside;
}
#endif

vec3 skyLight(vec3 normal) {
    vec3 light = mix(equator.rgb, normal.y > 0.0 ? sky.rgb : ground.rgb, abs(normal.y));
    // Sunlight that the ground throws back, warmed by it.
    light += sun.rgb * vec3(0.075, 0.068, 0.045) * (1.0 - normal.y);
    // Less of the sky reaches the foot of what stands on the ground.
    float foot = 1.0 - clamp(world.y * 0.45 + 0.1, 0.0, 1.0);
    return light * (1.0 - 0.5 * foot * (1.0 - max(normal.y, 0.0)));
}

vec3 sunLight() {
#ifdef COOKIE
    return sun.rgb * texture(cookie, cookiePlace).r;
#else
    return sun.rgb;
#endif
}

// How much of a highlight a rough or smooth surface shows.
float gleam(vec3 normal, vec3 toLight, vec3 toEye, float sharpness) {
    return pow(max(dot(normal, normalize(toLight + toEye)), 0.0), sharpness) * (sharpness + 8.0) * 0.04;
}

// What lanterns and headlights give whoever is in their pools. What faces them has the light before it.
vec3 poolLight(vec3 normal) {
    vec4 pool = texture(poolMap, (world.xz + normal.xz * 1.5 - pools.xy) * pools.z);
    return pool.rgb * pool.rgb * (4.0 * clamp(1.0 - (world.y - 16.0 * pool.a) * 0.5, 0.0, 1.0));
}

// Adds what the lamps near here give. Switched by the length of the loop, not by another shader: those would all have
// to be compiled when the first lamp is lit. Only ground and models in low quality, which fill the picture, have some
// of their own: without a graphics card, a loop costs one round even where it ends at once.
void addLamps(vec3 normal, vec3 toEye, float sharpness, inout vec3 diffuse, inout vec3 shine) {
#ifndef POOLLESS
    diffuse += poolLight(normal);
#endif
#ifndef LAMPLESS
    ivec2 cell = ivec2((world.xz - lamps.xy) * lamps.z);
    int most = clamp(cell, 0, 63) == cell ? int(lamps.w) : 0;
    for (int i = 0; i < most; ++i) {
        int lamp = int(texelFetch(lampCells, ivec2(cell.x * most + i, cell.y), 0).r) - 1;
        if (lamp < 0) {
            break;
        }
        // Position and 1 / range, radiance and edge, direction and outer cosine.
        vec4 source = texelFetch(lampFacts, ivec2(0, lamp), 0);
        vec4 radiance = texelFetch(lampFacts, ivec2(1, lamp), 0);
        vec4 cone = texelFetch(lampFacts, ivec2(2, lamp), 0);
        vec3 way = source.xyz - world;
        float distance2 = dot(way, way);
        vec3 toLamp = way * inversesqrt(distance2);
        float reach = distance2 * source.w * source.w;
        float window = max(1.0 - reach * reach, 0.0);
        float edge = clamp((-dot(cone.xyz, toLamp) - cone.w) * radiance.w, 0.0, 1.0);
        // A beam is bundled, and doesn't dazzle whoever is near.
        float width = cone.w > -2.0 ? 200.0 : 1.0;
        vec3 light = radiance.rgb * (window * window * edge / (distance2 + width));
#ifdef SMOKE
        // Nothing is brighter than white, not even beside a lamp: the billow keeps its shape.
        light = min(light, vec3(2.0));
#endif
        // Soft lamps wrap around what they light.
        diffuse += light * clamp(dot(normal, toLamp) * 0.8 + 0.2, 0.0, 1.0);
#ifdef HIGHLIGHTS
        shine += light * gleam(normal, toLamp, toEye, sharpness);
#endif
    }
#endif
}

#if defined(LIT) || defined(DECAL)
vec4 shade(vec4 base) {
    // What has no normal, such as a particle, is lit from above.
    vec3 normal = normalize(leaning + vec3(0.0, 1e-6, 0.0));
    // As if it stood on the plain, too.
    vec3 toEye = normalize(eye.xyz - vec3(0.0, ground.w, 0.0) - world);
#ifdef TWO_SIDED
    // Not by the winding: the upright normals of grass are to stay upright.
    normal = dot(normal, toEye) < 0.0 ? -normal : normal;
#endif
    float facing = max(dot(normal, toSun.xyz), 0.0);
    float lit = 1.0;
#ifdef SHADOWS
    if (facing > 0.0) {
        lit = 1.0 - (1.0 - sunShare()) * toSun.w;
    }
#endif
    vec3 direct = sunLight() * lit;
    vec3 diffuse = skyLight(normal) + direct * facing;
#if defined(LIT) && !defined(GROUND)
    // Not for the yard that a building stands in: all of it would shine, and its lamps would be lost.
    float raised = clamp(1.2 * world.y - 0.7, 0.15, 1.0);
    diffuse += vec3(0.85, 0.78, 0.66) * (equator.w * owned * raised * (0.45 + 0.55 * normal.y * normal.y));
#endif
    vec3 shine = vec3(0.0);
    float sharpness = exp2(1.0 + 9.0 * smoothness);
#ifdef HIGHLIGHTS
    if (facing > 0.0) {
        shine = direct * gleam(normal, toSun.xyz, toEye, sharpness) * facing;
    }
    // The sky in metal, and in any surface seen at a low angle.
    vec3 mirrored = mix(equator.rgb, sky.rgb, clamp(reflect(-toEye, normal).y * 0.5 + 0.5, 0.0, 1.0));
    float grazing = 1.0 - max(dot(normal, toEye), 0.0);
    grazing *= grazing;
    shine += mirrored * (grazing * grazing * smoothness);
#endif
    addLamps(normal, toEye, sharpness, diffuse, shine);
    vec3 color = base.rgb * diffuse;
#ifdef HIGHLIGHTS
    color = mix(color, base.rgb * (0.3 * diffuse + 1.6 * mirrored), metallic);
    color += shine * mix(vec3(0.04 + 0.10 * smoothness), base.rgb, metallic);
#endif
    return vec4(color + surfaceGlow, base.a);
}
#endif

#ifdef PARTICLE
vec4 shade(vec4 base) {
    vec3 normal = vec3(0.0, 1.0, 0.0);
    // A particle that faces the camera has the way from its middle for a normal; those of ribbons are longer.
    vec3 outward = worldNormal * 2.0;
    float reach = dot(outward, outward);
    if (reach < 2.2) {
#ifndef TEXTURED
        // Without a picture it is a soft disc.
        float within = clamp(1.0 - sqrt(reach), 0.0, 1.0);
        base.a *= within * within * (3.0 - 2.0 * within);
#endif
        // It thins out toward the ground instead of being cut off there.
        base.a *= clamp(world.y * 1.5 + 0.1, 0.0, 1.0);
        normal = outward + normalize(eye.xyz - world) * sqrt(max(1.0 - reach, 0.0));
    }
#ifndef ADDITIVE
    // Smoke is a cloud: bright toward the sun, and never quite dark on the other side.
    float facing = clamp(dot(normal, toSun.xyz) * 0.5 + 0.5, 0.0, 1.0);
    vec3 light = skyLight(normal) + sunLight() * (0.18 + 0.72 * facing * facing);
    vec3 unused = vec3(0.0);
    addLamps(normal, vec3(0.0, 1.0, 0.0), 1.0, light, unused);
    base.rgb *= min(light, vec3(1.6)) * 0.94 + 0.05;
#endif
    return vec4(base.rgb + surfaceGlow, base.a);
}
#endif

#ifdef SMOKE
vec4 shade(vec4 base) {
#ifdef TEXTURED
    vec4 billow = texture(baseMap, place);
#else
    vec4 billow = vec4(0.5, 0.5, 1.0, 1.0);
#endif
    // Thin places go first, so that it ends in shreds.
    float worn = surfaceGlow.y;
    base.a *= smoothstep(worn, worn + 0.6, billow.a);
    // The way from its middle, 1 at the rim, and how large it is in the world.
    vec3 outward = worldNormal * 2.0;
    float reach = dot(outward, outward);
    float size = length(dFdx(world)) / max(length(dFdx(outward)), 1e-4);
    if (reach < 2.2) {
        base.a *= clamp(world.y / (0.5 * size) + 0.1, 0.0, 1.0);
    }
    vec3 toEye = normalize(eye.xyz - world);
    vec3 lean = vec3(0.0);
    // What one can see through has little relief, and is thickest in its middle.
    float relief = smoothstep(0.25, 0.9, surfaceTint.a);
    base.a *= mix(1.5 * clamp(1.0 - reach, 0.0, 1.0), 1.0, relief);
#ifdef DETAILED
    // Most of its square is empty, and needs no light.
    if (base.a <= 0.0) {
        discard;
    }
    // The slope of its heads, turned as it is turned.
    vec2 at = fract(place * basePlace.xy) * 2.0 - 1.0;
    vec2 slope = billow.rg * 2.0 - 1.0;
    lean = (outward * dot(at, slope) + cross(outward, toEye) * (at.x * slope.y - at.y * slope.x)) *
           (0.3 + relief) / max(dot(at, at), 1e-3);
#endif
    vec3 normal = normalize(outward * 0.7 + lean + toEye * sqrt(max(1.0 - 0.7 * reach, 0.1)));
    float facing = clamp(dot(normal, toSun.xyz) * 0.6 + 0.4, 0.0, 1.0);
    vec3 light = skyLight(normal) + sunLight() * facing;
#ifdef DETAILED
    vec3 unused = vec3(0.0);
    addLamps(normal, toEye, 1.0, light, unused);
#endif
    base.rgb *= min(light, vec3(2.5)) * mix(0.85, 0.4 + 0.6 * billow.b, relief);
    // Fire: white in its heart, a deep orange at its rim, and longest in the folds between heads of soot.
    float heat = surfaceGlow.x;
    if (heat > 0.0) {
        float warm = heat * (1.45 - 0.9 * billow.b) - 0.4 * (1.0 - billow.a) * (1.0 - 0.5 * heat);
        warm = clamp(warm, 0.0, 1.1);
        float square = warm * warm;
        base.rgb *= 1.0 - min(warm * 1.6, 1.0);
        base.rgb += vec3(5.0, 0.55 + 2.85 * square, 2.6 * square * square * warm) * square;
    }
    return base;
}
#endif

#ifdef UNLIT
vec4 shade(vec4 base) {
    return vec4(base.rgb + surfaceGlow, base.a);
}
#endif

#ifdef WATER
vec4 shade(vec4 base) {
    // Red: from 4 units up the shore to 14 off it; green: noise that breaks up the lines.
    vec2 shore = texture(detailMap, place).rg;
    float off = shore.r * 18.0 - 4.0;
    vec3 normal = vec3(0.0, 1.0, 0.0);
    float crests = 0.0;
#ifdef TEXTURED
    // Two swells that cross each other, and are lost from afar, where they would be seen to repeat.
    vec2 drift = eye.w * vec2(0.011, 0.007);
    vec3 swell = texture(baseMap, world.xz * 0.037 + drift).rgb;
    vec3 ripple = texture(baseMap, vec2(0.8 * world.z + 0.6 * world.x, 0.6 * world.z - 0.8 * world.x) * 0.083 -
                                       drift * 1.7).rgb;
    float near = clamp(1.25 - distance(eye.xyz, world) * 0.005, 0.12, 1.0);
    vec2 slope = (swell.rg + ripple.rg - 1.0) * (0.5 * near);
    normal = normalize(vec3(-slope.x, 1.0, -slope.y));
    // Light gathers in bright threads where they meet.
    crests = smoothstep(0.08, 0.0, abs(swell.b - ripple.b)) * swell.b * near * (0.07 + 0.25 * shore.g);
#endif
    vec3 toEye = normalize(eye.xyz - world);
    float lit = 1.0;
#ifdef SHADOWS
    lit = 1.0 - (1.0 - sunShare()) * toSun.w;
#endif
    vec3 direct = sunLight() * lit;
    vec3 diffuse = skyLight(vec3(0.0, 1.0, 0.0)) + direct * max(dot(normal, toSun.xyz), 0.0);
    vec3 shine = direct * gleam(normal, toSun.xyz, toEye, 300.0) * 0.12;
    addLamps(normal, toEye, 120.0, diffuse, shine);
    float depth = smoothstep(0.0, 10.0, off + (shore.g - 0.5) * 4.0);
    vec4 body = mix(shallowColor, deepColor, depth);
    // At night it is the darkest thing in the land.
    body.rgb *= clamp(dot(sun.rgb, vec3(0.32)) * 1.1, 0.4, 1.0) * (0.86 + 0.28 * shore.g);
    float grazing = 1.0 - max(dot(normal, toEye), 0.0);
    float mirror = 0.03 + 0.8 * grazing * grazing * grazing * grazing;
    vec3 color = mix(body.rgb * diffuse, mix(sky.rgb * 1.4, fog.rgb, 0.4 * fog.w), mirror) + shine;
    // Where it laps at the shore, now here and now there.
    float lap = 1.3 + 0.5 * sin(eye.w * 0.7 + shore.g * 14.0);
    float foam = smoothstep(0.9, 0.0, abs(off - lap)) * (0.2 + 0.4 * smoothstep(0.3, 0.7, shore.g));
    color = mix(color, diffuse * 0.8, max(foam, crests));
    // It begins as a film over the wet ground.
    float alpha = max(body.a, mirror) * smoothstep(0.5, 3.5, off);
    return vec4(color, max(alpha, foam * smoothstep(0.3, 1.0, off))) * base;
}
#endif

#ifdef FOGGED
// Wisps that drift over the ground, thinner the higher and the nearer one looks.
float groundMist(float away) {
    float wisps = 0.55;
#ifdef COOKIE
    wisps = texture(cookie, world.xz * 0.0046 + eye.w * vec2(0.0045, 0.002)).r +
            texture(cookie, world.zx * 0.011 - eye.w * vec2(0.003, 0.005)).r - 0.9;
#endif
    return clamp(wisps, 0.0, 1.0) * exp2(-max(world.y, 0.0) * 0.3) * clamp(away * 0.025, 0.0, 1.0);
}
#endif

#ifdef SHROUDED
// How dark it is there. Nobody goes beyond the map: what lies there is known as well as what lies on this side of the
// edge.
float shroudAt(vec2 onMap) {
    return texture(shroud, clamp(abs(1.0 - abs(onMap - 1.0)), 0.0, 1.0)).r;
}
#endif

#ifdef GROUND
vec4 shadeGround(vec4 base) {
    vec2 slope = vec2(0.0);
#ifdef DETAILED
    slope = texture(detailMap, place).rg * 2.0 - 1.0;
#endif
    vec4 cover = texture(baseMap, place);
    vec2 dx = dFdx(world.xz);
    vec2 dy = dFdy(world.xz);
#if defined(SHROUDED) && defined(DETAILED)
    // Land that nobody has seen, which is most of it for most of a match: the shroud leaves nothing of its colours.
    if (shroudScale.w <= 0.0 && shroudAt(world.xz * shroudScale.xy) >= 0.9) {
        return vec4(Unknown, base.a);
    }
#endif
    base.rgb *= groundAt(cover, slope, world, dx, dy, leaning);
    return shade(base);
}
#endif

void main() {
    vec4 base = surfaceTint;
    leaning = worldNormal;
#ifdef GROUND
    vec4 shaded = shadeGround(base);
#else
#if defined(TEXTURED) && !defined(WATER) && !defined(SMOKE)
    base *= texture(baseMap, place * basePlace.xy + basePlace.zw);
#endif
#ifdef FADING
    base.a *= smoothstep(0.15, 0.6, distance(eye.xyz, world) / max(eye.y, 7.0));
#endif
#ifdef CUTOUT
    if (base.a < finish.w) {
        discard;
    }
#endif
#if defined(DETAILED) && !defined(WATER) && !defined(SMOKE)
    base.rgb *= texture(detailMap, place * detailTiling).rgb * 4.6;
#endif
    vec4 shaded = shade(base);
#endif
    float haze = 0.0;
#ifdef FOGGED
    float away = distance(eye.xyz, world);
    haze = clamp((away - fogRange.x) * fogRange.y, 0.0, 1.0) * fog.w;
    float veil = haze;
    if (fogRange.w > 0.0) {
        veil += (1.0 - haze) * fogRange.w * groundMist(away);
    }
#ifdef ADDITIVE
    shaded.rgb *= 1.0 - veil;
#else
    shaded.rgb = mix(shaded.rgb, fog.rgb, veil);
#endif
#endif
#ifdef SHROUDED
    vec2 onMap = world.xz * shroudScale.xy;
    float beyond = length((onMap - clamp(onMap, 0.0, 1.0)) / shroudScale.xy);
    float hidden = max(shroudAt(onMap), 0.5 * smoothstep(0.0, 10.0, beyond));
    // Half of it is land that was seen once.
    float known = smoothstep(0.1, 0.42, hidden);
    float dark = smoothstep(0.58, 0.9, hidden);
#ifdef ADDITIVE
    shaded.rgb *= (1.0 - 0.5 * known) * (1.0 - dark);
#else
    if (hidden > 0.0) {
        vec3 dim = mix(vec3(dot(shaded.rgb, vec3(0.3, 0.6, 0.1))), shaded.rgb, 0.7) * vec3(0.44, 0.48, 0.56);
        vec3 cover = mix(mix(shaded.rgb, dim, known), Unknown, dark);
        if (shroudScale.w > 0.0) {
            // Thicker the farther away, until only the horizon is left. Unknown land of the map doesn't show through it.
            float secret = dark * smoothstep(40.0, 0.0, beyond);
            float thick = max(0.9 - 0.5 * exp2(distance(eye.xyz, world) * -0.006), secret);
            vec3 pale = mix(vec3(dot(shaded.rgb, vec3(0.3, 0.6, 0.1))), fog.rgb, thick);
            cover = mix(cover, mix(shaded.rgb, pale, max(hidden, secret)), shroudScale.w);
        }
        shaded.rgb = cover;
    }
#endif
#endif
#ifdef DIRECT
    shaded.rgb = develop(shaded.rgb);
#endif
#ifdef PREMULTIPLIED
    shaded.rgb *= shaded.a;
#endif
    result = shaded;
}
)";

/// Behind everything: the fog at the horizon, the open sky above.
inline constexpr const char* SkyVertexText = R"(
uniform mat4 fromClip;
out vec3 way;
void main() {
    vec2 place = vec2(gl_VertexID == 1 ? 3.0 : -1.0, gl_VertexID == 2 ? 3.0 : -1.0);
    vec4 far = fromClip * vec4(place, 1.0, 1.0);
    way = far.xyz / far.w - eye.xyz;
    gl_Position = vec4(place, 1.0, 1.0);
}
)";

inline constexpr const char* SkyFragmentText = R"(
in vec3 way;
uniform vec3 zenith;
out vec4 result;

/// How much of the sky clouds cover there. None shows through the haze below `rim`.
float clouds(vec3 to, float rim) {
    if (to.y < rim) {
        return 0.0;
    }
    vec2 at = to.xz / (to.y + 0.12) * 1.4;
    float body = noise(at) * 0.5 + noise(at * 2.1 + 7.0) * 0.27 + noise(at * 4.3) * 0.15;
    // Nobody sees their finest wisps at night.
    body += equator.w > 0.0 ? 0.04 : noise(at * 9.0) * 0.08;
    return smoothstep(0.48, 0.78, body) * smoothstep(rim, rim + 0.18, to.y);
}

/// At most one in each cell of a net that is as fine everywhere.
float stars(vec3 to) {
    vec2 at = to.xz / (to.y + 1.0) * 90.0;
    vec2 cell = floor(at);
    vec2 off = at - cell - 0.5;
    float size = clamp(random(cell) * 25.0 - 24.0, 0.0, 1.0);
    return size * size * clamp(1.0 - 26.0 * dot(off, off), 0.0, 1.0);
}

void main() {
    vec3 to = normalize(way);
    // In bad weather, the sky is nearly as pale above as at the horizon. Then haze rises over the mountains, which fade
    // into it.
    float murk = zenith.r / max(fog.r, 1e-4);
    float rim = 0.02 + 0.2 * clamp(3.0 * murk - 0.6, 0.0, 1.0);
    float height = clamp((to.y - rim + 0.02) * 2.2, 0.0, 1.0);
    vec3 light = mix(mix(zenith, fog.rgb, fog.w), zenith, height * (2.0 - height));
    float cover = clouds(to, rim);
    light = mix(light, max(fog.rgb, zenith) * 1.15 + sun.rgb * 0.03, 0.7 * fog.w * cover);
    if (equator.w > 0.0 && to.y > 0.0) {
        float open = clamp(2.0 - 3.3 * murk, 0.0, 1.0) * (1.0 - cover) * height;
        light += vec3(0.8, 0.9, 1.0) * (min(8.0 * equator.w, 1.0) * open * stars(to));
    }
    float near = max(dot(to, toSun.xyz), 0.0);
    light += sun.rgb * (pow(near, 12.0) * 0.10 + pow(near, 900.0) * 4.0);
#ifdef DIRECT
    light = develop(light);
#endif
    result = vec4(light, 1.0);
}
)";

/// Ground whose colours are in a picture of the same view.
inline constexpr const char* LaidGroundVertexText = R"(
void main() {
    gl_Position = toClip * vec4(lifted(vec4(position, 1.0) * findPose()), 1.0);
}
)";

inline constexpr const char* LaidGroundFragmentText = R"(
uniform sampler2D picture;
uniform vec2 pixel;
out vec4 result;

void main() {
    result = texture(picture, gl_FragCoord.xy * pixel);
}
)";

inline constexpr const char* ShadowVertexText = R"(
layout(location = 2) in vec2 uv;

out vec2 place;

void main() {
    vec3 world = lifted(vec4(position, 1.0) * findPose());
    place = uv;
    gl_Position = vec4((toShadowMap * vec4(world, 1.0)).xyz * 2.0 - 1.0, 1.0);
}
)";

inline constexpr const char* ShadowFragmentText = R"(
in vec2 place;
uniform sampler2D baseMap;
uniform vec4 basePlace;
uniform vec4 finish;

void main() {
#ifdef CUTOUT
    if (texture(baseMap, place * basePlace.xy + basePlace.zw).a < finish.w) {
        discard;
    }
#endif
}
)";

}  // namespace Ordovan::Engine
