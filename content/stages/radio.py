"""Makes the radio that they listen to on the roof, and the one that the sea has brought:

    blender -b -t 1 --factory-startup -P content/stages/radio.py

Their origin is their middle; they look at the camera."""
import os
import sys

sys.path.insert(0, os.path.dirname(os.path.abspath(__file__)))

from lounge import SOLID, block, disc, soft, stick  # noqa: E402
from solid import Solid, begin, node, paint, save  # noqa: E402

TONES = dict(case="#d9523a", edge="#f07a55", dark="#a2382a", cloth="#54303a", thread="#7b5058", cream="#ffe9bd!", needle="#e2402c!", ink="#9a6a3a!",
             metal="#f2eef6", metal2="#b9b2c8", wood="#8a563c", lamp="#ffb44a!")
AT_SEA = dict(TONES, case="#9db8ae", edge="#b9cfc4", dark="#5f7c74", cloth="#25393a", thread="#3f5a58", cream="#dfe8c8!", needle="#d86a4a!",
              metal="#cdd6cf", metal2="#8fa39b", wood="#6a7f78", lamp="#ff8a3d!")
W, H, D = 0.155, 0.098, 0.062  # half its size

for model, tones in (("storyRadio", TONES), ("storySeaRadio", AT_SEA)):
    begin()
    for name, tone in tones.items():
        paint(name, tone[:7], SOLID, _Glow=float(tone.endswith("!")), _Haze=[1, 1, 1, 0.0], _Shade=[0.72, 0.64, 0.80, 1])
    to = Solid()
    soft(to, (-W, W), (-H, H), (-D, D), "case", 0.016)
    soft(to, (-W + 0.008, W - 0.008), (-H + 0.008, H - 0.008), (-D - 0.006, -D + 0.02), "edge", 0.006)
    soft(to, (-W + 0.018, 0.022), (-H + 0.020, H - 0.020), (-D - 0.009, -D), "cloth", 0.004)
    for i in range(15):  # the speaker's cloth
        y = -H + 0.029 + i * 0.0098
        block(to, (-W + 0.026, 0.014), (y, y + 0.0035), (-D - 0.0125, -D - 0.006), "thread")
    soft(to, (0.034, W - 0.016), (0.014, H - 0.020), (-D - 0.010, -D), "dark", 0.004)
    soft(to, (0.040, W - 0.022), (0.021, H - 0.027), (-D - 0.012, -D), "cream", 0.003)
    for i in range(13):  # the scale
        x = 0.046 + i * 0.0070
        block(to, (x, x + 0.0013), (0.030, 0.030 + (0.016 if i % 3 == 0 else 0.009)), (-D - 0.0135, -D), "ink")
    block(to, (0.086, 0.0885), (0.024, H - 0.030), (-D - 0.0150, -D), "needle")
    for x in (0.060, 0.112):
        disc(to, x, -0.040, -D - 0.006, 0.021, "metal2", 0.010, 28, False)
        disc(to, x, -0.040, -D - 0.014, 0.017, "metal", 0.008, 28, False)
        block(to, (x - 0.0015, x + 0.0015), (-0.040, -0.025), (-D - 0.0240, -D), "dark")
    disc(to, 0.086, -0.072, -D - 0.008, 0.005, "lamp", 0.006, 12, False)
    for x in (-W + 0.03, W - 0.03):
        stick(to, (x, H - 0.004, 0), (x, H + 0.030, 0), 0.006, "metal2", 10)
        for z in (-D + 0.014, D - 0.014):
            disc(to, x, -H - 0.006, z, 0.011, "metal2", 0.010, 12)
    stick(to, (-W + 0.024, H + 0.030, 0), (W - 0.024, H + 0.030, 0), 0.0085, "wood", 12)
    stick(to, (W - 0.03, H - 0.01, 0.03), (W + 0.035, H + 0.30, 0.03), 0.0032, "metal", 8)
    disc(to, W + 0.035, H + 0.296, 0.03, 0.006, "metal", 0.010, 10)
    to.make(model, node("root"))
    save("layouterAssets", model)
