# Light that blinds: neither the ground nor anybody else cuts it off.
shader Corvanthe/Effects/Flash
queue 3110
texture _MainTex white
colour _Color 1 1 1 1
pass
  blend 5 1
  depth test 8 write 0
  cull 0
vertex
out vec2 vUv;
out vec4 vColour;
void main() {
    vUv = aUv0.xy;
    vColour = aColour;
    gl_Position = uViewProjection * (uModel * vec4(aPosition, 1.0));
}
fragment
in vec2 vUv;
in vec4 vColour;
void main() { oColour = texture(_MainTex, vUv) * vColour * _Color; }
end
