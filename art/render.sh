#!/bin/bash
# Renders pictures again: art/render.sh [RECIPE [PART_OF_A_PATH ...]]
# RECIPE is a recipe's file or its name ("ships"); without one, all of art/things and art/emblems are rendered.
# Needs the Debian packages blender, python3-numpy, imagemagick, pngquant and librsvg2-bin.
set -eo pipefail
art=$(dirname "$(readlink -f "$0")")

render() {
  PYTHONPATH=$art PYTHONDONTWRITEBYTECODE=1 \
    blender -b -noaudio --python-use-system-env --python-exit-code 1 -P "$1" -- "${@:2}" |
    sed -u -E '/^(Fra:|Saved:|Blender|Read prefs| Time:|$)/d'
}

if [ $# = 0 ]; then
  for recipe in "$art"/things/*.py $(grep -l '^render_pictures()' "$art"/emblems/*.py); do render "$recipe"; done
else
  recipe=$1
  [ -f "$recipe" ] || recipe=$(ls "$art"/{things,emblems}/"${recipe%.py}.py" 2>/dev/null || true)
  render "$recipe" "${@:2}"
fi
