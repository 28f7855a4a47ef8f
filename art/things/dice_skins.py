"""Every dice skin: its body texture in the die model's layout, and its thumbnail."""

import json

from dice import die
from kit import *
from skins import SKINS

with open(os.path.join(os.path.dirname(ASSETS), "..", "content", "diceColors.json")) as file:
    COLOURS = json.load(file)


def dressed(folder):
    """Writes the skin's texture, if it has one, and shows the die in it."""
    colours = COLOURS[folder]
    if "body" in colours:
        body = gloss(colours["body"])
    else:
        body = pictured(draw(SKINS[folder].svg(), f"dice-skins/{folder}/DiceUV.png", 48))
    return group(die(body, gloss(colours["pips"])))


for name in COLOURS:
    picture(f"dice-skins/{name}/thumb.png", 256, view=(26, 32), shadow=0.45, samples=96, colours=112)(
        lambda folder=name: dressed(folder)
    )

render_pictures()
