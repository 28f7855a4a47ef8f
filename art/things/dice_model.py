"""Writes the die as a glTF file: `art/render.sh dice_model`."""

import os

import bpy
from dice import die
from kit import ASSETS, DEEP, SAIL, material

bpy.ops.wm.read_factory_settings(use_empty=True)
named = {"Cube": material(SAIL, Roughness=0.7), "Dots": material(DEEP, Roughness=0.7)}
for name, made in named.items():
    made.name = name
die(named["Cube"], named["Dots"])
for path in ("dice-skins/dice.glb", "game/dice.glb"):
    target = os.path.join(ASSETS, path)
    os.makedirs(os.path.dirname(target), exist_ok=True)
    bpy.ops.export_scene.gltf(filepath=target, export_format="GLB")
    print("wrote", path)
