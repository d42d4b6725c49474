# A bolt of light: a bright head with a tail that grows thin, along the way it flies. It is drawn on a single square (the
# mesh "ball"), since there are many at a time.
shader Corvanthe/Bolt
queue 3000
colour _Color 1 1 1 1
colour _Core 1 1 1 1
number _Halo 0.22
number _Length 4 # m
number _Cutoff 0.5
vector _Heroine 0 0 0 0 # how far the player's girl is: what has flown past her fades, or it would hide her
pass
  blend 1 10
  depth write 0
  cull 0
vertex
out vec2 vAt;
out float vLong, vWide, vThere;
void main() {
    vec3 head = uModel[3].xyz, along = normalize(uModel[2].xyz), way = normalize(uCameraPosition - head);
    vec3 side = cross(along, way);
    float aside = length(side);
    side = aside > 0.02 ? side / aside : vec3(uView[0][0], uView[1][0], uView[2][0]);
    vec3 up = cross(way, side); // as far as the picture shows it, the bolt flies that way
    vWide = length(uModel[0].xyz) * 0.5;
    float scale = vWide / 0.21, reach = vWide + _Halo * scale, front = aPosition.y + 0.5;
    vLong = max(_Length * scale * aside, 0.001);
    vAt = vec2(aPosition.x * 2.0 * reach, mix(-vLong - reach, reach, front));
    vThere = min(_Cutoff * 2.0, 1.0) * smoothstep(0.6 * _Heroine.w - 0.001, 0.95 * _Heroine.w, distance(uCameraPosition, head));
    vec3 place = head - along * _Length * scale * (1.0 - front) + side * vAt.x + up * (2.0 * front - 1.0) * reach;
    gl_Position = uViewProjection * vec4(place, 1.0);
}
fragment
in vec2 vAt;
in float vLong, vWide, vThere;
void main() {
    float back = clamp(-vAt.y / vLong, 0.0, 1.0);
    float away = length(vec2(vAt.x, vAt.y + back * vLong));
    float wide = vWide * mix(1.0, 0.1, back), reach = wide + _Halo * vWide / 0.21 * mix(1.0, 0.4, back);
    float core = smoothstep(wide, wide * 0.45, away) * (1.0 - back);
    float halo = max(1.0 - away / reach, 0.0);
    halo = (halo * halo * 0.9 + 0.5 * smoothstep(wide * 1.25, wide * 0.8, away)) * (1.0 - back);
    oColour = vec4(mix(_Color.rgb * min(halo, 1.0), _Core.rgb, core), max(core, halo * 0.5)) * vThere;
}
end
