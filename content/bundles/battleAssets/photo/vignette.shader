# Towards the corners the picture gets soft, and takes the mask's colour as far as that is dense.
shader Hvc/Photo/Vignette
texture _MainTex white
texture _VignetteTex clear
number _Intensity 0
number _Blur 0
colour _MaskColor 0 0 0 1
pass
  depth test 8 write 0
  cull 0
fragment
void main() {
    vec2 fromCentre = vUv * 2.0 - 1.0;
    float far = dot(fromCentre, fromCentre) * 0.5;
    vec4 picture = texture(_MainTex, vUv);
    vec4 soft = texture(_VignetteTex, vUv);
    if (textureSize(_VignetteTex, 0).x > 1) picture.rgb = mix(picture.rgb, soft.rgb, clamp(_Blur * far, 0.0, 1.0));
    float covered = clamp(_Intensity * far * far, 0.0, 1.0) * _MaskColor.a;
    oColour = vec4(mix(picture.rgb, _MaskColor.rgb, covered), picture.a);
}
end
