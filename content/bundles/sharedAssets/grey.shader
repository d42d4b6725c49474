# Pictures of what can't be used now: their colours are gone by as much as _Grey says.
shader Corvanthe/UI/Grey
queue 3000
texture _MainTex white
number _Grey 1
pass
  blend 5 10
  depth test 8 write 0
  cull 0
fragment
void main() {
    vec4 colour = texture(_MainTex, vUv) * vColour;
    float light = dot(colour.rgb, vec3(0.299, 0.587, 0.114));
    oColour = vec4(mix(colour.rgb, vec3(light), _Grey), colour.a);
}
end
