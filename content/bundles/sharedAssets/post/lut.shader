# Each colour becomes what the lookup texture has in its place: 16 squares in a row, blue from one to the next.
shader Hvc/PostFx/LUT
texture _MainTex white
texture _Lut white
number _Alpha 1
pass low
  depth test 8 write 0
  cull 0
fragment
vec3 graded(vec3 from, float slice) {
    return textureLod(_Lut, vec2((slice + (from.r * 15.0 + 0.5) / 16.0) / 16.0, (from.g * 15.0 + 0.5) / 16.0), 0.0).rgb;
}
void main() {
    vec4 picture = texture(_MainTex, vUv);
    vec3 from = clamp(picture.rgb, 0.0, 1.0);
    oColour = vec4(mix(picture.rgb, graded(from, floor(from.b * 15.0 + 0.5)), _Alpha), picture.a);
}
end
pass middle
  depth test 8 write 0
  cull 0
fragment
vec3 graded(vec3 from, float slice) {
    return textureLod(_Lut, vec2((slice + (from.r * 15.0 + 0.5) / 16.0) / 16.0, (from.g * 15.0 + 0.5) / 16.0), 0.0).rgb;
}
void main() {
    vec4 picture = texture(_MainTex, vUv);
    vec3 from = clamp(picture.rgb, 0.0, 1.0);
    float slice = min(floor(from.b * 15.0), 14.0);
    vec3 to = mix(graded(from, slice), graded(from, slice + 1.0), from.b * 15.0 - slice);
    oColour = vec4(mix(picture.rgb, to, _Alpha), picture.a);
}
end
pass high
  depth test 8 write 0
  cull 0
fragment
vec3 graded(vec3 from, float slice) {
    return textureLod(_Lut, vec2((slice + (from.r * 15.0 + 0.5) / 16.0) / 16.0, (from.g * 15.0 + 0.5) / 16.0), 0.0).rgb;
}
void main() {
    vec4 picture = texture(_MainTex, vUv);
    vec3 from = clamp(picture.rgb, 0.0, 1.0);
    float slice = min(floor(from.b * 15.0), 14.0);
    vec3 to = mix(graded(from, slice), graded(from, slice + 1.0), from.b * 15.0 - slice);
    to += (fract(52.98 * fract(dot(gl_FragCoord.xy, vec2(0.0671, 0.00584)))) - 0.5) / 255.0; // no steps in soft skies
    oColour = vec4(mix(picture.rgb, to, _Alpha), picture.a);
}
end
