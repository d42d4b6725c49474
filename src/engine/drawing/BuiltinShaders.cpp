#include "engine/drawing/ShaderText.h"

namespace engine {
namespace {

constexpr std::string_view WIDGETS[] = {
    // What widgets are drawn with.
    R"(
shader Engine/Widget
queue 3000
texture _MainTex white
colour _Color 1 1 1 1
pass
  blend 5 10
  depth test 8 write 0
  cull 0
fragment
void main() { oColour = texture(_MainTex, vUv) * vColour * _Color; }
end
)",
    // Draws a mask's shape where it isn't see-through.
    R"(
shader Engine/Mask
queue 3000
texture _MainTex white
pass
  depth test 8 write 0
  cull 0
  mask 0
fragment
void main() {
    if (texture(_MainTex, vUv).a * vColour.a < 0.004) discard;
    oColour = vec4(0.0);
}
end
)",
    R"(
shader Engine/Texture
queue 2000
texture _MainTex white
colour _Color 1 1 1 1
pass
fragment
void main() { oColour = texture(_MainTex, vUv) * _Color; }
end
)",
    R"(
shader Engine/Texture/See-through
queue 3000
texture _MainTex white
colour _Color 1 1 1 1
pass
  blend 5 10
  depth write 0
fragment
void main() { oColour = texture(_MainTex, vUv) * vColour * _Color; }
end
)",
    R"(
shader Engine/VertexColour
queue 2000
colour _Color 1 1 1 1
pass
  cull 0
fragment
void main() { oColour = vColour * _Color; }
end
)",
    R"(
shader Engine/Sprite
queue 3000
texture _MainTex white
colour _Color 1 1 1 1
pass
  blend 5 10
  depth write 0
  cull 0
fragment
void main() { oColour = texture(_MainTex, vUv) * vColour * _Color; }
end
)",
    R"(
shader Engine/Sprite/InFront
queue 3000
texture _MainTex white
colour _Color 1 1 1 1
pass
  blend 5 10
  depth test 8 write 0
  cull 0
fragment
void main() { oColour = texture(_MainTex, vUv) * vColour * _Color; }
end
)",
    // Pictures that come and go along a rule texture: at cutoff 1 nothing is
    // drawn, at 0 everything; dark places of the rule come first.
    R"(
shader Hvc/transition
queue 3000
texture _MainTex white
texture _RuleTex white
texture _SubTex clear
number _MainTexLevel 1
number _RuleTexLevel 1
number _SubTexLevel 1
number _Cutoff 0
number _Step 0.2
colour _Color 0 0 0 1
pass
  blend 5 10
  depth test 8 write 0
  cull 0
fragment
void main() {
    vec2 at = clamp(vUv, 0.0, 1.0);
    float lit = exp(-3.0 * length(vUv - at)); // beside the picture
    vec4 before = textureSize(_MainTex, 0).x > 1 ? vec4(0.0, 0.0, 0.0, 1.0) : vec4(1.0); // pictures come out of the dark
    vec4 picture = mix(before, texture(_MainTex, at), _MainTexLevel) * _Color;
    picture.rgb *= lit;
    vec4 sub = texture(_SubTex, vUv * _SubTex_ST.xy + _SubTex_ST.zw);
    picture.rgb = mix(picture.rgb, sub.rgb, sub.a * _SubTexLevel);
    float edge = max(_Step, 0.001);
    float ruled = clamp(((1.0 - _Cutoff) * (1.0 + edge) - texture(_RuleTex, at).r) / edge, 0.0, 1.0);
    float isThere = textureSize(_RuleTex, 0).x > 1 ? _RuleTexLevel : 0.0; // without a rule all places come alike
    picture.a *= mix(1.0 - _Cutoff, ruled, isThere) * vColour.a;
    oColour = picture;
}
end
)"};

constexpr std::string_view FILTERS[] = {
    // What whole pictures go through.
    R"(
shader Hvc/Copy
texture _MainTex white
integer _ColorMask 15
pass
  depth test 8 write 0
  cull 0
  mask _ColorMask
fragment
void main() { oColour = texture(_MainTex, vUv); }
end
)",
    // _Step is the distance between two samples, in parts of the picture.
    R"(
shader Engine/Filter/Blur
texture _MainTex white
vector _Step 0 0 0 0
pass
  depth test 8 write 0
  cull 0
fragment
void main() {
    const float weights[4] = float[4](0.2270, 0.1946, 0.1216, 0.0703);
    vec4 sum = texture(_MainTex, vUv) * weights[0];
    for (int i = 1; i < 4; ++i)
        sum += (texture(_MainTex, vUv + _Step.xy * float(i)) + texture(_MainTex, vUv - _Step.xy * float(i))) * weights[i];
    oColour = sum;
}
end
)",
    R"(
