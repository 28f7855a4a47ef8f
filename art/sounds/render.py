"""Writes the sounds of the game: `art/render.sh sounds [NAME ...]`."""

import subprocess
import sys
from pathlib import Path

import numpy as np
from effects import HEARD
from synth import RATE, band, decay, loudness, tone

FOLDER = Path(__file__).parents[2] / "public/game/audio/sfx"
LOUDNESS = -19  # LUFS of the loudest fifth of a second
PEAK = 0.8

# Phones load these too, but nothing in the game plays them.
SPARE = """
AdminAction, BonusWord, BonusWordFound, BuyPopButton, CandyRocketReaveal, Charming Achievement 3, Coin Scale Up 1,
Coin Scale Up 2, Coin Scale Up 3, Coin Scale Up 4, Coin Scale Up 5, Coin Scale Up 6, CoinsPopButton, ConnectPop,
FireworkLaunch, InvalidWord, LTODialogPrompt, NewWord, NoMovesOrTimeAlert, Page Turn 1, Page Turn 2, Page Turn 3,
Page Turn 4, Page Turn 5, PopupCloseButton, PopupOpenButton, Rain, RegionComplete, RegionStart, RepeatWord, ScoreLoop,
SmartScoreComplete, StageUnlocked, StarAppear, WinStarPop
"""


def finish(signal, level):
    """Brings a sound to its loudness, rounds off peaks, trims silence and fades the end."""
    heard = (loudness(signal) + loudness(band(signal, 400))) / 2  # in headphones and from a phone
    signal = signal * 10 ** ((LOUDNESS + level - heard) / 20)
    over = np.abs(signal) > PEAK / 2
    signal[over] = np.sign(signal[over]) * PEAK * (0.5 + 0.5 * np.tanh(2 * np.abs(signal[over]) / PEAK - 1))
    audible = np.flatnonzero(np.abs(signal) > 0.0015)
    signal = signal[: audible[-1] + 1]
    fade = min(len(signal) // 4, int(0.08 * RATE))
    signal[-fade:] *= np.linspace(1, 0, fade) ** 2
    return signal


def write(name, signal):
    FOLDER.mkdir(parents=True, exist_ok=True)
    subprocess.run(
        ["ffmpeg", "-v", "error", "-y", "-f", "f32le", "-ar", str(RATE), "-ac", "1", "-i", "-", "-map_metadata", "-1"]
        + ["-id3v2_version", "0", "-codec:a", "libmp3lame", "-b:a", "64k", FOLDER / f"{name}.mp3"],
        input=signal.astype("<f4").tobytes(),
        check=True,
    )


def main(wanted):
    for name, (recipe, level) in HEARD.items():
        if not wanted or name in wanted:
            sound = finish(recipe(), level)
            write(name, sound)
            print(f"{name:30} {len(sound) / RATE:5.2f} s  {loudness(sound):6.1f} LUFS  peak {np.abs(sound).max():.2f}")
    if not wanted:
        hush = 0.01 * tone(0.06, 587.33) * decay(0.06, 0.05)
        for name in SPARE.replace("\n", " ").split(", "):
            write(name.strip(), hush)


main(sys.argv[1:])
