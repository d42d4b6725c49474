#!/usr/bin/env python3
"""Makes all music of the sample world. Needs fluidsynth with fluid-soundfont-gm, ffmpeg and oggenc; the .ogg files are
committed.

    content/music.py             all
    content/music.py bgm_home    only those with this in their path

A piece is an introduction, which is heard once, and sections, which then repeat for ever.
"""
import array, os, random, re, struct, subprocess, sys, tempfile

RATE = 44100
HERE = os.path.dirname(os.path.abspath(__file__))
FONT = '/usr/share/sounds/sf2/FluidR3_GM.sf2'

# --- instruments, as General MIDI counts them: number, volume, place from left (0) to right (127)

PIANO, ELECTRIC, MUSIC_BOX, VIBRAPHONE, MARIMBA = (0, 120, 58), (4, 100, 74), (10, 104, 84), (11, 118, 80), (12, 104, 84)
GUITAR, MUTED, DRIVEN = (25, 110, 38), (28, 127, 96), (30, 74, 30)
BASS, PICKED, LOW = (33, 104, 64), (34, 104, 64), (43, 104, 64)
VIOLIN, STRINGS, PLUCKED, HARP, CHOIR = (40, 88, 54), (48, 92, 70), (45, 100, 88), (46, 112, 40), (52, 94, 64)
TRUMPET, HORN, BRASS = (56, 88, 70), (60, 78, 50), (61, 84, 74)
FLUTE, OCARINA, SAW, WARM = (73, 68, 58), (79, 76, 60), (81, 84, 64), (89, 96, 64)
KICK, SNARE, CLAP, RIM, SHUT, OPEN, CRASH, RIDE, SHAKER = 36, 38, 39, 37, 42, 46, 49, 51, 70
TOMS = (50, 48, 45, 43)

CHORDS = {'Am': (57, 60, 64), 'F': (53, 57, 60), 'C': (48, 52, 55), 'G': (55, 59, 62), 'Dm': (50, 53, 57),
          'E': (52, 56, 59), 'Em': (52, 55, 59)}
FOUR = 'Am F C G '  # the title's bars, which all pieces come from
GIANT = 'Am F C G Am F Dm E '

# --- melodies: notes with their beats, a bar between two strokes

THEME = ('A4 1 E5 2 D5 .5 C5 .5 | D5 1.5 C5 .5 A4 2 | G4 1 C5 1 E5 1.5 D5 .5 | D5 3 - 1 | '
         'A4 1 E5 2 F5 .5 G5 .5 | A5 1.5 G5 .5 F5 1 C5 1 | G5 1.5 E5 .5 C5 2 | D5 3 B4 .5 C5 .5')
ANSWER = ('C5 2 B4 .5 A4 1.5 | A4 1 C5 1 F5 2 | E5 2 D5 .5 C5 1.5 | B4 1 D5 1 G5 2 | '
          'E5 2 C5 .5 A4 1.5 | F5 1 E5 1 C5 2 | E5 1.5 F5 .5 G5 2 | G5 2 D5 2')
CHASE = ('E5 .5 E5 .5 G5 .5 A5 1.5 E5 1 | F5 .5 E5 .5 C5 .5 A4 1.5 C5 1 | E5 .5 D5 .5 C5 .5 G4 1.5 C5 1 | D5 2 B4 1 D5 1 | '
         'E5 .5 E5 .5 G5 .5 A5 1.5 C6 1 | A5 .5 G5 .5 F5 .5 C5 1.5 F5 1 | G5 .5 E5 .5 G5 .5 C6 1.5 G5 1 | B5 2 A5 1 G5 1')
FOOTSTEPS = 'A4 3 B4 1 | C5 3 A4 1 | E5 2 C5 2 | D5 3 B4 1 | A4 1 C5 1 E5 2 | F5 1 E5 1 C5 2 | D5 2 F5 2 | E5 1 G#5 1 B5 2'
TWILIGHT = ('A4 1 E5 2 D5 .5 C5 .5 | D5 1.5 C5 .5 A4 2 | G4 1 C5 1 E5 1.5 D5 .5 | D5 3 - 1 | '
            'A4 1 E5 2 F5 .5 G5 .5 | A5 1.5 G5 .5 F5 1 C5 1 | F5 1.5 E5 .5 D5 1 F5 1 | E5 2 G#4 1 B4 1')
