# Grains that drift around the eye: a cube of them which comes in again where it goes out.
shader Corvanthe/Weather/Dance
queue 3000
texture _MainTex white
colour _Color 1 1 1 1
number _Range 4
number _RangeR 0.25
number _Size 0.1
number _AlphaNear 0.2
number _AlphaFar 0.2
vector _MoveTotal 0 0 0 0
vector _Flutter 0 0 0 0
pass
  blend 5 10
  depth write 0
  cull 0
vertex
out vec2 vUv;
out float vAlpha;
const float Waves = _SceneRound / 6.2831853; // whole ones in each round of the time
void main() {
    vUv = aUv0.xy;
    vec3 own = fract(aPosition * _RangeR * 3.7) * 6.2831853;
    vec3 flutter = _Flutter.xyz * sin(own + _SceneTime * round(Waves * (1.0 + own.yzx * 0.3)) / Waves);
    vec3 centre = uCameraPosition;
    vec3 off = aPosition + _MoveTotal.xyz + flutter - centre;
    off -= floor(off * _RangeR * 0.5 + 0.5) * 2.0 * _Range;
    vec4 seen = uView * vec4(centre + off, 1.0);
    float far = length(off) * _RangeR;
    vAlpha = smoothstep(0.0, _AlphaNear, far) * (1.0 - smoothstep(1.0 - _AlphaFar, 1.0, far));
    seen.xy += (aUv0.xy - 0.5) * _Size;
    gl_Position = uProjection * seen;
}
fragment
in vec2 vUv;
in float vAlpha;
void main() {
    oColour = texture(_MainTex, vUv) * _Color;
    oColour.a *= vAlpha;
}
end
