# A cell of a frontier's map: a plate with a rim, and maybe a light in its middle. While it fades in, stripes run over it.
shader Corvanthe/Frontier/Cell*
queue 2600
colour _Color 0.2 0.4 0.7 1
colour _Rim 1 0.5 0.2 1
colour _Glow 0 0 0 0
number _Width 0.08
texture _GlitchTex white
number _GPowRate 0
number _AddNPow 0
number _MultA 1
keywords NAME_FADING
pass
  blend 5 10
  cull 0
fragment
void main() {
    vec2 p = abs(vUv * 2.0 - 1.0);
    float away = max(p.y, 0.866025 * p.x + 0.5 * p.y) / 0.866025; // 1 at the edge
    vec4 colour = _Color;
    colour.rgb = mix(colour.rgb, vec3(1.0), 0.1 * (1.0 - away));
    colour.rgb = mix(colour.rgb, _Glow.rgb, _Glow.a * pow(1.0 - away, 1.5));
    float soft = fwidth(away);
    colour = mix(colour, _Rim, smoothstep(1.0 - _Width - soft, 1.0 - _Width, away));
#ifdef NAME_FADING
    float stripe = texture(_GlitchTex, vUv * _GlitchTex_ST.xy + _GlitchTex_ST.zw + vec2(0.0, _GPowRate)).r;
    colour.rgb += _Rim.rgb * _AddNPow * stripe;
    colour.a *= _MultA * (1.0 - _GPowRate * stripe);
#endif
    if (colour.a < 0.004) discard;
    oColour = colour;
}
end
