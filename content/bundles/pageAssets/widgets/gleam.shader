# Light that runs across a rare icon, aslant, and shows it below.
shader Corvanthe/Gleam
queue 3000
texture _MainTex white
texture _GradTex clear
number _GradScl 1
number _GradOfs 0
pass
  blend 5 1
  depth test 8 write 0
  cull 0
fragment
void main() {
    float across = vUv.x + (vUv.y - 0.5) * 0.32;
    vec4 light = texture(_GradTex, vec2(clamp((across - 0.5) * _GradScl + 0.5 + _GradOfs, 0.0, 1.0), 0.5));
    oColour = vec4(light.rgb, light.a * vColour.a);
}
end