ROAD = ('A4 1.5 B4 .5 C5 1 E5 1 | D5 3 B4 1 | C5 1.5 D5 .5 F5 2 | E5 1 D5 1 B4 2 | '
        'A4 1.5 B4 .5 C5 1 E5 1 | G5 2 D5 2 | F5 1 E5 1 C5 1 A4 1 | B4 2 G#4 2')
BRIGHT = ('A5 1 G5 .5 F5 1.5 C5 1 | G5 1 B5 1 D6 2 | B5 .5 G5 1.5 E5 1 G5 1 | C6 1.5 A5 .5 E5 2 | '
          'F5 1 G5 .5 A5 1.5 C6 1 | B5 1 A5 1 G5 2 | E5 1 G5 1 C6 2 | C6 1 G5 1 E5 2')
HOMEWARD = ('A4 1 C5 1 F5 2 | D5 1 G5 1 B5 2 | A5 1.5 G5 .5 E5 2 | G5 3 E5 1 | '
            'F5 1 G5 1 A5 2 | B5 1.5 A5 .5 G5 1 D5 1 | E5 1 G5 1 C6 2 | C6 3 - 1')
DAWN = ('C5 2 F5 2 | G5 3 F5 1 | E5 3 C5 1 | E5 2 D5 1 C5 1 | A4 2 C5 2 | D5 2 B4 2 | C5 4 | - 2 G4 1 C5 1')


def notes(melody):
    """The notes of a melody: the beat on which each begins, its beats, its pitch."""
    for bar, text in enumerate(melody.split('|')):
        words, beat = text.split(), 0.0
        for name, beats in zip(words[::2], words[1::2]):
            if name != '-':
                letter, sharp, octave = re.fullmatch('([A-G])(#?)([0-9])', name).groups()
                yield bar * 4 + beat, float(beats), {'C': 0, 'D': 2, 'E': 4, 'F': 5, 'G': 7, 'A': 9, 'B': 11}[letter] + bool(sharp) + 12 * int(octave) + 12
            beat += float(beats)
        assert beat == 4, f'a bar of {beat} beats: {text}'


# --- what accompanies: all get the piece, an instrument, the first beat of a bar, its chord and its number in the section

def held(piece, who, at, chord, bar):
    for note in piece.near(chord):
        piece.add(who, at, 3.95, note, 62)


def broken(piece, who, at, chord, bar):
    low, middle, high = piece.near(chord)
    for step, note in enumerate((low, middle, high, middle + 12, high, middle, high, middle)):
        piece.add(who, at + step / 2, 1.2, note, 74 if step % 4 == 0 else 58)


def running(piece, who, at, chord, bar):
    low, middle, high = piece.near(chord)
    for step in range(16):
        note = (low, middle, high, low + 12)[step % 4] if bar % 2 else (low + 12, high, middle, low)[step % 4]
        piece.add(who, at + step / 4, 0.22, note + 12, 82 if step % 4 == 0 else 60)


def strummed(piece, who, at, chord, bar):
    for beat, force in ((0, 76), (1, 54), (1.5, 64), (2.5, 66), (3, 54), (3.5, 60)):
        for n, note in enumerate(piece.near(chord)):
            piece.add(who, at + beat + n * 0.025, 0.6, note, force)


def off_beat(piece, who, at, chord, bar):
    for beat in (0.5, 1.5, 2.5, 3.5) if bar % 4 != 3 else (0.5, 1.5, 2, 2.5, 3, 3.5):
        for note in piece.near(chord):
            piece.add(who, at + beat, 0.3, note, 66)


def driven(piece, who, at, chord, bar):
    """Fifths, muted but for the accents."""
    root = chord[0] - 12 if chord[0] > 52 else chord[0]
    for step in range(8):
        loud = step in (0, 3, 6)
        for note in (root, root + 7):
            piece.add(who, at + step / 2, 0.46 if loud else 0.2, note, 92 if loud else 62)


def stabs(piece, who, at, chord, bar):
    for beat, beats in ((0, 0.4), (1.5, 0.4)) if bar % 4 != 3 else ((0, 0.4), (1.5, 0.4), (3, 0.3), (3.5, 0.3)):
        for note in piece.near(chord):
            piece.add(who, at + beat, beats, note + 12, 88)


def slow_bass(piece, who, at, chord, bar):
    piece.add(who, at, 2.4, root(chord), 84)
    piece.add(who, at + 2.5, 0.45, root(chord), 62)
    piece.add(who, at + 3, 0.95, root(chord) + 7, 72)


