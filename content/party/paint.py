"""Draws the pictures of cards, materials and what else a player collects:

    python3 content/party/paint.py

What a girl wears or holds is painted from its model, by content/figures/portraits.py."""
import glob
import os

CONTENT = os.path.join(os.path.dirname(os.path.abspath(__file__)), "..")
PICTURES = os.path.join(CONTENT, "pictures", "party")
INK, STEEL, PALE = "#14233d", "#dfe8ff", "#f4f7fd"
RARE = ["#8fa0bb", "#8fa0bb", "#4fb98a", "#9a6fe0", "#f2a52c"]
GROUND = ["#e3e9f4", "#e3e9f4", "#ddf1e8", "#ebe3fa", "#fdeed2"]


def path(points, fill, edge=4):
    return f'<path d="{points}" fill="{fill}" stroke="{INK}" stroke-width="{edge}" stroke-linejoin="round"/>'


def svg(body, width=160, height=160):
    return f'<svg xmlns="http://www.w3.org/2000/svg" width="{width}" height="{height}" viewBox="0 0 {width} {height}">{body}</svg>\n'


def framed(body, rare):
    """A light ground with an edge, on which black numbers can be read."""
    return svg(f'<rect width="160" height="160" fill="{RARE[rare]}"/><rect x="8" y="8" width="144" height="144" fill="{GROUND[rare]}"/>'
               f'<path d="M8 152 L152 8 V152Z" fill="#ffffff" opacity="0.45"/><g transform="translate(9 6) scale(0.89)">{body}</g>')


def card(colour, body):
    return path("M22 14 H118 L138 34 V122 H22Z", PALE) + path("M118 14 V34 H138Z", colour) + f'<rect x="34" y="46" width="92" height="64" fill="{colour}"/>' + body


THINGS = {
    # memory cards
    "itm3_photo": (1, card("#f2b277", f'<circle cx="66" cy="80" r="12" fill="{PALE}"/><circle cx="94" cy="80" r="12" fill="{PALE}"/><path d="M50 110 a16 14 0 0 1 32 0Z M78 110 a16 14 0 0 1 32 0Z" fill="{PALE}"/>')),
    "itm3_radio": (2, card("#7fa8e8", path("M52 66 H108 V100 H52Z", PALE, 3) + f'<circle cx="68" cy="83" r="9" fill="{INK}"/><path d="M84 76 H102 M84 84 H102 M84 92 H102" stroke="{INK}" stroke-width="4"/>')),
    "itm3_ticket": (3, card("#b79af0", path("M48 62 H112 V74 a6 6 0 0 0 0 12 V98 H48 V86 a6 6 0 0 0 0 -12Z", "#ffe27a", 3))),
    "itm3_feather": (2, card("#86cfa6", path("M52 100 C60 66 84 54 112 52 C108 82 88 98 60 100Z", PALE, 3) + f'<path d="M50 104 L98 66" stroke="{INK}" stroke-width="4"/>')),
    # materials
    "itm2_mat_ember": (1, path("M80 8 L116 44 L104 108 L64 124 L38 86 L50 36Z", "#2a2145") + path("M80 30 L98 54 L90 92 L68 100 L56 78 L62 48Z", "#ff7a3a") + path("M80 50 L88 62 L84 80 L72 84 L68 70Z", "#fff2d0", 0)),
    "itm2_mat_spring": (1, path("M26 84 L46 40 L64 48 L44 92Z", STEEL) + path("M40 28 L74 44 L66 58 L32 42Z", "#8fa0bb") + f'<path d="M92 24 L132 36 L92 48 L132 60 L92 72 L132 84 L92 96 L132 108" fill="none" stroke="{INK}" stroke-width="12" stroke-linejoin="round"/><path d="M92 24 L132 36 L92 48 L132 60 L92 72 L132 84 L92 96 L132 108" fill="none" stroke="#e3c53a" stroke-width="5" stroke-linejoin="round"/>'),
    "itm2_mat_core": (3, path("M80 4 L128 40 V96 L80 130 L32 96 V40Z", "#1b1530") + path("M80 26 L108 48 V88 L80 108 L52 88 V48Z", "#ff7a3a") + f'<circle cx="80" cy="68" r="17" fill="#fff2d0"/>'),
    "itm2_ticket_skip": (2, path("M16 38 H144 V62 a10 10 0 0 0 0 20 V106 H16 V82 a10 10 0 0 0 0 -20Z", "#7fd8b4") + path("M58 46 L84 72 L58 98Z M86 46 L112 72 L86 98Z", PALE)),
}

MAKERS = {"com1_roof": ("#f0703a", "M14 62 L48 30 L82 62 V92 H14Z M38 66 H58 V92 H38Z M46 30 V8 M36 14 L46 6 L56 14"),
          "com1_harbour": ("#2f6cb8", "M48 8 V76 M30 24 H66 M12 56 Q16 88 48 90 Q80 88 84 56 M12 56 L6 68 M84 56 L90 68"),
          "com1_radio": ("#4fb98a", "M48 34 L26 92 M48 34 L70 92 M36 66 H60 M30 82 H66 M30 14 Q14 32 30 50 M66 14 Q82 32 66 50")}
