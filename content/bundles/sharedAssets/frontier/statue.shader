# What stands on a hex: plain colours, lit from the upper left. _GradTex brings the colours of keys, which wander.
shader Corvanthe/Frontier/Statue
queue 2000
texture _GradTex white
vector _GradParam 0 0 0 0
colour _Color 1 1 1 1
number _Glow 0
pass
  cull 0
vertex
out vec3 vNormal, vPlace;
void main() {
    vec4 place = uModel * vec4(aPosition, 1.0);
    vPlace = place.xyz;
    vNormal = mat3(uModel) * aNormal;
    gl_Position = uViewProjection * place;
}
fragment
in vec3 vNormal, vPlace;
void main() {
    vec3 normal = normalize(vNormal);
    float lit = 0.55 + 0.45 * dot(normal, normalize(vec3(-0.5, 0.75, -0.45)));
    float rim = pow(1.0 - abs(dot(normal, normalize(uCameraPosition - vPlace))), 3.0);
    float turns = round(0.06 * _SceneRound * (_GradParam.z + _GradParam.w)); // whole ones in each round of the time
    float along = 24.0 * dot(vPlace.xy, _GradParam.xy) + fract(_SceneTime * turns / _SceneRound);
    vec3 colour = _Color.rgb * texture(_GradTex, vec2(along, 0.5)).rgb;
    oColour = vec4(colour * mix(mix(0.35, 1.1, lit), 1.0, _Glow) + rim * 0.25, 1.0);
}
end
