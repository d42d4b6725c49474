"""Draws what festas show: banners, episodes, things to build with, and the street with its stalls:

    python3 content/festa/paint.py              the street of fesbd_002
    python3 content/festa/paint.py fesbd_003    that of another folder in content/bundles/"""
import os
import random
import sys

CONTENT = os.path.join(os.path.dirname(os.path.abspath(__file__)), "..")
PICTURES, STREET = os.path.join(CONTENT, "pictures", "festa"), os.path.join(CONTENT, "bundles", (sys.argv + ["fesbd_002"])[1])
INK, PALE, LIT = "#14233d", "#f4f7fd", "#ffd79a"
FONT = "font-family=\"'M PLUS 2', 'VL PGothic', sans-serif\" font-weight=\"800\""
ORANGE, BLUE, GREEN, PINK, YELLOW = "#ff8a3d", "#6fd0ff", "#62d9a0", "#ff6f9d", "#ffd24a"


def svg(body, width, height, view=None):
    return (f'<svg xmlns="http://www.w3.org/2000/svg" width="{width}" height="{height}" '
            f'viewBox="0 0 {view[0] if view else width} {view[1] if view else height}">{body}</svg>\n')


def path(points, fill, edge=4, colour=INK):
    return f'<path d="{points}" fill="{fill}" stroke="{colour}" stroke-width="{edge}" stroke-linejoin="round"/>'


def sky(*colours):
    stops = "".join(f'<stop offset="{i / (len(colours) - 1):.2f}" stop-color="{c}"/>' for i, c in enumerate(colours))
    return f'<defs><linearGradient id="sky" x2="0" y2="1">{stops}</linearGradient></defs>'


def lantern(x, y, colour, size=1.0, string=14):
    return (f'<g transform="translate({x} {y}) scale({size})"><path d="M0 {-18 - string}V-18" stroke="#2a1838" stroke-width="2.5"/>'
            f'<ellipse rx="16" ry="19" fill="{colour}"/><ellipse rx="8" ry="12" fill="#fff2d0" opacity="0.55"/>'
            f'<path d="M-15 -6H15M-15 6H15" stroke="{INK}" stroke-width="1.5" opacity="0.35"/><path d="M-7 -20H7V-16H-7ZM-7 16H7V20H-7Z" fill="{INK}"/></g>')


def garland(width, y, colours, count, size=1.0, seed=1):
    chance = random.Random(seed)
    return (f'<path d="M0 {y - 34 * size}Q{width / 2} {y - 14 * size} {width} {y - 34 * size}" stroke="#2a1838" stroke-width="3" fill="none"/>' +
            "".join(lantern(width * (i + 0.5) / count, y + chance.uniform(-3, 9), colours[i % len(colours)], size) for i in range(count)))


def roofs(width, y, fill, seed):
    chance, x, line = random.Random(seed), -10.0, f"M-10 {y + 200}"
    while x < width + 10:
        top, step = y + chance.uniform(-34, 20), chance.uniform(18, 46)
        line += f"L{x:.0f} {top:.0f}L{x + step:.0f} {top:.0f}"
        x += step
    return f'<path d="{line}L{width + 40} {y + 200}Z" fill="{fill}"/>'


# --- banners and episodes

def banner(title, words, colours, body):
    text = f'{FONT} fill="#fff" stroke="#0d1524" stroke-linejoin="round" paint-order="stroke"'
    return svg(f'{sky(*colours)}<rect width="656" height="200" fill="url(#sky)"/>{body}'
               f'<text x="30" y="100" font-size="46" {text} stroke-width="8">{title}</text>'
               f'<text x="32" y="134" font-size="19" {text} stroke-width="5">{words}</text>', 984, 300, (656, 200))