TITLES = {"ttl_first_fire": ("はじめの残り火", "#f0703a"), "ttl_festival": ("お祭り好き", "#f2a52c"), "ttl_ako_friend": ("アコの相棒", "#ff8a3d"),
          "ttl_mio_fan": ("ミオの放送を聞く人", "#4aa3ff"), "ttl_daily": ("毎日の見回り", "#4fb98a")}
NAMES = {"chr11_name_005_02": ("向かい風", "アコ", "AKO", "#ff8a3d"), "chr11_name_005_05": ("残り火の歌", "アコ", "AKO", "#ff8a3d"),
         "chr11_name_006_04": ("真夜中の放送", "ミオ", "MIO", "#6fd0ff")}
FONT = "font-family=\"'M PLUS 2', 'VL PGothic', sans-serif\" font-weight=\"800\" text-anchor=\"middle\""


def words():
    for icon, (colour, lines) in MAKERS.items():
        yield icon, svg(f'<path d="{lines}" fill="none" stroke="{colour}" stroke-width="9" stroke-linecap="round" stroke-linejoin="round"/>', 96, 100)
    for icon, (text, colour) in TITLES.items():
        yield icon, svg(f'<path d="M22 4 H358 L376 30 L358 56 H22 L4 30Z" fill="#14233d" stroke="{colour}" stroke-width="4"/><path d="M22 4 H96 L66 56 H22 L4 30Z" fill="{colour}" opacity="0.55"/>'
                        f'<text x="190" y="40" font-size="27" fill="#ffffff" {FONT}>{text}</text>', 380, 60)
    for icon, (title, name, roman, colour) in NAMES.items():
        yield icon, svg(f'<path d="M60 150 L660 118 L640 176 L40 206Z" fill="{colour}" opacity="0.9"/><g transform="rotate(-3 360 110)" {FONT} paint-order="stroke" stroke="#0d1524" stroke-linejoin="round">'
                        f'<text x="360" y="64" font-size="34" stroke-width="9" fill="#fff">{title}</text><text x="330" y="156" font-size="104" stroke-width="16" fill="#fff">{name}</text>'
                        f'<text x="560" y="188" font-size="40" stroke-width="9" fill="{colour}" letter-spacing="6">{roman}</text></g>', 720, 220)


def scene(sky, low, body):
    """A view for an episode, 336 x 142."""
    return svg(f'<defs><linearGradient id="s" x2="0" y2="1"><stop offset="0" stop-color="{sky}"/><stop offset="1" stop-color="{low}"/></linearGradient></defs><rect width="336" height="142" fill="url(#s)"/>{body}', 336, 142)


ROOFS = '<path d="M0 142 V104 H46 V86 H92 V110 H150 V78 H170 V60 H178 V78 H206 V112 H262 V92 H336 V142Z" fill="#1c2447"/>'
def girl(name, x, y=4, width=112):
    return f'<image href="pictures/chara_{name}.png" x="{x}" y="{y}" width="{width}" height="{width * 4 // 3}"/>'



STARS = "".join(f'<circle cx="{x}" cy="{y}" r="{r}" fill="#fff6cf"/>' for x, y, r in ((150, 96, 3), (190, 40, 4), (238, 62, 3), (296, 24, 4), (132, 20, 2), (216, 14, 2), (262, 34, 2), (318, 58, 2), (170, 66, 2)))


with open(os.path.join(CONTENT, "bundles", "layouterAssets", "props", "cat0.svg"), encoding="utf-8") as drawn:
    CAT = "".join(drawn.read().split("\n")[1:]).replace("</svg>", "")


def radio(x, y, colour):
    return f'<g transform="translate({x} {y})"><path d="M44 0 L56 -26" stroke="{STEEL}" stroke-width="3"/><rect width="60" height="38" rx="3" fill="{colour}" stroke="{INK}" stroke-width="3"/><circle cx="19" cy="19" r="12" fill="{INK}"/><rect x="37" y="8" width="16" height="9" fill="#ffe3a3"/></g>'


def cup(x, colour):
    return f'<path d="M{x + 26} 88 h5 q5 0 5 7 q0 7 -8 7" fill="none" stroke="{INK}" stroke-width="3"/><path d="M{x} 80 H{x + 28} L{x + 25} 108 H{x + 3}Z" fill="{colour}" stroke="{INK}" stroke-width="3"/><path d="M{x + 10} 72 q-5 -7 0 -13 M{x + 19} 72 q-5 -7 0 -13" fill="none" stroke="#ffffff" stroke-width="3"/>'


