# What stands near a lamp at night: cold where only the sky reaches it, warm where it looks at the lamp. _Lamp says where
# that hangs, as the model sees it, and how far its light goes. _Grain draws the lines of wood along z.
shader Corvanthe/Stage/Lamplit
queue 2000
colour _Color 1 1 1 1
colour _Shade 0.52 0.56 0.90 1
colour _LampLight 1.0 0.62 0.28 1
vector _Lamp 0 1 0 3
number _Grain 0
pass
vertex
out vec3 vPlace, vNormal, vWay;
void main() {
    vPlace = aPosition;
    vNormal = aNormal;
    vWay = mat3(uModel) * aNormal;
    gl_Position = uViewProjection * (uModel * vec4(aPosition, 1.0));
}
fragment
in vec3 vPlace, vNormal, vWay;
void main() {
    vec3 to = _Lamp.xyz - vPlace;
    float away = length(to), left = clamp(1.0 - away / _Lamp.w, 0.0, 1.0);
    float flicker = 1.0 + 0.05 * sin(_SceneTime * 7.0) * sin(_SceneTime * 2.3);
    float warm = smoothstep(-0.1, 0.65, dot(normalize(vNormal), to / away)) * left * flicker;
    float sky = smoothstep(-0.3, 0.9, normalize(vWay).y);
    float thrown = left * smoothstep(0.9, 0.0, vPlace.y) * (0.5 - 0.5 * normalize(vNormal).y); // back from the ground
    float across = vPlace.y * 95.0 + (abs(vNormal.z) < 0.7 ? vPlace.x * 70.0 : 0.0);
    float line = sin(across + 2.0 * sin(vPlace.z * 2.1 + vPlace.y * 9.0)) * sin(across * 0.37 + vPlace.z * 1.3);
    vec3 own = _Color.rgb * (1.0 + 0.13 * _Grain * line);
    oColour = vec4(own * _Shade.rgb * (0.8 + 0.4 * sky) + (own * 0.9 + 0.1) * _LampLight.rgb * (1.15 * warm + 0.9 * thrown), 1.0);
}
end
