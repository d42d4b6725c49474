# Stars: the normal holds size, twinkling and turning of each.
shader Corvanthe/Sky/Stars
queue 1001
texture _MainTex white
colour _Color 1 1 1 1
pass
  blend 5 1
  depth test 8 write 0
  cull 0
vertex
out vec2 vUv;
out float vLight;
void main() {
    vUv = aUv1.xy;
    vec2 pace = round(aNormal.yz * vec2(1800.0, 120.0)) / 600.0; // whole turns in each round of the time
    vLight = 0.65 + 0.35 * sin(_SceneTime * pace.x + aPosition.x * 40.0);
    float angle = _SceneTime * pace.y;
    vec2 corner = mat2(cos(angle), sin(angle), -sin(angle), cos(angle)) * aUv0.xy * aNormal.x;
    vec4 at = uProjection * vec4(mat3(uView) * mat3(uModel) * aPosition + vec3(corner, 0.0), 1.0);
    gl_Position = vec4(at.xy, at.w * 0.99998, at.w);
}
fragment
in vec2 vUv;
in float vLight;
void main() { oColour = texture(_MainTex, vUv) * _Color * vec4(1.0, 1.0, 1.0, vLight); }
end
