# A texture that lies on the ground, as clear as its material says.
shader HvcOffsetAlpha
queue 2900
texture _MainTex white
colour _Color 1 1 1 1
pass
  blend 5 10
  depth write 0
  offset -1 -1
fragment
void main() { oColour = texture(_MainTex, vUv) * vColour * _Color; }
end
