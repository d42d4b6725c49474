# Enemies, and with the ending _Noize those that come and go. _Cutoff says how much is there: 0.2 and more is all of it.
# Their colours are changed by blocks that hold one value at a time, so the values below are those of a healthy enemy.
shader Mirel/Mirel_Toon_Line_01_Light*
texture _MainTex white
colour _Color 1 1 1 1
colour _EmissionColor 0 0 0 0
colour _AmbientLight 0 0 0 1
colour _AmbientColor 1 1 1 1
colour _LineColor 0.05 0.03 0.1 1
colour _ShadeColor 0.62 0.56 0.72 1
colour _StageEdge 0.42 0.27 0.16 0 # what shines past them from behind
vector _LightDirection 0.4 0.8 -0.6 0
number _LineWidth 1
number _Cutoff 0.5
vector _Heroine 0 0 0 0 # where the player's girl is on the screen, how large, and how far
keywords NAME_NOIZE
fragment
void dither() {
    // What would hide the girl has a hole there, and what touches the camera or is nearer than half of her distance isn't
    // drawn: it would fill the picture. A flat camera has no distance.
    float far = 1.0 / gl_FragCoord.w;
    vec2 aside = (gl_FragCoord.xy * uScreen.zw - _Heroine.xy) * vec2(1.6 * uScreen.x * uScreen.w, 1.0);
    float there = gl_FragCoord.w == 1.0 ? 1.0 : smoothstep(max(0.8, 0.4 * _Heroine.w), max(1.6, 0.55 * _Heroine.w), far);
    if (far < _Heroine.w) there = min(there, smoothstep(0.75, 1.0, length(aside) / max(_Heroine.z, 0.001)));
#ifdef NAME_NOIZE
    there = min(there, _Cutoff * 5.0); // whole early: nobody wants to fight grains
#endif
    if (there < 0.999 && there <= fract(52.9829189 * fract(dot(gl_FragCoord.xy, vec2(0.06711056, 0.00583715))))) discard;
}
end
pass body
vertex
flat out vec3 vTone, vLight;
out vec2 vUv;
out vec3 vNormal;
out float vAside;
void main() {
    vTone = _Color.rgb;
    vLight = normalize(_LightDirection.xyz);
    vUv = aUv0.xy * _MainTex_ST.xy + _MainTex_ST.zw;
    vNormal = mat3(uModel) * aNormal;
    vAside = 1.0 - abs((uViewProjection * vec4(normalize(vNormal), 0.0)).w);
    gl_Position = uViewProjection * (uModel * vec4(aPosition, 1.0));
}
fragment
flat in vec3 vTone, vLight;
in vec2 vUv;
in vec3 vNormal;
in float vAside;
void main() {
    dither();
    float lit = smoothstep(-0.02, 0.06, dot(normalize(vNormal), vLight));
    vec3 colour = texture(_MainTex, vUv).rgb * vTone * mix(_ShadeColor.rgb, vec3(1.0), lit)
                  + _StageEdge.rgb * 0.7 * smoothstep(0.55, 0.8, vAside);
    // A hit lights the edges of what it met, and its own colours: all of it in white would be a cut-out beside the parts
    // that weren't hit.
    vec3 flash = _AmbientLight.rgb * (colour + 0.10 + 0.55 * vAside * vAside);
    oColour = vec4((colour + _EmissionColor.rgb) * _AmbientColor.rgb + flash, 1.0);
}
end
# After the body, which hides most of it; where both are equally far the body stays.
pass line
  depth test 2
  cull 1
vertex
flat out vec3 vTone;
void main() {
    vTone = _LineColor.rgb * _AmbientColor.rgb;
    vec4 at = uViewProjection * (uModel * vec4(aPosition, 1.0));
    vec2 outward = (uViewProjection * (uModel * vec4(aNormal, 0.0))).xy * uScreen.xy;
    float far = length(outward);
    if (far > 0.0) at.xy += outward / far * uScreen.zw * _LineWidth * 3.0 * min(at.w, 5.0);
    gl_Position = at;
}
fragment
flat in vec3 vTone;
void main() {
    dither();
    oColour = vec4(vTone, 1.0);
}
end
