"""Closed chests of five ranks."""

from kit import *
from treasure import CHESTS, chest

for name in CHESTS:
    picture(f"chests/chest_{name}.png", 480, margin=0.02, shadow=0.45)(lambda rank=name: chest(rank))

render_pictures()
