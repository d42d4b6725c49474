"""Draws what festas show: banners, episodes, and things to build with. street.py paints the street:

    python3 content/festa/paint.py"""
import math
import os
import random

CONTENT = os.path.join(os.path.dirname(os.path.abspath(__file__)), "..")
PICTURES = os.path.join(CONTENT, "pictures", "festa")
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
STALL = '<image href="bundles/fesbd_002/stall_1_2.png" x="172" y="-58" width="124" height="214"/>'
TOWN = '<image href="bundles/fesbd_002/harbour.png" x="-40" y="-{0}" width="{1}" height="{2}"/>'
PLAIN = {
    "ebn_festa_way1": ticket("残り火", "まつり", ("#3a1a4e", "#c04f5f", "#ff9a5a"), roofs(336, 110, "#2a1240", 4) + "".join(
        lantern(x, y, c, s, 60) for x, y, c, s in ((222, 34, YELLOW, 1.0), (266, 62, ORANGE, 1.5), (312, 36, PINK, 1.0)))),
    "ebn_festa_way2": ticket("さんばしの", "夜市", NIGHT, TOWN.format(95, 500, 292) + f'<g transform="translate(10 -4) scale(1)">{STALL}</g>' +
                             lantern(172, 34, YELLOW, 0.9, 40) + lantern(324, 30, PINK, 0.9, 40)),
    "ebn_festa_street": banner("さんばしの夜市", "灯りをふやして、通りを育てよう。", NIGHT,
                               TOWN.format(190, 880, 513) + garland(400, 44, (ORANGE, YELLOW, PINK, GREEN, BLUE), 7) +
                               f'<g transform="translate(236 20) scale(1.25)">{STALL}</g>'),
    "sbn_fes1_0": episode(NIGHT, roofs(336, 104, "#1d1740", 7) + lantern(250, 74, ORANGE, 2.2, 40)),
    "sbn_fes1_1": episode(NIGHT, TOWN.format(95, 500, 292) + STALL + lantern(150, 40, YELLOW)),
    "sbn_fes1_2": episode(("#10143a", "#27508c"), roofs(336, 112, "#16204a", 8) + path("M196 56H296V112H196Z", "#b9452f") + f'<circle cx="226" cy="84" r="17" fill="{INK}"/>' + path("M252 66H286V82H252Z", LIT, 3) + f'<path d="M280 56L306 14" stroke="{PALE}" stroke-width="4"/>'),
    "sbn_fes1_3": episode(("#123a44", "#3f9a7a"), "".join(f'<ellipse cx="{190 + i * 40}" cy="{96 - (i % 2) * 30}" rx="26" ry="9" fill="none" stroke="{c}" stroke-width="7"/>' for i, c in enumerate((ORANGE, YELLOW, PINK))) + path("M222 40H238V126H222Z", PALE)),
    "sbn_fes1_4": episode(("#3a1a44", "#d0566a"), "".join(f'<text x="{176 + i * 34}" y="{64 + (i % 3) * 26}" font-size="34" fill="{PALE}" {FONT}>{n}</text>' for i, n in enumerate("72193"))),
    "sbn_fes1_5": episode(("#1a0f38", "#5a2a6e", "#ff9a5a"), roofs(336, 112, "#1c2447", 9) + "".join(lantern(150 + i * 34, 84 - i * 12, c, 0.9, 0) for i, c in enumerate((ORANGE, BLUE, GREEN, PINK, YELLOW)))),
    "sbn_fes2_0": episode(("#0b0f30", "#2a2160", "#7a3f7a"), '<path d="M0 104H336V142H0Z" fill="#182a5c"/>' + path("M120 96H336V108H120Z", "#8a5a3c", 3) + path("M150 108H158V142H150ZM230 108H238V142H230ZM310 108H318V142H310Z", "#6b4430", 2)),
    "sbn_fes2_1": episode(("#0b0f30", "#2a2160", "#7a3f7a"), '<path d="M0 100H336V142H0Z" fill="#182a5c"/>' + path("M190 96H290L274 118H206Z", "#6b4430") + lantern(240, 66, YELLOW, 1.1, 6)),
}


# --- battles: what one meets there, at the right, since the list writes over the left

DUSK, DEEP = ("#0b0f30", "#2a2160", "#7a3f7a"), ("#081026", "#14305c", "#2c6a94")


def ember(x, y, size, edge=ORANGE, heart="#fff2d0", sides=7):
    points = [(x + size * math.cos(a), y + size * math.sin(a)) for a in (2 * math.pi * i / sides - 1.7 for i in range(sides))]
    line = "M" + "L".join(f"{a:.1f} {b:.1f}" for a, b in points) + "Z"
    return (f'<circle cx="{x}" cy="{y}" r="{size * 1.9:.0f}" fill="{edge}" opacity="0.22"/><path d="{line}" fill="#231a3c" stroke="{edge}" '
            f'stroke-width="{max(2, size / 9):.1f}" stroke-linejoin="round"/><circle cx="{x}" cy="{y}" r="{size * 0.34:.1f}" fill="{heart}"/>')


