# The sky over a field: a gradient with a glow along the horizon, and stars.
shader Corvanthe/Stage/Sky
queue 1000
colour _Top 0 0 0 1
colour _Middle 0 0 0 1
colour _Horizon 0 0 0 1
pass
  depth test 8 write 0
  cull 0
vertex
out vec3 vWay;
void main() {
    vWay = aPosition;
    gl_Position = uViewProjection * (uModel * vec4(aPosition, 1.0));
}
fragment
in vec3 vWay;
float star(vec3 way) {
    vec3 cell = floor(way * 90.0);
    float chance = fract(sin(dot(cell, vec3(12.99, 78.23, 37.72))) * 43758.55);
    return chance > 0.996 ? (chance - 0.996) * 250.0 : 0.0;
}
void main() {
    vec3 way = normalize(vWay);
    float height = max(way.y, 0.0);
    vec3 colour = mix(_Horizon.rgb, _Middle.rgb, smoothstep(0.0, 0.22, height));
    colour = mix(colour, _Top.rgb, smoothstep(0.12, 0.75, height));
    colour += star(way) * smoothstep(0.2, 0.6, height);
    oColour = vec4(way.y < 0.0 ? mix(_Horizon.rgb, _Top.rgb, min(1.0, -way.y * 5.0)) : colour, 1.0);
}
end
