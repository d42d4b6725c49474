# Light that an ember or a girl throws on the ground, or around herself: soft and round. _Shadow is what lies in it.
# _Cutoff 0.5 is all of it.
shader Corvanthe/Battle/Pool
queue 2890
colour _Color 1 0.5 0.25 1
number _Shadow 0
number _Clear 0 # m: what is nearer than that to who looks fades
number _Cutoff 0.5
number _DissolveAmount 0
pass
  blend 1 10
  depth write 0
  cull 0
vertex
out vec2 vPlace;
out float vThere;
void main() {
    vPlace = aUv0.xy * 2.0 - 1.0;
    vThere = clamp(2.0 * distance(uModel[3].xyz, uCameraPosition) / max(_Clear, 0.001) - 1.0, 0.0, 1.0);
    gl_Position = uViewProjection * (uModel * vec4(aPosition, 1.0));
}
fragment
in vec2 vPlace;
in float vThere;
void main() {
    float left = max(0.0, 1.0 - length(vPlace)), share = vThere * min(_Cutoff * 2.0, 1.0) * (1.0 - _DissolveAmount);
    oColour = vec4(_Color.rgb * (left * left * _Color.a), smoothstep(0.45, 0.8, left) * _Shadow) * share;
}
end
