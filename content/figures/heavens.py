"""Draws the sky and the town behind the prizes of gachas, by day and by night:

    python3 content/figures/heavens.py

The clouds are those of content/stages/clouds.py. The same script always gives the same drawings."""
import os
import random

PICTURES = os.path.join(os.path.dirname(os.path.abspath(__file__)), "..", "pictures", "gacha")
WIDE, HIGH, HORIZON = 2048, 1174, 905

NIGHT = dict(
    seed=7, air=((0, "#0a0f30"), (0.30, "#1a1f5a"), (0.55, "#3d3a94"), (0.74, "#8a5cb4"), (0.84, "#e292b4")),
    clouds="cloudsNight", rows=(("#4a3f8c", "#ffd9a0", 0.35), ("#2b2a68", "#ffdc96", 0.55), ("#141740", "#ffd78a", 0.85)), lit=0.30)
DAY = dict(
    seed=11, air=((0, "#2a7fdc"), (0.40, "#5fb2f2"), (0.72, "#b9e4fd"), (0.84, "#f2fbff")),
    clouds="cloudsDay", rows=(("#b4d6ee", "#d8eefb", 0.5), ("#8dbbe0", "#c2e0f4", 0.6), ("#6699c9", "#a5cdec", 0.7)), lit=0.62)


def stars(some):
    """Small ones everywhere, more of them along a band across, and a few that glint."""
    out = []
    for size, count, light in ((1.0, 420, 0.55), (1.6, 170, 0.8), (2.4, 46, 0.95)):
        path = ""
        for i in range(count):
            x = some.uniform(0, WIDE)
            y = some.uniform(0, 720) if i % 3 else min(720, max(0, 560 - x * 0.22 + some.gauss(0, 70)))
            path += f"M{x:.0f} {y:.0f}h0"
        out.append(f'<path d="{path}" stroke="#fff" stroke-width="{size * 2}" stroke-linecap="round" opacity="{light}"/>')
    for _ in range(16):
        x, y, r = some.uniform(40, WIDE - 40), some.uniform(30, 560), some.uniform(9, 19)
        out.append(f'<path transform="translate({x:.0f} {y:.0f}) scale({r:.1f})" fill="#eaf0ff" '
                   'd="M0 -1Q.08 -.08 1 0Q.08 .08 0 1Q-.08 .08 -1 0Q-.08 -.08 0 -1Z"/>')
    return out


def town(some, colour, light, dense, lit, tall, steps):
    """A row of houses with steps, masts and whole floors of windows, some of which are lit."""
    walls, panes, x = "", "", -30
    while x < WIDE:
        width, top = some.randrange(*steps), HORIZON - tall * some.uniform(0.35, 1) ** 1.4
        walls += f"M{x} {HIGH}V{top:.0f}h{width}V{HIGH}Z"
        kind = some.random()
        if kind < 0.35:  # a narrower top
            walls += f"M{x + width * 0.22:.0f} {top:.0f}v-{tall * 0.10:.0f}h{width * 0.56:.0f}v{tall * 0.10:.0f}Z"
        elif kind < 0.5:
            walls += f"M{x + width * 0.5 - 1.5:.1f} {top:.0f}v-{tall * 0.24:.0f}h3v{tall * 0.24:.0f}Z"
        across, down = max(7, width // 9), 13
        for row in range(int((HIGH - top - 14) // down)):
            if some.random() < 0.18:
                continue
            for column in range(int((width - 10) // across)):
                if some.random() < lit * dense:
                    panes += f"M{x + 6 + column * across} {top + 10 + row * down:.0f}h{across - 3}v5h-{across - 3}z"
        x += width + some.choice((2, 3, 8, 22))
    return [f'<path d="{walls}" fill="{colour}"/>', f'<path d="{panes}" fill="{light}" opacity="{dense}"/>']


def draw(name, look):
    some = random.Random(look["seed"])
    stops = "".join(f'<stop offset="{at}" stop-color="{colour}"/>' for at, colour in look["air"])
    isNight = look is NIGHT
    haze = look["air"][-1][1]
    out = [f'<svg xmlns="http://www.w3.org/2000/svg" width="{WIDE}" height="{HIGH}" viewBox="0 0 {WIDE} {HIGH}">',
           f'<defs><linearGradient id="air" x2="0" y2="1">{stops}</linearGradient>'
           f'<linearGradient id="haze" x2="0" y2="1"><stop offset="0" stop-color="{haze}" stop-opacity="0"/>'
           f'<stop offset="1" stop-color="{haze}" stop-opacity="0.75"/></linearGradient>'
           '<radialGradient id="glow" gradientUnits="userSpaceOnUse" cx="0" cy="0" r="100"><stop offset="0" stop-color="#fff" stop-opacity="0.5"/>'
           '<stop offset="0.35" stop-color="#fff" stop-opacity="0.24"/><stop offset="0.7" stop-color="#fff" stop-opacity="0.05"/>'
           '<stop offset="1" stop-color="#fff" stop-opacity="0"/></radialGradient></defs>',
           f'<rect width="{WIDE}" height="{HIGH}" fill="url(#air)"/>']
    if isNight:
        out.append('<circle r="100" transform="translate(1024 330) rotate(-12) scale(14 2.8)" fill="url(#glow)" opacity="0.55"/>')
        out += stars(some)
    else:
        out.append('<circle r="100" transform="translate(1500 200) scale(5.6)" fill="url(#glow)"/>')
    clouds = f"bundles/layouterAssets/roof/{look['clouds']}.png"
    for x, y, scale, there in ((-700, 280, 1.7, 0.95), (1040, 280, 1.7, 0.95)):
        out.append(f'<image href="{clouds}" x="{x}" y="{y}" width="{1024 * scale:.0f}" height="{332 * scale:.0f}" opacity="{there}"/>')
    for (colour, light, dense), tall, steps in zip(look["rows"], (330, 225, 110), ((46, 90), (60, 120), (90, 170))):
        out += town(some, colour, light, dense, look["lit"], tall, steps)
        out.append(f'<rect y="{HORIZON - 330}" width="{WIDE}" height="{HIGH - HORIZON + 330}" fill="url(#haze)" opacity="{0.5 if isNight else 0.6}"/>')
    out.append("</svg>\n")
    with open(os.path.join(PICTURES, name + ".svg"), "w", encoding="utf-8") as file:
        file.write("\n".join(out))


draw("gch_image_night", NIGHT)
draw("gch_image_day", DAY)
