"""Writes the flat symbols as SVG: `art/render.sh symbols`.

All are drawn on a 24 by 24 grid from lines and areas, with one dark outline around the whole symbol, so that they
read on light and on dark ground.
"""

import subprocess
from math import cos, pi, sin
from pathlib import Path

ASSETS = Path(__file__).parents[2] / "public/assets"
INK, FOAM, WHITE, BRASS, CORAL, KELP, DUSK = "#21425c", "#cfe6f5", "#ffffff", "#f8be00", "#ef4444", "#22c55e", "#8b5cf6"
OUTLINE = 1.4


def line(path, width=3.2, colour=WHITE):
    return {"d": path, "width": width, "colour": colour, "fill": False}


def area(path, colour=WHITE, soft=0.8):
    """`soft` rounds the corners."""
    return {"d": path, "width": soft, "colour": colour, "fill": True}


def symbol(*parts):
    def draw(part, colour, extra):
        fill = colour if part["fill"] else "none"
        return (
            f'<path d="{part["d"]}" fill="{fill}" stroke="{colour}" stroke-width="{round(part["width"] + extra, 2)}"/>'
        )

    outline = "".join(draw(p, INK, 2 * OUTLINE) for p in parts)
    body = "".join(draw(p, p["colour"], 0) for p in parts)
    return (
        '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 24 24" stroke-linecap="round" stroke-linejoin="round">'
        f"{outline}{body}</svg>\n"
    )


def circle(x, y, r):
    return f"M{x - r} {y}a{r} {r} 0 1 0 {2 * r} 0a{r} {r} 0 1 0 {-2 * r} 0z"


def box(x, y, width, height, r):
    return (
        f"M{x + r} {y}h{width - 2 * r}a{r} {r} 0 0 1 {r} {r}v{height - 2 * r}a{r} {r} 0 0 1 {-r} {r}"
        f"h{2 * r - width}a{r} {r} 0 0 1 {-r} {-r}v{2 * r - height}a{r} {r} 0 0 1 {r} {-r}z"
    )


def cog(teeth=8, outer=9.4, inner=6.9, hole=2.9):
    points = []
    for i in range(teeth):
        for offset, radius in ((-0.31, inner), (-0.19, outer), (0.19, outer), (0.31, inner)):
            angle = 2 * pi * (i + offset) / teeth
            points.append(f"{12 + radius * sin(angle):.2f} {12 - radius * cos(angle):.2f}")
    return "M" + "L".join(points) + "z"


LOCK_BODY = box(4.2, 10.4, 15.6, 11, 2.6)
KEYHOLE = [area(circle(12, 14.9, 1.1), INK, 0.6), line("M12 15.4v2.3", 1.5, INK)]
HEART = "M12 20.6C7 17 2.9 13.6 2.9 9a4.8 4.8 0 0 1 9.1-2.2A4.8 4.8 0 0 1 21.1 9c0 4.6-4.1 8-9.1 11.6z"

SYMBOLS = {
    "common/BackIcon": symbol(line("M14.8 4.8L7.6 12l7.2 7.2", 4)),
    "common/HelpIcon": symbol(
        line("M7.8 8.2a4.3 4.3 0 1 1 6.3 3.8c-1.5.8-2.1 1.5-2.1 3", 3.6), line("M12 20v.01", 4.2)
    ),
    "common/SettingsIcon": symbol(area(cog(), soft=1.2), area(circle(12, 12, 2.7), INK, 0.4)),
    "common/EditIcon": symbol(
        area("M3.4 20.6l1.3-5.2L15 5.1l3.9 3.9L8.6 19.3z"),
        area("M16.6 3.5l1.2-.8a1.4 1.4 0 0 1 1.7.2l1.6 1.6a1.4 1.4 0 0 1 .2 1.7l-.8 1.2z", BRASS),
    ),
    "common/StatsIcon": symbol(line("M5 19v-4.5", 4), line("M12 19V9.8", 4), line("M19 19V5", 4)),
    "common/lock": symbol(line("M7.7 10V7.4a4.3 4.3 0 0 1 8.6 0V10", 2.6), area(LOCK_BODY, BRASS, 0.4), *KEYHOLE),
    "common/unlock": symbol(line("M7.7 10V7.1a4.3 4.3 0 0 1 8.3-1.5", 2.6), area(LOCK_BODY, KELP, 0.4), *KEYHOLE),
    "common/check": symbol(area(circle(12, 12, 9.6), KELP, 0.4), line("M7.2 12.5l3.3 3.3 6.4-6.9", 3)),
    "common/heart": symbol(area(HEART, CORAL), line("M6.3 9.1a1.9 1.9 0 0 1 1.5-1.8", 1.6)),
    "currency/RVIcon": symbol(
        area(box(2.6, 8.2, 18.8, 12.6, 2.2)),
        area("M3 7.6l.5-4h17l.5 4z", BRASS),
        line("M8.6 3.9l-1.5 3.2M13.6 3.9l-1.5 3.2M18.6 3.9l-1.5 3.2", 1.7, INK),
        area("M10 11.9v5.2l4.5-2.6z", "#4d8fc4", 1.4),
    ),
}


