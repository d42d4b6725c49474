# Blocks count as one reads, from the top left. Those from the first to the second place have a single colour each.
shader Hvc/Photo/HipGlitch
texture _MainTex white
texture _GlitchTex grey
number _BlockScaleX 90
number _BlockScaleY 160
number _BlockCntWidth 90
vector _InOutPos 0 0 0 0
pass
  depth test 8 write 0
  cull 0
fragment
void main() {
    vec2 scale = vec2(_BlockScaleX, _BlockScaleY), block = floor(vUv * scale);
    float from = _InOutPos.x - _InOutPos.y * _BlockCntWidth, to = _InOutPos.z - _InOutPos.w * _BlockCntWidth;
    float here = block.x - block.y * _BlockCntWidth;
    oColour = texture(_MainTex, vUv);
    if (here < from || here > to) return;
    vec3 glitch = texture(_GlitchTex, fract(block * vec2(0.037, 0.113))).rgb;
    vec2 other = fract((block + 0.5) / scale + vec2(0.21 + glitch.r * 0.4, 0.0)); // from elsewhere in its row
    oColour.rgb = mix(textureLod(_MainTex, other, 0.0).rgb, glitch, 0.35);
}
end
