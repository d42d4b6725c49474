# Displaced blocks, colours apart and dots: over a whole picture, or over a single graphic, which blends.
shader Hvc/Common/UIGlitchFx
queue 3000
texture _MainTex white
texture _GlitchTex grey
texture _MaskTex white
vector _GlitchTexST 1 1 0 0
vector _UvClipPrm 0 0 1 1
number _PowerGX 0
number _PowerGY 0
number _PowerC 0
number _PowerDN 0
integer _BlendSrc 1
integer _BlendDst 0
keywords _UV_CLIPPING_ON _UV_CLIPPING_OFF
pass
  blend _BlendSrc _BlendDst
  depth test 8 write 0
  cull 0
fragment
vec4 seen(vec2 at) {
#ifdef _UV_CLIPPING_ON
    if (any(lessThan(at, _UvClipPrm.xy)) || any(greaterThan(at, _UvClipPrm.zw))) return vec4(0.0);
#endif
    return texture(_MainTex, at);
}
void main() {
    float mask = texture(_MaskTex, vUv).a;
    vec2 block = texture(_GlitchTex, fract(vUv * _GlitchTexST.xy + _GlitchTexST.zw)).rg - 0.5;
    vec2 at = vUv + block * vec2(_PowerGX, _PowerGY) * 2.0 * mask;
    vec4 picture = seen(at), left = seen(at - vec2(_PowerC * mask, 0.0)), right = seen(at + vec2(_PowerC * mask, 0.0));
    picture = vec4(left.r, picture.g, right.b, max(picture.a, max(left.a, right.a) * 0.6));
    float dots = fract(sin(dot(floor(vUv * 400.0) + _GlitchTexST.zw * 91.0, vec2(12.9898, 78.233))) * 43758.5453) - 0.5;
    oColour = vec4(picture.rgb + dots * _PowerDN * mask, picture.a) * vColour;
}
end
