shader Hvc/Photo/FilmGrain
texture _MainTex white
texture _NoiseTex grey
number _Scale 10
number _Intensity 0
pass
  depth test 8 write 0
  cull 0
fragment
void main() {
    vec4 picture = texture(_MainTex, vUv);
    vec2 size = vec2(textureSize(_MainTex, 0));
    float noise = texture(_NoiseTex, vec2(vUv.x * size.x / size.y, vUv.y) * _Scale).r - 0.5;
    float light = dot(picture.rgb, vec3(0.299, 0.587, 0.114));
    oColour = vec4(clamp(picture.rgb + noise * _Intensity * (1.0 - light * 0.6), 0.0, 1.0), picture.a);
}
end
