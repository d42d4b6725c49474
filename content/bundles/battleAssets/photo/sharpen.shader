# Strengthens what differs from its surroundings. Differences beyond the threshold count no more than it does, so that
# hard edges get no seams.
shader Hvc/Photo/HighPassFilter
texture _MainTex white
number _Intensity 0
number _Threshold 0.15
pass
  depth test 8 write 0
  cull 0
fragment
void main() {
    vec2 step = 1.5 / vec2(textureSize(_MainTex, 0));
    vec4 picture = texture(_MainTex, vUv);
    vec3 around = vec3(0.0);
    for (int i = 0; i < 8; i++) {
        float angle = float(i) * 0.7853982;
        around += texture(_MainTex, vUv + vec2(cos(angle), sin(angle)) * step).rgb;
    }
    vec3 detail = clamp(picture.rgb - around / 8.0, -_Threshold, _Threshold);
    oColour = vec4(clamp(picture.rgb + detail * _Intensity * 4.0, 0.0, 1.0), picture.a);
}
end