EPISODES = {
    "sbn_005_01": scene("#5a4f9a", "#ff9a5a", f'<circle cx="250" cy="78" r="26" fill="#fff2d0"/>{ROOFS}<path d="M60 40 q18 -14 34 0 q-18 10 -34 0 M110 62 q14 -10 26 0 q-14 8 -26 0 M86 22 q10 -8 20 0 q-10 6 -20 0" fill="#ffe27a"/>{girl("ako", 26)}'),
    "sbn_005_02": scene("#2c3b78", "#7f7fc4", f'{ROOFS}<g transform="rotate(-8 170 70)"><path d="M96 26 H244 V112 H96Z" fill="#f4e7cf" stroke="#14233d" stroke-width="4"/><path d="M112 92 L148 60 L176 78 L226 42" fill="none" stroke="#f0703a" stroke-width="5" stroke-dasharray="10 7"/><path d="M218 34 L234 50 M234 34 L218 50" stroke="#d83a3a" stroke-width="6"/></g>{girl("ako", 8, 14, 104)}'),
    "sbn_005_03": scene("#27365c", "#54779a", f'{ROOFS}<path d="M120 74 a50 44 0 0 1 100 0 q-12 -10 -25 0 q-12 -10 -25 0 q-12 -10 -25 0 q-13 -10 -25 0" fill="#ff8a3d" stroke="#14233d" stroke-width="4"/><path d="M170 72 V116 q0 10 -10 8" fill="none" stroke="#14233d" stroke-width="5"/><path d="M40 20 L32 44 M80 34 L72 58 M262 18 L254 42 M298 40 L290 64 M238 6 L232 22" stroke="#a9d4f2" stroke-width="4"/>{girl("ako", 196, 14, 104)}'),
    "sbn_005_04": scene("#1b1f4a", "#f28a6a", f'<ellipse cx="212" cy="48" rx="62" ry="14" fill="none" stroke="#ffe27a" stroke-width="5" transform="rotate(-18 212 48)"/><circle cx="212" cy="48" r="22" fill="#fff2d0"/>{ROOFS}{girl("sena", 6, 26, 84)}{girl("lila", 156, 26, 84)}{girl("mio", 56, 20, 88)}{girl("ako", 106, 14, 92)}'),
    "sbn_006_01": scene("#141b45", "#4a5aa8", f'{STARS}<path d="M116 112 H330" stroke="#7a5f52" stroke-width="7"/>{"".join(radio(x, 70, c) for x, c in ((124, "#b9452f"), (194, "#3f7c8f"), (264, "#c9a23a")))}{girl("mio", 6, 8, 108)}'),
    "sbn_006_02": scene("#5a4f9a", "#ffb07a", f'<circle cx="268" cy="60" r="24" fill="#fff2d0"/>{ROOFS}{radio(208, 86, "#b9452f")}<path d="M282 70 q12 -10 0 -22 M292 78 q20 -18 0 -38" fill="none" stroke="#fff2d0" stroke-width="4"/>{girl("ako", 90, 16, 100)}{girl("mio", 6, 10, 106)}'),
    "sbn_007_01": scene("#3f8fd0", "#bfe4f5", f'{ROOFS}<path d="M120 96 Q176 6 236 74" fill="none" stroke="#ffffff" stroke-width="5" stroke-dasharray="9 9"/><g transform="translate(222 18) scale(0.32)">{CAT}</g>{girl("sena", 10, 8, 108)}'),
    "sbn_007_02": scene("#6a4f9a", "#ff9a5a", f'<circle cx="262" cy="86" r="30" fill="#fff2d0"/>{ROOFS}<path d="M186 30 l16 18 l-16 18 M208 30 l16 18 l-16 18" fill="none" stroke="#ffffff" stroke-width="7" stroke-linejoin="round"/>{girl("mio", 94, 18, 98)}{girl("sena", 8, 6, 112)}'),
    "sbn_004_01": scene("#0f1538", "#3a3f8a", f'{STARS}<path d="M150 96 L190 40 L238 62 L296 24" fill="none" stroke="#ffe27a" stroke-width="2.5" stroke-dasharray="5 6"/>{ROOFS}{girl("lila", 10, 8, 108)}'),
    "sbn_004_02": scene("#8fc4ea", "#ffe2bd", f'<path d="M112 112 H330" stroke="#a9846a" stroke-width="9"/>{"".join(cup(x, c) for x, c in ((122, "#ff8a3d"), (160, "#6fd0ff"), (198, "#62d9a0"), (236, "#ff6f9d"), (288, "#fffaf0")))}{girl("lila", 6, 8, 108)}'),
}


def main():
    pictures = {icon: framed(body, rare) for icon, (rare, body) in THINGS.items()}
    pictures.update(words())
    pictures.update(EPISODES)
    for icon, text in pictures.items():
        folder = PICTURES
        for old in glob.glob(os.path.join(CONTENT, "pictures", "*", icon + ".svg")):
            folder = os.path.dirname(old)
        with open(os.path.join(folder, icon + ".svg"), "w") as file:
            file.write(text)
    print(len(pictures), "pictures")


main()
