# A band of colours that wanders over the picture along a rule, and pulls at it.
shader Hvc/Page/Frame/Hanger/GradWipeFx
texture _MainTex white
texture _RuleTex white
texture _GradTex clear
matrix _uvTrans
number _distPow 0
number _gradOfs 0
number _gradScl 1
pass
  depth test 8 write 0
  cull 0
fragment
void main() {
    vec2 at = (_uvTrans * vec4(vUv, 0.0, 1.0)).xy + 0.5;
    float rule = texture(_RuleTex, at).r;
    vec4 band = texture(_GradTex, vec2((rule - _gradOfs) / max(_gradScl, 0.001), 0.5));
    vec3 picture = texture(_MainTex, vUv + vec2(band.a * _distPow, 0.0)).rgb;
    oColour = vec4(picture + band.rgb * band.a, 1.0);
}
end