# On the button that leads to the festa: few words, since it is a thumb wide.
def ticket(over, title, colours, body):
    text = f'{FONT} fill="#fff" stroke="#0d1524" stroke-linejoin="round" paint-order="stroke"'
    return svg(f'{sky(*colours)}<rect width="336" height="134" fill="url(#sky)"/>{body}'
               f'<text x="16" y="52" font-size="29" {text} stroke-width="7">{over}</text>'
               f'<text x="14" y="112" font-size="58" {text} stroke-width="10">{title}</text>', 336, 134)


def episode(colours, body):
    return svg(f'{sky(*colours)}<rect width="336" height="142" fill="url(#sky)"/>{body}', 336, 142)


NIGHT = ("#10143a", "#3a2a6e", "#b0567a")
STALL = path("M190 62H310V142H190Z", "#3a2a52") + "".join(
    path(f"M{184 + i * 22} 52H{206 + i * 22}V74Q{195 + i * 22} 84 {184 + i * 22} 74Z", (ORANGE, PALE)[i % 2], 2) for i in range(6)) + path("M182 104H318V118H182Z", "#8a5a3c", 3)
PLAIN = {
    "ebn_festa_way1": ticket("残り火", "まつり", ("#3a1a4e", "#c04f5f", "#ff9a5a"), roofs(336, 110, "#2a1240", 4) + "".join(
        lantern(x, y, c, s, 60) for x, y, c, s in ((222, 34, YELLOW, 1.0), (266, 62, ORANGE, 1.5), (312, 36, PINK, 1.0)))),
    "ebn_festa_way2": ticket("さんばしの", "夜市", NIGHT, roofs(336, 110, "#1d1740", 6) + f'<g transform="translate(10 -4) scale(1)">{STALL}</g>' +
                             lantern(172, 34, YELLOW, 0.9, 40) + lantern(324, 30, PINK, 0.9, 40)),
    "ebn_festa_street": banner("さんばしの夜市", "灯りをふやして、通りを育てよう。", NIGHT,
                               roofs(656, 140, "#1d1740", 3) + garland(400, 44, (ORANGE, YELLOW, PINK, GREEN, BLUE), 7) +
                               f'<g transform="translate(236 20) scale(1.25)">{STALL}</g>'),
    "ebn_festa_patrol": banner("さんばしの見回り", "夜の港から、残り火を追いはらう。", ("#0b0f30", "#2a2160", "#7a3f7a"),
                               '<path d="M0 150H656V200H0Z" fill="#182a5c"/>' + path("M380 140H656V158H380Z", "#8a5a3c", 3) + path("M420 158H432V200H420ZM540 158H552V200H540Z", "#6b4430", 2) +
                               "".join(path(f"M{x} {y - 34 * s}L{x + 26 * s} {y - 8 * s}L{x + 18 * s} {y + 28 * s}L{x - 18 * s} {y + 28 * s}L{x - 26 * s} {y - 8 * s}Z", "#2a2145", 3, ORANGE) + f'<circle cx="{x}" cy="{y}" r="{9 * s}" fill="#fff2d0"/>' for x, y, s in ((470, 76, 1.1), (566, 56, 0.8), (612, 104, 0.7)))),
    "ebn_festa_story": banner("本編へ", "屋上の四人の物語。", ("#2a3f8c", "#7f7fc4", "#ffb26a"), roofs(656, 130, "#1c2447", 5) +
                              '<ellipse cx="520" cy="66" rx="86" ry="18" fill="none" stroke="#ffe27a" stroke-width="6" transform="rotate(-16 520 66)"/><circle cx="520" cy="66" r="30" fill="#fff2d0"/>'),
    "ebn_festa_frontier": banner("灯台のみち", "ひとつずつ、灯をともす。", ("#0b1430", "#1d3a6a", "#4f8fc0"),
                                 "".join(path(f"M{420 + x} {60 + y}l26 -15l26 15v30l-26 15l-26 -15Z", c, 3, BLUE) for x, y, c in
                                         ((0, 0, "#2f6cb8"), (54, 0, GREEN), (108, 0, "#16233b"), (27, 47, "#2f6cb8"), (81, 47, ORANGE)))),
    "sbn_fes1_0": episode(NIGHT, roofs(336, 104, "#1d1740", 7) + lantern(250, 74, ORANGE, 2.2, 40)),
    "sbn_fes1_1": episode(NIGHT, STALL + lantern(150, 40, YELLOW)),
    "sbn_fes1_2": episode(("#10143a", "#27508c"), roofs(336, 112, "#16204a", 8) + path("M196 56H296V112H196Z", "#b9452f") + f'<circle cx="226" cy="84" r="17" fill="{INK}"/>' + path("M252 66H286V82H252Z", LIT, 3) + f'<path d="M280 56L306 14" stroke="{PALE}" stroke-width="4"/>'),
    "sbn_fes1_3": episode(("#123a44", "#3f9a7a"), "".join(f'<ellipse cx="{190 + i * 40}" cy="{96 - (i % 2) * 30}" rx="26" ry="9" fill="none" stroke="{c}" stroke-width="7"/>' for i, c in enumerate((ORANGE, YELLOW, PINK))) + path("M222 40H238V126H222Z", PALE)),
    "sbn_fes1_4": episode(("#3a1a44", "#d0566a"), "".join(f'<text x="{176 + i * 34}" y="{64 + (i % 3) * 26}" font-size="34" fill="{PALE}" {FONT}>{n}</text>' for i, n in enumerate("72193"))),
    "sbn_fes1_5": episode(("#1a0f38", "#5a2a6e", "#ff9a5a"), roofs(336, 112, "#1c2447", 9) + "".join(lantern(150 + i * 34, 84 - i * 12, c, 0.9, 0) for i, c in enumerate((ORANGE, BLUE, GREEN, PINK, YELLOW)))),
    "sbn_fes2_0": episode(("#0b0f30", "#2a2160", "#7a3f7a"), '<path d="M0 104H336V142H0Z" fill="#182a5c"/>' + path("M120 96H336V108H120Z", "#8a5a3c", 3) + path("M150 108H158V142H150ZM230 108H238V142H230ZM310 108H318V142H310Z", "#6b4430", 2)),
    "sbn_fes2_1": episode(("#0b0f30", "#2a2160", "#7a3f7a"), '<path d="M0 100H336V142H0Z" fill="#182a5c"/>' + path("M190 96H290L274 118H206Z", "#6b4430") + lantern(240, 66, YELLOW, 1.1, 6)),
}


