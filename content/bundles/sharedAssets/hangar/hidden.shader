# She can't be seen.
shader Hvc/Page/Frame/Hanger/Hidden
queue 3000
texture _MainTex white
pass
  depth write 0
fragment
void main() { discard; }
end
