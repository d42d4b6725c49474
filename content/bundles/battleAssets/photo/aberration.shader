# Towards the edge red and blue part.
shader Hvc/Photo/ChromaticAberration
texture _MainTex white
number _ChromaticAberration 0
pass plain
  depth test 8 write 0
  cull 0
fragment
void main() { oColour = texture(_MainTex, vUv); }
end
pass
  depth test 8 write 0
  cull 0
fragment
void main() {
    vec2 fromCentre = vUv * 2.0 - 1.0;
    vec2 shift = fromCentre * dot(fromCentre, fromCentre) * _ChromaticAberration / vec2(textureSize(_MainTex, 0));
    vec4 picture = texture(_MainTex, vUv);
    oColour = vec4(texture(_MainTex, vUv - shift).r, picture.g, texture(_MainTex, vUv + shift).b, picture.a);
}
end
