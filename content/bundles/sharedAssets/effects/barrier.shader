# A shell of light around a character: bright at its rim, with a net of cells. _Cutoff takes the cells away one by one,
# _AlphaValue the light.
shader Corvanthe/Effects/Barrier
queue 3100
colour _Color 0.35 0.75 1 1
number _Cutoff 1
number _AlphaValue 1
pass
  blend 5 1
  depth write 0
  cull 0
vertex
out vec3 vNormal, vPlace, vWorld;
void main() {
    vec4 world = uModel * vec4(aPosition, 1.0);
    vPlace = aPosition;
    vWorld = world.xyz;
    vNormal = inverse(transpose(mat3(uModel))) * aNormal; // it may be taller than wide
    gl_Position = uViewProjection * world;
}
fragment
in vec3 vNormal, vPlace, vWorld;
void main() {
    vec3 way = normalize(vPlace);
    vec2 at = vec2(atan(way.x, way.z), asin(clamp(way.y, -1.0, 1.0))) * 4.4563, cells = vec2(1.0, 1.7320508); // 28 around
    vec2 a = mod(at, cells) - 0.5 * cells, b = mod(at - 0.5 * cells, cells) - 0.5 * cells;
    vec2 in_ = dot(a, a) < dot(b, b) ? a : b, cell = floor((at - in_) * 2.0 + 0.5);
    cell.x = mod(cell.x, 56.0); // it closes behind
    float own = fract(sin(dot(cell, vec2(12.99, 78.23))) * 43758.55);
    if (own >= _Cutoff) discard;
    in_ = abs(in_);
    float edge = smoothstep(0.43, 0.49, max(in_.x, dot(in_, vec2(0.5, 0.8660254)))) * smoothstep(1.0, 0.8, abs(way.y));
    float facing = abs(dot(normalize(vNormal), normalize(uCameraPosition - vWorld)));
    // The very rim fades, or one would see its corners.
    float rim = (1.0 - facing) * (1.0 - facing) * smoothstep(0.0, 0.22, facing);
    float light = 0.05 + 0.05 * own + 0.5 * rim + edge * (0.12 + 0.45 * rim);
    oColour = vec4(_Color.rgb, _Color.a * _AlphaValue * clamp(light, 0.0, 1.0));
}
end
