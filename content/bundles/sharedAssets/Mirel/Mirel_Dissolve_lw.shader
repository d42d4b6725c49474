# A boss that falls apart along _DissolveTex: dark places go first, and what goes next glows. At 1 nothing is left.
shader Mirel/Mirel_Dissolve_lw
queue 2450
texture _MainTex white
texture _DissolveTex white
colour _Color 1 1 1 1
colour _EmissionColor 0 0 0 0
colour _EdgeColor 1 0.48 0.23 1
number _DissolveAmount 0
number _EdgeWidth 0.08
pass
  cull 0
vertex
out vec2 vUv;
out vec3 vNormal, vPlace;
void main() {
    vUv = aUv0.xy * _MainTex_ST.xy + _MainTex_ST.zw;
    vNormal = mat3(uModel) * aNormal;
    vec4 world = uModel * vec4(aPosition, 1.0);
    vPlace = world.xyz - uModel[3].xyz;
    gl_Position = uViewProjection * world;
}
fragment
in vec2 vUv;
in vec3 vNormal, vPlace;
void main() {
    vec3 normal = normalize(vNormal), side = abs(normal);
    // The rule lies on the body from three sides, so that its grain is as large on all shapes.
    float rule = texture(_DissolveTex, vPlace.zy * 0.4).r * side.x + texture(_DissolveTex, vPlace.xz * 0.4).r * side.y +
        texture(_DissolveTex, vPlace.xy * 0.4).r * side.z;
    float left = rule / (side.x + side.y + side.z) - _DissolveAmount * (1.0 + _EdgeWidth) + _EdgeWidth;
    if (_DissolveAmount >= 1.0 || left < 0.0) discard;
    float lit = 0.7 + 0.3 * smoothstep(-0.02, 0.06, dot(normal, normalize(vec3(0.4, 0.8, -0.6))));
    vec3 colour = texture(_MainTex, vUv).rgb * _Color.rgb * lit + _EmissionColor.rgb;
    float glow = _DissolveAmount > 0.0 ? 1.0 - smoothstep(0.0, _EdgeWidth, left) : 0.0;
    oColour = vec4(mix(colour, _EdgeColor.rgb, glow), 1.0);
}
end
