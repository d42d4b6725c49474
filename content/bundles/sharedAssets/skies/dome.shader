# A picture that lies over the sky and fades at its horizon, the edge of its circle.
shader Corvanthe/Sky/Dome
queue 1400
texture _MainTex white
colour _Color 1 1 1 1
pass
  blend 5 10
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
void main() {
    float far = length(vUv - 0.5) * 2.0;
    vec2 at = fract((vUv - 0.5) * vec2(6.0, 3.0) + vec2(_SceneTime * 36.0 / _SceneRound, 0.0));
    oColour = texture(_MainTex, at) * _Color;
    oColour.a *= 1.0 - smoothstep(0.6, 1.0, far);
}
end
