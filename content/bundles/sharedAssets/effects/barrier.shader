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
    vNormal = mat3(uModel) * aNormal;
    gl_Position = uViewProjection * world;
}
fragment
in vec3 vNormal, vPlace, vWorld;
void main() {
    vec3 way = normalize(vPlace);
    vec2 at = vec2(atan(way.x, way.z) * 3.8197, way.y * 7.0);
    at.x += mod(floor(at.y), 2.0) * 0.5;
    vec2 cell = floor(at), in_ = abs(fract(at) - 0.5);
    if (fract(sin(dot(cell, vec2(12.99, 78.23))) * 43758.55) >= _Cutoff) discard;
    float edge = smoothstep(0.40, 0.49, max(in_.x, in_.y));
    float rim = pow(1.0 - abs(dot(normalize(vNormal), normalize(uCameraPosition - vWorld))), 2.0);
    oColour = vec4(_Color.rgb, _Color.a * _AlphaValue * clamp(0.08 + 0.55 * rim + 0.35 * edge, 0.0, 1.0));
}
end
