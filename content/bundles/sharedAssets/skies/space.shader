# The dark behind the stars, with clouds of light. The second coordinates run around a tilted axis.
shader Corvanthe/Sky/Space
queue 1000
colour _Dark 0.02 0.03 0.09 1
colour _Light 0.30 0.16 0.46 1
colour _Other 0.05 0.30 0.42 1
pass
  depth test 8 write 0
vertex
out vec3 vWay;
void main() {
    vWay = aPosition;
    vec4 at = uProjection * vec4(mat3(uView) * mat3(uModel) * aPosition, 1.0);
    gl_Position = vec4(at.xy, at.w * 0.99999, at.w);
}
fragment
in vec3 vWay;
float chance(vec3 cell) { return fract(sin(dot(cell, vec3(12.99, 78.23, 37.72))) * 43758.55); }
float smoothed(vec3 at) {
    vec3 cell = floor(at), in_ = fract(at);
    in_ = in_ * in_ * (3.0 - 2.0 * in_);
    vec4 low = vec4(chance(cell), chance(cell + vec3(1, 0, 0)), chance(cell + vec3(0, 1, 0)), chance(cell + vec3(1, 1, 0)));
    cell.z += 1.0;
    vec4 high = vec4(chance(cell), chance(cell + vec3(1, 0, 0)), chance(cell + vec3(0, 1, 0)), chance(cell + vec3(1, 1, 0)));
    vec4 both = mix(low, high, in_.z);
    return mix(mix(both.x, both.y, in_.x), mix(both.z, both.w, in_.x), in_.y);
}
float cloud(vec3 at) { return smoothed(at) * 0.5 + smoothed(at * 2.1) * 0.3 + smoothed(at * 4.3) * 0.2; }
void main() {
    vec3 way = normalize(vWay);
    float band = exp(-6.0 * pow(dot(way, normalize(vec3(0.4, 1.0, 0.3))), 2.0));
    float first = smoothstep(0.42, 0.8, cloud(way * 2.4)), second = smoothstep(0.45, 0.85, cloud(way * 3.1 + 7.0));
    vec3 colour = _Dark.rgb + _Light.rgb * first * (0.35 + band) + _Other.rgb * second * (0.3 + band);
    colour += vec3(0.9, 0.95, 1.0) * smoothstep(0.9965, 1.0, chance(floor(way * 160.0))) * 0.7;
    oColour = vec4(colour, 1.0);
}
end
