# What a field is made of: plain colours in two tones, which the haze takes in the distance. _Glow shines by itself. The
# farther the ground, the more it shows of the sky above the horizon. _Star is the way to a star whose light lies on flat
# ground as a path, in the colour _StarLight; without that way there is none.
shader Corvanthe/Stage/Solid
queue 2000
colour _Color 1 1 1 1
colour _Haze 0.8 0.52 0.46 1
colour _Shade 0.62 0.6 0.78 1
vector _LightDirection -0.55 0.65 -0.35 0
number _Glow 0
vector _Star 0 0 0 0
colour _StarLight 1 1 1 1
pass
vertex
out vec4 vColour, vGround; // where, and how flat it lies there
void main() {
    vec4 place = uModel * vec4(aPosition, 1.0);
    vec3 normal = normalize(mat3(uModel) * aNormal), way = uCameraPosition - place.xyz;
    float lit = smoothstep(-0.05, 0.35, dot(normal, normalize(_LightDirection.xyz)));
    float away = length(way), low = 1.0 - abs(way.y) / away;
    float level = smoothstep(0.9, 1.0, normal.y) * (1.0 - _Glow) * smoothstep(0.12, 0.16, _Color.g); // gaps stay dark
    float sheen = 0.42 * level * low * low * low;
    vGround = vec4(place.xyz, level);
    vec3 own = _Color.rgb * mix(mix(_Shade.rgb, vec3(1.05, 1.0, 0.95), lit), vec3(1.0), _Glow);
    vColour = vec4(mix(own, _Haze.rgb * vec3(0.92, 0.86, 1.08), sheen),
                   clamp((away - 45.0) / 220.0, 0.0, 0.85) * (1.0 - 0.5 * _Glow));
    gl_Position = uViewProjection * place;
}
fragment
in vec4 vColour, vGround;
void main() {
    vec3 own = vColour.rgb;
    if (_Star.y > 0.0 && vGround.w > 0.0) {
        vec3 way = normalize(uCameraPosition - vGround.xyz), between = normalize(way + normalize(_Star.xyz));
        vec2 at = vGround.xz;
        float worn = sin(at.x * 1.3 + 2.0 * sin(at.y * 0.6)) * sin(at.y * 1.7 + 1.7 * sin(at.x * 0.8)); // here more than there
        float path = 0.80 * pow(between.y, 30.0) * (1.0 + 0.25 * worn) + 0.42 * pow(between.y, 6.0);
        own = mix(own, _StarLight.rgb * (0.35 + 0.75 * _Haze.rgb), vGround.w * path * (1.0 - way.y));
    }
    oColour = vec4(mix(own, _Haze.rgb, vColour.a), 1.0);
}
end
