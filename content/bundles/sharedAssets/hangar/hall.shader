# The hangar's hall, seen from within: lights on dark pillars all around, a haze along the floor.
shader Corvanthe/Hangar/Hall
queue 1000
pass
  cull 0
  depth write 0
vertex
out vec3 vWay;
void main() {
    vWay = aPosition;
    gl_Position = uViewProjection * (uModel * vec4(aPosition, 1.0));
}
fragment
in vec3 vWay;
void main() {
    vec3 way = normalize(vWay);
    float height = way.y + 0.06, round = atan(way.x, way.z) / 6.2831853;
    vec3 colour = mix(vec3(0.022, 0.04, 0.085), vec3(0.09, 0.18, 0.33), exp(-abs(height) * 5.0));
    colour *= height < 0.0 ? 0.55 : 1.0;
    float pillar = abs(fract(round * 14.0) - 0.5), standing = step(0.0, height) * smoothstep(0.75, 0.1, height);
    colour = mix(colour, vec3(0.03, 0.055, 0.11), smoothstep(0.2, 0.17, pillar) * standing * 0.8);
    float strip = smoothstep(0.035, 0.0, pillar) * standing * smoothstep(0.02, 0.06, height);
    colour += vec3(0.35, 0.72, 1.0) * strip * 0.5;
    float beam = smoothstep(0.012, 0.0, abs(height - 0.46)) + 0.6 * smoothstep(0.008, 0.0, abs(height - 0.24));
    colour += vec3(0.2, 0.42, 0.7) * beam * 0.5;
    colour += vec3(1.0, 0.54, 0.24) * smoothstep(0.006, 0.0, abs(height - 0.03)) * 0.45;
    oColour = vec4(colour, 1.0);
}
end
