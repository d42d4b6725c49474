# Sparks with tails that point back along their way. See gfx/effects/SparkPtcl.h for what each vertex brings.
shader Corvanthe/Effects/Spark
queue 3100
texture _AlphaTex white
texture _GradTex white
pass
  blend 5 1
  depth write 0
  cull 0
vertex
out vec2 vUv, vAge;
vec3 placeAt(float age) {
    return aUv0.xyz - aUv1.xyz + aUv1.xyz * age + vec3(0.0, aUv2.w * 9.8 * age * age, 0.0);
}
void main() {
    float age = mod(_SceneTime - aUv0.w, _SceneRound), rate = age * aUv2.x;
    vUv = aPosition.xy + 0.5;
    vAge = vec2(rate, aUv1.w);
    if (aUv2.x <= 0.0 || rate > 1.0) {
        gl_Position = vec4(2.0, 2.0, 2.0, 1.0);
        return;
    }
    vec4 head = uView * vec4(placeAt(age), 1.0), tail = uView * vec4(placeAt(max(0.0, age - aUv2.z)), 1.0);
    vec2 along = head.xy - tail.xy;
    vec2 side = length(along) > 0.0001 ? normalize(vec2(-along.y, along.x)) : vec2(1.0, 0.0);
    vec4 at = mix(tail, head, aPosition.y + 0.5);
    at.xy += side * aPosition.x * aUv2.y * (1.0 - rate * 0.6);
    gl_Position = uProjection * at;
}
fragment
in vec2 vUv, vAge;
void main() {
    float bright = texture(_AlphaTex, vUv).a * (0.25 + 0.75 * vUv.y) * (1.0 - vAge.x * vAge.x);
    oColour = vec4(texture(_GradTex, vAge).rgb * 1.4, bright);
}
end
