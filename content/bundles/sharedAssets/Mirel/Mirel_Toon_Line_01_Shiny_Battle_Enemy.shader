# An enemy that can't be hurt now: its rim shines in _RimColor.
shader Mirel/Mirel_Toon_Line_01_Shiny_Battle_Enemy
texture _MainTex white
colour _Color 1 1 1 1
colour _EmissionColor 0 0 0 0
colour _RimColor 0 0 0 0
colour _ShadeColor 0.62 0.56 0.72 1
vector _LightDirection 0.4 0.8 -0.6 0
number _LineWidth 1
pass line
  cull 1
vertex
void main() {
    vec4 at = uViewProjection * (uModel * vec4(aPosition, 1.0));
    vec2 outward = (uViewProjection * (uModel * vec4(aNormal, 0.0))).xy * uScreen.xy;
    float far = length(outward);
    if (far > 0.0) at.xy += outward / far * uScreen.zw * _LineWidth * 4.0 * min(at.w, 5.0);
    gl_Position = at;
}
fragment
void main() { oColour = vec4(mix(vec3(0.05, 0.03, 0.1), _RimColor.rgb, _RimColor.a), 1.0); }
end
pass body
vertex
out vec2 vUv;
out vec3 vNormal, vWorld;
void main() {
    vUv = aUv0.xy * _MainTex_ST.xy + _MainTex_ST.zw;
    vNormal = mat3(uModel) * aNormal;
    vec4 world = uModel * vec4(aPosition, 1.0);
    vWorld = world.xyz;
    gl_Position = uViewProjection * world;
}
fragment
in vec2 vUv;
in vec3 vNormal, vWorld;
void main() {
    vec3 normal = normalize(vNormal);
    float lit = smoothstep(-0.02, 0.06, dot(normal, normalize(_LightDirection.xyz)));
    float rim = pow(1.0 - clamp(dot(normal, normalize(uCameraPosition - vWorld)), 0.0, 1.0), 2.0);
    vec3 colour = texture(_MainTex, vUv).rgb * _Color.rgb * mix(_ShadeColor.rgb, vec3(1.0), lit);
    oColour = vec4(colour + _EmissionColor.rgb + _RimColor.rgb * (rim * 0.9 + 0.1) * _RimColor.a, 1.0);
}
end
