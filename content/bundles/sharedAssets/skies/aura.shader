# A glow that runs around the battle and carries the colours of what is seen in front of it.
shader Corvanthe/Sky/Aura
queue 1500
texture _CapTex grey
colour _Color 0 0 0 0
pass
  blend 5 1
  depth write 0
  cull 0
vertex
out vec2 vUv;
void main() {
    vUv = aUv0.xy;
    vec4 at = uProjection * vec4(mat3(uView) * mat3(uModel) * aPosition, 1.0);
    gl_Position = vec4(at.xy, at.w * 0.99999, at.w);
}
fragment
in vec2 vUv;
float wave(float slow, float fast) { // a sine, nearly
    float at = fract(vUv.x * slow + _SceneTime * fast * 0.15915494) - 0.5;
    return at * (16.0 * abs(at) - 8.0);
}
void main() {
    float line = 0.5 + 0.10 * wave(3.0, 0.31) + 0.05 * wave(7.0, -0.53);
    float veil = 0.6 + 0.25 * wave(23.0, 0.7) + 0.15 * wave(51.0, -1.1);
    float high = vUv.y < line ? smoothstep(0.0, line, vUv.y) : 1.0 - smoothstep(line, 1.0, vUv.y);
    vec3 seen = texture(_CapTex, vec2(fract(vUv.x * 2.0), 0.3 + 0.4 * vUv.y)).rgb;
    oColour = vec4((seen * 0.4 + _Color.rgb * 0.8) * veil, _Color.a * high * high);
}
end