def gradient(name, *colours):
    """Colours from the top to the bottom."""
    stops = "".join(f'<stop offset="{i / (len(colours) - 1):g}" stop-color="{c}"/>' for i, c in enumerate(colours))
    return f'<linearGradient id="{name}" x2="0" y2="1">{stops}</linearGradient>'


def level_badge():
    """An empty badge for a white number."""

    def hexagon(radius):
        return (
            "M"
            + "L".join(f"{48 + radius * sin(i * pi / 3):.1f} {48 - radius * cos(i * pi / 3):.1f}" for i in range(6))
            + "z"
        )

    return f"""<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 96 96" stroke-linejoin="round">
<defs>
{gradient("rim", "#ffe680", BRASS, "#c98a00")}
{gradient("face", "#a98bff", "#5b2fc4")}
</defs>
<path d="{hexagon(36)}" fill="{INK}" stroke="{INK}" stroke-width="22"/>
<path d="{hexagon(36)}" fill="url(#rim)" stroke="url(#rim)" stroke-width="16"/>
<path d="{hexagon(31)}" fill="#3b1c8c" stroke="#3b1c8c" stroke-width="10"/>
<path d="{hexagon(30)}" fill="url(#face)" stroke="url(#face)" stroke-width="8" transform="translate(0 1)"/>
<path d="M23 36L48 21.5L73 36" fill="none" stroke="#fff" stroke-opacity=".45" stroke-width="4.5" stroke-linecap="round"/>
</svg>
"""


def tutorial_arrow():
    """Points right, 120 by 80."""
    shape = "M12 29h48V12l46 28-46 28V51H12z"
    return f"""<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 120 80" stroke-linejoin="round" stroke-linecap="round">
<defs>{gradient("gold", "#ffe680", BRASS, "#e89b00")}</defs>
<path d="{shape}" fill="{INK}" stroke="{INK}" stroke-width="20"/>
<path d="{shape}" fill="{WHITE}" stroke="{WHITE}" stroke-width="13"/>
<path d="{shape}" fill="url(#gold)" stroke="url(#gold)" stroke-width="5"/>
<path d="M15 33H64V19.5L88 34" fill="none" stroke="#fff" stroke-opacity=".6" stroke-width="4"/>
</svg>
"""


HULL = "M4 30c8 5 18 6 28 6s20-1 28-6c-1 13-6 20-13 24H17C10 50 5 43 4 30z"


def favicon():
    """The die that sails, simple enough for 16 pixels."""
    pips = "".join(
        f'<circle cx="{x}" cy="{y}" r="2.8"/>' for x, y in ((24, 13), (40, 13), (32, 21), (24, 29), (40, 29))
    )
    return f"""<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 64 64">
<rect width="64" height="64" rx="14" fill="#7cc8f5"/>
<rect x="16" y="5" width="32" height="36" rx="7" fill="{WHITE}"/>
<g fill="{INK}">{pips}</g>
<path d="{HULL}" fill="{CORAL}"/>
<path d="M0 50c5-5 11-5 16 0 5-5 11-5 16 0 5-5 11-5 16 0 5-5 11-5 16 0a14 14 0 0 1-14 14H14A14 14 0 0 1 0 50z" fill="#2b6ca8"/>
</svg>
"""


def notification_icon():
    """The same as Android's status bar wants it: a white shape, which the phone colours."""
    die = "M23 1h18a7 7 0 0 1 7 7v23.6c-5 .9-10.6 1.4-16 1.4s-11-.5-16-1.4V8a7 7 0 0 1 7-7z"
    pips = "".join(circle(x, y, 3.2) for x, y in ((24, 9), (40, 9), (32, 17), (24, 25), (40, 25)))
    return f"""<vector xmlns:android="http://schemas.android.com/apk/res/android"
  android:width="24dp" android:height="24dp" android:viewportWidth="64" android:viewportHeight="64">
  <group android:translateY="4.5">
    <path android:fillColor="{WHITE}" android:fillType="evenOdd" android:pathData="{die}{pips}"/>
    <path android:fillColor="{WHITE}" android:pathData="{HULL}"/>
  </group>
</vector>
"""


DRAWINGS = {"currency/Level": level_badge(), "common/ftue_arrow": tutorial_arrow()}

for name, picture in {**SYMBOLS, **DRAWINGS}.items():
    file = ASSETS / f"{name}.svg"
    file.parent.mkdir(parents=True, exist_ok=True)
    file.write_text(picture)

# As pixels: browsers make a whole page of a drawing, in the middle of the game's start.
subprocess.run(["rsvg-convert", "-o", ASSETS / "../favicon.png"], input=favicon().encode(), check=True)
(ASSETS / "../../phone/pictures/notification.xml").write_text(notification_icon())
