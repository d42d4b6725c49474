# A picture that stands still in the interface.
shader Hvc/PostFx/Captured
queue 3000
texture _MainTex white
pass
  blend 5 10
  depth test 8 write 0
  cull 0
fragment
void main() { oColour = vec4(texture(_MainTex, vUv).rgb, 1.0) * vColour; }
end