def quick_bass(piece, who, at, chord, bar):
    for step in range(8):
        piece.add(who, at + step / 2, 0.42, root(chord) + (12 if step in (3, 7) else 0), 96 if step % 4 == 0 else 80)


def root(chord):
    return chord[0] - 24 if chord[0] >= 52 else chord[0] - 12


def beats(text):
    """Drums of a bar in sixteenths; a capital is loud: 'K...s...' and so on, one line for each drum."""
    lines = [(drum, hits.replace(' ', '')) for drum, hits in text]

    def play(piece, who, at, chord, bar):
        for drum, hits in lines:
            for step, hit in enumerate(hits):
                if hit != '.':
                    piece.add('drums', at + step / 4, 0.2, drum, 104 if hit == 'X' else 66)
        if bar == 0:
            piece.add('drums', at, 2, CRASH, 84)
    return play


def fill(piece, at):
    for step in range(8):
        piece.add('drums', at + 2 + step / 4, 0.2, (SNARE, SNARE, *TOMS, TOMS[2], TOMS[3])[step], 74 + 5 * step)


SOFT = beats([(KICK, 'x... .... ..x. ....'), (RIM, '.... x... .... x...'), (SHAKER, 'x.x. x.x. x.x. x.x.')])
POP = beats([(KICK, 'X... ..x. X... ....'), (SNARE, '.... X... .... X..x'), (SHUT, 'x.x. x.x. x.x. x.x.')])
ROCK = beats([(KICK, 'X... ..X. ..X. X...'), (SNARE, '.... X... .... X...'), (SHUT, 'X.x. X.x. X.x. X.x.'), (OPEN, '.... .... .... ..x.')])
FAST = beats([(KICK, 'X.x. X.x. X.x. X.x.'), (SNARE, '.... X... .... X..x'), (RIDE, 'X.x. X.x. X.x. X.x.')])
MARCH = beats([(KICK, 'X... .... X... ....'), (SNARE, 'x..x x.x. x..x xxx.')])
HEAVY = beats([(KICK, 'X... ..X. X... ..X.'), (TOMS[3], 'x..x ..x. x..x ..x.'), (TOMS[2], '.... x... .... x.x.'), (SNARE, '.... .... X... ....')])


def encode(path, samples, loop_start=None, quality=2, rate=RATE):
    """Writes both sides of a sound, which take turns, as numbers of 16 bits. Without a start it isn't repeated. A lower rate
    keeps what is deeper than half of it, in fewer bytes."""
    target = os.path.join(HERE, path + '.ogg')
    os.makedirs(os.path.dirname(target), exist_ok=True)
    loop = [] if loop_start is None else ['-c', f'LOOPSTART={loop_start}']
    subprocess.run(['oggenc', '-Q', '-q', str(quality), '--serial', '1', *loop, '-r', '-R', str(RATE), '-C', '2', '-B', '16',
                    *(['--resample', str(rate)] if rate != RATE else []), '-o', target, '-'],
                   input=array.array('h', samples).tobytes(), check=True)


