# _Parameter: how wide, nothing, from which brightness on, how strong.
shader Hvc/Photo/Bloom
texture _MainTex white
texture _Bloom black
vector _Parameter 1 0 0.5 0
pass add
  depth test 8 write 0
  cull 0
fragment
void main() {
    vec4 picture = texture(_MainTex, vUv);
    vec3 light = texture(_Bloom, vUv).rgb * _Parameter.w;
    oColour = vec4(picture.rgb + light * (1.0 - picture.rgb * 0.5), picture.a);
}
end
pass bright
  depth test 8 write 0
  cull 0
fragment
void main() {
    vec3 colour = texture(_MainTex, vUv).rgb;
    oColour = vec4(max(colour - _Parameter.z, vec3(0.0)) / max(1.0 - _Parameter.z, 0.05), 1.0);
}
end
pass up
  depth test 8 write 0
  cull 0
fragment
void main() {
    float step = _Parameter.x / float(textureSize(_MainTex, 0).y);
    vec4 sum = texture(_MainTex, vUv) * 0.36;
    sum += (texture(_MainTex, vUv + vec2(0.0, step)) + texture(_MainTex, vUv - vec2(0.0, step))) * 0.24;
    oColour = sum + (texture(_MainTex, vUv + vec2(0.0, step * 2.0)) + texture(_MainTex, vUv - vec2(0.0, step * 2.0))) * 0.08;
}
end
pass across
  depth test 8 write 0
  cull 0
fragment
void main() {
    float step = _Parameter.x / float(textureSize(_MainTex, 0).x);
    vec4 sum = texture(_MainTex, vUv) * 0.36;
    sum += (texture(_MainTex, vUv + vec2(step, 0.0)) + texture(_MainTex, vUv - vec2(step, 0.0))) * 0.24;
    oColour = sum + (texture(_MainTex, vUv + vec2(step * 2.0, 0.0)) + texture(_MainTex, vUv - vec2(step * 2.0, 0.0))) * 0.08;
}
end
