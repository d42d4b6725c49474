# A pane of glass with light on it. While it comes and goes its picture is torn.
shader Hvc/Page/Frame/Hanger/Pane
queue 3050
texture _MainTex white
texture _GlitchTex grey
colour _Color 1 1 1 1
number _GlitchPow 0
number _GlitchSpk 0
number _AdditionalA 1
pass
  blend 5 1
  depth write 0
  cull 0
fragment
void main() {
    float tear = texture(_GlitchTex, vUv * _GlitchTex_ST.xy + _GlitchTex_ST.zw).r - 0.5;
    vec4 picture = texture(_MainTex, clamp(vUv + vec2(tear * _GlitchPow, 0.0), 0.0, 1.0)) * _Color;
    picture.rgb += abs(tear) * _GlitchSpk;
    oColour = vec4(picture.rgb, picture.a * _AdditionalA);
}
end
