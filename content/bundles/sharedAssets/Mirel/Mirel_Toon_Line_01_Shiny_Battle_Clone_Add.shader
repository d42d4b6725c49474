# An after-image: the rim of a figure, as bright as _Cutoff. Its depth comes first, so that nothing within her sleeves
# and boots shines through; it is drawn after the other effects, which would otherwise vanish behind it. It lies a little
# behind where she was: as long as she stands there, she hides it.
shader Mirel/Mirel_Toon_Line_01_Shiny_Battle_Clone_Add
queue 3100
colour _RimColor 1 1 1 1
number _Cutoff 0
number _SrcFactor 1
number _DstFactor 1
keywords EFF_TYPE_ADD EFF_TYPE_NOIZE
pass
  mask 0
  depth test 4 write 1
vertex
void main() {
    vec4 world = uModel * vec4(aPosition, 1.0);
    world.xyz += normalize(world.xyz - uCameraPosition) * 0.5;
    gl_Position = uViewProjection * world;
}
fragment
void main() { oColour = vec4(0.0); }
end
pass
  blend _SrcFactor _DstFactor
  depth test 4 write 0
vertex
out vec3 vNormal, vWorld;
void main() {
    vec4 world = uModel * vec4(aPosition, 1.0);
    vWorld = world.xyz;
    vNormal = mat3(uModel) * aNormal;
    world.xyz += normalize(world.xyz - uCameraPosition) * 0.5;
    gl_Position = uViewProjection * world;
}
fragment
in vec3 vNormal, vWorld;
void main() {
    float facing = abs(dot(normalize(vNormal), normalize(uCameraPosition - vWorld)));
    float rim = 0.15 + 0.85 * pow(1.0 - facing, 2.0);
#ifdef EFF_TYPE_NOIZE
    rim *= step(0.4, fract(vWorld.y * 14.0));
#endif
#if defined(EFF_TYPE_ADD) || defined(EFF_TYPE_NOIZE)
    oColour = vec4(_RimColor.rgb * rim * _Cutoff * 2.0, 1.0);
#else
    oColour = vec4(_RimColor.rgb, rim * _Cutoff * 2.0);
#endif
}
end
