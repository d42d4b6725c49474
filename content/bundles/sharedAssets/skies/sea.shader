# A painted sea: patches of a lighter and a darker tone, with crests of light. They melt into each other towards the
# horizon, where each would be smaller than a pixel. One unit of _Waves is a patch.
shader Corvanthe/Sky/Sea
queue 2000
colour _Deep 0.02 0.14 0.28 1
colour _Shine 0.55 0.80 0.95 1
number _Waves 60
pass
  cull 0
vertex
out vec3 vWorld;
out vec2 vUv;
void main() {
    vec4 world = uModel * vec4(aPosition, 1.0);
    vWorld = world.xyz;
    vUv = aUv0.xy;
    gl_Position = uViewProjection * world;
}
fragment
in vec3 vWorld;
in vec2 vUv;
float grain(vec2 at) {
    vec3 p = fract(vec3(at.xyx) * 0.1031);
    p += dot(p, p.yzx + 33.33);
    return fract((p.x + p.y) * p.z);
}
float swell(vec2 at) {
    vec2 cell = floor(at), t = fract(at);
    t = t * t * (3.0 - 2.0 * t);
    return mix(mix(grain(cell), grain(cell + vec2(1, 0)), t.x), mix(grain(cell + vec2(0, 1)), grain(cell + vec2(1, 1)), t.x), t.y);
}
// How much of a pixel lies above the line.
float above(float value, float line, float soft) { return clamp((value - line) / soft + 0.5, 0.0, 1.0); }
void main() {
    vec2 at = vUv * _Waves * vec2(1.0, 1.6);
    float t = (0.5 * _SceneRound - abs(_SceneTime - 0.5 * _SceneRound)) * 0.35; // there and back: it never repeats itself
    vec2 bent = at + 0.35 * vec2(swell(at * 0.7 + t), swell(at * 0.7 - t));
    float height = 0.6 * swell(bent + vec2(t, 0.0)) + 0.4 * swell(bent * 2.3 - vec2(t * 1.3, t));
    float size = length(fwidth(at));
    float soft = 0.012 + size * 1.1;
    float near = 1.0 - smoothstep(0.12, 0.75, size);

    vec3 eye = normalize(uCameraPosition - vWorld);
    float far = pow(1.0 - max(eye.y, 0.0), 7.0);
    vec3 body = mix(_Deep.rgb, _Shine.rgb, far * 0.9);
    float tone = above(height, 0.50, soft) - above(0.40, height, soft);
    float crest = above(0.016 + size * 0.05, abs(height - 0.60), soft * 0.6);
    vec3 lit = mix(body, _Shine.rgb, 0.22);
    vec3 dark = mix(body, _Deep.rgb * 0.72, 0.30);
    vec3 colour = tone > 0.0 ? mix(body, lit, tone) : mix(body, dark, -tone);
    colour = mix(colour, mix(_Shine.rgb, vec3(1.0), 0.6), crest * 0.75);
    oColour = vec4(mix(body, colour, near), 1.0);
}
end
