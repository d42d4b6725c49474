# A gradient that adds itself to an image, by its alpha.
shader Hvc/UIImg/GradAdd_A
queue 3000
texture _MainTex white
texture _GradTex clear
number _GradScl 1
number _GradOfs 0
pass
  blend 5 10
  depth test 8 write 0
  cull 0
fragment
void main() {
    vec4 picture = texture(_MainTex, vUv) * vColour;
    vec4 added = texture(_GradTex, vec2((vUv.x - 0.5) * _GradScl + 0.5 + _GradOfs, 0.5));
    oColour = vec4(picture.rgb + added.rgb * added.a, picture.a);
}
end
