# The wall at the edge of the field: a net that shines where it stands and fades upwards and to its sides.
shader Corvanthe/Battle/Wall
queue 3000
colour _Color 1 0.5 0.2 1
pass
  blend 5 1
  depth write 0
  cull 0
fragment
void main() {
    vec2 p = vUv * vec2(24.0, 10.0);
    vec2 cell = vec2(p.x + 0.5 * mod(floor(p.y), 2.0), p.y);
    vec2 edge = abs(fract(cell) - 0.5) * 2.0;
    float line = smoothstep(0.8, 1.0, max(edge.x, edge.y));
    float fade = pow(1.0 - vUv.y, 1.5) * smoothstep(0.0, 0.3, vUv.x) * smoothstep(1.0, 0.7, vUv.x);
    oColour = vec4(_Color.rgb, _Color.a * fade * (0.12 + 0.8 * line));
}
end
