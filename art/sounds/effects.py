"""The sounds one hears in the game. Whatever has a pitch keeps to D major."""

import numpy as np
from synth import band, decay, mix, noise, notes, room, seconds, soft_clip, struck, sweep, swell, tone

D3, A3, D4, E4, FS4, G4, A4, B4, CS5, D5, E5, FS5, G5, A5, B5, D6, FS6, A6, D7 = (
    50,
    57,
    62,
    64,
    66,
    67,
    69,
    71,
    73,
    74,
    76,
    78,
    79,
    81,
    83,
    86,
    90,
    93,
    98,
)
CELESTA, MUSIC_BOX, VIBRAPHONE, PIZZICATO, HARP = 8, 10, 11, 45, 46
TIMPANI, STRINGS, TRUMPET, HORN, FLUTE = 47, 48, 56, 60, 73


def hertz(note):
    return 440 * 2 ** ((note - 69) / 12)


def pluck(note, length=0.25, time=0.22):
    """A wooden bar: its first overtone lies two octaves up."""
    f = hertz(note)
    return struck(length, [(f, 1, time), (4 * f, 0.22, time / 3), (9.2 * f, 0.05, time / 6)], note, 3000) * 0.8


def die(seed, pitch=1.0):
    """Two dice that touch."""
    chance = np.random.default_rng(seed)
    modes = [
        (f * pitch * chance.uniform(0.94, 1.06), a, d)
        for f, a, d in [(1450, 0.5, 0.035), (2350, 0.7, 0.028), (3600, 0.4, 0.02), (5400, 0.2, 0.014)]
    ]
    return struck(0.06, modes, seed, 7000)


def tray(seed, pitch=1.0):
    """The wooden tray that a die lands on."""
    chance = np.random.default_rng(seed)
    modes = [
        (f * pitch * chance.uniform(0.96, 1.04), a, d)
        for f, a, d in [(247, 0.4, 0.12), (494, 0.8, 0.1), (830, 0.8, 0.07), (1310, 0.5, 0.045), (2050, 0.25, 0.03)]
    ]
    return struck(0.2, modes, seed, 3500)


def roll_dice(seed):
    """Dice shaken while they hop, which then land in the rhythm of the three dice on the tray."""
    chance = np.random.default_rng(seed)
    pitch = [0.94, 1.0, 1.07][seed % 3]
    layers = []
    at = 0.0
    while at < 0.44:
        strength = 0.45 + 0.4 * at / 0.44
        layers.append((at, strength * chance.uniform(0.6, 1), die(seed * 100 + len(layers), pitch)))
        at += chance.uniform(0.028, 0.06)
    for landing, base in enumerate([0.5, 0.65, 0.8]):
        strength, bounce, gap = chance.uniform(0.85, 1), base, chance.uniform(0.055, 0.075)
        for hop in range(4):
            seeds = seed * 1000 + landing * 10 + hop
            layers.append((bounce, strength, tray(seeds, pitch)))
            layers.append((bounce, 0.7 * strength, die(seeds, pitch)))
            bounce += gap
            gap *= 0.6
            strength *= 0.38
    return room(mix(*layers), 0.12, 0.25)


def boom(length, top, bottom):
    """A push of air with overtones, so that small speakers carry it too."""
    push = tone(length, top, bottom, 0.05) * decay(length, 0.75 * length, 0.002)
    return mix((0, 0.6, soft_clip(push, 3)), (0, 0.5, band(soft_clip(push, 12), 250, 1400)))


def cannon_shot():
    blast = band(noise(0.9, 1), 180, 1500) * decay(0.9, 0.55, 0.003)
    crack = band(noise(0.2, 2), 1200, 4500) * decay(0.2, 0.1, 0.0015)
    rumble = band(noise(1.2, 3), 90, 500) * swell(1.2, 0.1, 1)
    shot = mix((0, 0.9, blast), (0, 0.45, crack), (0, 0.75, boom(0.8, 210, 55)), (0.03, 0.5, rumble))
    return room(soft_clip(shot, 1.4), 0.25, 0.8, 2200)


def cannon_hits():
    hull = struck(
        0.5,
        [(131, 0.7, 0.3), (233, 0.9, 0.26), (415, 1, 0.2), (698, 0.8, 0.14), (1130, 0.5, 0.09), (1790, 0.25, 0.06)],
        4,
        3500,
    )
    crunch = soft_clip(band(noise(0.35, 5), 400, 3200) * decay(0.35, 0.24, 0.002), 2)
    chance = np.random.default_rng(6)
    splinters = [
        (at, chance.uniform(0.15, 0.4) * (1 - at), struck(0.09, [(f, 1, 0.05), (2.7 * f, 0.5, 0.03)], i, 5000))
        for i, (at, f) in enumerate(zip(np.sort(chance.uniform(0.05, 0.6, 16)), chance.uniform(500, 1500, 16)))
    ]
    return room(mix((0, 0.7, hull), (0, 0.6, crunch), (0, 0.6, boom(0.5, 160, 62)), *splinters), 0.18, 0.6, 2500)


