# Black becomes one colour, white another.
shader Hvc/Photo/MinMaxCol
texture _MainTex white
colour _MinCol 0 0 0 1
colour _MaxCol 1 1 1 1
pass
  depth test 8 write 0
  cull 0
fragment
void main() {
    vec4 picture = texture(_MainTex, vUv);
    vec3 low = _MinCol.rgb * _MinCol.a, high = mix(vec3(1.0), _MaxCol.rgb, _MaxCol.a);
    oColour = vec4(mix(low, high, picture.rgb), picture.a);
}
end
