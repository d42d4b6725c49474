# The cut of a blade: a sickle of light that runs along its way, and breaks up from where it began. It is drawn on a
# square; how far it is, from 0 to 1, is the square's depth in its width, so that a clip can lead it.
shader Corvanthe/Effects/Cut
queue 3060
colour _Color 0.2 0.6 1 1
colour _Core 0.85 0.97 1 1
number _Cutoff 0.5
pass
  blend 1 10
  depth write 0
  cull 0
vertex
out vec2 vAt;
out float vRate;
void main() {
    vAt = aPosition.xy * 2.0;
    vRate = length(uModel[2].xyz) / max(length(uModel[0].xyz), 0.0001);
    gl_Position = uViewProjection * (uModel * vec4(aPosition, 1.0));
}
fragment
in vec2 vAt;
in float vRate;
void main() {
    float way = 0.5 + atan(vAt.x, vAt.y) / 4.6; // from its left end to its right one
    float head = smoothstep(0.0, 0.28, vRate) * 1.05, tail = smoothstep(0.3, 1.0, vRate) * 1.1 - 0.1;
    float wide = 0.5 * pow(max(sin(3.1416 * clamp(way, 0.0, 1.0)), 0.0), 0.8) * (1.0 - 0.5 * vRate) + 0.001;
    float deep = (0.97 - length(vAt)) / wide; // 0 at its edge, 1 at its back
    if (deep < -0.2 || deep > 1.0 || way < 0.0 || way > 1.0) discard;
    float there = smoothstep(tail, tail + 0.3, way) * smoothstep(head, head - 0.06, way) * min(_Cutoff * 3.0, 1.0);
    float streaks = 0.55 + 0.45 * sin(deep * 21.0 + way * 5.0) * sin(deep * 47.0 - way * 3.0);
    float edge = smoothstep(-0.04, 0.02, deep) * smoothstep(0.24, 0.06, deep);
    float glow = smoothstep(-0.2, 0.1, deep) * pow(1.0 - clamp(deep, 0.0, 1.0), 1.5) * mix(1.0, streaks, smoothstep(0.1, 0.4, deep));
    oColour = vec4(mix(_Color.rgb * glow, _Core.rgb, edge), max(edge, glow * 0.6)) * there;
}
end
