# Light that adds itself to what lies behind it. It lies a little nearer than it is, or the ground would cut it off.
shader Corvanthe/Effects/Glow
queue 3100
texture _MainTex white
colour _Color 1 1 1 1
number _Nearer 0.08
number _Clear 0 # m: what is nearer than that to who looks fades
pass
  blend 5 1
  depth write 0
  cull 0
vertex
out vec2 vUv;
out vec4 vColour;
void main() {
    vUv = aUv0.xy * _MainTex_ST.xy + _MainTex_ST.zw;
    vColour = aColour;
    vec4 place = uModel * vec4(aPosition, 1.0);
    vColour.a *= clamp(2.0 * distance(place.xyz, uCameraPosition) / max(_Clear, 0.001) - 1.0, 0.0, 1.0);
    vec4 nearer = uViewProjection * vec4(mix(place.xyz, uCameraPosition, _Nearer), 1.0);
    gl_Position = uViewProjection * place;
    gl_Position.z = nearer.z / nearer.w * gl_Position.w;
}
fragment
in vec2 vUv;
in vec4 vColour;
void main() { oColour = texture(_MainTex, vUv) * vColour * _Color; }
end
