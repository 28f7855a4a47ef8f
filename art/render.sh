#!/bin/bash
# Makes pictures, models and sounds again: art/render.sh [RECIPE [PART_OF_A_PATH ...]]
# RECIPE is a file of art/things or art/emblems or its name ("ships"), or "symbols", "characters" or "sounds";
# without one, everything is made.
# Needs the Debian packages blender, python3-numpy, imagemagick, pngquant, librsvg2-bin, webp and gifsicle, and for
# sounds python3-scipy, ffmpeg, fluidsynth and fluid-soundfont-gm.
set -eo pipefail
art=$(dirname "$(readlink -f "$0")")

render() {
  local recipe=$1
  shift
  case $recipe in
    symbols) python3 "$art/symbols/symbols.py" ;;
    characters) "$art/../node_modules/.bin/tsx" "$art/characters/render.ts" "$@" ;;
    sounds) python3 "$art/sounds/render.py" "$@" ;;
    *)
      [ -f "$recipe" ] || recipe=$(ls "$art"/{things,emblems}/"${recipe%.py}.py" 2>/dev/null || true)
      [ -f "$recipe" ] || { echo "There is no such recipe." >&2 && exit 1; }
      PYTHONPATH=$art PYTHONDONTWRITEBYTECODE=1 \
        blender -b -noaudio --python-use-system-env --python-exit-code 1 -P "$recipe" -- "$@" |
        sed -u -E '/^(Fra:|Saved:|Blender|Read prefs| Time:|$)/d'
      ;;
  esac
}

if [ $# = 0 ]; then
  for recipe in "$art"/things/*.py $(grep -l '^render_pictures()' "$art"/emblems/*.py) symbols characters sounds; do
    render "$recipe"
  done
else
  render "$@"
fi