shader Engine/Filter/Bloom
texture _MainTex white
texture _Bloom black
number _Threshold 0.5
number _Intensity 1
pass bright
  depth test 8 write 0
  cull 0
fragment
void main() { oColour = max(texture(_MainTex, vUv) - vec4(_Threshold), vec4(0.0)); }
end
pass add
  depth test 8 write 0
  cull 0
fragment
void main() {
    vec4 picture = texture(_MainTex, vUv);
    vec3 glow = clamp(texture(_Bloom, vUv).rgb * _Intensity, 0.0, 1.0);
    oColour = vec4(picture.rgb + glow * (1.0 - picture.rgb), picture.a); // what is bright keeps its colour
}
end
)",
    R"(
shader Engine/Filter/Vignette
texture _MainTex white
number _Intensity 0
number _Aberration 0
pass
  depth test 8 write 0
  cull 0
fragment
void main() {
    vec2 fromCentre = vUv * 2.0 - 1.0;
    float far = dot(fromCentre, fromCentre);
    vec2 shift = fromCentre * far * _Aberration * uScreen.zw;
    vec4 picture = texture(_MainTex, vUv);
    picture.r = texture(_MainTex, vUv - shift).r;
    picture.b = texture(_MainTex, vUv + shift).b;
    oColour = vec4(picture.rgb * max(0.0, 1.0 - far * 0.5 * _Intensity), picture.a);
}
end
)",
    R"(
shader Engine/Filter/Sepia
texture _MainTex white
pass
  depth test 8 write 0
  cull 0
fragment
void main() {
    vec4 picture = texture(_MainTex, vUv);
    float grey = dot(picture.rgb, vec3(0.299, 0.587, 0.114));
    oColour = vec4(clamp(vec3(grey) + vec3(0.191, -0.054, -0.221), 0.0, 1.0), picture.a);
}
end
)",
    R"(
shader Engine/Filter/Noise
texture _MainTex white
number _Intensity 0.25
number _Scratch 0
number _Seed 0
pass
  depth test 8 write 0
  cull 0
fragment
float noise(vec2 at) { return fract(sin(dot(at, vec2(12.9898, 78.233)) + _Seed) * 43758.5453); }
void main() {
    vec4 picture = texture(_MainTex, vUv);
    float grain = noise(floor(vUv * uScreen.xy * 0.5)) - 0.5;
    float line = step(0.997, noise(vec2(floor(vUv.x * uScreen.x * 0.5), 1.0)));
    oColour = vec4(clamp(picture.rgb + grain * _Intensity + line * _Scratch, 0.0, 1.0), picture.a);
}
end
)",
    // Which way each place of the picture has gone since the last frame, and the light that it has left there.
    R"(
shader Engine/Filter/MotionBlur
texture _MainTex white
vector _AlongX 1 0 0 0
vector _AlongY 0 1 0 0
vector _Before 0 0 1 0
number _Amount 0.5
pass
  depth test 8 write 0
  cull 0
fragment
void main() {
    vec2 here = vUv * 2.0 - 1.0;
    vec3 before = _AlongX.xyz * here.x + _AlongY.xyz * here.y + _Before.xyz;
    vec2 way = (here - before.xy / before.z) * 0.5 * _Amount;
    vec4 sum = vec4(0.0);
    for (int i = 0; i < 8; ++i) sum += texture(_MainTex, clamp(vUv + way * (float(i) / 7.0 - 0.5), 0.0, 1.0));
    oColour = sum / 8.0;
}
end
)",
    // First what nobody sees, to learn whether something covers the star; then the light. The first place in vUv also
    // tells the shape: a glow, a disc with a bright edge, a streak.
    R"(
shader Engine/Flare
queue 3900
pass ask
  depth test 4 write 0
  cull 0
  mask 0
fragment
void main() { oColour = vec4(0.0); }
end
pass show
  blend 1 1
  depth test 8 write 0
  cull 0
fragment
void main() {
    float shape = floor(vUv.x / 2.0);
    vec2 at = vec2(vUv.x - shape * 2.0, vUv.y) * 2.0 - 1.0;
    float away = length(at), light = 0.0;
    if (shape < 0.5) light = pow(max(0.0, 1.0 - away), 3.0);
    else if (shape < 1.5) light = smoothstep(1.0, 0.94, away) * (0.4 + 0.6 * pow(away, 4.0));
    else light = pow(max(0.0, 1.0 - abs(at.x)), 2.0) * exp(-abs(at.y) * 90.0);
    oColour = vec4(vColour.rgb * vColour.a * light, 0.0);
}
end
)"};

