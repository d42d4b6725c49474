# The sky over a field: five colours from the horizon up, the star with its ring, and small stars where it is dark.
shader Corvanthe/Stage/Sky
queue 1000
colour _Horizon 1 0.77 0.49 1
colour _Low 0.85 0.52 0.41 1
colour _Middle 0.3 0.37 0.59 1
colour _High 0.08 0.19 0.35 1
colour _Top 0.03 0.05 0.12 1
colour _StarColor 1 0.95 0.85 1
vector _Star -0.3 0.32 0.9 0.1
number _Twinkle 0.6
pass
  depth test 8 write 0
  cull 0
vertex
out vec3 vWay;
flat out vec3 vStar, vSide, vUp; // the star, and what is beside and over it, in its sizes
void main() {
    vWay = aPosition;
    vStar = normalize(_Star.xyz);
    vSide = normalize(cross(vec3(0.0, 1.0, 0.0), vStar)) / _Star.w;
    vUp = cross(vStar, vSide);
    gl_Position = uViewProjection * (uModel * vec4(aPosition, 1.0));
}
fragment
in vec3 vWay;
flat in vec3 vStar, vSide, vUp;
float twinkle(vec3 way) {
    vec3 at = way * 90.0, cell = floor(at);
    float chance = fract(sin(dot(cell, vec3(12.99, 78.23, 37.72))) * 43758.55);
    return chance > 0.994 ? smoothstep(0.35, 0.05, length(fract(at) - 0.5)) * (chance - 0.99) * 100.0 : 0.0;
}
void main() {
    vec3 way = normalize(vWay);
    float height = way.y;
    vec3 colour = mix(_Horizon.rgb, _Low.rgb, smoothstep(-0.02, 0.08, height));
    colour = mix(colour, _Middle.rgb, smoothstep(0.06, 0.28, height));
    colour = mix(colour, _High.rgb, smoothstep(0.25, 0.6, height));
    colour = mix(colour, _Top.rgb, smoothstep(0.55, 1.0, height));
    if (height > 0.25) colour += twinkle(way) * _Twinkle * smoothstep(0.25, 0.6, height);

    float ahead = dot(way, vStar);
    if (ahead > 0.6) {
        vec2 at = vec2(dot(way, vSide), dot(way, vUp)) / ahead;
        float away = length(at);
        colour += _StarColor.rgb * _Horizon.rgb * 0.5 * exp(-away * 0.75);
        colour = mix(colour, _StarColor.rgb, smoothstep(1.03, 0.98, away));
        at = mat2(0.94, 0.34, -0.34, 0.94) * at;
        float ring = length(at * vec2(1.0, 3.6));
        float line = smoothstep(0.12, 0.04, abs(ring - 1.9)) + 0.7 * smoothstep(0.08, 0.03, abs(ring - 2.15));
        if (at.y < 0.0 || away > 1.0) colour = mix(colour, _StarColor.rgb, clamp(line, 0.0, 1.0) * 0.8);
    }
    oColour = vec4(colour, 1.0);
}
end