def framed(body):
    return svg(f'<rect x="3" y="3" width="154" height="154" rx="16" fill="#e3e9f4" stroke="#f2a52c" stroke-width="6"/>{body}', 160, 160)


ITEMS = {
    "fep_light": framed(lantern(80, 70, ORANGE, 2.4, 0)),
    "fep_lantern": framed(lantern(80, 70, PINK, 2.4, 0)),
    "fer_wood": framed(path("M20 40L124 22L134 44L30 62Z", "#c98a52") + path("M26 72L130 54L140 76L36 94Z", "#b5743f") + path("M20 104L124 86L134 108L30 126Z", "#c98a52")),
    "fer_paper": framed(path("M34 22H126V118H34Z", PALE) + path("M34 22H126L80 64Z", PINK) + path("M48 84H112M48 98H96", "none", 5)),
    "fer_oil": framed(path("M62 20H98V40L118 66V122H42V66L62 40Z", YELLOW) + path("M58 78H102V108H58Z", PALE, 3)),
}

# --- the street: a picture of 240 x 400 is one plot, and 1.667 high

GOODS = {
    1: ("やきそば", ORANGE, lambda x, y: path(f"M{x} {y}q8 -18 16 0q8 -16 16 0Z", "#d9a04a", 2)),
    2: ("ラジオ", BLUE, lambda x, y: path(f"M{x} {y}v-18h30v18Z", "#b9452f", 2) + f'<circle cx="{x + 10}" cy="{y - 9}" r="5" fill="{INK}"/>'),
    3: ("わなげ", GREEN, lambda x, y: path(f"M{x + 12} {y}v-24h6v24Z", PALE, 2) + f'<ellipse cx="{x + 15}" cy="{y - 8}" rx="14" ry="5" fill="none" stroke="{ORANGE}" stroke-width="4"/>'),
    4: ("数あて", PINK, lambda x, y: path(f"M{x} {y}v-22h26v22Z", PALE, 2) + f'<text x="{x + 7}" y="{y - 5}" font-size="18" fill="{INK}" {FONT}>7</text>'),
    5: ("星みくじ", YELLOW, lambda x, y: path(f"M{x + 14} {y - 24}l5 9l10 1l-7 7l2 10l-10 -5l-10 5l2 -10l-7 -7l10 -1Z", YELLOW, 2)),
}


