# The thin lines below a map, which get lost around what the camera looks at.
shader Corvanthe/Frontier/Net*
queue 2500
colour _Color 0.23 0.42 0.66 0.6
number _ShiftY 0
number _MultA 1
keywords NAME_FADING
pass
  blend 5 10
  depth write 0
  cull 0
vertex
out float vAlpha;
void main() {
    vec4 place = uModel * vec4(aPosition, 1.0);
    vec3 forward = -vec3(uView[0][2], uView[1][2], uView[2][2]);
    vec3 seen = uCameraPosition - forward * (uCameraPosition.y / forward.y);
    vAlpha = 1.0 - smoothstep(3.5, 9.0, length(place.xz - seen.xz));
    place.y += _ShiftY;
    gl_Position = uViewProjection * place;
}
fragment
in float vAlpha;
void main() { oColour = vec4(_Color.rgb, _Color.a * vAlpha * _MultA); }
end