def drop(seed, low, high, length=0.05):
    """A bubble that closes: a short tone that slides upwards."""
    t = seconds(length)
    phase = 2 * np.pi * np.cumsum(low + (high - low) * (t / length) ** 2) / 44100
    return np.sin(phase) * decay(length, length * 1.2, 0.003)


def cannon_miss():
    plunge = tone(0.25, 520, 130, 0.04) * decay(0.25, 0.2, 0.002)
    bubble = drop(0, 240, 640, 0.2)
    spray = band(noise(0.9, 7), 900, 6500) * swell(0.9, 0.1, 1.2) ** 1.5
    wash = band(noise(1.0, 8), 250, 1400) * swell(1.0, 0.14, 1.2) ** 1.3
    chance = np.random.default_rng(9)
    drops = [
        (at, chance.uniform(0.05, 0.13), drop(i, f, f * 1.7, 0.035))
        for i, (at, f) in enumerate(zip(np.sort(chance.uniform(0.25, 0.85, 14)), chance.uniform(700, 1700, 14)))
    ]
    return room(mix((0, 0.8, plunge), (0.07, 0.5, bubble), (0.015, 0.22, spray), (0.01, 0.4, wash), *drops), 0.1, 0.4)


def firework_impact():
    burst = band(noise(0.6, 10), 300, 3500) * decay(0.6, 0.35, 0.002)
    bells = notes([(0, D6, 90, 0.8, MUSIC_BOX), (0, A5, 90, 0.8, MUSIC_BOX), (0.02, D5, 90, 0.8, VIBRAPHONE)], 1.0)
    return room(
        mix((0, 0.6, boom(0.6, 180, 73.4)), (0, 0.4, burst), (0, 3.5, bells), (0.05, 0.5, sparkle(11, 0.7, 16))),
        0.2,
        0.6,
    )


def sparkle(seed, length, count):
    """Glitter: high bars struck lightly, thinning out."""
    chance = np.random.default_rng(seed)
    scale = [hertz(n) for n in (A6, B5 + 12, D7, E5 + 24, FS5 + 24, A6 + 12)]
    layers = []
    for i in range(count):
        at = length * chance.uniform(0, 1) ** 1.4
        f = chance.choice(scale)
        layers.append(
            (at, 0.25 * (1 - 0.8 * at / length), struck(0.22, [(f, 0.5, 0.18), (2.76 * f, 0.1, 0.06)], i, 4000) * 0.5)
        )
    return mix(*layers)


def popup_open_whoosh():
    return mix((0, 1, sweep(0.5, 12, 260, 2300, 0.25, 0.6, 1)), (0, 0.35, sweep(0.5, 13, 900, 5200, 0.25, 0.9, 1)))


def popup_open():
    return room(mix((0, 0.7, pluck(A4)), (0.065, 1, pluck(D5)), (0, 0.12, sweep(0.2, 14, 600, 2400))), 0.1, 0.3)


def popup_close():
    return room(mix((0, 0.9, pluck(D5, 0.18, 0.14)), (0.06, 0.8, pluck(A4, 0.2, 0.17))), 0.08, 0.25)


def button_click():
    body = tone(0.12, 760, hertz(D5), 0.008) * decay(0.12, 0.09, 0.001)
    return mix((0, 1, body), (0, 0.5, struck(0.05, [(2400, 0.3, 0.018)], 15, 4500)))


def letter_appear():
    return room(mix((0, 0.5, tray(16, 1.3)), (0, 0.3, die(17)), (0.012, 0.8, pluck(A5, 0.3, 0.26))), 0.1, 0.3)


def shuffle():
    chance = np.random.default_rng(18)
    tiles = [
        (
            0.03 + i * 0.052 + chance.uniform(0, 0.012),
            0.35 + 0.08 * i,
            struck(0.08, [(520 * 1.06**i, 0.8, 0.06), (1240 * 1.06**i, 0.5, 0.04), (2600, 0.3, 0.02)], i, 4000),
        )
        for i in range(6)
    ]
    return room(mix((0, 0.5, sweep(0.45, 19, 350, 1900, 0.55)), *tiles), 0.1, 0.25)


def wheel_tick():
    return struck(0.09, [(880, 1, 0.05), (1760, 0.7, 0.035), (2900, 0.3, 0.02)], 20, 3000)


