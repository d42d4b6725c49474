# The round shadow below a character. Of its colour only the alpha counts.
shader Mirel/Mirel_Shadow_Hip
queue 2900
colour _Color 1 1 1 0.27
pass
  blend 5 10
  depth test 4 write 0
  cull 0
vertex
out vec2 vUv;
void main() {
    vUv = aUv0.xy;
    gl_Position = uViewProjection * (uModel * vec4(aPosition, 1.0));
}
fragment
in vec2 vUv;
void main() { oColour = vec4(0.10, 0.08, 0.20, _Color.a * (1.0 - smoothstep(0.55, 1.0, length(vUv * 2.0 - 1.0)))); }
end