// One source for all characters. The words of a name choose what it does: SHINY, MATCAP, NOIZE, STEALTH ...
// Eyes, brows and mouths are EYEBROWS: flat, without an outline. On a FACE no shade falls across it.
constexpr std::string_view TOON = R"(
shader Mirel/Mirel_Toon_Line_*
queue 2000
texture _MainTex white
texture _SphereTex black
texture _CapTex black
texture _NoiseTex white
colour _Color 1 1 1 1
colour _BaseColor 1 1 1 1
colour _AmbientColor 0 0 0 0
colour _AmbientLight 0 0 0 0
colour _EmissionColor 0 0 0 0
colour _RimColor 0 0 0 0
colour _FogColor 0 0 0 0
colour _CheekColor 1 1 1 0
colour _LineColor 0.2 0.15 0.2 1
colour _ShadeColor 0.70 0.60 0.80 1
colour _StageLit 1 1 1 1 # what the stage's light makes of the side that it falls on,
colour _StageShade 1 1 1 1 # of the other one,
colour _StageEdge 0.42 0.27 0.16 0 # and what shines past her from behind
vector _LightDirection -0.4 0.8 0.6 0 # as the camera sees it: from over the viewer's left shoulder
number _LineWidth 2
number _Cutoff 1
number _FxRate 0
number _SphereMapRate 0.5
number _ZOffset 0
number _StColOfs 0
number _EdgeA 1 # of the outline
number _Skin 0 # 1 on skin
keywords NAME_SHINY NAME_MATCAP NAME_NOIZE NAME_STEALTH NAME_CLONE NAME_EYEBROWS NAME_FACE NAME_HAIR NAME_ADD NAME_PHANTOM
fragment
// Leaves places out, the more the less of it is there.
void dither(float there) {
    if (there < 0.999 && there <= fract(52.9829189 * fract(dot(gl_FragCoord.xy, vec2(0.06711056, 0.00583715))))) discard;
}
end
pass body
vertex
// What is the same for all of a thing. Colours come this way, too: to software that draws, things with the same values
// for the fragments are one.
flat out vec3 vLit, vShade, vLight;
flat out vec2 vBehind;
out vec2 vUv;
out vec3 vNormal, vWorld;
// Skin keeps its warmth: the blue of a night would turn it grey, an evening orange. Who stands there as a shadow stays one.
vec3 falls(vec3 light) {
    float there = dot(light, vec3(0.4, 0.45, 0.15));
    float much = clamp(1.0 + 4.0 * (light.b - light.r), 0.45, 1.0) * smoothstep(0.1, 0.4, there);
    vec3 warm = pow(there, 0.7) * mix(vec3(1.4, 0.95, 0.92), vec3(1.0), there);
    return mix(light, warm, 0.85 * _Skin * much);
}
void main() {
    vec3 tone = _Color.rgb * _BaseColor.rgb, all = mix(vec3(1.0), _AmbientColor.rgb, _AmbientColor.a);
    vLit = tone * falls(all * _StageLit.rgb);
    vShade = tone * falls(all * _StageShade.rgb) * mix(_ShadeColor.rgb, vec3(0.88, 0.68, 0.70), _Skin);
    vLight = normalize(_LightDirection.xyz);
    vBehind = normalize(vec2(-_LightDirection.x, _LightDirection.y));
    vUv = aUv0.xy * _MainTex_ST.xy + _MainTex_ST.zw;
    vec4 world = uModel * vec4(aPosition, 1.0);
    vWorld = world.xyz;
    vNormal = mat3(uModel) * aNormal;
    gl_Position = uViewProjection * world;
}
fragment
flat in vec3 vLit, vShade, vLight;
flat in vec2 vBehind;
in vec2 vUv;
in vec3 vNormal, vWorld;
void main() {
    dither(_Cutoff);
    vec3 base = texture(_MainTex, vUv).rgb;
#ifdef NAME_EYEBROWS
    oColour = vec4(base * vLit, 1.0);
#ifdef NAME_PHANTOM
    oColour.rgb = mix(oColour.rgb, vec3(0.32, 0.74, 1.0) * (0.15 + dot(oColour.rgb, vec3(0.3, 0.5, 0.2))), _FxRate);
#endif
    return;
#endif
    vec3 normal = normalize(vNormal);
    vec3 toEye = normalize(uCameraPosition - vWorld);
    vec3 seen = mat3(uView) * normal;
#ifdef NAME_FACE
    seen = normalize(vec3(seen.xy * 0.4, 0.35 + max(seen.z, 0.0) * 0.6)); // only below the chin it gets dark
#endif
    float lit = smoothstep(-0.02, 0.06, dot(seen, vLight));
    vec3 colour = base * mix(vShade, vLit, lit);
#ifndef NAME_FACE
    colour *= mix(vec3(0.90, 0.85, 0.91), vec3(1.04, 1.02, 1.0), smoothstep(-0.8, 0.3, normal.y)); // the sky is above
#endif
    colour *= vec3(1.0) + _AmbientLight.rgb;
#ifdef NAME_MATCAP
    colour += texture(_CapTex, seen.xy * 0.5 + 0.5).rgb * _SphereMapRate;
#endif
    float aside = 1.0 - clamp(dot(normal, toEye), 0.0, 1.0);
    float rim = aside * aside * aside;
#ifdef NAME_CLONE
    rim = rim * 0.7 + 0.3;
#endif
#ifdef NAME_SHINY
    // Her edges take the glow's colour; what lies between them stays as it is, and her face nearly so.
    float strength = max(_RimColor.r, max(_RimColor.g, _RimColor.b));
    vec3 glow = mix(vec3(1.0), _RimColor.rgb / max(strength, 0.001), 0.8);
#ifdef NAME_FACE
    rim = 0.3 * smoothstep(0.7, 1.0, aside);
#else
    rim = 0.04 + 0.7 * smoothstep(0.5, 0.95, aside) * (1.0 - 0.4 * _Skin);
#endif
    colour = mix(colour, glow, rim * min(strength, 1.0)) + _EmissionColor.rgb;
#else
    colour += _RimColor.rgb * rim + _EmissionColor.rgb;
#endif
#ifndef NAME_FACE
    float bright = max(colour.r, max(colour.g, colour.b));
    colour += _StageEdge.rgb * (0.1 + 0.9 * bright * bright) * // dark cloth would look rusty
              smoothstep(0.52, 0.62, aside) * smoothstep(-0.1, 0.5, dot(seen.xy, vBehind));
#endif
    colour = mix(colour, _FogColor.rgb, _FogColor.a);
#ifdef NAME_STEALTH
    // First she turns to light, then only her rim is left, and at 1 nothing.
    colour = mix(colour, vec3(0.35, 0.75, 1.0) * (0.35 + rim * 1.6), smoothstep(0.0, 0.5, _StColOfs));
    if (rim * 1.2 + 0.35 < smoothstep(0.2, 1.0, _StColOfs) * 1.6) discard;
#endif
#ifdef NAME_PHANTOM
    // A picture that comes over the air: cold light in lines, and nothing between them.
    float line = abs(fract(vWorld.y * 70.0) - 0.5) * 2.0;
    if (line < _FxRate * (0.55 - rim * 0.5)) discard;
    vec3 signal = vec3(0.32, 0.74, 1.0) * (0.22 + dot(colour, vec3(0.25, 0.45, 0.15)) + rim * 1.4);
    colour = mix(colour, signal, _FxRate);
#endif
    oColour = vec4(colour, 1.0);
}
end
# After the body, which hides most of it; where both are equally far the body stays.
pass line
  unless NAME_EYEBROWS NAME_ADD
  depth test 2
  cull 1
