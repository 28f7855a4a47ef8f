"""The badges of a winning streak: a ring of flames that gets richer, with room for a number in its middle."""

from emblems.ornaments import *

# finish and colour of the ring, colour of the face, colours of the flames (outer, inner)
BADGES = [
    (gloss, "#9fb3c6", "#7f95ab", None),
    (gloss, "#c98a4f", "#8a5429", ("#e8a13c", "#ffd76a")),
    (metal, "#d2703a", "#a34a1f", ("#f0782b", "#ffb545")),
    (metal, "#c3d3e4", "#5f86b3", ("#5aa9f0", "#bfe6ff")),
    (metal, "#ffc21a", "#e0641b", ("#f04a2b", "#ffc63a")),
    (metal, "#dff4ff", "#7a45e0", ("#b04cf5", "#ffa6f2")),
]


def flame(height, width, at, lean, material):
    half = width / 2
    outline = [
        *bezier((0, 0), (half * 1.5, 0.02), (half * 1.2, height * 0.45), (half * 0.35, height * 0.62)),
        *bezier((half * 0.35, height * 0.62), (half * 0.1, height * 0.75), (half * 0.2, height * 0.9), (0, height)),
        *bezier((0, height), (-half * 0.3, height * 0.7), (-half * 1.1, height * 0.6), (-half * 1.1, height * 0.3)),
        *bezier((-half * 1.1, height * 0.3), (-half * 1.1, height * 0.1), (-half * 0.6, 0), (0, 0)),
    ]
    plate(outline, 0.14, at, (90, lean, 0), material, bevel=0.04)


def badge(number):
    finish, rim, face, fire = BADGES[number]
    disc_outline = arc(0.82, 0, 360, 96)[:-1]
    if fire:
        outer, inner = gloss(fire[0]), gloss(fire[1])
        count = 5 + 2 * (number // 2)  # always odd: one flame stands at the top
        for i in range(count):
            lean = -74 + 148 * i / (count - 1)
            tall = (0.54 + 0.05 * number) * (1 - 0.4 * abs(lean) / 90) * (0.78 if (i - count // 2) % 2 else 1)
            x, z = 0.8 * math.sin(math.radians(lean)), 0.8 * math.cos(math.radians(lean))
            for size, colour, front in ((1, outer, 0.2), (0.66, inner, 0.05)):
                flame(tall * size, 0.62 * size, (x, front + 0.01 * (i % 2) + 0.002 * i, z), lean * 0.75, colour)
    ring(0.88, 0.16, (0, 0, 0), (90, 0, 0), finish(rim))
    dome(disc_outline, 0.12, (0, -0.02, 0), gloss(face))
    if number >= 4:
        for i in range(8):
            angle = math.radians(22.5 + 45 * i)
            ball(0.06, (0.86 * math.cos(angle), -0.14, 0.86 * math.sin(angle)), material=gloss(fire[1], 0.12))


for number in range(len(BADGES)):
    picture(
        f"win-streak/Streak_{number}.png", 240, view="front", span=2.72, centre=(0, 0, 0.2), shadow=0.45, samples=96
    )(lambda number=number: badge(number))

render_pictures()