def award_popup():
    chime = notes(
        [
            (0, A5, 80, 0.9, MUSIC_BOX),
            (0, A4, 70, 0.9, VIBRAPHONE),
            (0.1, D6, 96, 1.0, MUSIC_BOX),
            (0.1, D5, 80, 1.0, VIBRAPHONE),
            (0.1, FS5, 70, 1.0, VIBRAPHONE),
        ],
        1.2,
    )
    return room(mix((0, 4, chime), (0.12, 0.35, sparkle(21, 0.6, 12))), 0.18, 0.7)


def cash_register():
    clunk = mix((0, 1, tray(22, 0.9)), (0, 0.4, struck(0.1, [(1800, 0.5, 0.05), (2900, 0.3, 0.04)], 23)))
    f = hertz(A6)
    bell = struck(0.9, [(f, 0.8, 0.8), (f * 1.004, 0.4, 0.8), (f * 2.41, 0.3, 0.4), (f * 0.5, 0.25, 0.5)], 24)
    chance = np.random.default_rng(25)
    coins = [
        (
            0.24 + 0.045 * i + chance.uniform(0, 0.02),
            0.24 * (1 - i / 12),
            struck(0.14, [(p, 0.7, 0.11), (p * 1.52, 0.5, 0.08), (p * 2.2, 0.3, 0.05)], i),
        )
        for i, p in enumerate(chance.choice([2637, 2960, 3520, 3951], 10))
    ]
    return room(mix((0, 0.35, clunk), (0.1, 0.3, bell), *coins), 0.12, 0.4)


def chest_appear():
    landing = mix((0, 1, tray(26, 0.62)), (0, 0.8, tone(0.25, 150, 73.4, 0.03) * decay(0.25, 0.2, 0.002)))
    harp = notes(
        [(0.04 + 0.045 * i, n, 70 + 5 * i, 0.7, HARP) for i, n in enumerate([D4, FS4, A4, B4, D5, FS5, A5])], 1.1
    )
    return room(mix((0, 0.55, landing), (0, 4, harp)), 0.15, 0.6)


def chest_open():
    latch = mix(
        (0, 0.7, struck(0.1, [(1250, 0.7, 0.05), (2100, 0.6, 0.04), (3300, 0.3, 0.03)], 27)), (0.05, 0.8, tray(28, 0.8))
    )
    creak = mix(
        *[
            (
                0.09 + 0.36 * (1 - (1 - i / 16) ** 1.3),
                0.07 + 0.006 * i,
                struck(0.05, [(430 + 16 * i, 1, 0.03), (1150 + 30 * i, 0.5, 0.02)], i, 2500),
            )
            for i in range(16)
        ]
    )
    chord = notes(
        [
            *[(0.58 + 0.04 * i, n, 92, 1.1, CELESTA) for i, n in enumerate([D5, FS5, A5, D6])],
            (0.74, FS6, 80, 1.0, MUSIC_BOX),
            (0.58, D4, 70, 1.1, HARP),
            (0.62, A4, 70, 1.1, HARP),
        ],
        1.9,
    )
    return room(mix((0, 0.5, latch), (0, 1, creak), (0, 4.5, chord), (0.72, 0.4, sparkle(29, 0.8, 18))), 0.18, 0.7)


def gift_open():
    tear = band(noise(0.22, 30), 1400, 6000) * swell(0.22, 0.7, 1.2)
    tear *= 0.6 + 0.4 * np.sign(np.sin(2 * np.pi * np.cumsum(np.linspace(60, 140, len(tear))) / 44100))
    pop = tone(0.09, 300, 760, 0.02) * decay(0.09, 0.08, 0.002)
    chime = notes([(0.26 + 0.06 * i, n, 88, 0.8, MUSIC_BOX) for i, n in enumerate([D5, FS5, A5, D6])], 1.3)
    return room(mix((0, 0.22, tear), (0.2, 0.8, pop), (0, 4, chime), (0.42, 0.3, sparkle(31, 0.5, 10))), 0.15, 0.6)


def charming_achievement():
    tune = [(0, D5), (0.11, FS5), (0.22, A5), (0.36, G5), (0.47, A5), (0.62, D6)]
    return room(
        4
        * notes(
            [
                *[(at, n, 92, 0.7, CELESTA) for at, n in tune],
                *[(at, n, 60, 0.5, MUSIC_BOX) for at, n in tune[3:]],
                (0, D4, 70, 0.5, PIZZICATO),
                (0.36, A3, 70, 0.3, PIZZICATO),
                (0.62, D4, 80, 0.5, PIZZICATO),
                (0.62, FS4, 80, 0.5, PIZZICATO),
            ],
            1.6,
        ),
        0.18,
        0.7,
    )


