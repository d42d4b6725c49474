# Dust that floats on rounds of its own. See screens/hangar/Particle.h for what each vertex brings.
shader Corvanthe/Hangar/Dust
queue 3060
texture _MainTex white
colour _Color 1 1 1 1
vector _Range 1 1 1 0.5
number _R 0.01
number _Spd 1
pass
  blend 5 1
  depth write 0
  cull 0
vertex
out vec2 vUv;
out float vBright;
const float Waves = _SceneRound / 6.2831853; // whole ones in each round of the time
void main() {
    vec3 place = sin(aPosition + _SceneTime * round(Waves * _Spd * (0.05 + 0.1 * aUv2.x) * vec3(1.0, 0.6, 0.8)) / Waves);
    vec4 at = uView * (uModel * vec4(place * _Range.xyz * 0.5, 1.0));
    at.xy += (aUv0.xy - 0.5) * _R * (0.4 + aUv2.y);
    vUv = aUv0.xy;
    vBright = _Range.w * (0.5 + 0.5 * sin(aUv1.x + _SceneTime * floor(Waves * (0.5 + aUv2.x)) / Waves));
    gl_Position = uProjection * at;
}
fragment
in vec2 vUv;
in float vBright;
void main() { oColour = texture(_MainTex, vUv) * _Color * vec4(1.0, 1.0, 1.0, vBright); }
end