def awning(left, right, top, colour, count):
    step = (right - left) / count
    return "".join(path(f"M{left + i * step:.1f} {top}h{step:.1f}v30q{-step / 2:.1f} 14 {-step:.1f} 0Z", (colour, PALE)[i % 2], 2) for i in range(count))


def sign(x, y, width, text, colour):
    return path(f"M{x} {y}h{width}v40h{-width}Z", INK, 3, colour) + f'<text x="{x + width / 2}" y="{y + 29}" font-size="25" text-anchor="middle" fill="{PALE}" {FONT}>{text}</text>'


def counter(left, right, good, colour):
    shown = "".join(good(left + 14 + i * 44, 322) for i in range(int((right - left - 20) / 44)))
    return path(f"M{left} 322H{right}V392H{left}Z", "#6b4430") + path(f"M{left} 322H{right}V336H{left}Z", "#c98a52", 3) + path(f"M{left + 10} 346H{right - 10}V384H{left + 10}Z", colour, 0) + shown


def stall(plot, level):
    name, colour, good = GOODS[plot]
    if level == 1:
        return (path("M50 262H60V392H50ZM180 262H190V392H180Z", "#8a5a3c", 2) + path("M60 262H180V322H60Z", "#ffb26a", 0) + counter(46, 194, good, colour) +
                awning(40, 200, 236, colour, 6) + lantern(212, 288, colour, 0.7, 20))
    if level == 2:
        return (path("M26 232H38V392H26ZM202 232H214V392H202Z", "#8a5a3c", 2) + path("M38 232H202V322H38Z", "#ffc07a", 0) + counter(20, 220, good, colour) +
                awning(14, 226, 206, colour, 8) + sign(50, 158, 140, name, colour) + lantern(28, 274, YELLOW, 0.7, 6) + lantern(212, 274, YELLOW, 0.7, 6))
    windows = "".join(path(f"M{x} 132h34v42h-34Z", LIT, 3) + f'<path d="M{x + 17} 132v42M{x} 153h34" stroke="{INK}" stroke-width="3"/>' for x in (34, 103, 172))
    return (path("M14 96H226V392H14Z", "#4a3a78") + path("M2 100L30 50H210L238 100Z", colour) + path("M100 50V24H124V50Z", "#6b4430") + windows +
            path("M26 246H214V322H26Z", "#ffc98a", 0) + counter(14, 226, good, colour) + awning(6, 234, 226, colour, 8) + sign(40, 182, 160, name, colour) +
            lantern(20, 288, YELLOW, 0.7, 4) + lantern(220, 288, YELLOW, 0.7, 4) + lantern(120, 288, colour, 0.7, 4))


