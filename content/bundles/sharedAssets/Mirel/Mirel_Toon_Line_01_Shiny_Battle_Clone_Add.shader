# An after-image: a figure's outline, filled evenly with light, as bright as _Cutoff. All of it has the depth of one
# plane through _Middle, and what is drawn there first stays: so no limb shines through another one, and the rims that
# come after it only show around it. It lies a little behind where she was: as long as she stands there, she hides it.
shader Mirel/Mirel_Toon_Line_01_Shiny_Battle_Clone_Add
queue 3040
colour _RimColor 1 1 1 1
number _Cutoff 0
number _SrcFactor 1
number _DstFactor 1
vector _Middle 0 0 0 0
keywords EFF_TYPE_ADD EFF_TYPE_NOIZE
fragment
float plane(float nearer) {
    vec4 at = uViewProjection * vec4(_Middle.xyz + normalize(_Middle.xyz - uCameraPosition) * 0.5, 1.0);
    return 0.5 + 0.5 * at.z / at.w - nearer * 0.000002;
}
float there() { // fainter towards the feet
    vec4 middle = uViewProjection * vec4(_Middle.xyz, 1.0), top = uViewProjection * vec4(_Middle.xyz + vec3(0.0, 0.8, 0.0), 1.0);
    float low = middle.y / middle.w, high = top.y / top.w;
    float up = (gl_FragCoord.y * uScreen.w * 2.0 - 1.0 - low) / max(high - low, 0.001);
    float bright = _Cutoff * smoothstep(-1.5, 0.1, up);
#ifdef EFF_TYPE_NOIZE
    bright *= 0.4 + 0.6 * step(0.4, fract(up * 11.0));
#endif
    return bright;
}
vec4 light(float bright, float white) {
    vec3 colour = mix(_RimColor.rgb, vec3(max(max(_RimColor.r, _RimColor.g), _RimColor.b)), white);
#if defined(EFF_TYPE_ADD) || defined(EFF_TYPE_NOIZE)
    return vec4(colour * bright * there(), 1.0);
#else
    return vec4(colour, min(bright * there(), 1.0));
#endif
}
end
pass # what lies behind it steps back
  blend 0 10
  depth test 2 write 1
  cull 0
vertex
void main() { gl_Position = uViewProjection * (uModel * vec4(aPosition, 1.0)); }
fragment
void main() {
    gl_FragDepth = plane(0.0);
    oColour = vec4(0.0, 0.0, 0.0, there() * 1.2);
}
end
pass
  blend _SrcFactor _DstFactor
  depth test 2 write 1
  cull 0
vertex
void main() { gl_Position = uViewProjection * (uModel * vec4(aPosition, 1.0)); }
fragment
void main() {
    gl_FragDepth = plane(1.0);
    oColour = light(3.0, 0.0);
}
end
pass
  blend _SrcFactor _DstFactor
  depth test 2 write 1
  cull 0
vertex
void main() {
    gl_Position = uViewProjection * (uModel * vec4(aPosition, 1.0));
    vec2 outward = (uViewProjection * (uModel * vec4(aNormal, 0.0))).xy * uScreen.xy;
    gl_Position.xy += outward / max(length(outward), 0.0001) * gl_Position.w * 0.0035 * uScreen.y / uScreen.xy;
}
fragment
void main() {
    gl_FragDepth = plane(1.0);
    oColour = light(4.0, 0.35);
}
end
pass
  blend _SrcFactor _DstFactor
  depth test 2 write 1
  cull 0
vertex
void main() {
    gl_Position = uViewProjection * (uModel * vec4(aPosition, 1.0));
    vec2 outward = (uViewProjection * (uModel * vec4(aNormal, 0.0))).xy * uScreen.xy;
    gl_Position.xy += outward / max(length(outward), 0.0001) * gl_Position.w * 0.012 * uScreen.y / uScreen.xy;
}
fragment
void main() {
    gl_FragDepth = plane(1.0);
    oColour = light(0.9, 0.0);
}
end