def pier(colours, body, before=""):
    chance = random.Random(len(body))
    stars = "".join(f"M{chance.uniform(0, 656):.0f} {chance.uniform(4, 100):.0f}h0" for _ in range(34))
    planks = "".join(f"M{x} 160H{x + 3}V200H{x}Z" for x in range(300, 656, 42))
    return svg(f'{sky(*colours)}<rect width="656" height="200" fill="url(#sky)"/><path d="{stars}" stroke="#fff" stroke-width="2" stroke-linecap="round" opacity="0.6"/>'
               f'{before}<path d="M0 148H656V200H0Z" fill="#12204a"/><path d="M270 158H656V200H256Z" fill="#5d4038"/><path d="{planks}" fill="#3c2a30"/>{body}', 820, 250, (656, 200))


def shield(x, y, size):
    return (f'<g transform="translate({x} {y}) scale({size})"><circle r="52" fill="{ORANGE}" opacity="0.2"/>' + path("M-30 -34H30V20L0 42L-30 20Z", "#8a5a3c", 5, ORANGE) +
            '<path d="M-10 -34V34M10 -34V34" stroke="#4b2f2c" stroke-width="4"/><circle r="8" fill="#fff2d0"/></g>')


def facets(*lines):
    return "".join(f'<path d="{line}" fill="{fill}" stroke="{ORANGE}" stroke-width="3" stroke-linejoin="round"/>' for line, fill in lines)


GIANT = ('<g transform="translate(520 0)"><ellipse cy="80" rx="150" ry="90" fill="#ff8a3d" opacity="0.25"/>' +
         facets(("M-112 62L-104 8L-70 58Z", "#2a2145"), ("M112 62L104 8L70 58Z", "#2a2145"), ("M-124 96L-112 60L-66 54L-60 92L-96 118Z", "#2a2145"),
                ("M124 96L112 60L66 54L60 92L96 118Z", "#2a2145"), ("M-118 112L-92 120L-88 158L-128 158Z", "#1b1530"), ("M118 112L92 120L88 158L128 158Z", "#1b1530"),
                ("M-66 62L0 50L66 62L50 158H-50Z", "#231a3c"), ("M-26 22L0 12L26 22L22 50L0 60L-22 50Z", "#2a2145")) +
         '<path d="M-18 32L-5 38L-18 40ZM18 32L5 38L18 40Z" fill="#ffe27a"/><path d="M0 76L14 98L0 124L-14 98Z" fill="#fff2d0"/></g>')
GHOST = ('<g transform="translate({0} 84)"><circle r="62" fill="#6fd0ff" opacity="0.2"/><g clip-path="url(#round)" transform="scale({1} 1)">'
         '<image href="pictures/icon_ako_fight.png" x="-52" y="-52" width="104" height="104" filter="url(#cold)"/></g><circle r="52" fill="none" stroke="#6fd0ff" stroke-width="3"/></g>')
COLD = ('<defs><clipPath id="round"><circle r="52"/></clipPath><filter id="cold" color-interpolation-filters="sRGB" x="0" y="0" width="1" height="1">'
        '<feColorMatrix values=".10 .14 .04 0 .02 .24 .42 .10 0 .02 .34 .56 .16 0 .10 0 0 0 1 0"/></filter></defs>')
BATTLES = {
    "sbn_festa_gold": pier(DUSK, "".join(f'<path d="M{x - 70} {y + 16}Q{x - 30} {y + 20} {x} {y}" stroke="{YELLOW}" stroke-width="{z / 3:.0f}" stroke-linecap="round" fill="none" opacity="0.4"/>' +
                                         ember(x, y, z, YELLOW) for x, y, z in ((410, 96, 20), (520, 70, 36), (604, 124, 17)))),
    "sbn_festa_close": pier(("#1a0f38", "#5a2a6e", "#d0667a"), garland(656, 52, (ORANGE, YELLOW, PINK, GREEN, BLUE), 12, 0.9) +
                            "".join(ember(x, y, z) for x, y, z in ((380, 122, 12), (430, 104, 15), (480, 130, 11), (528, 106, 17), (580, 128, 12), (626, 108, 14)))),
    "sbn_festa_shield": pier(DUSK, "".join(shield(*at) for at in ((400, 104, 0.7), (480, 108, 0.95), (580, 112, 1.25)))),
    "sbn_festa_copy": pier(DEEP, COLD + GHOST.format(430, 1) + GHOST.format(570, -1)),
    "sbn_festa_giant": pier(("#1a0f38", "#7a2f5e", "#ff8a5a"), garland(330, 66, (ORANGE, YELLOW, PINK), 5, 0.8), GIANT),
    "sbn_event_nests": pier(("#0a0c24", "#3a1a4e", "#a0405f"), "".join(ember(x, 90, 44, c, sides=9) + "".join(ember(x + a, 90 + b, 9, c) for a, b in ((-62, -30), (58, -44), (66, 24), (-54, 36)))
                                                                         for x, c in ((420, ORANGE), (570, PINK)))),
    "sbn_event_dawn": pier(("#2a2a6e", "#b0567a", "#ffc27a"), "".join(ember(x, y, z) for x, y, z in ((360, 84, 14), (420, 50, 11), (452, 116, 18), (600, 62, 16), (636, 112, 11))),
                           '<circle cx="530" cy="150" r="58" fill="#fff2d0"/><circle cx="530" cy="150" r="88" fill="#ffd79a" opacity="0.3"/>'),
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


def save(folder, pictures):
    os.makedirs(folder, exist_ok=True)
    for name, text in pictures.items():
        with open(os.path.join(folder, name + ".svg"), "w", encoding="utf-8") as file:
            file.write(text)


save(PICTURES, {**PLAIN, **BATTLES, **ITEMS})
