"""Building blocks of the sounds: noise, struck bodies, air, water, a small room, and played notes."""

import subprocess
import tempfile
import wave
from pathlib import Path

import numpy as np
from scipy.signal import bilinear, butter, fftconvolve, lfilter, sosfilt

RATE = 44100
SOUND_FONT = "/usr/share/sounds/sf2/FluidR3_GM.sf2"  # MIT licence, Debian package fluid-soundfont-gm


def seconds(length):
    return np.arange(int(length * RATE)) / RATE


def noise(length, seed):
    return np.random.default_rng(seed).standard_normal(int(length * RATE))


def band(signal, low=None, high=None, order=2):
    """Keeps what lies between two frequencies; either may be left open."""
    if low and high:
        sos = butter(order, [low, high], "bandpass", fs=RATE, output="sos")
    else:
        sos = butter(order, low or high, "highpass" if low else "lowpass", fs=RATE, output="sos")
    return sosfilt(sos, signal)


def decay(length, time, attack=0.001):
    """An envelope that rises in `attack` and falls to a thousandth in `time`."""
    t = seconds(length)
    return np.minimum(t / attack, 1) * 10 ** (-3 * np.maximum(t - attack, 0) / time)


def swell(length, peak, sharpness=2.0):
    """An envelope that grows towards `peak` (0 to 1 of the length) and dies away after it."""
    x = np.linspace(0, 1, int(length * RATE))
    rise, fall = np.clip(x / peak, 0, 1), np.clip((1 - x) / (1 - peak), 0, 1)
    return (np.minimum(rise, 1) ** sharpness) * (fall**1.6)


def tone(length, start, end=None, glide=0.05):
    """A sine that slides from one pitch to another."""
    t = seconds(length)
    end = end or start
    pitch = end + (start - end) * np.exp(-t / glide)
    return np.sin(2 * np.pi * np.cumsum(pitch) / RATE)


def struck(length, modes, seed=0, hardness=6000):
    """A body that rings in its modes (frequency, loudness, time to fall silent) after a short knock."""
    t = seconds(length)
    knock = band(noise(length, seed), high=hardness) * decay(length, 0.006, 0.0004)
    ring = sum(a * np.sin(2 * np.pi * f * t) * decay(length, d, 0.0006) for f, a, d in modes)
    return 0.25 * knock + ring


def sweep(length, seed, low, high, peak=0.6, width=0.6, sharpness=2.0):
    """Air that rushes past: noise in a band that travels from `low` to `high` and half the way back."""
    t = np.linspace(0, 1, int(length * RATE))
    way = np.where(t < peak, t / peak, 1 - 0.5 * (t - peak) / (1 - peak))
    centre = low * (high / low) ** way
    source, out = noise(length, seed), np.zeros(len(t))
    low_state = band_state = 0.0
    damping = width
    step = 2 * np.sin(np.pi * np.minimum(centre, RATE / 7) / RATE)
    for i, (x, f) in enumerate(zip(source, step)):
        low_state += f * band_state
        band_state += f * (x - low_state - damping * band_state)
        out[i] = band_state
    return out * swell(length, peak, sharpness)


def soft_clip(signal, drive):
    return np.tanh(signal * drive) / np.tanh(drive)


def mix(*layers):
    """Lays signals over each other, each given as (start in seconds, loudness, signal)."""
    out = np.zeros(max(int(at * RATE) + len(s) for at, _, s in layers))
    for at, gain, signal in layers:
        begin = int(at * RATE)
        out[begin : begin + len(signal)] += gain * signal
    return out


def room(signal, wet=0.15, time=0.6, bright=5000, seed=99):
    """Sets a sound into a small warm room."""
    tail = band(noise(time, seed), 250, bright) * decay(time, time, 0.004)
    tail /= np.sqrt(np.sum(tail**2))
    echo = fftconvolve(signal, tail)
    return mix((0, 1, signal), (0.008, wet, echo))


def notes(score, length):
    """Plays (start, MIDI note, velocity, duration, General MIDI programme) and gives the samples."""
    ticks = 960  # a second: a quarter note of half a second has 480
    channels = {p: c for c, p in enumerate(dict.fromkeys(n[4] for n in score))}
    events = [(0, bytes([0xC0 | c, p])) for p, c in channels.items()]
    for at, pitch, velocity, duration, programme in score:
        channel = channels[programme]
        events.append((int(at * ticks), bytes([0x90 | channel, pitch, velocity])))
        events.append((int((at + duration) * ticks), bytes([0x80 | channel, pitch, 0])))
    events.sort(key=lambda e: e[0])
    track, now = b"", 0
    for at, message in events + [(int(length * ticks), b"\xff\x2f\x00")]:
        track += _delta(max(at - now, 0)) + message
        now = max(at, now)
    header = b"MThd" + (6).to_bytes(4, "big") + bytes([0, 0, 0, 1]) + (480).to_bytes(2, "big")
    with tempfile.TemporaryDirectory() as folder:
        song, sound = Path(folder, "song.mid"), Path(folder, "song.wav")
        song.write_bytes(header + b"MTrk" + len(track).to_bytes(4, "big") + track)
        subprocess.run(
            ["fluidsynth", "-niq", "-g", "0.6", "-R", "0", "-C", "0", "-r", str(RATE), "-F", sound, SOUND_FONT, song],
            check=True,
            capture_output=True,
        )
        with wave.open(str(sound)) as file:
            samples = np.frombuffer(file.readframes(file.getnframes()), "<i2")
    mono = samples.reshape(-1, 2).mean(axis=1) / 32768
    return mono[: int(length * RATE)]


def _delta(value):
    out = [value & 0x7F]
    while value := value >> 7:
        out.insert(0, 0x80 | value & 0x7F)
    return bytes(out)


def loudness(signal, window=0.2):
    """The loudest moment as the ear weighs it, in LUFS (weighting of ITU-R BS.1770)."""
    shelf = _shelf(1681.97, 3.99984, 0.70718)
    rumble = bilinear([1, 0, 0], [1, 2 * np.pi * 38.1355 / 0.50033, (2 * np.pi * 38.1355) ** 2], RATE)
    weighted = lfilter(*rumble, lfilter(*shelf, signal))
    size = int(window * RATE)
    energy = np.convolve(np.pad(weighted**2, size), np.ones(size) / size, "valid")
    return -0.691 + 10 * np.log10(energy.max() + 1e-12)


def _shelf(frequency, gain, q):
    k = np.tan(np.pi * frequency / RATE)
    high = 10 ** (gain / 20)
    middle = high**0.499667
    a0 = 1 + k / q + k * k
    b = np.array([high + middle * k / q + k * k, 2 * (k * k - high), high - middle * k / q + k * k]) / a0
    return b, np.array([1, 2 * (k * k - 1) / a0, (1 - k / q + k * k) / a0])
