# What a field is made of: plain colours in two tones, which the haze takes in the distance. _Glow shines by itself. The
# farther the ground, the more it shows of the sky above the horizon.
shader Corvanthe/Stage/Solid
queue 2000
colour _Color 1 1 1 1
colour _Haze 0.8 0.52 0.46 1
colour _Shade 0.62 0.6 0.78 1
vector _LightDirection -0.55 0.65 -0.35 0
number _Glow 0
pass
vertex
out vec4 vColour;
void main() {
    vec4 place = uModel * vec4(aPosition, 1.0);
    vec3 normal = normalize(mat3(uModel) * aNormal), way = uCameraPosition - place.xyz;
    float lit = smoothstep(-0.05, 0.35, dot(normal, normalize(_LightDirection.xyz)));
    float away = length(way), low = 1.0 - abs(way.y) / away;
    float sheen = 0.42 * smoothstep(0.9, 1.0, normal.y) * low * low * low * (1.0 - _Glow);
    sheen *= smoothstep(0.12, 0.16, _Color.g); // gaps stay dark
    vec3 own = _Color.rgb * mix(mix(_Shade.rgb, vec3(1.05, 1.0, 0.95), lit), vec3(1.0), _Glow);
    vColour = vec4(mix(own, _Haze.rgb * vec3(0.92, 0.86, 1.08), sheen),
                   clamp((away - 45.0) / 220.0, 0.0, 0.85) * (1.0 - 0.5 * _Glow));
    gl_Position = uViewProjection * place;
}
fragment
in vec4 vColour;
void main() {
    oColour = vec4(mix(vColour.rgb, _Haze.rgb, vColour.a), 1.0);
}
end
