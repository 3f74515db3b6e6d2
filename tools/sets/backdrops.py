"""Paints backdrops from a line each: what is behind, what is underfoot, and the scenery between, from left to right."""
import dataclasses
import functools
import pathlib
import random
import tempfile

import emoji
import packs
from reading import Named
from remembering import remembers
from sets.drawing import BRASS, DARK, LEAF, STEEL, STONE, SVG, WOOD, box, edged, line, oval, path, shade
from sets.grammar import MARGIN, word
from sets.objects import OBJECTS

WIDTH, HEIGHT, GROUND = 1800, 768, 520
HORIZON = 1 - GROUND / HEIGHT  # where the floor ends, from below
# A part of it, behind a close-up, and on that a board, on which things lie and can be read.
NEAR = 900, 590
BLURRED = ('<filter id="blur" x="0" y="0" width="1" height="1"><feGaussianBlur stdDeviation="5"/></filter><g filter="url(#blur)">{}</g>'
           f'<rect width="{WIDTH}" height="{HEIGHT}" fill="#101820" opacity=".35"/>'
           + box(584, 144, 632, 398, "#54443a", 16, edged("#2e2420", 5)) + "".join(line(f"M588 {y}H1212", "#4a3b32", 2) for y in (210, 276, 343, 410, 476)))
OPEN_AIR = "yard", "glass", "sea", "hills", "forest", "water"
PANE, DARK_PANE = "#bfe0ea", "#1e2c54"
NIGHT = 165, 172, 210  # a picture of the night has this colour already, but for what gives light
FIRE = path("M-44 4Q-56-50-14-96Q-8-56 14-76Q58-36 44 4z", "#f09a30")


def tiled(name, width, height, tile, y, tall):
    return f'<pattern id="{name}" width="{width}" height="{height}" y="{y}" patternUnits="userSpaceOnUse">{tile}</pattern>' + box(0, y, WIDTH, tall, f"url(#{name})")


def ridge(chance, y, rise, step, fill, to=GROUND):
    tops = "".join(f"Q{x - step / 2} {y - chance.uniform(0, 2) * rise:.0f} {x} {y - chance.uniform(0, 0.6) * rise:.0f}" for x in range(step, WIDTH + step, step))
    return path(f"M0 {to}V{y}{tops}V{to}z", fill)


def sky(colour, chance):
    clouds = "".join(oval(x + dx, y + abs(dx) / 6, 80, 26, "#fff") for x, y in ((chance.uniform(0, WIDTH), chance.uniform(50, 230)) for _ in range(5)) for dx in (-60, 0, 70))
    return (f'<linearGradient id="sky" x2="0" y2="1"><stop stop-color="{colour}"/><stop offset="1" stop-color="#f4e3c4"/></linearGradient>'
            + box(0, 0, WIDTH, GROUND, "url(#sky)") + f'<g opacity=".6">{clouds}</g>')


def panelling(colour):
    return (tiled("panels", 150, 130, box(0, 0, 150, 130, shade(colour, 0.55)) + box(16, 22, 118, 88, shade(colour, 0.63), 4), 390, 130)
            + box(0, 382, WIDTH, 12, shade(colour, 1.3)) + box(0, 0, WIDTH, 26, shade(colour, 1.35)))


# What is behind, by its colour.
WALLS = Named("wall", {
    "paper": lambda c, _: tiled("wall", 60, 60, box(0, 0, 60, 60, c) + box(0, 0, 24, 60, shade(c, 1.07)) + path("M42 22l6 8-6 8-6-8z", shade(c, 1.2)), 0, GROUND) + panelling(c),
    "stone": lambda c, _: tiled("wall", 140, 120, box(0, 0, 140, 120, shade(c, 0.75)) + box(3, 3, 134, 54, c, 8) + box(-67, 63, 134, 54, shade(c, 1.08), 8)
                                + box(73, 63, 134, 54, shade(c, 1.08), 8), 0, GROUND),
    "boards": lambda c, _: tiled("wall", 140, 600, box(0, 0, 140, 600, shade(c, 0.7)) + box(2, 0, 66, 600, c) + box(72, 0, 66, 600, shade(c, 1.1)), 0, GROUND)
                           + box(0, 40, WIDTH, 30, shade(c, 0.6)),
    "tiles": lambda c, _: tiled("wall", 65, 65, box(0, 0, 65, 65, shade(c, 0.85)) + box(2, 2, 61, 61, c, 4), 0, GROUND) + box(0, 325, WIDTH, 22, shade(c, 0.6)),
    "metal": lambda c, _: tiled("wall", 225, 260, box(0, 0, 225, 260, shade(c, 0.7)) + box(4, 4, 217, 252, c, 16) + box(70, 22, 85, 8, "#9fe8ff", 4), 0, GROUND),
    "yard": lambda c, r: sky("#6fb0d8", r) + tiled("wall", 140, 80, box(0, 0, 140, 80, shade(c, 0.92)) + box(2, 2, 136, 36, c, 4) + box(-68, 42, 136, 36, c, 4) + box(72, 42, 136, 36, c, 4), 90, 430)
                         + box(0, 78, WIDTH, 24, shade(c, 0.75)),
    "glass": lambda c, r: sky(c, r) + ridge(r, 430, 50, 150, "#7fae7c") + tiled("wall", 150, 174, line("M0 0H150V174H0zM0 90Q75 0 150 90", "#eef4ea", 9), 0, GROUND),
    "cave": lambda c, r: box(0, 0, WIDTH, GROUND, shade(c, 0.6)) + ridge(r, 260, 90, 220, shade(c, 0.8)) + ridge(r, 420, 60, 160, c)
                         + "".join(path(f"M{x - 60} 0L{x} {r.uniform(50, 210):.0f}L{x + 60} 0z", shade(c, r.uniform(0.9, 1.2))) for x in range(0, WIDTH + 80, 80)),
    "sea": lambda c, r: sky(c, r) + ridge(r, 345, 14, 450, "#8fb0b4", 350) + box(0, 345, WIDTH, 180, "#3f93a8")
                        + "".join(line(f"M{r.uniform(0, WIDTH):.0f} {r.uniform(360, 510):.0f}h{r.uniform(30, 110):.0f}", "#bfe8ec", 3) for _ in range(40)),
    "hills": lambda c, r: sky(c, r) + ridge(r, 340, 90, 450, "#8fb39a") + ridge(r, 440, 40, 200, "#5f9468"),
    "forest": lambda c, r: box(0, 0, WIDTH, GROUND, shade(c, 1.7)) + "".join(box(x + r.uniform(0, 60), 0, r.uniform(20, 50), GROUND, shade(c, r.uniform(1, 1.4))) for x in range(0, WIDTH, 90))
                           + ridge(r, 450, 50, 110, c) + ridge(r, 70, -60, 130, shade(c, 0.8), 0),
    "water": lambda c, r: box(0, 0, WIDTH, GROUND, c) + "".join(path(f"M{x} 0h90l-160 {GROUND}h-190z", "#fff", 'opacity=".07"') for x in range(200, WIDTH + 300, 330))
                          + ridge(r, 420, 70, 260, shade(c, 0.75)),
})