class Piece:
    def __init__(self, beats_a_minute):
        self.tempo, self.at, self.loop, self.found = beats_a_minute, 0, 0, []
        self.last, self.chance = (57, 60, 64), random.Random(1)

    def add(self, who, at, beats, note, force):
        self.found.append((at, beats, who, note, min(127, force + self.chance.randint(-4, 4))))

    def near(self, chord):
        """The chord in the position that is nearest to the last one, so that voices move little."""
        ways = [tuple(sorted(chord[i] + 12 * up + (12 if i < turn else 0) for i in range(3)))
                for turn in range(3) for up in (-1, 0, 1)]
        ways = [way for way in ways if 52 <= way[0] <= 64]
        self.last = min(ways, key=lambda way: sum(abs(a - b) for a, b in zip(way, self.last)))
        return self.last

    def play(self, chords, parts, melody=None, leads=(), ends_with_fill=False):
        """A section: its bars, who accompanies and how, and who has the melody, with the half tones it is moved by."""
        names = chords.split()
        for bar, name in enumerate(names):
            before = self.last
            for who, how in parts:
                self.last = before  # all parts of a bar agree about its chord
                how(self, who, self.at + bar * 4, CHORDS[name], bar)
        if ends_with_fill:
            fill(self, self.at + len(names) * 4 - 4)
        for who, up in leads:
            for at, beats, note in notes(melody):
                self.add(who, self.at + at, beats * 0.96, note + up, 100 if at % 4 == 0 else 90)
        self.at += len(names) * 4
        return self

    def repeat(self):
        """What came so far is the introduction."""
        self.loop = self.at
        return self

    def midi(self):
        """All, and the first two bars of the repetition once more: in them the end still rings."""
        again = [(at + self.at - self.loop, *rest) for at, *rest in self.found if self.loop <= at < self.loop + 8]
        players, events = [], []
        for at, beats, who, note, force in self.found + again:
            if who != 'drums' and who not in players:
                players.append(who)
            channel = 9 if who == 'drums' else players.index(who) + (players.index(who) >= 9)
            events += [(round(at * 480), 1, bytes([0x90 | channel, note, force])),
                       (round((at + beats) * 480), 0, bytes([0x80 | channel, note, 0]))]
        track = b'\0\xff\x51\x03' + round(60e6 / self.tempo).to_bytes(3, 'big')
        for n, (program, volume, place) in enumerate(players):
            channel = n + (n >= 9)
            track += bytes([0, 0xc0 | channel, program, 0, 0xb0 | channel, 7, volume, 0, 0xb0 | channel, 10, place,
                            0, 0xb0 | channel, 91, 50])
        track += bytes([0, 0xb9, 7, 118])  # the drums
        now = 0
        for at, _, event in sorted(events):
            wait, digits = at - now, [(at - now) & 127]
            while wait := wait >> 7:
                digits.insert(0, wait & 127 | 128)
            track, now = track + bytes(digits) + event, at
        track += b'\0\xff\x2f\0'
        return b'MThd' + struct.pack('>IHHH', 6, 0, 1, 480) + b'MTrk' + struct.pack('>I', len(track)) + track

    def perform(self, wave):
        with tempfile.NamedTemporaryFile(suffix='.mid') as song:
            song.write(self.midi())
            song.flush()
            subprocess.run(['fluidsynth', '-niq', '-g', '0.4', '-r', str(RATE), '-O', 'float', '-T', 'wav', '-o', 'synth.chorus.active=0',
                            '-o', 'synth.reverb.room-size=0.5', '-o', 'synth.reverb.level=0.5', '-F', wave, FONT, song.name], check=True, stdout=subprocess.DEVNULL)

    def save(self, path, loudness):
        frames = lambda beats: round(beats * 60 / self.tempo * RATE)
        with tempfile.NamedTemporaryFile(suffix='.wav') as wave:
            wave = wave.name
            self.perform(wave)
            press = 'highpass=35,acompressor=threshold=0.12:ratio=2.5:attack=15:release=180'
            said = subprocess.run(['ffmpeg', '-nostats', '-i', wave, '-af', press + ',ebur128', '-f', 'null', '-'], capture_output=True, text=True).stderr
            gain = loudness - float(re.findall(r'I:\s+(-[\d.]+) LUFS', said)[-1])
            sound = subprocess.run(['ffmpeg', '-v', 'error', '-i', wave, '-af', f'{press},volume={gain}dB,alimiter=limit=0.85:level=0', '-ar', str(RATE),
                                    '-ac', '2', '-f', 's16le', '-'], check=True, capture_output=True).stdout
        start, end = frames(self.loop + 4), frames(self.at + 4)
        samples = list(struct.unpack(f'<{end * 2}h', sound[:end * 4]))
        for i in range(400):  # the last moment becomes the one before the repetition, so that nothing clicks
            for side in (0, 1):
                into, source = (end - 400 + i) * 2 + side, (start - 400 + i) * 2 + side
                samples[into] = round(samples[into] + (samples[source] - samples[into]) * i / 400)
        encode(path, samples, start)


# --- the pieces. Voices have -18 LUFS: where somebody speaks, music stays below that

def title():
    return (Piece(80).play(FOUR, [(PIANO, broken)]).repeat()
            .play(FOUR * 2, [(PIANO, broken), (STRINGS, held)], THEME, [(PIANO, 12)])
            .play(FOUR * 2, [(HARP, broken), (STRINGS, held), (BASS, slow_bass), (None, SOFT)], THEME, [(VIOLIN, 0), (MUSIC_BOX, 12)])
            .play(FOUR * 2, [(PIANO, broken), (CHOIR, held), (BASS, slow_bass)], ANSWER, [(FLUTE, 0)]))


