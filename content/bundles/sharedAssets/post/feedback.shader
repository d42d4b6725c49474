# What earlier pictures left behind, and the new one over it. The tint is grey where nothing changes.
shader Hvc/PostFx/FeedbackBlur
texture _MainTex white
number _AccumOrig 0.26
number _AccumScale 1
number _AccumRot 0
colour _AccumCol 0.5 0.5 0.5 1
pass before
  depth test 8 write 0
  cull 0
fragment
void main() {
    vec2 aspect = vec2(uScreen.x * uScreen.w, 1.0), at = (vUv - 0.5) * aspect;
    at = mat2(cos(_AccumRot), sin(_AccumRot), -sin(_AccumRot), cos(_AccumRot)) * at / _AccumScale;
    oColour = texture(_MainTex, at / aspect + 0.5) * vec4(_AccumCol.rgb * 2.0, 1.0);
}
end
pass now
  blend 5 10
  depth test 8 write 0
  cull 0
fragment
void main() { oColour = vec4(texture(_MainTex, vUv).rgb, _AccumOrig); }
end