def receding(colour, apart):
    return "".join(line(f"M{WIDTH / 2 + x} {GROUND}L{WIDTH / 2 + x * 1.9} {HEIGHT}", colour, 3) for x in range(-900, 901, apart))


def specks(colour, chance, shape):
    return "".join(line(f"M{chance.uniform(0, WIDTH):.0f} {chance.uniform(GROUND + 20, HEIGHT):.0f}{shape}", shade(colour, chance.choice((0.85, 1.15))), 4) for _ in range(110))


FLOORS = Named("floor", {
    "planks": lambda c, _: receding(shade(c, 0.75), 60),
    "flags": lambda c, _: receding(shade(c, 0.8), 100) + "".join(line(f"M0 {y}H{WIDTH}", shade(c, 0.8), 3) for y in (548, 588, 642, 714)),
    "rug": lambda c, _: receding(shade(c, 0.75), 60) + path("M420 566H1380L1560 730H240z", "#7d3038", edged(BRASS, 7)),
    "grass": lambda c, r: specks(c, r, "l-5-14m5 14l7-12"),
    "sand": lambda c, r: specks(c, r, "q16-7 34 0"),
})

# Each stands on the ground at 0, 0.
SCENERY = Named("scenery", {
    "window": lambda r: path("M-80-150V-360a80 80 0 0 1 160 0V-150z", PANE, edged("#efe6d2", 12)) + line("M0-440V-150M-80-300H80", "#efe6d2", 7)
                        + path("M-125-460h70q-10 190-50 230l14 110h-34zM125-460h-70q10 190 50 230l-14 110h34z", "#8a3a44") + line("M-135-462H135", BRASS, 9),
    "lancet": lambda r: path("M-60-140V-340Q-50-420 0-460Q50-420 60-340V-140z", "#6a58b0", edged(DARK, 12)) + path("M0-400l45 90-45 90-45-90z", "#d8a040", edged(DARK, 5)) + line("M0-220V-140", DARK, 5),
    "open_lancet": lambda r: path("M-60-140V-340Q-50-420 0-460Q50-420 60-340V-140z", "#26386e", edged(DARK, 12)) + path("M-56-140V-340Q-50-400-40-424V-160zM56-140V-340Q50-400 40-424V-160z", "#6a58b0")
                             + "".join(line(f"M{x} {y}l-8 34", "#9cc4e0", 3) for x, y in ((-14, -400), (14, -370), (-20, -320), (22, -290), (-4, -260), (-24, -220), (16, -200))),
    "porthole": lambda r: oval(0, -290, 82, 82, PANE, edged("#d8dde2", 20)) + oval(-10, -270, 46, 16, "#fff"),
    "door": lambda r: box(-88, -386, 176, 386, WOOD, 6, edged(shade(WOOD, 0.6), 14)) + box(-60, -356, 120, 170, shade(WOOD, 1.2), 6) + box(-60, -160, 120, 130, shade(WOOD, 1.2), 6) + oval(68, -172, 8, 8, BRASS),
    "bulkhead": lambda r: box(-96, -390, 192, 390, shade(STEEL, 0.8), 30, edged(shade(STEEL, 0.5), 16)) + line("M0-380V-8", shade(STEEL, 0.5), 6) + line("M-70-40H-20M20-40H70", "#e8b84a", 12),
    "open_bulkhead": lambda r: box(-96, -390, 192, 390, "#c8a878", 30, edged(shade(STEEL, 0.5), 16)) + path("M-88-8L-66-70H66L88-8z", "#9a7a54")
                               + "".join(box(x, -382, 22, 374, shade(STEEL, 0.8), 8) + line(f"M{x + 11}-40v-1", "#e8b84a", 12) for x in (-88, 66)),
    "arch": lambda r: path("M-105 0V-290a105 105 0 0 1 210 0V0", "#2c2630", edged(STONE, 26)),
    "signpost": lambda r: line("M0 6V-330", WOOD, 16),
    "path": lambda r: path("M-26 4H26Q40 120 150 248H-110Q-20 120-26 4z", "#e8d8b0", 'opacity=".25"') + SCENERY["signpost"](r),
    "hatch": lambda r: oval(0, -190, 170, 170, STEEL, edged(shade(STEEL, 0.6), 22)) + oval(0, -190, 62, 62, "none", edged(BRASS, 12)) + line("M-90-190H90M0-280V-100", BRASS, 12),
    "column": lambda r: box(-30, -500, 60, 500, "#ddd4c0") + line("M-12-480V-20M12-480V-20", "#bdb29a", 5) + box(-44, -24, 88, 28, "#cfc5ad") + box(-44, -520, 88, 34, "#cfc5ad"),
    "stairs": lambda r: "".join(box(-200 + i * 11, -26 * i - 14, 400 - i * 22, 27, shade("#d8cdb4", 1 - i * 0.025)) + box(-90 + i * 5, -26 * i - 14, 180 - i * 10, 24, "#8a3038") for i in range(12))
                        + line("M-200 10V-90L-78-390M200 10V-90L78-390", WOOD, 12),
    "books": lambda r: box(-120, -430, 240, 436, DARK, 4, edged(WOOD, 14)) + "".join(
        box(-108 + i * 18, -82 * row - 8 - tall, 16, tall, r.choice(("#8a3a44", "#3a6a7a", "#b08a40", "#4a6a44"))) for row in range(5) for i in range(12) for tall in [r.randint(48, 68)]),
    "bottles": lambda r: box(-120, -380, 240, 386, DARK, 4, edged(WOOD, 14)) + "".join(oval(x, y, 15, 15, r.choice(("#3a6a44", "#6a2030", "#1c1410")), edged(WOOD, 4)) for x in range(-88, 100, 44) for y in range(-345, 0, 44)),
    "fireplace": lambda r: box(-90, -520, 180, 320, shade(STONE, 0.9)) + box(-130, -200, 260, 206, STONE) + path("M-80 6V-100a80 60 0 0 1 160 0V6z", "#1c1410")
                           + FIRE + box(-146, -216, 292, 20, WOOD),
    "hearth": lambda r: box(-90, -520, 180, 320, shade(STONE, 0.9)) + box(-130, -200, 260, 206, STONE) + path("M-80 6V-100a80 60 0 0 1 160 0V6z", "#1c1410") + path("M-60 5Q-30-20 0-22T60 5z", "#7a746c") + box(-146, -216, 292, 20, WOOD),
    "painting": lambda r: box(-84, -370, 168, 130, "#9cc4d0", 0, edged(BRASS, 12)) + path("M-78-246l48-72 40 46 26-26 42 52z", r.choice((LEAF, "#6a6a9a", "#b07a4a"))),
    "lamp": lambda r: oval(0, -330, 110, 110, "url(#glow)") + line("M0-300V-260", BRASS, 8) + path("M-20-356h40l14 56h-68z", "#ffe9b0"),
    "chandelier": lambda r: oval(0, -410, 170, 120, "url(#glow)") + line("M0-520V-390M-90-420q45 60 90 20q45 40 90-20", BRASS, 8) + "".join(oval(x, -434, 8, 15, "#fff2c0") for x in (-90, -32, 32, 90)),
    "bed": lambda r: box(-214, -96, 26, 196, shade(WOOD, 0.8), 8) + box(-200, -46, 410, 112, "#efe8d8", 10) + box(-184, -34, 84, 88, "#fff", 22) + box(-60, -48, 270, 116, "#3a5a8a", 12)
                     + box(-196, 62, 406, 34, WOOD, 6) + box(-196, 92, 20, 18, WOOD) + box(190, 92, 20, 18, WOOD),
    "wardrobe": lambda r: box(-98, -396, 196, 396, WOOD, 6, edged(shade(WOOD, 0.6), 10)) + box(-84, -380, 80, 350, shade(WOOD, 1.25), 6) + box(4, -380, 80, 350, shade(WOOD, 1.25), 6)
                          + line("M-14-216v36M14-216v36", BRASS, 8),
    "open_wardrobe": lambda r: box(-98, -396, 196, 396, DARK, 6, edged(shade(WOOD, 0.6), 10)) + line("M-86-356H86", BRASS, 7) + path("M-98-396L-106-404V6L-98 0zM98-396L106-404V6L98 0z", shade(WOOD, 1.3)),
    "cabinet": lambda r: box(-76, -136, 152, 136, WOOD, 4, edged(shade(WOOD, 0.6), 8)) + "".join(box(-64, y, 128, 50, shade(WOOD, 1.25), 4) + line(f"M-14 {y + 25}h28", BRASS, 7) for y in (-124, -66)),
    "dresser": lambda r: oval(0, -206, 62, 88, "#cfe4ea", edged(BRASS, 12)) + box(-90, -112, 180, 112, WOOD, 4, edged(shade(WOOD, 0.6), 8)) + box(-78, -98, 156, 40, shade(WOOD, 1.25), 4) + line("M-14-78h28", BRASS, 7),
    "blanket": lambda r: box(-62, -52, 276, 124, "#b0506a", 14) + "".join(box(x, -52, 22, 124, "#e8c860") for x in range(-40, 200, 46)),
    "drip": lambda r: line("M0-320V0M-30 6H30M-18-320H18", STEEL, 6) + box(-16, -316, 32, 56, "#cfe8f0", 8) + box(-16, -290, 32, 30, "#8fd0b8", 8) + line("M0-260Q4-200 34-150", "#cfe8f0", 3),
    "blood_drip": lambda r: SCENERY["drip"](r) + box(-16, -300, 32, 40, "#a82838", 8) + line("M0-260Q4-200 34-150", "#a82838", 3),
    "red_cloth": lambda r: path("M-224-98H224L248 20H-248z", "#b83a3a") + line("M-236 12H236", BRASS, 5),
    "yellow_cloth": lambda r: path("M-224-98H224L248 20H-248z", "#e0b84a") + line("M-236 12H236", "#f4efe2", 5),
    "tray": lambda r: box(-204, -66, 408, 150, "#c4d2da", 12, edged("#8a9aa6", 8)) + box(-190, -54, 380, 108, "#7fa8c0", 8) + line("M-150-30h70M40 30h90M120-34h30", "#d8ecf4", 6),
    "freezer": lambda r: box(-204, -66, 408, 150, "#e4ecf0", 12, edged("#8a9aa6", 8)) + line("M-200-26H200", "#8a9aa6", 8) + box(-40, -50, 80, 14, "#6a7884", 6),
    "panel": lambda r: box(-62, -62, 124, 124, "#8a98a4", 10, edged("#56626c", 8)) + "".join(oval(x, y, 7, 7, "#56626c") for x in (-42, 42) for y in (-42, 42)),
    "hole": lambda r: box(-62, -62, 124, 124, "#14181c", 10, edged("#56626c", 8)),
    "knob": lambda r: oval(0, 0, 20, 20, BRASS, edged("#7a5c24", 6)) + oval(-6, -6, 5, 5, "#fff0c0"),
    "code": lambda r: box(-60, -60, 120, 120, "#fff", 6) + "".join(box(-50 + 10 * x, -50 + 10 * y, 10, 10, "#14181c") for x in range(10) for y in range(10) if r.random() < 0.5)
                      + "".join(box(x, y, 34, 34, "#14181c") + box(x + 6, y + 6, 22, 22, "#fff") + box(x + 11, y + 11, 12, 12, "#14181c") for x, y in ((-50, -50), (16, -50), (-50, 16))),
    "shattered": lambda r: box(-56, -56, 112, 112, PANE, 0, edged("#efe6d2", 12)) + path("M-34-20L-12-10L-4-40L14-14L40-22L26 8L38 34L6 26L-12 42L-18 16L-40 10z", "#14181c")
                           + line("M-34-20L-50-50M40-22L50-44M38 34L50 50M-40 10L-50 30", "#fff", 3),
    "oil_lamp": lambda r: path("M-22 4Q-46-40-18-80H18Q46-40 22 4z", "#dcecf0", 'opacity=".7"') + path("M-50 4H50L36 46H-36z", BRASS) + box(-44, 44, 88, 12, "#7a5c24", 4) + line("M50 18h22", BRASS, 8),
    "flintlock": lambda r: path("M-62-22H18Q40-20 48 6L60 44Q48 60 32 50L22 20Q14 2-6 2H-50Q-62 0-62-10z", WOOD) + line("M-60-28H14", STEEL, 14) + line("M-44-34V-2M-14-34V-2", BRASS, 6)
                           + path("M60 44Q48 60 32 50L30 42L56 34z", BRASS) + line("M-2 4Q0 28 24 22M10 6q-2 8 2 12", BRASS, 5) + line("M26-22Q18-40 30-48L20-54M4-36L10-50", DARK, 7),
    "leaf": lambda r: box(-50, -90, 100, 180, "#5c4470", 3) + "".join(box(-38, y, 76, tall, "#72588a", 4, edged("#46325a", 4)) for y, tall in ((-78, 90), (24, 54))),
    "oar": lambda r: line("M0-60V90", shade(WOOD, 1.4), 9) + path("M-20-150Q0-170 20-150L12-50H-12z", shade(WOOD, 1.6)),
    "washer": lambda r: box(-72, -76, 144, 152, "#e4ecf0", 8, edged("#8a9aa6", 7)) + line("M-68-42H68", "#8a9aa6", 7) + oval(0, 18, 42, 42, "#4a5a68", edged("#a8b8c4", 10)) + oval(48, -58, 7, 7, "#4a9a6a"),
    "dishwasher": lambda r: box(-72, -76, 144, 152, "#e4ecf0", 8, edged("#8a9aa6", 7)) + line("M-68-42H68M-34-20H34", "#8a9aa6", 7) + oval(48, -58, 7, 7, "#4a9a6a"),
    "bowl": lambda r: box(-40, 60, 80, 150, WOOD, 6) + oval(0, 10, 66, 58, "#8fd0e0", 'stroke="#dcecf0" stroke-width="7" opacity=".85"') + path("M-56 38Q0 22 56 38Q30 68 0 68T-56 38z", "#d8c090"),
    "rope": lambda r: line("M0-330V-10", "#7a5c3a", 19) + line("M0-330V-10", "#c8a878", 13) + "".join(line(f"M-5 {y}l10 9", "#7a5c3a", 3) for y in range(-328, -10, 12)),
    "stand": lambda r: line("M-66-6V74M66-6V74M-40-20V50M40-20V50", shade(WOOD, 0.75), 12) + path("M-66-36H66L88 6H-88z", shade(WOOD, 1.3)) + box(-88, 4, 176, 14, WOOD, 4),
    "chair": lambda r: line("M-38 0V-60M38 0V-60M-38-150V-60M38-150V-60", shade(WOOD, 1.4), 11) + box(-44, -150, 88, 50, shade(WOOD, 1.7), 12) + box(-50, -72, 100, 20, "#3a6a7a", 8),
    "sofa": lambda r: box(-140, -160, 280, 130, "#7a3038", 36) + box(-130, -70, 260, 84, "#933c46", 14) + box(-168, -104, 50, 122, "#6a2830", 22) + box(118, -104, 50, 122, "#6a2830", 22),
    "table": lambda r: "".join(box(x, -190, 64, 130, WOOD, 18) for x in (-170, -32, 106)) + path("M-220-96H220L244 16H-244z", "#efe8d8") + line("M-120-96v-44M120-96v-44", BRASS, 7),
    "desk": lambda r: box(-150, -110, 90, 126, shade(WOOD, 0.85)) + box(60, -110, 90, 126, shade(WOOD, 0.85)) + box(-166, -128, 332, 24, WOOD, 4) + line("M-118-70h26M92-70h26", BRASS, 6),
    "red_table": lambda r: SCENERY["table"](r) + SCENERY["red_cloth"](r),
    "yellow_table": lambda r: SCENERY["table"](r) + SCENERY["yellow_cloth"](r),
    "billiards": lambda r: box(-170, -50, 30, 84, WOOD) + box(140, -50, 30, 84, WOOD) + path("M-160-120H160L200-50H-200z", "#2f7a50", edged(WOOD, 18)),
    "piano": lambda r: box(-140, -230, 280, 246, "#1e1a20", 10) + box(-150, -110, 300, 26, "#f4efe2") + line("M-136-104H140", "#1e1a20", 13, 'stroke-dasharray="1 22"'),
    "counter": lambda r: "".join(box(x, -140, 96, 146, "#dfe4e4", 4, edged("#aab4b6", 4)) + box(x, -420, 96, 120, "#dfe4e4", 4, edged("#aab4b6", 4)) for x in (-150, -50, 50)) + box(-160, -156, 320, 18, "#4a5058"),
    "rack": lambda r: line("M-110 6V-400M110 6V-400", STEEL, 10) + "".join(line(f"M-110 {y}H110", STEEL, 8) + box(r.randint(-100, -70), y - 58, 70, 54, "#b8905c", 4)
                                                                           + box(r.randint(0, 30), y - 44, 64, 40, "#7fa8b0", 4) for y in (-30, -140, -250)),
    "barrels": lambda r: "".join(oval(x, y, 66, 66, WOOD, edged(DARK, 9)) + line(f"M{x - 22} {y - 58}v116M{x + 22} {y - 58}v116", shade(WOOD, 0.7), 4) for x, y in ((-68, -54), (68, -54), (0, -170))),
    "screens": lambda r: "".join(box(x, y, 104, 76, "#123844", 6, edged("#1a1e26")) + line(f"M{x + 12} {y + 50}l20-{r.randint(8, 34)} 24 {r.randint(4, 26)} 34-22", "#6fe8d0", 3)
                                 for x in (-166, -52, 62) for y in (-390, -302)) + path("M-170-150H170L190-100V10H-190V-100z", "#3a4450") + line("M-150-122H150", "#e8b84a", 10, 'stroke-dasharray="1 30"'),
    "tank": lambda r: box(-64, -380, 128, 340, "#6fe0b8", 50, 'opacity=".7"') + box(-76, -400, 152, 50, STEEL, 10) + box(-76, -60, 152, 66, STEEL, 10)
                      + "".join(oval(r.randint(-40, 40), r.randint(-330, -90), 7, 7, "#e8fff4") for _ in range(7)),
    "aquarium": lambda r: box(-210, -420, 420, 330, "#2a8aa8", 24, edged(BRASS, 12)) + "".join(line(f"M{x}-98q-24-50 0-90t0-{r.randint(40, 110)}", "#4fb890", 10) for x in range(-170, 200, 85))
                + path("M-120-300Q-40-360 60-310L112-344L98-296L118-254L60-286Q-40-246-120-300zM-34-328L6-372L14-324zM-20-272L14-236L22-276z", "#5a7486") + oval(-84, -304, 6, 6, DARK) + line("M-108-288L-80-284", DARK, 4),
    "pipes": lambda r: line("M-50 0V-300q0-30 30-30H40q30 0 30-30V-520M0 0V-520", STEEL, 22) + oval(0, -190, 28, 28, "none", edged("#b8443a", 9)),
    "bunk": lambda r: "".join(box(-150, y - 36, 300, 36, "#5a80a8", 10) + box(-144, y - 56, 76, 26, "#f4efe2", 12) + line(f"M-156 {y}H156", STEEL, 12) for y in (-40, -230)) + line("M-156 8V-330M156 8V-330", STEEL, 12),
    "seat": lambda r: box(-62, -230, 124, 200, "#b8703c", 36) + box(-44, -220, 88, 50, "#f4efe2", 14) + box(-76, -60, 152, 76, "#a05e30", 18),
    "fern": lambda r: "".join(line(f"M0-60Q{x / 3} -260 {x} {-250 + abs(x)}", LEAF, 16) for x in range(-110, 111, 44)) + path("M-40-66H40L28 10H-28z", "#a85c3a"),
    "palm": lambda r: line("M0 20Q40-180 10-370", "#8a6a48", 26) + "".join(path(f"M10-370Q{x / 2} -480 {x} {y}Q{x / 2} -410 10-370z", shade(LEAF, r.uniform(0.9, 1.25)))
                                                                           for x, y in ((-190, -320), (-150, -440), (200, -310), (170, -440), (-110, -270), (120, -260), (20, -510))),
    "tree": lambda r: path("M-34 20L-16-240H16L34 20z", WOOD) + "".join(oval(x, y, 100, 84, shade(LEAF, r.uniform(0.85, 1.2))) for x, y in ((-80, -270), (80, -280), (-30, -370), (50, -360))),
    "bush": lambda r: "".join(oval(x, -30 + abs(x) / 4, 62, 56, shade(LEAF, r.uniform(0.9, 1.3))) for x in (-64, 64, 0)) + "".join(oval(r.randint(-100, 100), r.randint(-56, 10), 8, 8, "#f0a0b8") for _ in range(10)),
    "rocks": lambda r: path("M-150 24l30-120 80-60 90 40 40 140z", shade(STONE, 0.85)) + path("M10 30l30-90 70-20 50 110z", STONE),
    "crystals": lambda r: oval(0, -70, 150, 130, "url(#glow)") + "".join(path(f"M{x / 2 - 20} 10L{x - 18} {-tall}L{x} {-tall - 36}L{x + 18} {-tall}L{x / 2 + 20} 10z", colour)
                                                                         for x, tall, colour in ((-70, 90, "#6fc8d8"), (66, 110, "#a890e8"), (0, 170, "#9fe8f0"))),
    "kelp": lambda r: "".join(line(f"M{x} 20q-40-70 0-140t0-140t0-{r.randint(30, 140)}", shade("#2f9a78", r.uniform(0.8, 1.2)), 16) for x in (-40, 0, 44)),
    "manor": lambda r: box(-260, -290, 520, 296, "#e8dcc0") + path("M-290-290L-210-390H210L290-290z", "#6a4448") + path("M-90-290L0-440L90-290z", "#f4ecd8")
                       + "".join(box(x - 20, y, 40, 70, "#5a8494", 4) for x in (-200, -120, 120, 200) for y in (-250, -130)) + path("M-44 6V-110a44 44 0 0 1 88 0V6z", WOOD),
    "hut": lambda r: box(-140, -200, 280, 210, shade(WOOD, 1.25)) + path("M-176-196L0-330L176-196z", "#56504a") + box(-90, -130, 70, 140, DARK) + box(30, -140, 70, 64, "#9cc4d0", 0, edged(DARK, 6)),
    "lighthouse": lambda r: path("M-84 10L-50-380H50L84 10z", "#f4efe2") + path("M-75-90L-67-180H67L75-90zM-60-260L-54-330H54L60-260z", "#b8443a") + box(-38, -440, 76, 60, "#5a6a74", 0, edged(DARK, 6)) + path("M-56-440L0-490L56-440z", DARK),
    "ruin": lambda r: box(-130, -330, 60, 346, STONE) + box(70, -r.randint(140, 240), 60, 256, shade(STONE, 0.9)) + path("M-150-330v-44H30l-26 44z", shade(STONE, 1.1)) + line("M-110-330q40 70 0 130t10 110", LEAF, 9),
    "fountain": lambda r: oval(0, 10, 170, 40, "#7fc8d8", edged(STONE, 18)) + box(-14, -130, 28, 140, STONE) + oval(0, -130, 70, 14, STONE) + line("M0-140q-40-130-100 130M0-140q40-130 100 130", "#d8f4f8", 5),
    "pool": lambda r: path("M-380 8H380L430 60H-430z", "#4fb8d0", edged("#f4efe2", 12)) + line("M-200 28q30-10 60 0t60 0M80 42q30-10 60 0t60 0", "#c8f0f4", 4),
    "lake": lambda r: path("M-420 6H440Q380 70 60 62T-420 6z", "#4fa0b8") + line("M-200 24q30-10 60 0t60 0M80 38q30-10 60 0t60 0", "#c8f0f4", 4),
    "parasol": lambda r: line("M0 20V-260", "#f4efe2", 8) + path("M-140-230Q0-360 140-230z", "#d8584a") + path("M-50-230Q0-360 50-230z", "#f4efe2"),
    "railing": lambda r: line("M-190-96H190M-190 0H190", "#efe8d8", 16) + "".join(oval(x, -44, 11, 46, "#ddd4c0") for x in range(-171, 190, 38)),
    "boat": lambda r: line("M0-70V-380", WOOD, 8) + path("M10-370Q130-220 130-96H10zM-10-320L-110-96H-10z", "#f4efe2") + path("M-160-80H170L120-14H-120z", "#8a3a34"),
    "post": lambda r: box(-18, -110, 36, 130, WOOD, 10) + line("M-20-70h40M-20-56h40", "#d8c090", 8),
    "-": lambda r: "",
})


