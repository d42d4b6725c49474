#!/usr/bin/env python3
"""Makes the sounds of the sample world, and the music of its old machines; music.py makes all other music, voices.py the
voices. Needs what music.py needs; the .ogg files are committed.

    content/sounds.py            all
    content/sounds.py button_  only those with this in their path
"""
import array, math, random, subprocess, sys, tempfile
import music

RATE = music.RATE


def save(path, left, right=None, loop=False):
    right = right or left
    top = max(1.0, max(map(abs, left)), max(map(abs, right)))
    music.encode(path, (int(32000 * v / top) for both in zip(left, right) for v in both), 0 if loop else None)


def tone(into, start, seconds, pitch, volume, attack=0.01, decay=4.0, shape=(1, 0.35, 0.12), bend=0.0):
    first, phase = int(start * RATE), 0.0
    for i in range(int(seconds * RATE)):
        if first + i >= len(into):
            first -= len(into)  # a loop's end rings on at its begin
        t = i / RATE
        phase += 2 * math.pi * pitch * (1 + bend * t) / RATE
        fade = min(1, t / attack) * math.exp(-decay * t) * min(1, (seconds - t) / 0.02)
        into[first + i] += volume * fade * sum(v * math.sin(phase * (n + 1)) for n, v in enumerate(shape))


def noise(into, start, seconds, volume, decay, smooth=0.0, seed=1):
    source, last, first = random.Random(seed), 0.0, int(start * RATE)
    for i in range(min(int(seconds * RATE), len(into) - first)):
        last += (source.uniform(-1, 1) - last) * (1 - smooth)
        into[first + i] += volume * last * math.exp(-decay * i / RATE)


def midi(note):
    return 440 * 2 ** ((note - 69) / 12)


# --- what buttons and windows say: notes with their beginnings

BELLS = {
    'button_confirm': [(0, 76), (0.07, 81)], 'button_close': [(0, 74), (0.06, 69)],
    'button_switch_on': [(0, 79)], 'button_switch_off': [(0, 72)],
    'system_dialog_push_yes': [(0, 76), (0.06, 83)], 'system_dialog_push_no': [(0, 71), (0.06, 67)],
    'system_dialog_push_cancel': [(0, 69), (0.06, 64)], 'common_slider_tick': [(0, 93)],
    'common_close': [(0, 74), (0.06, 69)], 'common_cancel': [(0, 69), (0.06, 64)], 'common_default': [(0, 76)],
    'p_gacha_pin': [(0, 81), (0.08, 88), (0.16, 93)], 'p_gacha_capture_n': [(0, 72), (0.09, 76), (0.18, 79)],
    'p_gacha_capture_r': [(0, 72), (0.08, 76), (0.16, 79), (0.24, 84), (0.4, 88), (0.4, 91)],
    'p_get_character': [(0, 67), (0, 72), (0.14, 76), (0.14, 79)],
    'p_get_character_rarity': [(0, 67), (0, 72), (0.12, 76), (0.24, 79), (0.36, 84), (0.36, 88), (0.36, 91)],
    'p_gacha_result_open': [(0, 84), (0.05, 79), (0.1, 76)], 'p_gacha_ticket_count': [(0, 91)],
    'result_gauge_move': [(0, 72), (0.04, 79)], 'result_level_up': [(0, 72), (0.07, 76), (0.14, 79), (0.21, 84), (0.21, 88)],
    'jgl_get_treasure': [(0, 79), (0.08, 84), (0.16, 88), (0.3, 91), (0.3, 84)],
    'p_quest_elephant_on_box': [(0, 52)], 'p_quest_elephant_in_box': [(0, 48), (0.09, 43)],
    'p_gacha_rank_gauge_bar': [(i * 0.06, 72 + i) for i in range(8)],
    'adv_bgh_heart_pop': [(0, 76), (0.05, 83), (0.12, 88)], 'milk_jingle_001': [(0, 72), (0.1, 76), (0.2, 79), (0.3, 84), (0.42, 79), (0.5, 84)],
    'fro_map_clear': [(0, 72), (0.1, 76), (0.2, 79), (0.36, 84), (0.36, 76), (0.6, 88), (0.6, 79)],
    'fro_map_complete': [*((n * 0.07, note) for n, note in enumerate((60, 64, 67, 72, 76, 79, 84, 88))), (0.7, 91), (0.7, 84), (0.7, 79)],
    'fro_gauge_full': [(0, 79), (0.06, 83), (0.12, 88), (0.3, 95)], 'fro_gauge_open': [(0, 67), (0.12, 74), (0.24, 79), (0.42, 86), (0.42, 91)],
    'festa_stall_up': [(0, 67), (0.08, 71), (0.16, 74), (0.3, 79), (0.3, 83)],
    'festa_street_up': [(0, 62), (0.1, 67), (0.2, 71), (0.3, 74), (0.46, 79), (0.46, 71), (0.7, 83), (0.7, 86)],
    'chr_growup': [(0, 72), (0.06, 79), (0.12, 84)], 'gear_growup': [(0, 67), (0.06, 74), (0.12, 79)],
    'mission_check': [(0, 84), (0.05, 91)], 'camera_boot': [(0, 76), (0.05, 79), (0.12, 84)],
    'btl_entrance_lila': [(0.5, 69), (1.0, 72), (1.5, 76), (2.05, 81), (2.05, 84), (2.05, 88)], 'radar_appear': [(0, 81), (0.1, 81)], 'radar_clear': [(0, 72), (0.08, 76), (0.16, 79), (0.24, 84)],
    'milk_se_006': [(0, 72)], 'milk_se_007': [(0, 72), (0.06, 76)], 'milk_se_008': [(0, 72), (0.06, 76), (0.12, 79)],
    'milk_se_009': [(0, 72), (0.05, 76), (0.1, 79), (0.15, 84)],
}


