# Cartridges: each square flies, falls and turns by what it was thrown with. _Speed and _Spin say how much the values of
# a weapon are in metres and turns a second.
shader Corvanthe/Effects/Shell
queue 2450
texture _MainTex white
number _Gravity -1
number _Speed 2.5
number _Spin 12
number _LifeTime 0.8
pass
  cull 0
vertex
out vec2 vUv;
void main() {
    float age = mod(_SceneTime - aUv0.z, _SceneRound); // the time may have begun anew
    vUv = aUv0.xy;
    if (aUv0.z <= 0.0 || age > _LifeTime) { // never thrown, or over
        gl_Position = vec4(2.0, 2.0, 2.0, 1.0);
        return;
    }
    float angle = aUv1.w + aUv2.w * _Spin * age;
    vec2 corner = mat2(cos(angle), sin(angle), -sin(angle), cos(angle)) * aPosition.xy;
    vec3 place = aUv1.xyz + aUv2.xyz * _Speed * age + vec3(0.0, 0.5 * _Gravity * age * age, 0.0);
    vec4 seen = uView * vec4(place, 1.0);
    seen.xy += corner * min(1.0, (_LifeTime - age) * 5.0);
    gl_Position = uProjection * seen;
}
fragment
in vec2 vUv;
void main() {
    oColour = texture(_MainTex, vUv);
    if (oColour.a < 0.5) discard;
}
end
