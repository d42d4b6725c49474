# One more round of blur, as wide as _Power says.
shader Hvc/PostFx/Soften
texture _MainTex white
number _Power 1
pass
  depth test 8 write 0
  cull 0
fragment
void main() {
    vec2 wide = uScreen.zw * _Power;
    vec4 sum = texture(_MainTex, vUv) * 2.0;
    for (int i = 0; i < 8; i++) {
        float angle = float(i) * 0.7853982 + 0.39;
        sum += texture(_MainTex, vUv + vec2(cos(angle), sin(angle)) * wide);
    }
    oColour = sum / 10.0;
}
end