SITE = (path("M24 120H34V392H24ZM206 120H216V392H206ZM115 120H125V392H115Z", "#c98a52", 2) + path("M16 160H224V170H16ZM16 240H224V250H16ZM16 320H224V330H16Z", "#b5743f", 2) +
        path("M40 250L200 330M200 250L40 330", "none", 5, "#8a5a3c") + path("M62 176H178V234H62Z", "#ffd24a") + f'<text x="120" y="215" font-size="28" text-anchor="middle" fill="{INK}" {FONT}>工事中</text>')


HAIR = {  # Ako, Mio, Sena and Lila, as banners draw them
    ORANGE: "M-8 -52Q-17 -44 -14 -28Q-8 -36 -6 -46ZM8 -52Q17 -44 14 -28Q8 -36 6 -46Z", BLUE: "M-9 -52Q-13 -36 -8 -24H8Q13 -36 9 -52Z",
    GREEN: "M-10 -50Q-11 -38 -7 -37H7Q11 -38 10 -50Z", PINK: "M3 -58Q18 -54 13 -32Q8 -42 2 -48Z"}


def eyes(apart, y, size=1.0):
    """Two, and a smile."""
    return (f'<ellipse cx="{-apart}" cy="{y}" rx="{1.5 * size}" ry="{2.3 * size}" fill="{INK}"/><ellipse cx="{apart}" cy="{y}" rx="{1.5 * size}" ry="{2.3 * size}" fill="{INK}"/>'
            f'<path d="M{-apart * 0.5} {y + 4.2 * size}Q0 {y + 6 * size} {apart * 0.5} {y + 4.2 * size}" fill="none" stroke="#b5485a" stroke-width="{0.9 * size}" stroke-linecap="round"/>')


def girl(colour, coat):
    return (f'<path d="M-5 0L-4 -20H-1L-1 0ZM1 0L1 -20H4L5 0Z" fill="#2a2145"/><path d="M-10 -17L-7 -38H7L10 -17Z" fill="{coat}"/><path d="{HAIR[colour]}" fill="{colour}"/>'
            f'<circle cy="-48" r="9.4" fill="#ffe0c4"/><path d="M-10 -46Q-11 -59 0 -59Q11 -59 10 -46Q5 -54 -2 -54Q-8 -53 -10 -46Z" fill="{colour}"/>{eyes(3.6, -46.5)}')


def crowd():
    """24 visitors, in cells of 64 x 96. The last four are no strangers."""
    chance, body = random.Random(6), ""
    for i, (colour, coat) in enumerate(((ORANGE, PALE), (BLUE, "#2a3a6a"), (GREEN, "#e8ecf4"), (PINK, "#3a2a52"))):
        body += f'<g transform="translate({(i + 2) * 64 + 32} {3 * 96 + 94}) scale(1.5)">{girl(colour, coat)}</g>'
    for i in range(20):
        hair, coat, scarf = (chance.choice(c) for c in (("#2a1838", "#6b4430", "#d9a04a", "#5a5a7a"), ("#3f5fa8", "#b5485a", "#3f8a6a", "#7a5aa8", "#c98a3c"), (PALE, YELLOW, PINK, BLUE)))
        tall = chance.uniform(0.72, 1)
        body += (f'<g transform="translate({i % 6 * 64 + 32} {i // 6 * 96 + 94}) scale({tall:.2f})"><path d="M-9 0V-26H-2V0ZM2 0V-26H9V0Z" fill="{INK}"/><path d="M-15 -22L-11 -60H11L15 -22Z" fill="{coat}"/>'
                 f'<circle cy="-70" r="13" fill="#ffe0c4"/><path d="M-14 -66Q-16 -86 0 -86Q16 -86 14 -66Q8 -78 -4 -78Q-12 -76 -14 -66Z" fill="{hair}"/>{eyes(4.8, -68.5, 1.2)}<path d="M-11 -60H11L9 -52H-9Z" fill="{scarf}"/></g>')
    return svg(body, 768, 768, (384, 384))


