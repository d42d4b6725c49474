# Hides all that lies behind it, and shows what was drawn before.
shader Corvanthe/Opening
queue 1000
pass
  cull 0
  mask 0
vertex
void main() { gl_Position = uViewProjection * (uModel * vec4(aPosition, 1.0)); }
fragment
void main() { oColour = vec4(0.0); }
end
