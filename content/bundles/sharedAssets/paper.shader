# Paper with a light behind it: brightest where one looks straight at it, and of a deeper colour towards its edge.
shader Corvanthe/Stage/Paper
queue 2000
colour _Color 1 0.75 0.4 1
colour _Edge 0.85 0.3 0.1 1
pass
vertex
out vec3 vNormal, vPlace;
void main() {
    vec4 place = uModel * vec4(aPosition, 1.0);
    vPlace = place.xyz;
    vNormal = mat3(uModel) * aNormal;
    gl_Position = uViewProjection * place;
}
fragment
in vec3 vNormal, vPlace;
void main() {
    vec3 normal = normalize(vNormal);
    float ahead = clamp(dot(normal, normalize(uCameraPosition - vPlace)), 0.0, 1.0);
    float light = smoothstep(0.05, 0.98, ahead) * (1.0 - 0.28 * clamp(normal.y, 0.0, 1.0));
    vec3 colour = mix(_Edge.rgb, _Color.rgb, light);
    oColour = vec4(colour + vec3(0.22, 0.2, 0.14) * pow(ahead, 6.0), 1.0);
}
end
