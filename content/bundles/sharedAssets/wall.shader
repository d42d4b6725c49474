# The wall at the edge of the field: a net of six-cornered cells that shines near its foot and fades upwards and to its
# sides. What would stand between the camera and who is filmed isn't there.
shader Corvanthe/Battle/Wall
queue 3000
colour _Color 1 0.5 0.2 1
pass
  blend 5 1
  depth write 0
  cull 0
fragment
float seam(vec2 p) { // 0 on the line between two cells
    const vec2 s = vec2(1.0, 1.7320508);
    vec2 a = mod(p, s) - s * 0.5, b = mod(p - s * 0.5, s) - s * 0.5;
    vec2 g = abs(dot(a, a) < dot(b, b) ? a : b);
    return 0.5 - max(g.x, dot(g, s * 0.5));
}
void main() {
    float line = 1.0 - smoothstep(0.008, 0.05, seam(vUv * vec2(20.0, 7.7)));
    float fade = pow(1.0 - vUv.y, 2.0) * smoothstep(0.0, 0.4, vUv.x) * smoothstep(1.0, 0.6, vUv.x);
    fade *= smoothstep(5.0, 8.0, 1.0 / gl_FragCoord.w);
    oColour = vec4(_Color.rgb, _Color.a * fade * (0.06 + 0.5 * line));
}
end