# What of it gives light.
BURNING = {"lamp": SCENERY["lamp"](None), "chandelier": SCENERY["chandelier"](None), "fireplace": oval(0, -50, 150, 110, "url(#glow)") + FIRE}


# What a set may also have as a picture of its own: its left and upper edge there, its width and height.
PIECES = Named("picture", {"aquarium": (-216, -426, 432, 342), "bed": (-218, -100, 432, 214), "blanket": (-66, -56, 284, 132), "blood_drip": (-40, -326, 80, 336), "bowl": (-72, -54, 144, 266),
          "bulkhead": (-104, -398, 208, 406), "cabinet": (-82, -142, 164, 148), "chair": (-54, -158, 108, 166), "code": (-62, -62, 124, 124), "desk": (-168, -130, 336, 148),
          "dishwasher": (-80, -84, 160, 168), "dresser": (-98, -304, 196, 310), "drip": (-40, -326, 80, 336), "fireplace": (-148, -220, 296, 228),
          "flintlock": (-68, -64, 136, 128), "freezer": (-210, -72, 420, 162), "hatch": (-182, -372, 364, 364), "hearth": (-148, -220, 296, 228), "hole": (-68, -68, 136, 136), "knob": (-24, -24, 48, 48), "lancet": (-68, -468, 136, 336),
          "leaf": (-50, -90, 100, 180), "oar": (-26, -164, 52, 260), "oil_lamp": (-80, -86, 160, 150), "open_bulkhead": (-104, -398, 208, 406), "open_lancet": (-68, -468, 136, 336),
          "open_wardrobe": (-106, -404, 212, 410), "panel": (-68, -68, 136, 136), "red_cloth": (-250, -100, 500, 122), "rope": (-80, -340, 160, 340),
          "shattered": (-62, -62, 124, 124), "sofa": (-170, -162, 340, 184), "stand": (-90, -82, 180, 164), "tray": (-210, -72, 420, 162),
          "wardrobe": (-106, -404, 212, 410), "washer": (-80, -84, 160, 168), "yellow_cloth": (-250, -100, 500, 122), **dict.fromkeys(OBJECTS, (-68, -64, 136, 128))})