def home():
    return (Piece(80).play(FOUR, [(GUITAR, broken), (WARM, held)]).repeat()
            .play(FOUR * 2, [(GUITAR, broken), (BASS, slow_bass), (None, SOFT), (WARM, held)], ANSWER, [(VIBRAPHONE, 0)])
            .play(FOUR * 2, [(ELECTRIC, off_beat), (GUITAR, strummed), (BASS, slow_bass), (None, SOFT)], THEME, [(OCARINA, 0)])
            .play(FOUR * 2, [(GUITAR, broken), (WARM, held), (BASS, slow_bass)], ANSWER, [(FLUTE, 0)]))


def roof():
    return (Piece(72).play('F G Am C', [(PIANO, broken)]).repeat()
            .play('F G Am C F G C C', [(PIANO, broken), (STRINGS, held)], DAWN, [(VIOLIN, 0)])
            .play('F G Am C F G C C', [(HARP, broken), (STRINGS, held), (BASS, slow_bass)], DAWN, [(FLUTE, 0), (MUSIC_BOX, 12)]))


def episode():
    return (Piece(76).play('F C G Am', [(GUITAR, broken)]).repeat()
            .play('F C G Am F C G C', [(GUITAR, broken), (BASS, slow_bass), (None, SOFT)],
                  'A4 1 C5 1 F5 2 | E5 3 D5 1 | D5 1 B4 1 G4 2 | C5 3 B4 1 | A4 1 C5 1 F5 2 | G5 2 E5 2 | D5 1 E5 1 D5 1 B4 1 | C5 4', [(MUSIC_BOX, 12)])
            .play('F C G Am F C G C', [(PIANO, broken), (WARM, held), (BASS, slow_bass)],
                  'F5 2 C5 2 | E5 2 G5 2 | D5 2 B4 2 | C5 2 E5 2 | F5 2 A5 2 | G5 2 E5 2 | D5 2 G5 2 | E5 4', [(FLUTE, 0)]))


def quest():
    bars = 'Am G F Em Am G F E '
    return (Piece(96).play('Am G F E', [(GUITAR, strummed), (None, MARCH)]).repeat()
            .play(bars, [(GUITAR, strummed), (BASS, slow_bass), (None, MARCH)], ROAD, [(OCARINA, 0)])
            .play(bars, [(GUITAR, strummed), (STRINGS, held), (BASS, quick_bass), (None, POP)], ROAD, [(VIOLIN, 0), (HORN, -12)])
            .play(bars, [(PLUCKED, broken), (STRINGS, held), (None, MARCH)]))


def armament():
    bars = 'Am C F G Am Em F G '
    return (Piece(92).play('Am C F G', [(MUTED, running)]).repeat()
            .play(bars, [(MUTED, running), (PICKED, slow_bass), (None, POP), (WARM, held)])
            .play(bars, [(ELECTRIC, off_beat), (PICKED, quick_bass), (None, POP), (WARM, held)],
                  'E5 1.5 D5 .5 C5 2 | G5 1.5 E5 .5 C5 2 | A5 1 G5 1 F5 2 | D5 3 - 1 | E5 1.5 D5 .5 C5 2 | B4 1 D5 1 G5 2 | F5 1 E5 1 C5 2 | D5 4', [(SAW, 0)]))


def hangar():
    bars = 'Am Em F C Am Em F G '
    return (Piece(100).play('Am Em F G', [(MARIMBA, broken)]).repeat()
            .play(bars, [(MARIMBA, broken), (PICKED, slow_bass), (None, POP)],
                  'A4 1 C5 1 E5 2 | B4 1 E5 1 G5 2 | A5 1.5 G5 .5 F5 2 | E5 3 - 1 | A4 1 C5 1 E5 2 | G5 1.5 E5 .5 B4 2 | C5 1 F5 1 A5 2 | G5 2 D5 2', [(VIBRAPHONE, 0)])
            .play(bars, [(MUTED, running), (STRINGS, held), (PICKED, quick_bass), (None, POP)]))


def gacha():
    bars = 'F G Em Am F G C C '
    return (Piece(126).play('F G', [(PLUCKED, running), (None, POP)], ends_with_fill=True).repeat()
            .play(bars, [(ELECTRIC, off_beat), (BASS, quick_bass), (None, POP)], BRIGHT, [(MUSIC_BOX, 0), (FLUTE, 0)])
            .play(bars, [(PLUCKED, running), (STRINGS, held), (BASS, quick_bass), (None, POP)], BRIGHT, [(TRUMPET, -12), (VIOLIN, 0)], True))