def bell(name):
    notes = BELLS[name]
    short = name == 'common_slider_tick'
    sound = [0.0] * int((0.06 if short else max(start for start, _ in notes) + 0.5) * RATE)
    if not short:
        played(sound, [(CELESTA, start, 0.4, note, 96) for start, note in notes])
        sound = scaled(sound, 0.3)
    for start, note in notes:
        tone(sound, start, len(sound) / RATE - start, midi(note), 0.12, 0.003, 60 if short else 14, (1, 0.2, 0.3))
    for i in range(RATE // 20 if not short else 0):
        sound[-1 - i] *= i / (RATE // 20)
    save('bundles/se.acb/se.acb/' + name, sound)


def elephant(annoyance):
    """The small one beside the helpers: the more often it is tapped, the louder it says so."""
    length = 0.28 + 0.08 * annoyance
    sound = [0.0] * int((length + 0.1) * (2 if annoyance > 2 else 1) * RATE)
    for start in (0, length + 0.05)[:2 if annoyance > 2 else 1]:
        for pitch, volume in ((470, 0.24), (476, 0.16)):
            tone(sound, start, length, pitch + 35 * annoyance, volume, 0.04, 2.5, (1, 0.8, 0.6, 0.4, 0.25, 0.15), 0.5)
    save(f'bundles/se.acb/se.acb/p_quest_elephant_cry_00{annoyance}', sound)


def radio_noise():
    sound = [0.0] * int(1.8 * RATE)
    for start, seconds, volume in ((0, 0.5, 0.3), (0.55, 0.25, 0.2), (0.9, 0.9, 0.34)):
        noise(sound, start, seconds, volume, 1.5, 0.5, int(start * 10))
    tone(sound, 0.5, 0.4, 900, 0.03, 0.05, 2, (1,), 0.6)
    save('bundles/se.acb/se.acb/radio_noise', sound)


def steps():
    sound = [0.0] * int(2.4 * RATE)
    for n, start in enumerate((0, 0.12, 0.31, 0.45, 0.6, 0.78, 0.92, 1.05, 1.25, 1.38, 1.5, 1.72)):
        tone(sound, start, 0.16, 95 + n % 3 * 14, 0.1 + 0.018 * n, 0.002, 26, (1, 0.4), -2)
        noise(sound, start, 0.08, 0.06 + 0.012 * n, 60, 0.6, n)
    save('bundles/se.acb/se.acb/steps', sound)


def telephone():
    """Two rings of an old bell, far away."""
    sound = [0.0] * int(2.8 * RATE)
    for ring in (0, 1.3):
        for n in range(18):
            tone(sound, ring + n / 20, 0.5, 1180 if n % 2 else 1480, 0.05, 0.001, 9, (1, 0.3, 0.4))
    save('bundles/se.acb/se.acb/telephone', sound)


def field_wind():
    sound = [0.0] * (6 * RATE)
    air(sound, 0, 6, 0.6, 380, 620, 0.5)
    turned = sound[3 * RATE:] + sound[:3 * RATE]  # two gusts, each loudest where the other ends
    save('bundles/se.acb/se.acb/field_wind', scaled([a + 0.6 * b for a, b in zip(sound, turned)], 0.5), loop=True)


# --- battles: a blow of noise, and tones that bend: start, seconds, pitch, volume, attack, decay, bend a second

BLOWS = {  # seconds, (volume, decay, smoothness) of the noise, tones
    'lock': (0.12, (0.05, 60, 0), [(0, 0.1, 1760, 0.25, 0.002, 30, 0)]),
    'lock_all': (0.3, (0.05, 60, 0), [(0, 0.1, 1760, 0.25, 0.002, 30, 0), (0.08, 0.2, 2350, 0.28, 0.002, 16, 0)]),
    'adv_bgh_touch': (0.35, (0.12, 9, 0.6), [(0, 0.25, 620, 0.05, 0.03, 12, 0.6)]),
    'milk_se_001': (0.2, (0.05, 30, 0.5), [(0, 0.18, 520, 0.2, 0.01, 14, 1.4)]),
    **{f'milk_se_00{n}': (0.22, (0.1 + 0.06 * n, 20, 0.3), [(0, 0.2, 900 + 160 * n, 0.12, 0.004, 18, -0.8)]) for n in (2, 3, 4, 5)},
    'milk_voice_koyu_004': (1.0, (0.02, 3, 0.6), [(0, 0.95, 152, 0.55, 0.12, 2.2, -0.25)]),
    'milk_voice_koyu_005': (0.8, (0.02, 3, 0.6), [(0, 0.75, 176, 0.5, 0.08, 3, 0.2)]),
    'golf_se_003': (0.16, (0.05, 50, 0.2), [(0, 0.14, 1175, 0.3, 0.002, 22, 0)]),
    'golf_se_004': (0.5, (0.05, 40, 0.2), [(0, 0.2, 1175, 0.25, 0.002, 12, 0), (0.06, 0.4, 1760, 0.3, 0.002, 8, 0)]),
    'golf_se_006': (0.4, (0.9, 55, 0.15), [(0, 0.2, 2100, 0.35, 0.001, 30, -1), (0, 0.3, 320, 0.4, 0.001, 22, -2)]),
    'golf_se_007': (0.3, (0.7, 45, 0.5), [(0, 0.2, 260, 0.5, 0.001, 26, -2)]),
    'golf_se_008': (1.8, (0.32, 2.2, 0.35), [(0, 1.7, 900, 0.12, 0.03, 2.2, 0.5)]),
    'golf_se_009': (1.4, (0.28, 2.8, 0.45), [(0, 1.3, 620, 0.08, 0.03, 2.8, 0.2)]),
    'golf_se_010': (0.9, (0.22, 4, 0.6), [(0, 0.8, 420, 0.08, 0.03, 4, -0.6)]),
    'golf_se_011': (0.9, (0.02, 9, 0), [(0, 0.5, 2093, 0.2, 0.002, 9, 0), (0.09, 0.7, 3136, 0.22, 0.002, 6, 0)]),
    'golf_se_012': (0.4, (0.04, 20, 0), [(0, 0.2, 784, 0.25, 0.004, 12, 0), (0.08, 0.3, 988, 0.25, 0.004, 10, 0)]),
    'golf_voice_01': (1.6, (0.5, 1.6, 0.5), [(0, 0.5, 523, 0.2, 0.02, 4, 0), (0.12, 0.6, 659, 0.2, 0.02, 4, 0), (0.24, 1.2, 784, 0.24, 0.02, 3, 0)]),
    'golf_voice_02': (1.2, (0.03, 5, 0.5), [(0, 0.45, 392, 0.3, 0.02, 4, -0.3), (0.4, 0.8, 294, 0.3, 0.02, 3.5, -0.4)]),
    'golf_voice_04': (1.2, (0.25, 3, 0.5), [(0, 0.3, 784, 0.2, 0.01, 7, 0), (0.1, 0.3, 988, 0.2, 0.01, 7, 0), (0.2, 1, 1175, 0.26, 0.01, 4, 0)]),
    'volley_hit': (0.2, (0.4, 60, 0.5), [(0, 0.18, 330, 0.5, 0.001, 24, -2)]),
    'volley_smash': (0.35, (0.9, 36, 0.3), [(0, 0.3, 210, 0.6, 0.001, 16, -2.2), (0, 0.1, 1300, 0.2, 0.001, 40, -2)]),
    'volley_sand': (0.4, (0.5, 14, 0.7), [(0, 0.2, 90, 0.4, 0.002, 18, -1)]),
    'volley_whistle': (0.7, (0.06, 3, 0.1), [(0, 0.62, 2350, 0.26, 0.02, 1.5, 0), (0, 0.62, 2390, 0.26, 0.02, 1.5, 0)]),
    'shooting_shot': (0.08, (0.02, 60, 0), [(0, 0.07, 1500, 0.2, 0.001, 30, -7)]),
    'shooting_theirs': (0.14, (0.02, 60, 0), [(0, 0.12, 620, 0.22, 0.001, 20, -4)]),
    'shooting_blast': (0.4, (0.8, 12, 0.2), [(0, 0.3, 160, 0.4, 0.001, 12, -2.4)]),
    'shooting_item': (0.16, (0, 60, 0), [(0, 0.06, 1319, 0.2, 0.001, 9, 0), (0.05, 0.1, 1760, 0.22, 0.001, 12, 0)]),
    'shooting_power': (0.4, (0, 60, 0), [(n * 0.05, 0.12, p, 0.22, 0.001, 10, 0) for n, p in enumerate((523, 659, 784, 1047, 1319))]),
    'shooting_sortie': (0.7, (0.06, 6, 0.3), [(0, 0.65, 180, 0.25, 0.01, 3, 2.6)]),
    'login_stamp': (0.3, (0.8, 34, 0.6), [(0, 0.22, 140, 0.7, 0.001, 20, -2)]),
    'radar_fall': (0.9, (0.7, 6, 0.4), [(0, 0.8, 220, 0.4, 0.002, 4, -0.9)]),
    'energy': (0.3, (0.02, 30, 0), [(0, 0.25, 1180, 0.16, 0.01, 13, 1.2)]),
}


def blow(name):
    seconds, (volume, decay, smooth), tones = BLOWS[name]
    sound = [0.0] * int(seconds * RATE)
    noise(sound, 0, seconds, volume, decay, smooth)
    for start, length, pitch, loud, attack, fade, bend in tones:
        tone(sound, start, length, pitch, loud, attack, fade, (1, 0.3), bend)
    save('bundles/se.acb/se.acb/' + name, sound)


# --- what has weight: instruments, air that a filter sweeps through, and tones

def air(into, start, seconds, volume, begin, end, rise=0.1, width=0.7, seed=1):
    """Noise around a pitch that moves from one to the other; it is loudest after a part of its time."""
    source, low, band, first = random.Random(seed), 0.0, 0.0, int(start * RATE)
    count = min(int(seconds * RATE), len(into) - first)
    for i in range(count):
        at = i / count
        cut = 2 * math.sin(math.pi * min(0.24, begin * (end / begin) ** at / RATE))
        low += cut * band
        band += cut * (source.uniform(-1, 1) - low - width * band)
        into[first + i] += volume * band * (at / rise if at < rise else ((1 - at) / (1 - rise)) ** 1.6)


def played(into, notes):
    """Notes of instruments: who, when, how long, pitch, force."""
    piece = music.Piece(60)
    piece.loop = len(into) / RATE  # nothing repeats
    for who, start, seconds, note, force in notes:
        piece.add(who, start, seconds, note, force)
    with tempfile.NamedTemporaryFile(suffix='.wav') as wave:
        piece.perform(wave.name)
        made = array.array('f', subprocess.run(['ffmpeg', '-v', 'error', '-i', wave.name, '-ac', '1', '-f', 'f32le', '-'],
                                               check=True, capture_output=True).stdout)
    top = max(map(abs, made))
    for i in range(min(len(into), len(made))):
        into[i] += 0.8 * made[i] / top


TAIKO, GUN, REVERSED, TIMPANI, GLASS, SWEEP, CELESTA = (116, 127, 64), (127, 127, 64), (119, 127, 64), (47, 127, 64), (98, 127, 64), (95, 127, 64), (8, 127, 64)
def chord(start, seconds, *pitches):
    return [(who, start, seconds, note, 110) for note in pitches for who in (music.BRASS, music.TRUMPET if note > 60 else music.HORN)]


# seconds, how loud; notes; air: start, seconds, volume, from, to, where it is loudest; tones as of a blow
HEAVY = {
    'shot_gun': (0.3, 0.5, [('drums', 0, 0.1, 40, 90)], [(0, 0.16, 0.9, 5200, 900, 0.02)], [(0, 0.16, 1300, 0.5, 0.001, 26, -4.5), (0, 0.14, 150, 0.7, 0.001, 22, -3)]),
    'shot_theirs': (0.4, 0.45, [], [(0, 0.3, 0.7, 1400, 300, 0.04)], [(0, 0.32, 420, 0.5, 0.002, 12, -2), (0, 0.24, 110, 0.6, 0.001, 16, -2)]),
    'shot_charge': (0.9, 0.75, [(GUN, 0, 0.8, 40, 110)], [(0, 0.7, 0.8, 3600, 240, 0.03)], [(0, 0.6, 900, 0.35, 0.002, 8, -1.4), (0, 0.7, 82, 0.9, 0.002, 6, -0.7)]),
    'hit': (0.3, 0.6, [('drums', 0, 0.1, 36, 110)], [(0, 0.14, 1.0, 3000, 500, 0.02)], [(0, 0.16, 230, 0.5, 0.001, 26, -2)]),
    'slash': (0.45, 0.6, [('drums', 0.02, 0.3, 81, 60)], [(0, 0.3, 1.2, 900, 6500, 0.55)], [(0.12, 0.25, 3100, 0.07, 0.002, 14, -0.6)]),
    'charge_max': (0.8, 0.5, [(GLASS, 0, 0.5, 81, 90), (GLASS, 0.07, 0.6, 88, 100)], [], [(0, 0.3, 880, 0.2, 0.004, 9, 0), (0.07, 0.6, 1320, 0.24, 0.004, 6, 0)]),
    'step': (0.35, 0.4, [], [(0, 0.32, 1.1, 500, 2600, 0.25)], [(0, 0.1, 120, 0.3, 0.002, 30, -2)]),
    'bump': (0.3, 0.4, [(TAIKO, 0, 0.3, 48, 80)], [(0, 0.1, 0.5, 500, 200, 0.05)], []),
    'ember_appear': (0.9, 0.4, [(REVERSED, 0, 0.8, 70, 80)], [(0, 0.8, 0.5, 300, 1600, 0.8)], [(0.55, 0.3, 330, 0.3, 0.01, 9, 0.4)]),
    'ember_glow': (0.8, 0.5, [], [(0, 0.8, 0.3, 700, 3800, 0.9)], [(0, 0.78, 294, 0.3, 0.3, 0.4, 0.9), (0, 0.78, 440, 0.2, 0.4, 0.4, 0.9)]),
    'ember_burst': (1.1, 0.65, [(GUN, 0, 0.8, 55, 90), ('drums', 0.03, 0.5, 80, 70), (GLASS, 0.12, 0.6, 84, 60)], [(0, 0.5, 1.0, 4200, 400, 0.02)], [(0, 0.35, 140, 0.7, 0.001, 11, -1.6)]),
    'ember_escape': (0.8, 0.35, [], [(0, 0.7, 0.9, 1800, 240, 0.15)], [(0, 0.5, 392, 0.2, 0.02, 5, -0.8)]),
    'giant_step': (1.0, 0.7, [(TAIKO, 0, 0.9, 36, 110), (TIMPANI, 0, 0.9, 36, 90)], [(0.02, 0.5, 0.5, 420, 90, 0.05)], [(0, 0.5, 44, 0.8, 0.002, 7, -0.4)]),
    'giant_strike': (1.5, 0.85, [(TAIKO, 0, 1, 33, 127), (GUN, 0.01, 1.2, 36, 110), ('drums', 0.02, 1.2, 57, 80)], [(0, 1.1, 0.9, 2200, 110, 0.03)], [(0, 0.9, 48, 0.9, 0.002, 4.5, -0.4)]),
    'giant_beam': (2.6, 0.7, [], [(0, 2.5, 0.9, 1200, 3400, 0.15)], [(0, 2.5, p, v, 0.12, 0.5, 0.05) for p, v in ((110, 0.3), (111.3, 0.3), (220.7, 0.22), (331, 0.16), (439, 0.1))]),
    'giant_limit': (3.0, 0.5, [(SWEEP, 0, 2.9, 45, 100)], [(0, 2.95, 0.5, 180, 3000, 0.95)], [(0, 2.9, 110, 0.25, 1.5, 0.1, 0.25), (0, 2.9, 164.8, 0.18, 1.5, 0.1, 0.25)]),
    'giant_blast': (3.2, 0.95, [(GUN, 0, 3, 28, 127), (GUN, 0.09, 3, 36, 120), (TIMPANI, 0, 2, 33, 127), ('drums', 0, 2, 57, 120)], [(0, 2.8, 1.2, 3600, 70, 0.02)], [(0, 2, 38, 1.0, 0.002, 2, -0.2)]),
    'giant_fall': (3.4, 0.9, [(GUN, 0, 2, 40, 100), (GUN, 0.5, 2, 36, 110), (GUN, 0.95, 2, 43, 100), (GUN, 1.5, 2, 31, 127), (TAIKO, 1.5, 2, 31, 127), ('drums', 1.5, 2, 57, 110)], [(0, 3.2, 0.9, 1600, 80, 0.45)], []),
    'kneel': (1.2, 0.75, [(TAIKO, 0, 1, 38, 120), (GLASS, 0.1, 0.9, 76, 90), (GLASS, 0.18, 0.9, 83, 90)], [(0, 0.8, 0.7, 1800, 160, 0.03)], []),
    'efx_logo_hop_up_001': (1.0, 0.6, [(TAIKO, 0.08, 0.8, 43, 110), ('drums', 0.08, 0.8, 55, 80)], [(0, 0.3, 0.8, 400, 4000, 0.3)], []),
    'efx_logo_hop_up_002': (1.0, 0.5, [(TAIKO, 0.05, 0.8, 45, 90), (GLASS, 0.05, 0.7, 76, 70)], [(0, 0.25, 0.6, 500, 3600, 0.3)], []),
    'efx_logo_hop_up_003': (1.0, 0.5, [(TAIKO, 0.05, 0.8, 48, 90), (GLASS, 0.05, 0.7, 81, 70)], [(0, 0.25, 0.6, 600, 4200, 0.3)], []),
    'efx_logo_hop_up_004': (1.0, 0.6, [(TAIKO, 0.05, 0.8, 38, 120), ('drums', 0.05, 0.8, 49, 90)], [(0, 0.25, 0.8, 700, 5000, 0.3)], []),
    'jgl_stage_clear': (2.8, 0.8, [*chord(0, 0.22, 77, 81, 84), *chord(0.24, 0.22, 79, 83, 86), *chord(0.5, 2, 76, 79, 84, 60, 48),
                                   (TIMPANI, 0.5, 1.2, 36, 110), ('drums', 0.5, 2, 49, 100)], [], []),
    'jingle_0003': (2.2, 0.8, [*chord(0, 0.5, 45, 57, 64), *chord(0.55, 0.5, 46, 58, 65), *chord(1.1, 1, 44, 56, 64, 68),
                               *((TIMPANI, n * 0.07, 0.2, 33, 50 + 3 * n) for n in range(24)), (TAIKO, 1.1, 1, 33, 127)], [], []),
    'se_boss_voice_threat_03': (1.8, 0.8, [(GUN, 0, 1.5, 30, 80)], [(0, 1.7, 1.4, 260, 120, 0.25), (0.1, 1.5, 0.7, 900, 400, 0.3)],
                                [(0, 1.7, p, 0.3, 0.2, 1.2, -0.2) for p in (52, 55.5, 78, 83)]),
    'se_wc_boss_core_break_01': (1.4, 0.8, [(GUN, 0, 1.2, 48, 110), (GLASS, 0, 1, 72, 110), (GLASS, 0.06, 1, 78, 100), ('drums', 0, 1, 55, 100)], [(0, 0.8, 0.9, 5200, 500, 0.02)], []),
    'se_ply_die_01': (1.2, 0.6, [(TAIKO, 0.1, 1, 40, 100)], [(0, 0.9, 0.7, 1800, 150, 0.1)], [(0, 0.9, 392, 0.3, 0.01, 3, -0.6), (0, 0.9, 466, 0.2, 0.01, 3, -0.6)]),
    'se_boost_start_01': (0.55, 0.45, [], [(0, 0.5, 1.2, 400, 3200, 0.2)], [(0, 0.3, 90, 0.5, 0.002, 12, 0.5)]),
    'se_spskill_gauge_max_01': (1.1, 0.55, [(GLASS, n * 0.06, 0.9, note, 100) for n, note in enumerate((69, 72, 76, 81, 88))], [(0, 0.6, 0.3, 900, 6000, 0.8)], []),
    'se_cooltime_end_01': (0.5, 0.35, [(CELESTA, 0, 0.4, 81, 90), (CELESTA, 0.06, 0.4, 88, 90)], [], []),
    'se_weapon_change_01': (0.35, 0.45, [('drums', 0.0, 0.1, 37, 100), ('drums', 0.09, 0.2, 39, 80)], [(0, 0.2, 0.5, 1600, 5000, 0.4)], []),
    'se_drop_rare_01': (1.0, 0.5, [(CELESTA, n * 0.07, 0.8, note, 110) for n, note in enumerate((76, 79, 84, 88))], [], []),
    # What each element does to whom it hits, and how each ailment begins.
    'hit_thunder': (0.4, 0.6, [], [(0, 0.12, 0.9, 7000, 2200, 0.02)], [(n * 0.035, 0.07, 1900 - 260 * n, 0.4, 0.001, 40, -3) for n in range(6)]),
    'hit_gravity': (0.6, 0.65, [(TAIKO, 0, 0.5, 30, 90)], [(0, 0.35, 0.5, 700, 110, 0.1)], [(0, 0.5, 78, 0.9, 0.004, 6, -0.9)]),
    'hit_fire': (0.55, 0.6, [], [(0, 0.5, 1.1, 2400, 420, 0.1)], [(0, 0.22, 150, 0.5, 0.001, 14, -2)]),
    'hit_ice': (0.6, 0.5, [(GLASS, 0, 0.5, 86, 110), (GLASS, 0.03, 0.5, 93, 90), (GLASS, 0.07, 0.4, 97, 70)], [(0, 0.07, 0.5, 7000, 3000, 0.02)], []),
    'hit_light': (0.6, 0.45, [(CELESTA, 0, 0.5, 88, 110), (CELESTA, 0.03, 0.5, 95, 90)], [(0, 0.2, 0.3, 5000, 9000, 0.1)], []),
    'hit_collapse': (0.5, 0.6, [(GUN, 0.24, 0.25, 45, 70)], [(0, 0.26, 1.0, 300, 5200, 0.97)], [(0.25, 0.2, 170, 0.6, 0.001, 18, -2)]),
    'hit_theory': (0.4, 0.4, [], [], [(n * 0.05, 0.12, p, 0.3, 0.002, 18, 0) for n, p in enumerate((988, 1319, 1976))]),
    'stunned': (1.2, 0.45, [], [], [(n * 0.13, 0.14, 1250 + n % 3 * 330, 0.3, 0.01, 14, 0.8) for n in range(8)]),
    'poisoned': (0.5, 0.45, [], [(0, 0.3, 0.3, 300, 900, 0.3)], [(n * 0.09, 0.09, 260 + 90 * n, 0.5, 0.006, 16, 4) for n in range(4)]),
    'rusting': (0.9, 0.45, [('drums', 0, 0.4, 73, 90)], [(0, 0.8, 0.8, 1800, 260, 0.2)], [(0, 0.7, 96, 0.3, 0.05, 3, -0.3), (0, 0.7, 101, 0.3, 0.05, 3, -0.5)]),
    'thrown': (0.7, 0.6, [(TAIKO, 0, 0.5, 40, 110)], [(0.03, 0.6, 1.1, 500, 3600, 0.3)], []),
    'parry': (0.6, 0.55, [('drums', 0, 0.5, 56, 110), (GLASS, 0, 0.5, 72, 90)], [(0, 0.06, 0.8, 6000, 2500, 0.02)], [(0, 0.45, 1480, 0.2, 0.001, 8, 0)]),
    'shot_shell': (0.7, 0.7, [(TAIKO, 0, 0.6, 34, 110)], [(0, 0.4, 0.8, 900, 160, 0.04)], [(0, 0.4, 92, 0.9, 0.002, 8, -0.8)]),
    'shot_beam': (1.3, 0.6, [], [(0, 1.25, 0.7, 1600, 3000, 0.08)], [(0, 1.25, p, v, 0.03, 1.2, 0.05) for p, v in ((147, 0.3), (148.6, 0.3), (294.5, 0.2), (441, 0.14))]),
    'funnel_launch': (0.5, 0.45, [], [(0, 0.45, 0.9, 700, 4200, 0.4)], [(0, 0.3, 660, 0.2, 0.01, 9, 1.2)]),
    'hurt': (0.45, 0.7, [('drums', 0, 0.2, 41, 100), (TAIKO, 0, 0.3, 50, 70)], [(0, 0.2, 0.8, 700, 160, 0.03)], [(0, 0.3, 118, 0.6, 0.002, 14, -1.4), (0.02, 0.26, 88, 0.4, 0.002, 12, -1)]),
    'clank': (0.4, 0.5, [('drums', 0, 0.2, 56, 90)], [(0, 0.08, 0.5, 2600, 900, 0.02)], [(0, 0.35, p, v, 0.001, 15, 0) for p, v in ((370, 0.5), (583, 0.3), (1021, 0.16))]),
    'ricochet': (0.5, 0.45, [], [(0, 0.1, 0.6, 5200, 1800, 0.02)], [(0, 0.45, 2300, 0.4, 0.001, 8, -0.9), (0.01, 0.4, 3150, 0.2, 0.001, 10, -1.1)]),
    'crackle': (0.18, 0.4, [], [(0, 0.12, 0.6, 5600, 2400, 0.1)], [(n * 0.024, 0.03, 1700 + n * 733 % 1500, 0.5, 0.001, 60, -3) for n in range(6)]),
    'mist': (1.3, 0.4, [], [(0, 1.2, 1.0, 350, 1500, 0.45), (0.2, 1.0, 0.4, 2600, 900, 0.4)], [(0, 1.2, 523, 0.09, 0.3, 1.6, 0), (0.15, 1.1, 784, 0.06, 0.35, 1.6, 0)]),
    'missile': (0.9, 0.55, [], [(0, 0.85, 1.1, 700, 4200, 0.16)], [(0, 0.7, 130, 0.4, 0.004, 5, 1.2)]),
    'missile_blast': (1.1, 0.7, [(GUN, 0, 0.9, 43, 115), ('drums', 0, 0.4, 35, 110)], [(0, 0.8, 1.1, 3200, 140, 0.02)], [(0, 0.5, 74, 0.8, 0.002, 7, -0.8)]),
    'sp_unfold': (0.9, 0.55, [*(('drums', n * 0.13, 0.1, 37 + 2 * n, 90) for n in range(4)), (GLASS, 0.5, 0.4, 81, 80)], [(0, 0.5, 0.6, 500, 2600, 0.7)], [(0, 0.5, 92, 0.3, 0.02, 3, 0.9)]),
    'thunder_hum': (1.0, 0.25, [], [], [(n / 16, 0.09, 900 + n * 577 % 1100, 0.4, 0.001, 40, -3) for n in range(16) if n % 5]),
}
HUMS = {  # loops: pitches that return at their end, and the air in them
    'boost_hum': (0.3, (98, 147), 0.5), 'gravity_hum': (0.3, (49, 73, 74), 0.2), 'focus_hum': (0.12, (262, 524), 0.1), 'fly_hum': (0.25, (196, 294), 0.4),
}


def scaled(sound, loud):
    top = max(map(abs, sound))
    return [v * loud / top for v in sound]


def heavy(name):
    seconds, loud, notes, winds, tones = HEAVY[name]
    sound = [0.0] * int(seconds * RATE)
    if notes:
        played(sound, notes)
    for number, wind in enumerate(winds):
        air(sound, *wind, seed=number)
    for start, length, pitch, volume, attack, fade, bend in tones:
        tone(sound, start, length, pitch, volume, attack, fade, (1, 0.3), bend)
    for i in range(min(len(sound), RATE // 20)):
        sound[-1 - i] *= i / (RATE // 20)
    save('bundles/se.acb/se.acb/' + name, scaled(sound, loud), loop=name == 'thunder_hum')


def hum(name):
    loud, pitches, breath = HUMS[name]
    sound = [0.0] * (2 * RATE)
    air(sound, 0, 2, breath, 900, 900, 0.5)
    turned = sound[RATE:] + sound[:RATE]  # two breaths, each loudest where the other ends
    sound = [a + b + sum(0.3 * math.sin(2 * math.pi * pitch * i / RATE) for pitch in pitches) for i, (a, b) in enumerate(zip(sound, turned))]
    save('bundles/se.acb/se.acb/' + name, scaled(sound, loud), loop=True)


def charge_hum():
    sound = [0.0] * RATE
    for n in range(8):  # each rings on into the next
        tone(sound, n / 8, 0.4, 220 + n % 2 * 55, 0.12, 0.08, 5, (1, 0.5, 0.3))
    save('bundles/se.acb/se.acb/charge_hum', sound, loop=True)


def gauge_run():
    sound = [0.0] * int(0.6 * RATE)
    for n in range(10):  # each rings on into the next
        tone(sound, n * 0.06, 0.12, midi(76 + (n % 2) * 3), 0.12, 0.004, 30, (1, 0.2, 0.3))
    save('bundles/se.acb/se.acb/gen_gauge_move', sound, loop=True)


# --- music of old machines: the bars that music.py uses, too

CHORDS = {'Am': (57, 60, 64), 'F': (53, 57, 60), 'C': (55, 60, 64), 'G': (55, 59, 62), 'Dm': (57, 62, 65),
          'E': (56, 59, 64), 'Em': (55, 59, 64)}


SQUARE = (1, 0, 0.33, 0, 0.2, 0, 0.14)


def arcade(path, bars, beats_a_minute, melody):
    """What an old machine can: two squares, a bass and some noise."""
    beat = 60 / beats_a_minute
    sound = [0.0] * int(len(bars) * 4 * beat * RATE)
    for number, name in enumerate(bars):
        start, chord = number * 4 * beat, CHORDS[name]
        for step in range(16):
            at = start + step * beat / 4
            tone(sound, at, beat / 4, midi(chord[step % 3] + 12), 0.05, 0.002, 9, SQUARE)
            if step % 2 == 0:
                tone(sound, at, beat / 2, midi(chord[0] - (24 if step % 4 == 0 else 12)), 0.12, 0.002, 5, (1, 0, 0.11))
            if step % 4 == 2:
                noise(sound, at, 0.08, 0.1, 45, 0, step)
        for at, beats, note in melody[number % len(melody)]:
            tone(sound, start + at * beat, beats * beat, midi(note), 0.09, 0.004, 1.5, SQUARE)
    save(path, sound, loop=True)


DAWN = [[(0, 2, 72), (2, 2, 77)], [(0, 3, 79), (3, 1, 77)], [(0, 4, 76)], [(1, 1, 72), (2, 1, 74), (3, 1, 76)]]
BATTLE = [[(0, 1.5, 76), (1.5, .5, 74), (2, 1, 72), (3, 1, 76)], [(0, 2, 77), (2, .5, 76), (2.5, 1.5, 72)],
          [(0, 1.5, 79), (1.5, .5, 76), (2, 2, 72)], [(0, 1, 74), (1, 1, 71), (2, 2, 79)],
          [(0, .5, 81), (.5, .5, 81), (1, 1, 84), (2, 1, 81), (3, 1, 76)], [(0, 1, 77), (1, 1, 81), (2, 2, 84)],
          [(0, 1, 83), (1, 1, 79), (2, 1, 76), (3, 1, 79)], [(0, 1.5, 83), (1.5, .5, 81), (2, 2, 79)]]

ARCADE = {
    'files/bgm_arcade_title.cpk/bgm_arcade_title': (['F', 'G', 'Am', 'C'] * 2, 104, DAWN),
    'files/bgm_arcade.cpk/bgm_arcade': (['Am', 'F', 'C', 'G', 'Am', 'F', 'Dm', 'E'] * 2, 168, BATTLE),
}


wanted = sys.argv[1] if len(sys.argv) > 1 else ''
for names, make in ((BELLS, bell), (BLOWS, blow), (HEAVY, heavy), (HUMS, hum)):
    for name in names:
        if wanted in name:
            make(name)
for path, parts in ARCADE.items():
    if wanted in path:
        arcade(path, *parts)
for annoyance in range(1, 6):
    if wanted in 'p_quest_elephant_cry':
        elephant(annoyance)
for make in (radio_noise, steps, telephone, field_wind, charge_hum, gauge_run):
    if wanted in make.__name__:
        make()
