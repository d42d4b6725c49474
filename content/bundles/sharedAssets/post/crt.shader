# An old monitor: lines jitter, colours come apart, and a bright line runs down.
shader Hvc/Page/Frame/HomeTop/CrtFx
texture _MainTex white
number _NoiseX 0
vector _Offset 0 0 0 0
number _RGBNoise 0
number _ScanLineTail 1.5
number _ScanLineSpeed 10
number _RGBBlockRate 1
number _RGBBlockOfs 0
number _SinNoiseScale 0
number _SinNoiseWidth 0
number _SinNoiseOffset 0
keywords _USE_90ROTATED_CRT_ON
pass
  depth test 8 write 0
  cull 0
fragment
float noise(vec2 at) { return fract(sin(dot(at, vec2(12.9898, 78.233))) * 43758.5453); }
void main() {
    float t = _UnscaledTime.y;
#ifdef _USE_90ROTATED_CRT_ON
    vec2 way = vec2(0.0, 1.0);
    float line = vUv.x, across = vUv.y, lines = uScreen.x;
#else
    vec2 way = vec2(1.0, 0.0);
    float line = vUv.y, across = vUv.x, lines = uScreen.y;
#endif
    float jitter = (noise(vec2(floor(line * 240.0), floor(t * 60.0))) - 0.5) * _NoiseX * 2.0 + sin(line * _SinNoiseScale + _SinNoiseOffset) * _SinNoiseWidth;
    vec2 at = vUv + way * jitter + _Offset.xy;
    float apart = (noise(vec2(floor(line * 24.0), floor(t * 30.0))) * _RGBBlockRate + _RGBBlockOfs) * _RGBNoise * 0.03;
    vec4 picture = texture(_MainTex, at);
    picture.r = texture(_MainTex, at + way * apart).r;
    picture.b = texture(_MainTex, at - way * apart).b;
    float run = fract(line + t * _ScanLineSpeed * 0.03);
    picture.rgb *= 0.95 + 0.05 * sin(line * lines * 2.1) + 0.10 * pow(run, 12.0 / max(_ScanLineTail, 0.1));
    picture.rgb += (noise(vUv * 317.0 + fract(t)) - 0.5) * _RGBNoise * 0.35;
    oColour = picture;
}
end
