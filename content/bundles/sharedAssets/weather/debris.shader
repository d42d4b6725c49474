# Streaks that fly past along the field's own z.
shader Corvanthe/Weather/Debris
queue 3000
colour _Color 1 1 1 1
number _Range 4
number _RangeR 0.25
number _MoveTotal 0
number _Move 0
pass
  blend 5 1
  depth write 0
  cull 0
vertex
out float vAlpha;
void main() {
    vec3 way = mat3(uModel) * vec3(0.0, 0.0, 1.0);
    vec3 off = mat3(uModel) * aPosition + way * _MoveTotal - uCameraPosition;
    off -= floor(off * _RangeR * 0.5 + 0.5) * 2.0 * _Range;
    float far = length(off) * _RangeR;
    vAlpha = aColour.a * (1.0 - smoothstep(0.7, 1.0, far));
    off += way * _Move * 2.0 * (aUv0.x - 0.5);
    gl_Position = uViewProjection * vec4(uCameraPosition + off, 1.0);
}
fragment
in float vAlpha;
void main() { oColour = _Color * vec4(1.0, 1.0, 1.0, vAlpha); }
end
