# Milk in a glass that is narrower at its foot. The offset of the picture tells how far it has risen.
shader Corvanthe/Cow/Milk
queue 3000
texture _MainTex white
pass
  blend 5 10
  depth write 0
fragment
void main() {
    vec2 at = (vUv - _MainTex_ST.zw) / _MainTex_ST.xy;
    float foot = clamp(1.0 - at.y / 0.09, 0.0, 1.0);
    float side = mix(0.115, 0.0125, at.y) + 0.07 * foot * foot;
    oColour = texture(_MainTex, vUv);
    oColour.a *= step(side, min(at.x, 1.0 - at.x));
}
end