def elevating_level_up_bells():
    climb = [D5, E5, FS5, A5, B5, D6, FS6]
    return room(
        mix(
            (
                0,
                4,
                notes(
                    [
                        *[(0.085 * i, n, 74 + 5 * i, 0.9, MUSIC_BOX) for i, n in enumerate(climb)],
                        *[(0.085 * i, n - 12, 80, 0.8, HARP) for i, n in enumerate(climb)],
                        *[(0.68, n, 84, 0.9, VIBRAPHONE) for n in (D5, FS5, A5)],
                        (0.68, D6, 100, 1, MUSIC_BOX),
                        (0.68, D3, 90, 0.8, HARP),
                    ],
                    1.9,
                ),
            ),
            (0.7, 0.45, sparkle(32, 0.9, 20)),
        ),
        0.2,
        0.8,
    )


def win():
    rhythm = [(0, 0.11), (0.14, 0.11), (0.28, 0.11)]
    brass = [(at, n, 112, d, TRUMPET) for at, d in rhythm for n in (A4, D5)]
    brass += [(0.42, n, 112, 0.3, TRUMPET) for n in (B4, D5, G5)] + [(0.42, G4, 90, 0.3, HORN)]
    brass += [(0.78, n, 112, 1.0, TRUMPET) for n in (D5, FS5, A5)] + [(0.78, n, 100, 1.0, HORN) for n in (D4, A4)]
    drums = [(0, D3, 80, 0.3, TIMPANI), (0.42, 43, 96, 0.3, TIMPANI), (0.78, D3 - 12, 112, 1.0, TIMPANI)]
    bells = [(0.78 + 0.05 * i, n, 92, 1.0, MUSIC_BOX) for i, n in enumerate([D6, FS6, A6])]
    return room(mix((0, 4, notes(brass + drums + bells, 2.2)), (0.85, 0.3, sparkle(33, 1.0, 22))), 0.22, 0.9, 4000)


def lose():
    fall = [(0, FS5, 0.24), (0.24, E5, 0.24), (0.48, D5, 0.3), (0.8, B4, 0.75)]
    return room(
        4
        * notes(
            [
                *[(at, n, 92, d, FLUTE) for at, n, d in fall],
                *[(at, n, 62, d, PIZZICATO) for at, n, d in fall],
                (0.8, D4, 66, 0.9, VIBRAPHONE),
                (0.8, FS4, 66, 0.9, VIBRAPHONE),
                (0.8, B4 - 12, 60, 0.9, HARP),
            ],
            1.9,
        ),
        0.2,
        0.8,
        3000,
    )


def level_completed_sequence_begin():
    drum_roll = [(0.045 * i, D3 - 12, 40 + 5 * i, 0.2, TIMPANI) for i in range(12)]
    call = [(0.56, n, 92, 0.2, HORN) for n in (D4, A4)] + [(0.8, n, 104, 0.9, HORN) for n in (A4, D5, FS5)]
    strings = [(0.56, n, 84, 1.1, STRINGS) for n in (D4, FS4, A4)]
    bells = [(0.8, D6, 84, 0.9, MUSIC_BOX)]
    return room(
        4 * notes(drum_roll + [(0.8, D3 - 12, 110, 0.9, TIMPANI)] + call + strings + bells, 1.9), 0.2, 0.9, 4000
    )


# name of the file: (recipe, loudness against the others in dB): what one hears often is softer
HEARD = {
    "ButtonClick": (button_click, -7),
    "PopupOpen": (popup_open, -4),
    "PopupClose": (popup_close, -5),
    "PopupOpenWhoosh": (popup_open_whoosh, -5),
    "Roll Dice 1": (lambda: roll_dice(1), -2),
    "Roll Dice 2": (lambda: roll_dice(2), -2),
    "Roll Dice 3": (lambda: roll_dice(3), -2),
    "Shuffle": (shuffle, -4),
    "CannonShot": (cannon_shot, 0),
    "CannonHits": (cannon_hits, 0),
    "CannonMiss": (cannon_miss, -1),
    "FireworkImpact": (firework_impact, 0),
    "LetterAppear": (letter_appear, -4),
    "Win": (win, 0),
    "Lose": (lose, -1),
    "AwardPopup": (award_popup, -1),
    "Charming Achievement": (charming_achievement, -3),
    "Elevating Level-Up Bells": (elevating_level_up_bells, 0),
    "CashRegister2": (cash_register, -1),
    "ChestAppear": (chest_appear, -1),
    "ChestOpen": (chest_open, 0),
    "GiftOpen": (gift_open, -1),
    "WheelTick": (wheel_tick, -9),
    "LevelCompletedSequenceBegin": (level_completed_sequence_begin, 0),
}
