shader Hvc/Photo/SeparableBlur
texture _MainTex white
vector offsets 0 0 0 0
pass
  depth test 8 write 0
  cull 0
fragment
void main() {
    vec2 step = offsets.xy;
    vec4 sum = texture(_MainTex, vUv) * 0.4;
    sum += (texture(_MainTex, vUv + step) + texture(_MainTex, vUv - step)) * 0.15;
    sum += (texture(_MainTex, vUv + step * 2.0) + texture(_MainTex, vUv - step * 2.0)) * 0.1;
    oColour = sum + (texture(_MainTex, vUv + step * 3.0) + texture(_MainTex, vUv - step * 3.0)) * 0.05;
}
end