def with_lantern(figure, colour):
    """Somebody of her own, 128 x 192."""
    return svg(f'<g transform="translate(56 188) scale(3)">{figure}</g><path d="M76 92L100 70" stroke="#ffe0c4" stroke-width="8" stroke-linecap="round"/>{lantern(104, 110, colour, 1.1, 22)}', 128, 192)


MAN = (f'<path d="M-5 0V-18H-1V0ZM1 0V-18H5V0Z" fill="{INK}"/><path d="M-10 -15L-8 -39H8L10 -15Z" fill="#3f5fa8"/><path d="M-8 -39H8L7 -34H-7Z" fill="{YELLOW}"/>'
       '<circle cy="-47" r="8.6" fill="#ffe0c4"/><path d="M-9 -45Q-10 -57 0 -57Q10 -57 9 -45Q5 -52 -3 -52Q-8 -51 -9 -45Z" fill="#2a1838"/>' + eyes(3.3, -45.5, 0.9))


def harbour(has_fire):
    chance = random.Random(2)
    stars = "".join(f'<circle cx="{chance.uniform(0, 1600):.0f}" cy="{chance.uniform(0, 430):.0f}" r="{chance.uniform(0.8, 2.4):.1f}" fill="#fff" opacity="0.8"/>' for _ in range(90))
    lights = "".join(f'<rect x="{chance.uniform(0, 1600):.0f}" y="{chance.uniform(530, 640):.0f}" width="5" height="7" fill="{LIT}"/>' for _ in range(120))
    fire = "".join("".join(f'<path d="M{x} {y}m{12 * cos} {12 * sin}l{r * cos} {r * sin}" stroke="{c}" stroke-width="5" stroke-linecap="round"/>' for cos, sin in
                           ((1, 0), (0.87, 0.5), (0.5, 0.87), (0, 1), (-0.5, 0.87), (-0.87, 0.5), (-1, 0), (-0.87, -0.5), (-0.5, -0.87), (0, -1), (0.5, -0.87), (0.87, -0.5)))
                   for x, y, r, c in ((330, 360, 60, PINK), (640, 300, 80, YELLOW), (940, 380, 60, BLUE), (1270, 310, 70, GREEN))) if has_fire else ""
    return svg(f'{sky("#0b0f30", "#2a2160", "#7a3f7a", "#e08a6a")}<rect width="1600" height="800" fill="url(#sky)"/>{stars}{fire}{roofs(1600, 520, "#241d50", 1)}{lights}'
               '<path d="M0 650H1600V800H0Z" fill="#182a5c"/>' + "".join(f'<path d="M{chance.uniform(0, 1560):.0f} {chance.uniform(664, 790):.0f}h{chance.uniform(16, 70):.0f}" stroke="#8fb4ff" stroke-width="3" opacity="0.5"/>' for _ in range(70)), 1600, 800)


def save(folder, pictures):
    os.makedirs(folder, exist_ok=True)
    for name, text in pictures.items():
        with open(os.path.join(folder, name + ".svg"), "w", encoding="utf-8") as file:
            file.write(text)


save(PICTURES, {**PLAIN, **ITEMS})
save(STREET, {f"stall_{plot}_{level}": svg(stall(plot, level), 240, 400) for plot in GOODS for level in (1, 2, 3)})
save(os.path.join(CONTENT, "bundles", "layouterAssets", "stall"), {"sky": harbour(False), "lanterns": svg(garland(1200, 60, (ORANGE, YELLOW, PINK, GREEN, BLUE), 12, 1.3), 1200, 120)})
save(STREET, {"site": svg(SITE, 240, 400), "crowd": crowd(), "lanternGirl": with_lantern(girl(PINK, "#3a2a52"), ORANGE), "lanternMan": with_lantern(MAN, BLUE), "harbour_1": harbour(False), "harbour_2": harbour(True),
              "lanterns": svg(garland(1200, 60, (ORANGE, YELLOW, PINK, GREEN, BLUE), 20), 1200, 100)})
