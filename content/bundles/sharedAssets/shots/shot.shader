# What is fired: a bright core with a glow around it, in the colour of its side. _Cutoff 0.5 is all of it.
# What flies past the camera doesn't cover the picture, and what is long has its core along all of it, also where it is
# seen from its end.
shader Corvanthe/Shot
queue 3000
colour _Color 1 1 1 1
colour _Core 1 1 1 1
number _Halo 0.15
number _Cutoff 0.5
pass halo
  blend 5 1
  depth write 0
vertex
out vec3 vNormal;
out vec3 vPlace;
out vec3 vAlong;
void main() {
    vec3 stretch = vec3(length(uModel[0].xyz), length(uModel[1].xyz), length(uModel[2].xyz));
    vNormal = normalize(mat3(uModel) * (aNormal / (stretch * stretch)));
    vec4 place = uModel * vec4(aPosition, 1.0) + vec4(vNormal * _Halo, 0.0);
    vPlace = place.xyz;
    vAlong = uModel[2].xyz / stretch.z * sqrt(max(1.0 - stretch.x / stretch.z, 0.0));
    gl_Position = uViewProjection * place;
}
fragment
in vec3 vNormal;
in vec3 vPlace;
in vec3 vAlong;
void main() {
    vec3 view = normalize(uCameraPosition - vPlace);
    float facing = max(dot(normalize(vNormal), normalize(view - dot(view, vAlong) * vAlong)), 0.0);
    oColour = vec4(_Color.rgb, pow(facing, 3.0) * min(_Cutoff * 2.0, 1.0) * smoothstep(1.0, 5.0, distance(uCameraPosition, vPlace)));
}
end
pass body
  blend 5 10
vertex
out vec3 vNormal;
out vec3 vPlace;
out vec3 vAlong;
void main() {
    vec3 stretch = vec3(length(uModel[0].xyz), length(uModel[1].xyz), length(uModel[2].xyz));
    vNormal = mat3(uModel) * (aNormal / (stretch * stretch));
    vec4 place = uModel * vec4(aPosition, 1.0);
    vPlace = place.xyz;
    vAlong = uModel[2].xyz / stretch.z * sqrt(max(1.0 - stretch.x / stretch.z, 0.0));
    gl_Position = uViewProjection * place;
}
fragment
in vec3 vNormal;
in vec3 vPlace;
in vec3 vAlong;
void main() {
    vec3 view = normalize(uCameraPosition - vPlace);
    float facing = max(dot(normalize(vNormal), normalize(view - dot(view, vAlong) * vAlong)), 0.0);
    float away = distance(uCameraPosition, vPlace);
    float near = smoothstep(1.2, 3.0, away) * (0.25 + 0.75 * smoothstep(1.0, 5.0, away));
    if (near < 0.2) discard; // nor does it hide the lights behind it
    oColour = vec4(mix(_Color.rgb, _Core.rgb, smoothstep(0.35, 0.85, facing)), min(_Cutoff * 2.0, 1.0) * near);
}
end
