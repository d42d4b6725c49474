# Puffs: they rise, swell and fade. See gfx/effects/SmokePtcl.h for what each vertex brings.
shader Corvanthe/Effects/Smoke
queue 3000
texture _SmokeTex white
texture _GradTex white
pass
  blend 5 10
  depth write 0
  cull 0
vertex
out vec2 vUv, vAge;
void main() {
    float age = mod(_SceneTime - aUv0.w, _SceneRound), life = aUv2.x, rate = life > 0.0 ? age / life : 2.0;
    vUv = aPosition.xy;
    vAge = vec2(rate, aUv1.w);
    if (rate > 1.0) {
        gl_Position = vec4(2.0, 2.0, 2.0, 1.0);
        return;
    }
    vec3 from = aUv0.xyz - aUv1.xyz;
    vec3 place = from + aUv1.xyz * life * (1.0 - exp(-2.0 * rate)) * 0.5 + vec3(0.0, 0.35 * age, 0.0);
    float angle = aPosition.z + rate * 1.2;
    vec2 corner = mat2(cos(angle), sin(angle), -sin(angle), cos(angle)) * (aPosition.xy - 0.5);
    vec4 seen = uView * vec4(place, 1.0);
    seen.xy += corner * aUv2.y * (0.6 + 1.6 * sqrt(rate));
    gl_Position = uProjection * seen;
}
fragment
in vec2 vUv, vAge;
void main() {
    float alpha = texture(_SmokeTex, vUv).a * smoothstep(0.0, 0.1, vAge.x) * (1.0 - vAge.x) * 0.7;
    oColour = vec4(texture(_GradTex, vAge).rgb, alpha);
}
end
