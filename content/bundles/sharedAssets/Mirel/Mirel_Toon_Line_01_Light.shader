# Enemies, and with the ending _Noize those that come and go. _Cutoff says how much is there: 0.5 is all of it.
# Their colours are changed by blocks that hold one value at a time, so the values below are those of a healthy enemy.
shader Mirel/Mirel_Toon_Line_01_Light*
texture _MainTex white
colour _Color 1 1 1 1
colour _EmissionColor 0 0 0 0
colour _AmbientLight 0 0 0 1
colour _AmbientColor 1 1 1 1
colour _LineColor 0.05 0.03 0.1 1
colour _ShadeColor 0.62 0.56 0.72 1
vector _LightDirection 0.4 0.8 -0.6 0
number _LineWidth 1
number _Cutoff 0.5
keywords NAME_NOIZE
pass line
  cull 1
vertex
void main() {
    vec4 at = uViewProjection * (uModel * vec4(aPosition, 1.0));
    vec2 outward = (uViewProjection * (uModel * vec4(aNormal, 0.0))).xy * uScreen.xy;
    float far = length(outward);
    if (far > 0.0) at.xy += outward / far * uScreen.zw * _LineWidth * 3.0 * min(at.w, 5.0);
    gl_Position = at;
}
fragment
void main() {
#ifdef NAME_NOIZE
    if (_Cutoff * 2.0 <= fract(52.9829189 * fract(dot(gl_FragCoord.xy, vec2(0.06711056, 0.00583715))))) discard;
#endif
    // What stands in the way of the camera can be seen through; a flat camera has no distance.
    float open = gl_FragCoord.w == 1.0 ? 1.0 : smoothstep(2.0, 4.6, 1.0 / gl_FragCoord.w);
    if (open < 0.999 && open <= fract(52.9829189 * fract(dot(gl_FragCoord.xy, vec2(0.06711056, 0.00583715))))) discard;
    oColour = vec4(_LineColor.rgb * _AmbientColor.rgb, 1.0);
}
end
pass body
vertex
out vec2 vUv;
out vec3 vNormal;
void main() {
    vUv = aUv0.xy * _MainTex_ST.xy + _MainTex_ST.zw;
    vNormal = mat3(uModel) * aNormal;
    gl_Position = uViewProjection * (uModel * vec4(aPosition, 1.0));
}
fragment
in vec2 vUv;
in vec3 vNormal;
void main() {
#ifdef NAME_NOIZE
    if (_Cutoff * 2.0 <= fract(52.9829189 * fract(dot(gl_FragCoord.xy, vec2(0.06711056, 0.00583715))))) discard;
#endif
    // What stands in the way of the camera can be seen through; a flat camera has no distance.
    float open = gl_FragCoord.w == 1.0 ? 1.0 : smoothstep(2.0, 4.6, 1.0 / gl_FragCoord.w);
    if (open < 0.999 && open <= fract(52.9829189 * fract(dot(gl_FragCoord.xy, vec2(0.06711056, 0.00583715))))) discard;
    float lit = smoothstep(-0.02, 0.06, dot(normalize(vNormal), normalize(_LightDirection.xyz)));
    vec3 colour = texture(_MainTex, vUv).rgb * _Color.rgb * mix(_ShadeColor.rgb, vec3(1.0), lit);
    oColour = vec4((colour + _EmissionColor.rgb) * _AmbientColor.rgb + _AmbientLight.rgb, 1.0);
}
end
