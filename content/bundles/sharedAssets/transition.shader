# A picture that goes along a mask, first where that is light: all of it is there at _Progress 1. The greater _Bias, the
# sharper its edge.
shader Corvanthe/UI/Transition
queue 3000
texture _MainTex white
texture _MaskTex white
colour _FadeColor 1 1 1 1
number _Progress 1
number _Bias 1
number _InvAlpha 0
number _InvColor 0
number _UVOffsetX 0
number _UVOffsetY 0
number _UVScaleX 1
number _UVScaleY 1
pass
  blend 5 10
  depth test 8 write 0
  cull 0
fragment
void main() {
    vec4 colour = texture(_MainTex, vUv) * vColour * _FadeColor;
    colour.rgb = mix(colour.rgb, 1.0 - colour.rgb, _InvColor);
    float mask = texture(_MaskTex, (vUv - vec2(_UVOffsetX, _UVOffsetY)) * vec2(_UVScaleX, _UVScaleY)).r;
    mask = mix(mask, 1.0 - mask, _InvAlpha);
    oColour = vec4(colour.rgb, colour.a * clamp(_Progress * (_Bias + 1.0) - mask * _Bias, 0.0, 1.0));
}
end