def battle():
    band = [(DRIVEN, driven), (PICKED, quick_bass)]
    return (Piece(160).play('Am F', [(STRINGS, running), (None, ROCK)], ends_with_fill=True).repeat()
            .play(FOUR * 2, [*band, (None, ROCK), (STRINGS, held)], THEME, [(VIOLIN, 0), (SAW, 0)])
            .play(FOUR * 2, [*band, (None, ROCK), (STRINGS, running)], CHASE, [(BRASS, 0), (SAW, -12)], True)
            .play(FOUR * 2, [(PICKED, quick_bass), (STRINGS, running), (None, FAST), (BRASS, stabs)])
            .play(FOUR * 2, [*band, (None, FAST), (CHOIR, held)], THEME, [(VIOLIN, 12), (HORN, 0)], True)
            .play(FOUR * 2, [(PIANO, running), (LOW, slow_bass), (None, MARCH), (STRINGS, held)], ANSWER, [(HORN, 0)], True))


def giant():
    low = [(LOW, quick_bass), (DRIVEN, driven)]
    return (Piece(160).play('Am E', [(CHOIR, held), (None, HEAVY)], ends_with_fill=True).repeat()
            .play(GIANT, [*low, (None, HEAVY), (CHOIR, held)], FOOTSTEPS, [(HORN, -12), (BRASS, -12)])
            .play(GIANT, [*low, (None, HEAVY), (STRINGS, running)], FOOTSTEPS, [(BRASS, 0), (HORN, -12)], True)
            .play(GIANT, [*low, (None, FAST), (CHOIR, held), (STRINGS, running)], TWILIGHT, [(VIOLIN, 12), (TRUMPET, 0)], True)
            .play(GIANT, [(LOW, slow_bass), (CHOIR, held), (BRASS, stabs), (None, HEAVY)])
            .play(GIANT, [*low, (None, FAST), (CHOIR, held)], TWILIGHT, [(VIOLIN, 12), (SAW, 0)], True))


def last_map():
    band = [(GUITAR, strummed), (PICKED, quick_bass), (None, ROCK)]
    return (Piece(132).play('Am E', band, ends_with_fill=True).repeat()
            .play(GIANT, [*band, (STRINGS, running)], CHASE[:CHASE.rindex('G5 .5 E5')] + 'F5 .5 D5 .5 F5 .5 A5 1.5 F5 1 | E5 2 G#5 1 B5 1', [(BRASS, 0), (SAW, 0)])
            .play(GIANT, [*band, (CHOIR, held)], TWILIGHT, [(VIOLIN, 12), (SAW, 0)], True))


def result():
    bars = 'F G Am C F G C C '
    return (Piece(104).play('F G', [(STRINGS, held), (None, MARCH)], 'F5 1 G5 1 A5 2 | B5 2 D6 2', [(TRUMPET, 0)], True).repeat()
            .play(bars, [(GUITAR, strummed), (STRINGS, held), (BASS, quick_bass), (None, POP)], HOMEWARD, [(TRUMPET, 0), (FLUTE, 0)])
            .play(bars, [(PIANO, broken), (BASS, slow_bass), (None, SOFT), (WARM, held)], HOMEWARD, [(VIBRAPHONE, 0)]))


MUSIC = {
    'packaged/Sound/title.acb/title': (title, -19), 'files/bgm_home.cpk/bgm_home': (home, -24),
    'files/bgm_roof.cpk/bgm_roof': (roof, -24), 'files/bgm_episode_page.cpk/bgm_episode_page': (episode, -24),
    'files/bgm_quest_page.cpk/bgm_quest_page': (quest, -22), 'files/bgm_armament_page.cpk/bgm_armament_page': (armament, -22),
    'files/bgm_hanger_page.cpk/bgm_hanger_page': (hangar, -22), 'files/bgm_gacha_page.cpk/bgm_gacha_page': (gacha, -21),
    'files/bgm_battle.cpk/bgm_battle': (battle, -20), 'files/bgm_giant.cpk/bgm_giant': (giant, -20),
    'files/bgm11.cpk/bgm11': (last_map, -21), 'files/bgm_result.cpk/bgm_result': (result, -20),
}

if __name__ == '__main__':
    for path, (make, loudness) in MUSIC.items():
        if not sys.argv[1:] or any(part in path for part in sys.argv[1:]):
            print(path)
            make().save(path, loudness)
