# Shows a part of a picture that several models share.
shader Corvanthe/Test/Merged
queue 2000
texture _MainTex white
colour _Color 1 1 1 1
vector _UVModify 1 1 0 0
pass
fragment
void main() { oColour = texture(_MainTex, fract(vUv * _UVModify.xy + _UVModify.zw)) * _Color; }
end
