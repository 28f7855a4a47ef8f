"""The drawn dice skins, by their folder under /assets/dice-skins."""

from skins.animals import ANIMALS
from skins.fruits import FRUITS
from skins.materials import MATERIALS
from skins.premium import PREMIUM, RAINBOWS
from skins.sports import SPORTS
from skins.sweets import SWEETS

_sets = {
    "Rainbow": RAINBOWS,
    "Fruit": FRUITS,
    "Animal": ANIMALS,
    "Sweets": SWEETS,
    "Materials": MATERIALS,
    "Sports": SPORTS,
    "Premium": PREMIUM,
}
SKINS = {f"{folder}/{name}": skin for folder, skins in _sets.items() for name, skin in skins.items()}
