#!/bin/bash
# Renders pictures again: art/render.sh FILE.py [PART_OF_A_PATH ...]
# FILE.py is a recipe on art/kit.py, by path or by its name in art/things.
set -eo pipefail
art=$(dirname "$(readlink -f "$0")")
recipe=$1
shift
[ -f "$recipe" ] || recipe=$art/things/${recipe%.py}.py
PYTHONPATH=$art PYTHONDONTWRITEBYTECODE=1 \
  blender -b -noaudio --python-use-system-env --python-exit-code 1 -P "$recipe" -- "$@" |
  grep -v -E '^(Fra:|Saved:|Blender|Read prefs| Time:|$)'
