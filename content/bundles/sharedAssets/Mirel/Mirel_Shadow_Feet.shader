# The shadow around both feet of a character, wherever she sets them. _CurvePrm says how fast it ends.
shader Mirel/Mirel_Shadow_Feet
queue 2900
vector _FootPos1 0 0 0 0
vector _FootPos2 0 0 0 0
number _CurvePrm -1
number _Alpha 1
pass
  blend 5 10
  depth test 4 write 0
  cull 0
vertex
out vec3 vPlace;
void main() {
    vec4 world = uModel * vec4(aPosition, 1.0);
    vPlace = world.xyz;
    gl_Position = uViewProjection * world;
}
fragment
in vec3 vPlace;
float below(vec3 foot, float spread) { // fainter where the foot is lifted
    vec3 way = vPlace - foot;
    return exp(_CurvePrm * (dot(way.xz, way.xz) * spread + way.y * way.y * 20.0));
}
void main() {
    float dark = below(_FootPos1.xyz, 70.0) + below(_FootPos2.xyz, 70.0) + below((_FootPos1.xyz + _FootPos2.xyz) * 0.5, 22.0);
    oColour = vec4(0.10, 0.08, 0.20, min(dark, 1.0) * 0.42 * _Alpha);
}
end
