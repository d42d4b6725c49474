# Bends the picture by two drifting textures, whose red and green say where to.
shader Hvc/PostFx/Distortion
texture _MainTex white
texture _DistTex0 grey
texture _DistTex1 grey
number _DistPow0 0
number _DistPow1 0
pass
  depth test 8 write 0
  cull 0
fragment
void main() {
    vec2 first = texture(_DistTex0, vUv * _DistTex0_ST.xy + _DistTex0_ST.zw).rg - 0.5;
    vec2 second = texture(_DistTex1, vUv * _DistTex1_ST.xy + _DistTex1_ST.zw).rg - 0.5;
    oColour = texture(_MainTex, vUv + first * _DistPow0 * 2.0 + second * _DistPow1 * 2.0);
}
end
