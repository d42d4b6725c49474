# Softens steps along edges, where neighbours differ much in brightness.
shader Hvc/Photo/AntiAliasing
texture _MainTex white
pass
  depth test 8 write 0
  cull 0
fragment
float bright(vec2 at) { return dot(texture(_MainTex, at).rgb, vec3(0.299, 0.587, 0.114)); }
void main() {
    vec2 step = 1.0 / vec2(textureSize(_MainTex, 0));
    vec4 picture = texture(_MainTex, vUv);
    float nw = bright(vUv + vec2(-1.0, 1.0) * step), ne = bright(vUv + vec2(1.0, 1.0) * step);
    float sw = bright(vUv + vec2(-1.0, -1.0) * step), se = bright(vUv + vec2(1.0, -1.0) * step);
    float here = bright(vUv);
    float low = min(here, min(min(nw, ne), min(sw, se))), high = max(here, max(max(nw, ne), max(sw, se)));
    oColour = picture;
    if (high - low < max(0.05, high * 0.12)) return;
    vec2 along = vec2(-((nw + ne) - (sw + se)), (nw + sw) - (ne + se));
    along /= min(abs(along.x), abs(along.y)) + max((nw + ne + sw + se) * 0.03125, 0.0078);
    along = clamp(along, -8.0, 8.0) * step;
    vec4 near = (texture(_MainTex, vUv - along / 6.0) + texture(_MainTex, vUv + along / 6.0)) * 0.5;
    vec4 far = near * 0.5 + (texture(_MainTex, vUv - along * 0.5) + texture(_MainTex, vUv + along * 0.5)) * 0.25;
    float brightness = dot(far.rgb, vec3(0.299, 0.587, 0.114));
    oColour = brightness < low || brightness > high ? near : far;
}
end
