shader Hvc/Photo/Brightness
texture _MainTex white
number _AddBright 0
number _Contrast 1
number _Gamma 1
pass
  depth test 8 write 0
  cull 0
fragment
void main() {
    vec4 picture = texture(_MainTex, vUv);
    vec3 colour = max((picture.rgb - 0.5) * _Contrast + 0.5 + _AddBright, vec3(0.0));
    oColour = vec4(pow(colour, vec3(1.0 / max(_Gamma, 0.01))), picture.a);
}
end