# Half as wide as it is, and where it begins and ends below the horizon.
WATER = {"pool": (430, 8, 60), "lake": (430, 6, 70), "sea": (WIDTH / 2, -GROUND, 0)}


# Each piece of scenery is measured in a cell of this size, at a tenth of its own, where it stands at MEASURED_AT.
MEASURED, MEASURED_AT, TENTH = (92, 80), (46, 54), 10


@remembers
def measured(drawings):
    """What each covers around the point where it stands: its left, upper, right and lower edge."""
    wide, tall = MEASURED
    cells = "".join(f'<svg y="{i * tall}" width="{wide}" height="{tall}"><g transform="translate({MEASURED_AT[0]} {MEASURED_AT[1]}) scale({1 / TENTH})">{drawing}</g></svg>'
                    for i, drawing in enumerate(drawings))
    with tempfile.NamedTemporaryFile(suffix=".svg") as file:
        pathlib.Path(file.name).write_text(SVG.format(wide, tall * len(drawings), f"0 0 {wide} {tall * len(drawings)}", cells))
        pixels = packs.load(pathlib.Path(file.name)).pixels
    boxes = []
    for i in range(len(drawings)):
        seen = [(n % wide, n // wide) for n, pixel in enumerate(pixels[i * wide * tall:(i + 1) * wide * tall]) if pixel >> 24 > 128]
        columns, rows = zip(*seen) if seen else ((MEASURED_AT[0],), (MEASURED_AT[1],))
        boxes.append(tuple((edge - origin) * TENTH for edge, origin in zip((min(columns), min(rows), max(columns) + 1, max(rows) + 1), MEASURED_AT * 2)))
    return boxes


@functools.cache
def extents():
    return dict(zip(SCENERY, measured(tuple(draw(random.Random(name)) for name, draw in SCENERY.items()))))


@dataclasses.dataclass
class Backdrop:
    """What a room must know of what is painted behind it."""
    ways: dict[str, float] = dataclasses.field(default_factory=dict)  # how far along they are
    furniture: dict[str, float] = dataclasses.field(default_factory=dict)
    scenery: list[tuple[str, tuple[float, ...]]] = dataclasses.field(default_factory=list)  # each with its left, lower, right and upper edge
    water: list[tuple[float, float, float, float]] = dataclasses.field(default_factory=list)  # middle, half its width, lower and upper edge
    indoors: bool = False
    gets_wet: bool = False  # when it rains

    def in_front_of(self, piece):
        """The pieces that are painted over it."""
        names = [name for name, _ in self.scenery]
        at = names.index(piece)
        left, low, right, high = self.scenery[at][1]
        return [name for name, its in self.scenery[at + 1:] if name in PIECES and its[0] < right and left < its[2] and its[1] < high and low < its[3]]


def piece(story, name, icon=False):
    """Answers a piece's picture, with its size. An icon is no wider than an emoji."""
    left, top, width, height = PIECES[name]
    scale = min(1, emoji.WIDTH / width) if icon else max(2, round(480 / width))  # close-ups show the small ones large
    page, size = f"piece_{name}" + "_icon" * icon, (round(scale * width), round(scale * height))
    drawing = OBJECTS[name] if name in OBJECTS else SCENERY[name](random.Random(name))
    story.write(f"stage/{page}.svg", SVG.format(*size, f"{left} {top} {width} {height}", drawing))
    return page, *size


def shown(story, picture):
    """What a view calls it: a piece is a resource, and an emoji stays as it is."""
    if not picture or emoji.is_emoji(picture):
        return picture
    if picture.islower():
        return piece(story, picture)[0].upper()
    resource = picture.partition(":")[0]
    if resource not in story.resources:  # more are made all the time
        story.resources |= {pathlib.PurePath(name).stem.upper(): name for name in story.sources}
    story.resources.require(resource)
    return picture


def furnish(stage, entry, name):
    """Without at= and size=, a piece lies on the painted one, where the room has that. Answers what stands in front of it there.
    On a thing that has a size, it has the same, as all others do."""
    top, width, height = PIECES[name][1:]
    if stage.root is not stage or "size" in entry.options or stage.host and stage.host.size:
        return []
    entry.options["size"] = f"{2 * width},{2 * height}"
    painted, elsewhere = name.removeprefix("open_"), "at" in entry.options
    if painted not in stage.backdrop.furniture:
        return []
    entry.options |= {"at": f"{stage.backdrop.furniture[painted]:.4f},{1 - (GROUND + top + height / 2) / HEIGHT:.4f}",
                      "color": ",".join(str(round(part * 0.8)) for part in stage.setting[1]), **entry.options}
    return [] if elsewhere else stage.backdrop.in_front_of(painted)


def write_painting(story, name, painting, near):
    story.write(f"stage/backdrop_{name.lower()}.svg", SVG.format(WIDTH, HEIGHT, f"0 0 {WIDTH} {HEIGHT}", painting))
    story.write(f"stage/near_{name.lower()}.svg", SVG.format(*NEAR, "560 120 680 446", BLURRED.format(near)))


@word("backdrop", MARGIN)
def backdrop(story, entry):
    """backdrop SCENE WALL:COLOUR FLOOR:COLOUR SCENERY... Scenery that leads somewhere is written door:SCENE."""
    scene, behind, below, *scenery = entry.names
    scenery = [part.partition(":") for part in scenery]
    (wall, wall_colour), (floor, floor_colour) = (part.replace(":", ":#").split(":") for part in (behind, below))
    along = [((i + 0.5) / len(scenery), name, leads_to) for i, (name, _, leads_to) in enumerate(scenery)]
    chance = random.Random(scene)
    drawn = [f'<g transform="translate({WIDTH * middle:.0f} {GROUND})">{SCENERY[name](chance)}</g>' for middle, name, _ in along]
    # The ways out are behind all else, and what reaches further down the floor is nearer.
    order = sorted(range(len(along)), key=lambda i: (not along[i][2], extents()[along[i][1]][3]))
    story.backdrops[scene] = Backdrop(
        ways={leads_to: middle for middle, _, leads_to in along if leads_to}, furniture={name: middle for middle, name, _ in along if name in PIECES},
        water=[(middle, width / WIDTH, (HEIGHT - GROUND - end) / HEIGHT, (HEIGHT - GROUND - begin) / HEIGHT)
               for middle, name, _ in [(0.5, wall, ""), *along] if name in WATER for width, begin, end in [WATER[name]]],
        scenery=[("sea", (0, HORIZON, 1, 0.55))] * (wall == "sea") + [
                 (name, (middle + left / WIDTH, (HEIGHT - GROUND - low) / HEIGHT, middle + right / WIDTH, (HEIGHT - GROUND - high) / HEIGHT))
                 for middle, name, _ in (along[i] for i in order) for left, high, right, low in [extents()[name]]],
        indoors=wall not in OPEN_AIR, gets_wet=wall in OPEN_AIR and wall not in ("glass", "water") and "bed" not in entry.names)
    picture = ('<radialGradient id="glow"><stop stop-color="#ffe9b0" stop-opacity=".6"/><stop offset="1" stop-color="#ffe9b0" stop-opacity="0"/></radialGradient>'
               '<radialGradient id="dusk" r=".75"><stop offset=".3" stop-color="#0c1420" stop-opacity=".14"/><stop offset="1" stop-color="#0c1420" stop-opacity=".45"/></radialGradient>'
               + WALLS[wall](wall_colour, chance) + box(0, GROUND, WIDTH, HEIGHT - GROUND, floor_colour) + FLOORS[floor](floor_colour, chance)
               + box(0, GROUND, WIDTH, 10, "#000", 0, 'opacity=".15"') + "".join(drawn[i] for i in order) + box(0, 0, WIDTH, HEIGHT, "url(#dusk)"))
    burning = "".join(f'<g transform="translate({WIDTH * middle:.0f} {GROUND})">{BURNING[name]}</g>' for middle, name, _ in along if name in BURNING)
    by_night = picture.replace(PANE, DARK_PANE)
    write_painting(story, scene, picture, picture)
    if burning or by_night != picture:
        write_painting(story, f"{scene}_night", by_night + box(0, 0, WIDTH, HEIGHT, f"rgb{NIGHT}", 0, 'style="mix-blend-mode:multiply"') + burning, by_night)
