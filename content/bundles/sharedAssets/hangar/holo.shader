# A character as light, from _HMin to _HMax. Lines run over her, and a glitch tears her sideways.
shader Hvc/Page/Frame/Hanger/Holo
queue 3000
texture _MainTex white
texture _GlitchTex grey
colour _Color 1 1 1 1
colour _FxCol 0.45 0.6 0.9 0.5
number _VWave 0.004
number _CWave 0.023
number _UVEdge 0.739
number _HMin -0.5
number _HMax 0.5
number _DotA 0.176
number _GlitchPow 0.326
number _GlitchCol 0.027
pass
  blend 5 10
vertex
out vec2 vUv;
out vec3 vNormal, vWorld;
void main() {
    vUv = aUv0.xy * _MainTex_ST.xy + _MainTex_ST.zw;
    vec4 world = uModel * vec4(aPosition, 1.0);
    vWorld = world.xyz;
    vNormal = mat3(uModel) * aNormal;
    vec4 at = uViewProjection * world;
    float tear = textureLod(_GlitchTex, vec2(0.5, world.y) * vec2(1.0, _GlitchTex_ST.y * 8.0) + _GlitchTex_ST.zw, 0.0).r - 0.5;
    at.x += (tear * _GlitchPow * 0.16 + sin(world.y * 70.0 + _SceneTime * 20.0) * _VWave) * at.w;
    gl_Position = at;
}
fragment
in vec2 vUv;
in vec3 vNormal, vWorld;
void main() {
    if (vWorld.y < _HMin || vWorld.y > _HMax) discard;
    vec3 toEye = normalize(uCameraPosition - vWorld);
    float rim = pow(1.0 - clamp(abs(dot(normalize(vNormal), toEye)), 0.0, 1.0), 2.0);
    vec3 picture = texture(_MainTex, vUv).rgb * _Color.rgb;
    float grey = dot(picture, vec3(0.3, 0.59, 0.11));
    vec3 colour = mix(vec3(grey), _FxCol.rgb * (0.55 + grey), 0.85);
    float line = 0.5 + 0.5 * sin(gl_FragCoord.y * 1.6 + _SceneTime * 12.0);
    colour += _FxCol.rgb * (rim * 1.2 + line * (_CWave * 4.0 + _DotA * 0.6));
    float top = smoothstep(0.12, 0.0, _HMax - vWorld.y);
    colour += vec3(0.7, 0.9, 1.0) * top;
    float spark = texture(_GlitchTex, gl_FragCoord.xy / 128.0 + _GlitchTex_ST.zw).r;
    colour += (spark - 0.5) * _GlitchCol * 6.0;
    oColour = vec4(colour, clamp(0.42 + _FxCol.a * 0.5 + rim * 0.4, 0.0, 1.0));
}
end
