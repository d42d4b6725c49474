# The ribbon behind something fast. Its vertices lie in the world; see gfx/effects/TrailEx.h.
shader Corvanthe/Effects/Trail
queue 3050
texture _MainTex white
colour _Color 1 1 1 1
number _Width 0.2
number _ZOffset 0
number _CurveOffset 0
pass
  blend 5 1
  depth write 0
  cull 0
vertex
out vec2 vUv, vFast;
void main() {
    vUv = aUv0.xy;
    vFast = aUv1.xy;
    vec3 toEye = normalize(uCameraPosition - aPosition);
    vec3 along = aNormal + aTangent.xyz;
    vec3 side = cross(along, toEye);
    float width = length(side);
    side = width > 0.0001 ? side / width : vec3(0.0);
    vec3 bend = aTangent.xyz - aNormal;
    float narrow = _Width * (1.0 - clamp(aUv1.y, 0.0, 1.0));
    vec3 at = aPosition + side * (aUv0.y - 0.5) * narrow + bend * _CurveOffset - toEye * _ZOffset;
    gl_Position = uViewProjection * vec4(at, 1.0);
}
fragment
in vec2 vUv, vFast;
void main() {
    if (vFast.y > 1.0) discard; // beyond the end
    float fade = (1.0 - clamp(vFast.y, 0.0, 1.0)) * vFast.x;
    oColour = texture(_MainTex, vUv) * _Color * vec4(1.0, 1.0, 1.0, fade);
}
end
