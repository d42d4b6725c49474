# The living sphere of a great core: waves run over it and light breaks out of its cracks.
shader Corvanthe/VColony
queue 2000
texture _SphereTex black
texture _DistTex grey
texture _RockTex grey
texture _GradTex white
colour _BaseColor 1 1 1 1
matrix _WavePrm
number _ZScale 0.04
number _SphereMapRate 1
number _RockRate 0
number _RockScale 1
number _GradRateX 0
number _GradRateY 0
number _GradAnimScl 1
number _GradAnimT 0
pass
vertex
out vec3 vWay, vSeen;
out float vWave;
void main() {
    vec4 wave = _WavePrm * vec4(aPosition, 1.0);
    vec3 shifted = sin(wave.xyz);
    vWave = (shifted.x + shifted.y + shifted.z) / 3.0 * wave.w;
    vWay = aPosition;
    vec3 normal = normalize(aPosition + (aUv0.xyz * shifted.x + aUv1.xyz * shifted.y) * 0.25);
    vSeen = mat3(uView) * mat3(uModel) * normal;
    gl_Position = uViewProjection * (uModel * vec4(aPosition * (1.0 + vWave * _ZScale * 2.0), 1.0));
}
fragment
in vec3 vWay, vSeen;
in float vWave;
void main() {
    vec3 normal = normalize(vSeen);
    vec2 bend = texture(_DistTex, vWay.xy * 0.5 + 0.5).rg - 0.5;
    vec3 shine = texture(_SphereTex, normal.xy * 0.48 + 0.5 + bend * 0.06).rgb * _SphereMapRate;
    vec3 rock = texture(_RockTex, vWay.xz * _RockScale * 0.5 + 0.5).rgb;
    float place = vWay.y * _GradAnimScl + _GradAnimT * 0.2;
    vec3 inner = texture(_GradTex, vec2(fract(place) * (1.0 - _GradRateX / 3.0) + 0.5 * _GradRateX / 3.0, _GradRateY)).rgb;
    float rim = pow(1.0 - abs(normal.z), 2.0);
    vec3 colour = _BaseColor.rgb * inner * (0.45 + 0.55 * smoothstep(-0.4, 0.6, vWave));
    oColour = vec4(mix(colour, rock, _RockRate) + shine + inner * rim * 0.8, 1.0);
}
end
