# A round shot, as "Corvanthe/Shot" shows it on a sphere, drawn on a single square (the mesh "ball"): of those there
# are a hundred at a time, and their many corners would take longer than all else.
shader Corvanthe/Ball
queue 3000
colour _Color 1 1 1 1
colour _Core 1 1 1 1
number _Halo 0.15
number _Cutoff 0.5
vector _Heroine 0 0 0 0 # how far the player's girl is: what has flown past her fades, or it would hide her
pass halo
  blend 5 1
  depth write 0
  cull 0
vertex
out vec2 vAt;
out float vNear, vThere;
void main() {
    vec3 way = uCameraPosition - uModel[3].xyz, side = vec3(uView[0][0], uView[1][0], uView[2][0]);
    float radius = length(uModel[0].xyz) * 0.5 + _Halo, away = dot(way, way), inner = radius * radius;
    float rim = max(away - inner, inner * 0.1);
    side = normalize(side - way * (dot(side, way) / away));
    vec3 up = normalize(cross(way, side));
    vAt = aPosition.xy * 2.0;
    vNear = inner / rim;
    vThere = min(_Cutoff * 2.0, 1.0) * smoothstep(0.6 * _Heroine.w - 0.001, 0.95 * _Heroine.w, sqrt(away));
    gl_Position = uViewProjection * vec4(uModel[3].xyz + (side * vAt.x + up * vAt.y) * radius * sqrt(away / rim), 1.0);
}
fragment
in vec2 vAt;
in float vNear, vThere;
void main() {
    float beside = dot(vAt, vAt);
    float facing = sqrt(max(1.0 - beside * (1.0 + vNear) / (1.0 + beside * vNear), 0.0));
    oColour = vec4(_Color.rgb, pow(facing, 3.0) * vThere);
}
end
pass body
  blend 5 10
  cull 0
vertex
out vec2 vAt;
out float vNear, vThere;
void main() {
    vec3 way = uCameraPosition - uModel[3].xyz, side = vec3(uView[0][0], uView[1][0], uView[2][0]);
    float radius = length(uModel[0].xyz) * 0.5, away = dot(way, way), inner = radius * radius;
    float rim = max(away - inner, inner * 0.1);
    side = normalize(side - way * (dot(side, way) / away));
    vec3 up = normalize(cross(way, side));
    vAt = aPosition.xy * 2.0;
    vNear = inner / rim;
    vThere = min(_Cutoff * 2.0, 1.0) * smoothstep(0.6 * _Heroine.w - 0.001, 0.95 * _Heroine.w, sqrt(away));
    gl_Position = uViewProjection * vec4(uModel[3].xyz + (side * vAt.x + up * vAt.y) * radius * sqrt(away / rim), 1.0);
}
fragment
in vec2 vAt;
in float vNear, vThere;
void main() {
    float beside = dot(vAt, vAt);
    if (beside > 1.0 || vThere < 0.02) discard;
    float facing = sqrt(max(1.0 - beside * (1.0 + vNear) / (1.0 + beside * vNear), 0.0));
    oColour = vec4(mix(_Color.rgb, _Core.rgb, smoothstep(0.35, 0.85, facing)),
                   vThere * mix(facing * facing, 1.0, vThere)); // what fades has no hard edge
}
end
