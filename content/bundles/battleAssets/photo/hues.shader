# The first pass draws a map of colours: hue across it, saturation up it, each with what it becomes. The second one looks
# a picture's colours up in the maps for dark, middle and bright ones.
shader Hvc/Photo/HSModify
texture _MainTex white
texture _ColorMapUpr white
texture _ColorMapMdl white
texture _ColorMapLwr white
colour _CenterColor 1 1 1 1
pass map
  depth test 8 write 0
  cull 0
vertex
out vec3 vPin;
void main() {
    vPin = vec3(aUv0.xy, aPosition.y);
    gl_Position = uViewProjection * vec4(aPosition, 1.0);
}
end
fragment
in vec3 vPin;
void main() {
    vec3 hue = clamp(abs(fract(vPin.x + vec3(0.0, 2.0, 1.0) / 3.0) * 6.0 - 3.0) - 1.0, 0.0, 1.0);
    float rim = clamp((vPin.z * 32.0 - 0.5) / 31.0, 0.0, 1.0); // the last row is the rim itself
    oColour = vec4(mix(_CenterColor.rgb, mix(vec3(1.0), hue, min(vPin.y, 1.0)), rim), 1.0);
}
end
pass apply
  depth test 8 write 0
  cull 0
fragment
void main() {
    vec4 picture = texture(_MainTex, vUv);
    float value = max(picture.r, max(picture.g, picture.b)), low = min(picture.r, min(picture.g, picture.b));
    float range = value - low, hue = 0.0;
    if (range > 0.0001) {
        if (value == picture.r) hue = (picture.g - picture.b) / range / 6.0;
        else if (value == picture.g) hue = ((picture.b - picture.r) / range + 2.0) / 6.0;
        else hue = ((picture.r - picture.g) / range + 4.0) / 6.0;
    }
    float saturation = value > 0.0 ? range / value : 0.0;
    vec2 at = vec2(hue, (saturation * 31.0 + 0.5) / 32.0);
    vec3 dark = texture(_ColorMapLwr, at).rgb, middle = texture(_ColorMapMdl, at).rgb, bright = texture(_ColorMapUpr, at).rgb;
    vec3 tint = value < 0.5 ? mix(dark, middle, value * 2.0) : mix(middle, bright, value * 2.0 - 1.0);
    oColour = vec4(tint * value, picture.a);
}
end
