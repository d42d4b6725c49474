# A sea in the light of the sky, with waves that only tilt its surface.
shader Corvanthe/Sky/Sea
queue 2000
colour _Deep 0.02 0.14 0.28 1
colour _Shine 0.55 0.80 0.95 1
number _Waves 60
pass
  cull 0
vertex
out vec3 vWorld, vNormal;
out vec2 vUv;
void main() {
    vec4 world = uModel * vec4(aPosition, 1.0);
    vWorld = world.xyz;
    vNormal = mat3(uModel) * aNormal;
    vUv = aUv0.xy;
    gl_Position = uViewProjection * world;
}
fragment
in vec3 vWorld, vNormal;
in vec2 vUv;
void main() {
    vec2 at = vUv * _Waves;
    float t = _SceneTime;
    vec2 slope = vec2(cos(at.x * 3.1 + at.y + t) + 0.6 * cos(at.x * 7.3 - at.y * 5.0 - t * 1.7),
                      cos(at.y * 3.7 - at.x + t * 1.2) + 0.6 * cos(at.y * 8.1 + at.x * 4.0 + t * 1.9));
    vec3 normal = normalize(normalize(vNormal) + vec3(slope.x, 0.0, slope.y) * 0.10);
    vec3 eye = normalize(uCameraPosition - vWorld);
    float mirror = pow(1.0 - max(dot(normal, eye), 0.0), 4.0);
    float glint = pow(max(dot(reflect(-eye, normal), normalize(vec3(0.3, 0.35, 0.9))), 0.0), 90.0);
    oColour = vec4(mix(_Deep.rgb, _Shine.rgb, mirror) + vec3(1.0, 0.93, 0.8) * glint, 1.0);
}
end
