# One strip of colours from below to above.
shader Corvanthe/Sky/Gradation
queue 1000
texture _MainTex white
pass
  depth test 8 write 0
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
void main() { oColour = vec4(texture(_MainTex, vec2(vUv.x, 0.5)).rgb, 1.0); }
end
