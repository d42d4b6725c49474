# A gauge in its own colour, to which its tint adds light: black leaves it as it is, white lets it flash.
shader Corvanthe/Hud/Flash
queue 3000
texture _MainTex white
colour _Color 1 1 1 1
pass
  blend 5 10
  depth test 8 write 0
  cull 0
fragment
void main() {
    vec4 picture = texture(_MainTex, vUv) * _Color;
    oColour = vec4(picture.rgb + vColour.rgb, picture.a * vColour.a);
}
end
