# A label over a cell: a disc with a mark of the sheet, and a smaller one at its side. All four corners lie at one point;
# the second texture coordinates tell how far beside it, as widgets count.
shader Corvanthe/Frontier/Label*
queue 3050
texture _MainTex white
colour _Color 0.09 0.14 0.23 0.95
colour _Rim 1 1 1 1
number _Size 84
number _Tail 1
number _Mark 0
number _Badge -1
number _ShiftY 0
number _MultA 1
keywords NAME_FADING
pass
  blend 5 10
  depth test 8 write 0
  cull 0
vertex
out vec2 vUv;
void main() {
    vec4 at = uViewProjection * (uModel * vec4(aPosition, 1.0));
    vec2 beside = aUv1.xy + vec2(0.0, _ShiftY) + (aUv0.xy - vec2(0.5, _Tail > 0.5 ? 0.0 : 0.5)) * _Size;
    float unit = min(uScreen.x / 720.0, uScreen.y / 1280.0);
    gl_Position = at + vec4(beside * unit * 2.0 * uScreen.zw * at.w, 0.0, 0.0);
    vUv = aUv0.xy;
}
fragment
in vec2 vUv;
float mark(float which, vec2 at) {
    vec2 inside = step(vec2(0.0), at) * step(at, vec2(1.0));
    vec2 cell = vec2(mod(which, 4.0), 3.0 - floor(which / 4.0));
    return which < 0.0 ? 0.0 : texture(_MainTex, (cell + clamp(at, 0.01, 0.99)) * 0.25).a * inside.x * inside.y;
}
void main() {
    vec2 p = vUv * 2.0 - vec2(1.0, _Tail > 0.5 ? 1.2 : 1.0);
    float disc = 0.78 - length(p);
    float tail = p.y < -0.4 ? (p.y + 1.18) * 0.62 - abs(p.x) : -1.0; // points to its cell
    float shape = _Tail > 0.5 ? max(disc, tail) : disc, soft = fwidth(p.x) * 1.5;
    vec4 colour = mix(_Rim, _Color, smoothstep(0.07, 0.07 + soft, shape));
    colour.rgb = mix(colour.rgb, vec3(1.0), mark(_Mark, p / 1.25 + 0.5));
    vec2 corner = p - vec2(0.6, -0.42);
    float badge = _Badge < 0.0 ? -1.0 : 0.36 - length(corner);
    vec4 small = vec4(mix(_Rim.rgb, vec3(0.05, 0.08, 0.14), mark(_Badge, corner / 0.66 + 0.5)), 1.0);
    float isSmall = smoothstep(0.0, soft, badge);
    colour = mix(colour, small, isSmall);
    oColour = vec4(colour.rgb, colour.a * max(smoothstep(0.0, soft, shape), isSmall) * _MultA);
}
end
