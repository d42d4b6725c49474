# Light that adds itself to what lies behind it.
shader Corvanthe/Effects/Glow
queue 3100
texture _MainTex white
colour _Color 1 1 1 1
pass
  blend 5 1
  depth write 0
  cull 0
fragment
void main() { oColour = texture(_MainTex, vUv) * vColour * _Color; }
end
