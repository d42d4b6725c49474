# The satellite: it can fade as a whole. _Param: the screen's size, how much is left to see.
shader Corvanthe/Games/Hull
queue 3000
texture _MainTex white
colour _Color 1 1 1 1
vector _Param 540 960 1 0
pass
  blend 5 10
  depth write 0
  cull 0
fragment
void main() { oColour = texture(_MainTex, vUv) * vColour * _Color * vec4(1.0, 1.0, 1.0, _Param.z); }
end
