# Blades and wings of light: white at their edge (u = 0), clear at their back (u = 1), and gone at their tip (v = 1).
shader Corvanthe/Effects/Blade
queue 3050
colour _Color 1 1 1 1
number _Solid 0.35 # what stays of it at its back
pass
  blend 5 10
  depth write 0
  cull 0
vertex
out vec2 vUv;
void main() {
    vUv = aUv0.xy;
    gl_Position = uViewProjection * (uModel * vec4(aPosition, 1.0));
}
fragment
in vec2 vUv;
void main() {
    float edge = smoothstep(0.42, 0.06, vUv.x);
    float there = mix(mix(1.0, _Solid, smoothstep(0.0, 0.9, vUv.x)), 1.0, edge * edge) * smoothstep(0.0, 0.04, vUv.x);
    there *= smoothstep(1.0, 0.62, vUv.y) * smoothstep(0.0, 0.06, vUv.y);
    oColour = vec4(mix(_Color.rgb * (1.12 - 0.3 * vUv.x), vec3(1.0), 0.85 * edge), there);
}
end
