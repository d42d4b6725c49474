# The lines of an old tube, and its curved glass.
shader Shooting/Retro
texture _MainTex white
colour _LineCol 1 1 1 1
vector _VignetParam 540 960 0 0
pass lines
  depth test 8 write 0
  cull 0
fragment
void main() {
    vec2 at = mod(vUv * _VignetParam.xy, 4.0);
    float line = at.y < 1.0 ? 0.72 : at.x < 1.0 ? 0.9 : 1.0;
    oColour = vec4(texture(_MainTex, vUv).rgb * _LineCol.rgb * line, 1.0);
}
end
pass tube
  depth test 8 write 0
  cull 0
fragment
void main() {
    vec2 at = (vUv - 0.5) * _VignetParam.zw;
    vec2 bent = at * (1.0 + dot(at, at) * _VignetParam.x) / _VignetParam.zw + 0.5;
    float dark = clamp(1.0 - dot(at, at) * (_VignetParam.y - 1.0), 0.0, 1.0);
    vec2 isIn = step(vec2(0.0), bent) * step(bent, vec2(1.0));
    oColour = vec4(texture(_MainTex, bent).rgb * dark * isIn.x * isIn.y, 1.0);
}
end
