# Blushing cheeks. At rest _CheekColor has no alpha, and they aren't seen.
shader Mirel/Mirel_Toon_Line_01_Cheek
queue 2450
colour _CheekColor 1 0.42 0.40 0
number _Cutoff 1
pass
  blend 5 10
  depth test 4 write 0
vertex
void main() { gl_Position = uViewProjection * (uModel * vec4(aPosition, 1.0)); }
fragment
void main() {
    if (_CheekColor.a <= 0.0 || _Cutoff <= 0.0) discard;
    oColour = vec4(_CheekColor.rgb, _CheekColor.a * min(_Cutoff, 1.0));
}
end