vertex
flat out vec3 vTone; // a darker one of its own
out vec2 vUv;
void main() {
    vTone = _LineColor.rgb * _Color.rgb;
    vUv = aUv0.xy;
    vec4 world = uModel * vec4(aPosition, 1.0);
    float width = _LineWidth;
#ifdef NAME_SHINY
    // Light round all of her: it lies so far behind that none of it falls between her parts.
    float glow = min(1.0, max(_RimColor.r, max(_RimColor.g, _RimColor.b)));
    world.xyz += normalize(world.xyz - uCameraPosition) * 0.35 * glow;
    width += 2.5 * glow;
#endif
    vec4 at = uViewProjection * world;
    vec2 outward = (uViewProjection * (uModel * vec4(aNormal, 0.0))).xy * uScreen.xy;
    float far = length(outward);
    // As wide as the screen shows it near by, thinner in the distance.
    if (far > 0.0) at.xy += outward / far * uScreen.zw * width * 1.5 * min(at.w, 5.0);
    gl_Position = at;
}
fragment
flat in vec3 vTone;
in vec2 vUv;
void main() {
    dither(min(_Cutoff, _EdgeA));
#ifdef NAME_STEALTH
    if (_StColOfs > 0.1) discard;
#endif
#ifdef NAME_PHANTOM
    if (_FxRate > 0.5) discard;
#endif
    oColour = vec4(texture(_MainTex, vUv).rgb * vTone, 1.0);
#ifdef NAME_SHINY
    float strength = max(_RimColor.r, max(_RimColor.g, _RimColor.b));
    oColour.rgb = mix(oColour.rgb, mix(vec3(1.0), _RimColor.rgb / max(strength, 0.001), 0.65), min(strength, 1.0));
#endif
}
end
)";

}

const std::vector<std::string_view>& builtinShaders() {
    static const std::vector<std::string_view> all = [] {
        std::vector<std::string_view> texts(std::begin(WIDGETS), std::end(WIDGETS));
        texts.insert(texts.end(), std::begin(FILTERS), std::end(FILTERS));
        texts.push_back(TOON);
        return texts;
    }();
    return all;
}

}
