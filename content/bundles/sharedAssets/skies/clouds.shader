# Clouds that drift, each at its own pace, and always face the eye.
shader Corvanthe/Sky/Clouds
queue 1500
texture _MainTex white
number _Drift 0.4
pass
  blend 5 10
  depth write 0
  cull 0
vertex
out vec2 vUv;
out vec4 vColour;
void main() {
    vUv = aUv0.xy;
    vColour = aColour;
    vec3 at = aPosition + vec3(sin(_SceneTime * 0.1 + aUv1.x * 40.0) * _Drift * (0.5 + aUv1.x), 0.0, 0.0);
    gl_Position = uViewProjection * (uModel * vec4(at, 1.0));
}
fragment
in vec2 vUv;
in vec4 vColour;
void main() { oColour = texture(_MainTex, vUv) * vColour; }
end
