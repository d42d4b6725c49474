# Dots of noise over a graphic.
shader Hvc/Common/UISimpleNoiseFx
queue 3000
texture _MainTex white
texture _NoiseTex grey
texture _MaskTex white
vector _NoiseTexST 1 1 0 0
number _PowerN 0.1
integer _BlendSrc 5
integer _BlendDst 10
pass
  blend _BlendSrc _BlendDst
  depth test 8 write 0
  cull 0
fragment
void main() {
    vec4 picture = texture(_MainTex, vUv) * vColour;
    float noise = texture(_NoiseTex, fract(vUv * _NoiseTexST.xy + _NoiseTexST.zw)).r - 0.5;
    oColour = vec4(picture.rgb + noise * 2.0 * _PowerN * texture(_MaskTex, vUv).a, picture.a);
}
end
