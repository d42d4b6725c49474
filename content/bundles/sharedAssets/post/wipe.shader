# A graphic that comes and goes behind a noisy edge: at _Pos 0 it is whole, at 1 gone.
shader Hvc/Common/UINoiseWipeFx
queue 3000
texture _MainTex white
texture _NoiseTex grey
texture _MaskTex white
number _Pos 0
number _InvWidth 2.33
number _PowerS 0.18
number _PowerC 0.46
number _PowerDN 0.1
integer _BlendSrc 5
integer _BlendDst 10
pass
  blend _BlendSrc _BlendDst
  depth test 8 write 0
  cull 0
fragment
void main() {
    float noise = texture(_NoiseTex, fract(vUv + vec2(0.0, _UnscaledTime.y * 0.1))).r;
    float wide = 1.0 / max(_InvWidth, 0.01);
    float there = clamp((1.0 - vUv.x + (noise - 0.5) * 0.3 - _Pos * (1.3 + wide) + 0.15 + wide) * _InvWidth, 0.0, 1.0);
    float edge = there * (1.0 - there) * 4.0 * texture(_MaskTex, vUv).a;
    vec4 picture = texture(_MainTex, vUv + vec2((noise - 0.5) * _PowerS * edge, 0.0)) * vColour;
    picture.rgb += edge * _PowerC + (noise - 0.5) * _PowerDN * edge;
    oColour = vec4(picture.rgb, picture.a * there);
}
end
