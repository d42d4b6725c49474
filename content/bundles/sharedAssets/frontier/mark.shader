# A mark of the sheet that lies flat on a cell, and a smaller one at its corner.
shader Corvanthe/Frontier/Mark*
queue 2610
texture _MainTex white
colour _Color 1 1 1 0.5
number _Mark 0
number _Badge -1
number _MultA 1
keywords NAME_FADING
pass
  blend 5 10
  depth write 0
  cull 0
fragment
float mark(float which, vec2 at) {
    vec2 inside = step(vec2(0.0), at) * step(at, vec2(1.0));
    vec2 cell = vec2(mod(which, 4.0), 3.0 - floor(which / 4.0));
    return which < 0.0 ? 0.0 : texture(_MainTex, (cell + clamp(at, 0.01, 0.99)) * 0.25).a * inside.x * inside.y;
}
void main() {
    float shape = _Badge < 0.0 ? mark(_Mark, vUv)
                               : max(mark(_Mark, (vUv - vec2(0.3, 0.15)) / 0.7), mark(_Badge, (vUv - vec2(-0.05, 0.2)) / 0.5));
    oColour = vec4(_Color.rgb, _Color.a * shape * _MultA);
}
end
