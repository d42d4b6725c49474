# The floor of a field: plates with lit seams, which end in the haze.
shader Corvanthe/Stage/Floor
queue 2000
colour _Color 0 0 0 1
colour _Line 0 0 0 1
colour _Haze 0 0 0 1
pass
vertex
out vec3 vPlace;
void main() {
    vec4 place = uModel * vec4(aPosition, 1.0);
    vPlace = place.xyz;
    gl_Position = uViewProjection * place;
}
fragment
in vec3 vPlace;
// How near the seam between six-cornered plates is.
float seam(vec2 p) {
    const vec2 s = vec2(1.0, 1.7320508);
    vec2 a = mod(p, s) - s * 0.5, b = mod(p - s * 0.5, s) - s * 0.5;
    vec2 g = abs(dot(a, a) < dot(b, b) ? a : b);
    return 0.5 - max(g.x, dot(g, s * 0.5));
}
void main() {
    float far = length(vPlace.xz), away = length(vPlace - uCameraPosition);
    float edge = seam(vPlace.xz / 4.0), width = 0.003 + away * 0.0007;
    float line = 1.0 - smoothstep(width, width * 2.2, edge);
    vec3 colour = _Color.rgb * (0.85 + 0.5 * smoothstep(0.0, 0.5, edge));
    colour = mix(colour, _Line.rgb, line * 0.75 * exp(-away * 0.02));
    float ring = 1.0 - smoothstep(0.0, 0.25, abs(far - 50.0));
    colour = mix(colour, _Line.rgb, ring * 0.8);
    oColour = vec4(mix(colour, _Haze.rgb, smoothstep(40.0, 220.0, away)), 1.0);
}
end
