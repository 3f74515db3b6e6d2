"""Things that have no emoji, or one that shows something else. Each fills 136 x 128 around 0, 0, like an emoji."""
from sets.drawing import BRASS, DARK, LEAF, STEEL, STONE, WOOD, box, edged, line, oval, path, shade

INK, LEATHER, RED, CLOTH, CORD = "#2a2f36", "#6e4a38", "#b8443a", "#b86a4a", "#c8a878"


def turned(degrees, drawing):
    return f'<g transform="rotate({degrees})">{drawing}</g>'


def anchor(x, y, size, colour):
    return f'<g transform="translate({x} {y}) scale({size})">' + oval(0, -11, 3, 3, "none", edged(colour, 3)) + line("M0-7V13M-7-2H7M-13 4Q-8 15 0 14Q8 15 13 4", colour, 4) + "</g>"


def board(colour=WOOD):
    return box(-66, -15, 132, 30, shade(colour, 1.5), 3) + line("M-56-4H30M-20 6H56", colour, 3) + oval(-58, 0, 4, 4, DARK) + oval(58, 0, 4, 4, DARK)


def folded(colour):
    return "".join(box(-56 + i * 2, 30 - i * 26, 112 - i * 4, 28, shade(colour, 1 + i * 0.08), 12) for i in range(3)) + "".join(line(f"M-48 {y}H50", shade(colour, 0.75), 3) for y in (30, 4))


def cabling(wire):
    return box(-58, -58, 116, 116, "#14181c", 10, edged("#56626c", 8)) + "".join(line(wire(y), colour, 8) for y, colour in ((-26, "#d8584a"), (4, "#e8c860"), (32, "#5aa8d8")))


def light_stick(glows):
    edge, tube, shine = ("#2f8a4c", "#b4ff9c", "#f0ffe4") if glows else ("#3a5a48", "#7fa88c", "#b8d0be")
    return line("M0-40V36", "#8cf08c", 44, 'opacity=".25"') * glows + line("M0-40V36", edge, 30) + line("M0-38V32", tube, 19) + line("M-4-34V16", shine, 5) + box(-13, 36, 26, 20, INK, 5)


def light_sticks(lit):
    return "".join(f'<g transform="translate({x} 0) rotate({x / 3})">{light_stick(i < lit)}</g>' for i, x in enumerate((38, 0, -38)))


def wire(outline):
    return line(outline, INK, 9) + line(outline, "#b4bec8", 5)


def memory_stick(colour, sign=""):
    return turned(-32, box(18, -16, 44, 32, "#c4ccd4", 2, edged("#6a7682", 4)) + box(40, -9, 10, 6, "#4a545e") + box(40, 3, 10, 6, "#4a545e") + box(-62, -24, 86, 48, colour, 11, edged(shade(colour, 0.55), 5))
                  + oval(-49, 0, 5, 5, DARK) + (sign or line("M-34-13H10", shade(colour, 1.5), 5)))


def tumbler(drink=""):
    return path("M-38-56H38L28 58H-28z", "#dff2f8", 'opacity=".45"') + drink + path("M-38-56H38L28 58H-28z", "none", edged("#9cc0d0", 6) + ' stroke-linejoin="round"') + line("M-25-40L-19 30", "#fff", 6, 'opacity=".8"')


def cup(filling):
    return path("M34-22Q66-24 58 4Q52 24 26 24", "none", edged("#dcd8cc", 9)) + path("M-42-30H40Q40 40 12 46H-14Q-42 40-42-30z", "#f4f1ea", edged("#a8a49a", 4)) + oval(-1, -30, 41, 9, filling) + path("M-60 48H58Q40 62-1 62T-60 48z", "#dcd8cc")


def egg_tray(eggs):
    hollows = [(x, y) for y in (-12, 16) for x in (-38, 0, 38)]
    return path("M-64-28H64L58 44H-58z", "#9a9488", edged("#6a6458", 5)) + "".join(oval(x, y + 6, 17, 11, "#6a6458") for x, y in hollows) + "".join(
        oval(x, y - 4, 14, 18, "#f6e4cc", edged("#c8a888", 3)) for x, y in hollows[:eggs])


def open_suitcase(colour, lid, edge):
    return (path("M-60-2L-52-58H52L60-2z", lid, edged(edge, 6)) + path("M-46-10L-40-48H40L46-10z", "#c8b890") + box(-62, -2, 124, 58, colour, 8, edged(edge, 5))
            + path("M-54 0H54L46 14H-46z", DARK) + line("M-18 34q18 16 36 0", edge, 8) + box(-44, 20, 14, 12, BRASS, 2) + box(30, 20, 14, 12, BRASS, 2))


def hollow(x, width, y, height, frame, edge):
    """A box without its front. What lies in it stands on its floor."""
    left, right, top, foot = x + 7, x + width - 7, y + 7, y + height - 5
    return (box(x, y, width, height, frame, 3, edged(edge, 3)) + path(f"M{left} {top}H{right}V{foot}H{left}z", shade(edge, 0.7)) + path(f"M{left} {foot}L{left + 12} {foot - 18}H{right - 12}L{right} {foot}z", shade(frame, 1.2))
            + box(left + 12, top + 8, right - left - 24, foot - top - 26, DARK))


def petri_dish(filling=""):
    glass = "M-62-10V20Q-58 46 0 46T62 20V-10Q58 10 0 10T-62-10z"
    return (oval(0, 22, 54, 18, "#eef8fc") + filling + path(glass, "#bfe0ea", 'opacity=".45"') + path(glass, "none", edged("#5a9cb4", 5)) + oval(0, -10, 62, 20, "none", edged("#5a9cb4", 5))
            + line("M-50 6V20", "#fff", 6))


def ice_bag(filling=""):
    return path("M-20-34Q-66-6-50 46Q-46 62-28 62H28Q46 62 50 46Q66-6 20-34z", "#cfeaf6", 'opacity=".55"') + filling + path("M-20-34Q-66-6-50 46Q-46 62-28 62H28Q46 62 50 46Q66-6 20-34z", "none", edged("#5a9cc0", 6)) + (
        path("M-14-34Q-34-58-26-62Q0-52 26-62Q34-58 14-34z", "#e4f4fa", edged("#5a9cc0", 5)) + line("M-20-34H20", "#3a7ab8", 10) + line("M-38 8Q-42 26-36 42", "#fff", 6))


def leaves(*more):
    return "".join(oval(x, y - rim, r - rim, r - rim, colour) for colour, rim in (("#5d9921", 0), ("#8bc02b", 7))
                   for x, y, r in ((-44, 34, 24), (44, 34, 24), (-42, -2, 26), (42, -2, 26), (-20, -32, 28), (20, -32, 28), *more))


def pasted(*cuttings):
    """Each is a letter, its place, and how it is turned."""
    kinds = {"A": ("#c8dcb8", "M-6 7L0-7L6 7M-3 2H3"), "E": ("#d8e4ec", "M5-7H-5V7H5M-5 0H3"), "I": ("#f0b8a0", "M0-7V7"), "L": ("#e8c860", "M-5-7V7H5"), "N": ("#e8c860", "M-5 7V-7L5 7V-7"),
             "S": ("#d8e4ec", "M5-7H-5V0H5V7H-5"), "T": ("#ffffff", "M0-7V7M-6-7H6"), "V": ("#f0b8a0", "M-6-7L0 7L6-7")}
    return box(-50, -62, 100, 124, "#f4efe2", 3, edged("#a8a08c", 4)) + "".join(
        f'<g transform="translate({x} {y}) rotate({turn})">{box(-11, -12, 22, 24, kinds[letter][0], 2) + line(kinds[letter][1], INK, 4)}</g>' for letter, x, y, turn in cuttings)


def laughing(x, skin, coat, hair):
    return (f'<g transform="translate({x} 8) scale(.72)">' + path("M-44 60Q-42 26 0 24Q42 26 44 60z", coat) + hair + oval(0, -4, 23, 26, skin)
            + line("M-15-8Q-10-14-5-8M5-8Q10-14 15-8", INK, 3) + path("M-12 2H12Q8 16 0 16Q-8 16-12 2z", "#8c2f39") + "</g>")


SKULL_SHAPE = path("M-14 16Q-32 8-30-12Q-26-38 0-38Q26-38 30-12Q32 8 14 16V34H-14z", "none", edged("#a39c88", 5) + ' stroke-linejoin="round"') + oval(-11, -8, 6, 7, "#a39c88") + oval(11, -8, 6, 7, "#a39c88")
TREE_SHAPE = path("M0-40L-22-10H-10L-32 20H32L10-10H22zM0 20V38", "none", edged("#a39c88", 5) + ' stroke-linejoin="round"')


def photo(behind):
    return box(-62, -58, 124, 116, behind, 2, edged("#f4efe2", 9))


def lineage(twig, leaf):
    """A family tree in inlaid wood. The newest branches are at the top."""
    old, ends = shade(WOOD, 0.8), (-38, 0, 38)
    return (box(-64, -60, 128, 120, shade(WOOD, 2), 5, edged(WOOD, 8)) + "".join(line(f"M{x}-8V-34", twig, 6) + box(x - 14, -46, 28, 16, leaf, 4) for x in ends)
            + line("M0 50V0M0 34Q-38 34-38 0M0 34Q38 34 38 0", old, 8) + "".join(box(x - 14, -10, 28, 16, "#f4e6cc", 4) for x in ends))


def red_cross(y, size=1.0):
    return f'<g transform="translate(0 {y}) scale({size})">' + path("M-8-24H8V-8H24V8H8V24H-8V8H-24V-8H-8z", RED) + "</g>"


def helmet(visor):
    edge = edged(shade(STEEL, 0.55), 5)
    return (line("M0-48Q-40-66-58-34", RED, 13) + path("M-40 56V-6Q-40-52 0-52T40-6V56Q0 64-40 56z", STEEL, edge) + path("M-32 2H32V38Q0 50-32 38z", DARK)
            + path(visor, shade(STEEL, 1.25), edge) + oval(-38, -4, 6, 6, BRASS) + oval(38, -4, 6, 6, BRASS))


def rolltop(front):
    return box(-62, -58, 124, 116, shade(WOOD, 1.2), 8, edged(shade(WOOD, 0.6), 6)) + front + box(26, 32, 20, 16, INK, 3, edged(BRASS, 5))


EYE = (path("M-64 0Q-34-44 0-44T64 0Q34 44 0 44T-64 0z", BRASS, edged(shade(BRASS, 0.55), 6)) + path("M-50-1Q-26-30 0-30T50-1Q26 30 0 30T-50-1z", shade(BRASS, 0.7))
       + oval(0, 0, 25, 25, shade(BRASS, 1.25), edged(shade(BRASS, 0.55), 5)) + oval(0, 0, 11, 11, DARK) + oval(-9, -10, 5, 5, "#fff4d0"))
TRIANGLE = path("M0-56L62 56H-62z", BRASS, edged(shade(BRASS, 0.55), 6) + ' stroke-linejoin="round"') + path("M0-36L44 46H-44z", "none", edged(shade(BRASS, 1.35), 3))
INVITATION = box(-56, -58, 112, 80, "#f4efe2", 4, edged(BRASS, 5)) + line("M-38-38H38M-38-22H38M-38-6H4", "#8a7a68", 4) + oval(34, 0, 11, 11, RED)
PEG = path("M-17-58H17L13 34L0 62L-13 34z", shade(WOOD, 1.7), edged(shade(WOOD, 0.9), 5) + ' stroke-linejoin="round"') + line("M-4-46V30M7-40V20", shade(WOOD, 1.3), 3)
DOME = "M-52 60V-8A52 52 0 0 1 52-8V60z"
COAT = "M-20-60H20L44-46L58 14L42 20L34-18L40 62H-40L-34-18L-42 20L-58 14L-44-46z"
SACK = path("M-26-44Q-66 30-40 60H40Q66 30 26-44z", "#9a7a54") + path("M-34-62H34L24-42H-24z", "#b8966c") + line("M-26-42H26", DARK, 6) + oval(0, 14, 24, 22, "#5a4030")
HEDGE = leaves((0, 34, 30), (0, 2, 32)) + line("M-46-2l8-8M-14 22l9 7M18-10l-8-7M40 26l-9 6M-22-34l7 8M26-36l8 6M-36 40l8-5M10 46l8-7", "#3e6a14", 4)
SCRAP = path("M-50-40L-20-52L6-38L34-50L52-20L40 6L54 34L20 48L2 36L-30 52L-52 24L-40 0z", "#26386e", edged("#16224a", 6)) + line("M-30-20L30 26M-36 10L6 34M0-30L40-2", "#3e549a", 5)
POMMEL = oval(46, -44, 18, 18, BRASS, edged(shade(BRASS, 0.6), 3)) + anchor(46, -43, 0.9, INK)
SHEATH = path("M10-42L42-10Q10 44-50 56Q-60 60-56 50Q-44-10 10-42z", LEATHER) + line("M2-24L24-2", shade(LEATHER, 1.5), 6) + turned(45, anchor(0, 16, 1.5, BRASS))

OBJECTS = {
    "air_tanks": "".join(box(x, -40, 40, 100, "#e8b84a", 18) + box(x, 6, 40, 12, DARK) + box(x + 12, -54, 16, 16, STEEL, 3) for x in (-44, 4)) + line("M-24-54H24", STEEL, 7) + line("M0-54Q60-64 58-10", INK, 6),
    "antique_box": path("M-60-10L-48-54H48L60-10z", "#463830", edged("#1c1410", 5)) + "".join(box(x, y, 17, 15, colour, 2) for x, y, colour in ((-32, -48, "#8a7a5c"), (-10, -48, "#6a5c48"), (12, -48, "#8a7a5c"), (-34, -30, "#6a5c48"), (14, -30, "#8a7a5c")))
                   + box(-62, -10, 124, 66, "#2e2420", 5, edged("#1c1410", 5)) + line("M-44-8V52M44-8V52", "#6a5a3c", 7) + box(-11, -4, 22, 24, "#8a7448", 3),
    "arm_cuff": line("M34 14Q64 20 50 44", INK, 6) + oval(38, 48, 14, 14, "#f4f1ea", edged(STEEL, 5)) + line("M38 48L45 41", RED, 4) + box(-62, -46, 108, 66, "#3a6ea8", 12, edged("#234a78", 5)) + box(-54, -38, 26, 50, "#6a9ad0", 5)
                + line("M-16-28H34M-16-13H34M-16 2H34", "#2f5c90", 4),
    "bare_door": box(-46, -62, 92, 126, WOOD, 3, edged(shade(WOOD, 0.6), 6)) + "".join(box(-32, y, 64, tall, shade(WOOD, 1.25), 3) for y, tall in ((-50, 48), (10, 42))) + oval(34, 4, 4, 4, DARK),
    "bearded_man": box(-60, -58, 120, 116, "#9cc4d0", 10) + path("M-50 58Q-46 24 0 22Q46 24 50 58z", "#4b2a5e") + path("M-14 24H14L0 54z", "#e8c15a") + path("M-27 0Q-36-46 0-46Q36-46 27 0z", "#c9ccd2") + oval(0, -6, 22, 26, "#f0c8a0")
                   + path("M-23-4Q-24 34 0 34Q24 34 23-4Q12 8 0 8Q-12 8-23-4z", "#c9ccd2") + path("M-23-14Q-12-36 8-32Q24-28 23-12Q2-18-2-26Q-8-16-23-14z", "#c9ccd2") + line("M-6 17q6 4 12 0", "#8c2f39", 3) + oval(-8, -9, 2.5, 3.5, INK) + oval(8, -9, 2.5, 3.5, INK),
    "bench": line("M-52 16V60M52 16V60M-38 16V50M38 16V50", shade(WOOD, 0.75), 7) + box(-54, 42, 108, 6, WOOD) + path("M-54 0H54L66 12H-66z", shade(WOOD, 1.3)) + box(-66, 11, 132, 9, WOOD, 2) + "".join(
        path(leaves, "none", edged(LEAF, 7) + ' stroke-linecap="round"') + path(f"M{x - 14}-18H{x + 14}L{x + 10} 6H{x - 10}z", "#b8643c") + box(x - 16, -22, 32, 8, "#c8744a", 2)
        for x, leaves in ((-38, "M-38-22V-56M-38-24Q-54-32-56-48M-38-24Q-22-32-20-48"), (4, "M4-22Q-8-34-10-44M4-22Q16-34 18-44"), (42, "M42-22V-50M42-34L54-44M42-30L30-40"))),
    "binoculars": "".join(box(x, -34, 46, 78, INK, 12) + box(x + 8, -52, 30, 24, shade(STEEL, 0.8), 6) + oval(x + 23, 42, 21, 12, "#6fd0a0", edged(STEEL, 5)) for x in (-54, 8)) + box(-14, -20, 28, 30, STEEL, 4) + oval(0, -4, 7, 7, BRASS),
    "black_coat": path(COAT, "#2c2c36", edged(INK, 4) + ' stroke-linejoin="round"') + path("M-20-60L0-30L20-60", "#40404e", edged(INK, 3)) + line("M0-30V60", INK, 3)
                  + "".join(oval(8, y, 3, 3, "#8a8a9a") for y in (-14, 6, 26)) + line("M-30 6H-14M18 34H30", INK, 4),
    "black_stick": memory_stick("#4a5260"),
    "blown_curtain": path("M-64-62H-38Q-36-4 22 28Q14 40 12 56Q-8 38-24 54Q-38 46-48 62H-64z", "#7a323c") + line("M-52-60Q-52 10-24 50M-44-60Q-42 0 10 48", "#5e2630", 2),
    "blue_key": memory_stick("#3a80d0", oval(-26, 0, 9, 9, "none", edged("#ffe08a", 6)) + line("M-16 0H12M10 0V10M1 0V8", "#ffe08a", 6)),
    "boards": turned(-8, f'<g transform="translate(0 -36)">{board()}</g>') + turned(5, board("#7a5238")) + turned(-4, f'<g transform="translate(0 38)">{board()}</g>'),
    "boathouse_photo": photo("#6d4c36") + box(-14, -46, 28, 24, "#a9d8ea", 0, edged("#d9c9a8", 3)) + line("M-52-10H52M-52 26H52", "#b08a5a", 5) + oval(-34, -22, 9, 9, "#f4efe2", edged(BRASS, 4)) + box(28, -26, 16, 14, RED, 3)
                       + box(-44, 8, 22, 16, BRASS, 3) + path("M-8 24V4H4V14H14V24z", "#5a4030") + box(26, 6, 18, 18, "#e8843c", 3),
    "bonds": "".join(line(f"M-62 {y}Q0 {y + 22} 62 {y}", colour, width) for y in (-34, -8, 18) for colour, width in (("#7a5c3a", 20), (CORD, 14))) + line("M-8 34l-16 26M6 36l12 24", CORD, 9),
    "book_drawing": path("M-50-60L46-62L52 58L-46 62z", "#f0e2bc", edged("#a88a58", 4)) + path("M-30-32L32-34L36 42L-28 44z", "none", edged(INK, 4)) + line("M-20-32L-18 43", INK, 4) + path("M10-16L28 22H-8z", "none", edged(INK, 4)) + path("M0 10Q10 0 20 10Q10 20 0 10z", "none", edged(INK, 3)) + oval(10, 10, 3, 3, INK),
    "brass_eye": EYE,
    "brass_triangle": TRIANGLE + path("M-32 21Q-17-1 0-1T32 21Q17 43 0 43T-32 21z", DARK),
    "brick": path("M-58-16L-36-42H64L42-16z", "#d07a58") + path("M42-16L64-42V8L42 36z", "#8a3f28") + box(-58, -16, 100, 52, "#b05a3c", 2) + "".join(oval(x, y, 4, 3, "#8a3f28") for x, y in ((-42, 2), (-16, 22), (6, -2), (26, 18))),
    "broken_cup": path("M-56 20Q-50-14-30-24L-16-2L-2-18L6 24Q-20 52-40 46z", "#f4f1ea", edged("#a8a49a", 5)) + path("M20 34L30-8L46 6L58-6Q60 30 40 48z", "#f4f1ea", edged("#a8a49a", 5)) + path("M-8 56L8 38L22 54z", "#f4f1ea", edged("#a8a49a", 5)) + path("M-44-34q-8-22 12-24", "none", edged("#f4f1ea", 8)) + oval(8, 60, 54, 4, "#7a5238"),
    "broken_glass": path("M-14 58H34M10 58V12", "none", edged("#8cb4c4", 7) + ' stroke-linecap="round"') + path("M-26-34L-12-18L0-36L12-14L26-30L46-48Q44 8 10 14Q-22 8-26-34z", "#dff2f8", edged("#8cb4c4", 5) + ' opacity=".85"')
                    + "".join(path(shard, "#dff2f8", edged("#8cb4c4", 4)) for shard in ("M-60 56L-44 26L-34 52z", "M-58-8L-40-26L-38 0z", "M44 58L54 34L64 54z")),
    "broken_necklace": line("M-22-46Q-84 50 0 48Q62 46 46-20", CORD, 4) + "".join(oval(x, y, 10, 10, RED, edged(shade(RED, 0.6), 3)) for x, y in ((-30, -32), (-42, -13), (-46, 9), (-36, 29), (-17, 42), (6, 46), (28, 40), (43, 23), (48, 1), (12, -6), (30, -42))),
    "broth_dish": petri_dish(oval(0, 22, 52, 16, "#1fb89c")),
    "brown_bottle": box(-15, -62, 30, 20, INK, 4) + box(-11, -44, 22, 20, "#8a4a20") + box(-34, -28, 68, 90, "#8a4a20", 13, edged("#5a2c10", 5)) + box(-30, -2, 60, 42, "#f4e8c8") + line("M-18 10H18M-18 22H18M-18 33H4", "#6a5040", 4) + line("M-22-14V-10", "#d89058", 6),
    "bullet": turned(32, box(-15, -12, 30, 56, BRASS, 3) + path("M-15-12Q-14-46 0-58Q14-46 15-12z", "#b8703c") + box(-18, 42, 36, 9, shade(BRASS, 0.75), 2)),
    "burnt_sketch": path("M-62-50L-30-60L8-54L40-62L62-46L58-8L64 26L50 58L12 54L-20 62L-56 52L-62 14L-56-16z", "#2a1a10") + path("M-52-42L-26-50L8-45L38-52L52-38L48-6L54 24L42 48L10 44L-20 52L-46 42L-52 12L-46-14z", "#ead7a8", edged("#8a5a30", 5))
                    + path("M-44 34Q-6 14 44 34", "none", edged(INK, 4)) + path("M-16 24L-10-20H10L16 24z", "#f4f1ea", edged(INK, 4)) + line("M-12-2H12M-14 12H14", RED, 6) + box(-11, -34, 22, 14, "#f0d890", 2, edged(INK, 4)) + path("M-15-34L0-46L15-34z", INK)
                    + line("M-18-28L-38-34M18-28L38-34", "#c8963c", 4) + line("M22 30L34 42M34 30L22 42", RED, 6),
    "burning_yacht": '<g transform="translate(0 -12) scale(.74)">' + turned(14, path("M-50 20Q-66-22-32-46Q-30-30-16-28Q-20-52 4-64Q2-38 22-34Q50-14 34 20z", "#f08a24") + path("M-16 14V-14H20L38 14z", "#8ccbe8", edged("#f4f1ea", 6))
                     + path("M-64 12H64L46 44H-52z", "#f4f1ea", edged("#a8a49a", 4)) + line("M-56 26H54", RED, 6) + path("M-52 20Q-60-4-38-22Q-36-8-26-6Q-10 6-22 20Q-36 28-52 20z", "#ffe08a")) + "</g>" + path("M-62 14q12-9 24 0t24 0t24 0t24 0t24 0Q40 32 0 32T-62 14z", "#1a406f") + line("M-62 14q12-9 24 0t24 0t24 0t24 0t24 0", "#9cc4d8", 4),
    "cage": path(DOME, "#fff", 'opacity=".12"') + "".join(line(f"M{x} 60V{-60 + abs(x) ** 2 / 52:.0f}", BRASS, 4) for x in range(-39, 40, 13)) + path(DOME, "none", edged(BRASS, 6)) + line("M-52 4H52", BRASS, 5) + box(-58, 54, 116, 10, BRASS, 4),
    "candlestick": line("M0-40V40", BRASS, 13) + "".join(oval(0, y, across, 9, shade(BRASS, tint), edged(shade(BRASS, 0.6), 4)) for y, across, tint in ((-42, 24, 1.2), (-4, 15, 1), (22, 13, 1), (50, 42, 1.1))) + box(-11, -62, 22, 20, BRASS, 3, edged(shade(BRASS, 0.6), 4)),
    "ceiling_lights": line("M0-64V16M-48 2Q-34 40 0 16Q34 40 48 2", BRASS, 6) + "".join(box(x - 5, y - 24, 10, 24, "#f4efe2") + oval(x, y - 32, 5, 9, "#f0c050") for x, y in ((-48, 2), (-20, 22), (20, 22), (48, 2))),
    "chisel": turned(40, box(-11, 8, 22, 54, WOOD, 8, edged(shade(WOOD, 0.6), 4)) + box(-9, -2, 18, 12, BRASS, 2) + path("M-8 0V-52L8-62V0z", STEEL, edged(shade(STEEL, 0.6), 4)) + line("M-5-48L6-55", "#fff", 3)),
    "circuit_board": box(-62, -52, 124, 104, "#2f8a5a", 6, edged("#1c5a3a", 6)) + line("M-48-30H-22M-48-14H-22M-48 2H-34V34H8M20-2H48M20 12H36V36M0-24V-42H48", "#a8e0b0", 5) + box(-24, -26, 46, 42, INK, 4, edged("#6a7682", 4)) + "".join(oval(x, y, 6, 6, BRASS) for x, y in ((-48, -30), (-48, -14), (8, 34), (48, -2), (36, 36), (48, -42))),
    "clean_dish": petri_dish(),
    "cloudy_vial": turned(40, path("M-14-22V40A14 14 0 0 0 14 40V-22z", "#c9b3dc") + "".join(oval(x, y, 9, 8, "#e2d4ec") for x, y in ((-4, -8), (4, 0), (5, 17), (-5, 26), (-2, 42))) + path("M-17-50V40A17 17 0 0 0 17 40V-50", "none", edged("#6a9cb4", 5)) + box(-23, -60, 46, 11, "#9cc4d8", 5, edged("#6a9cb4", 3))),
    "coil": "".join(oval(x, y, across, 17, "none", edged(colour, width)) for x, y, across in ((0, 34, 54), (3, 20, 50), (-2, 6, 51), (2, -8, 46)) for colour, width in (("#7a5c3a", 17), (CORD, 11)))
            + "".join(line("M40-2Q66-30 34-44Q16-52 10-36", colour, width) for colour, width in (("#7a5c3a", 17), (CORD, 11))),
    "burnt_envelope": path("M-60-40H18L8-28L22-18L14-2L30 6L22 20L34 40H-60z", "#f0e6cc", edged("#8a7a5c", 5)) + line("M-56-36L-10 4L12-20", "#8a7a5c", 5) + line("M18-40L8-28L22-18L14-2L30 6L22 20L34 40", "#2a1c14", 13) + line("M10-40L0-28L14-18L6-2L22 6L14 20L26 40", "#a86a34", 4)
                      + oval(48, 36, 6, 4, "#2a1c14") + oval(56, 22, 4, 3, "#2a1c14"),
    "cosh": line("M-46 44L-8 6", shade(LEATHER, 0.7), 15) + line("M-4 2L34-34", LEATHER, 36) + line("M0-8L26-32", shade(LEATHER, 1.6), 5) + path("M-46 44q-20 4-14 14t22-4", "none", edged(DARK, 5)),
    "crank": line("M-46 38H4V-26H44", shade(STEEL, 0.6), 19) + line("M-46 38H4V-26H44", STEEL, 11) + line("M22-26H46", RED, 25) + box(-62, 28, 20, 20, STEEL, 3, edged(shade(STEEL, 0.6), 4)),
    "crowbar": line("M-46 52L34-38Q46-54 58-42", RED, 14) + line("M-50 50l-10 10M58-42l4 12", shade(RED, 0.7), 10),
    "cup": cup("#c8c2b4"),
    "cut_brow": path("M-52 62V-20Q-52-58 0-58T52-20V62z", "#e6c4ac") + path("M-62 62V-22Q-62-64 0-64T62-22V62H50V-8Q34-38-6-44Q-40-38-50-6V62z", "#dfe4ee", edged("#8a909c", 4))
                + line("M-38 32Q-26 44-14 32M14 32Q26 44 38 32", INK, 5) + line("M2-16L32-2", "#7a1c24", 13) + line("M4-15L30-3", "#d03a40", 6),
    "cut_cable": cabling(lambda y: f"M-54 {y}Q-30 {y - 14}-12 {y + 4}M54 {y + 10}Q34 {y + 22} 14 {y}"),
    "cut_page": path("M-52-62H52V62H-52zM-42-52H-6V-36H-42zM12-52H42V-40H12zM6-26H40V-12H6zM-14-26H-2V-14H-14zM-40-12H-20V4H-40zM-42 20H-12V36H-42z", "#f0ebde", 'fill-rule="evenodd"') + line("M-42-28H-22M-42-20H-22M-12-4H42M-12 4H42M-42 12H-6M-42 44H-6M-42 52H-6", "#8a867c", 4)
                + box(2, 12, 44, 44, INK) + "".join(f'<g transform="translate({x} {y})">{box(0, 0, 12, 12, "#fff") + line(letter, "#1f9a48", 2)}</g>' for x, y, letter in (
                    (4, 14, "M3 9L6 3L9 9M4 7H8"), (18, 14, "M3 3L9 9M9 3L3 9"), (4, 28, "M3 3H9M6 3V9"), (32, 28, "M4 3V9H8"), (18, 42, "M3 3L6 9L9 3"), (32, 42, "M8 3H4V9H8M4 6H7"))),
    "cut_rope": "".join(line("M-60 40Q-46 0-10 20T46 2", colour, width) for colour, width in (("#7a5c3a", 18), (CORD, 12))),
    "dictaphone": turned(14, box(-30, -54, 60, 108, INK, 10, edged("#6a7682", 5)) + box(-21, -45, 42, 28, "#c4ccd4", 4) + line("M-16-31H-10L-5-41L2-22L8-36L11-31H16", INK, 3) + oval(0, 0, 8, 8, "#56616c") + line("M-18 20H18M-18 30H18M-18 40H18", "#6a7682", 5)),
    "diggings": "".join(oval(x, y - 9, 27, 10, "#7a5c40") + oval(x, y, 24, 11, "#20160f") for x, y in ((-40, 30), (0, 48), (40, 28))) + line("M26-56L38 2", shade(WOOD, 1.5), 7) + line("M16-54L36-58", shade(WOOD, 1.3), 7) + path("M28 0L48-4L50 24L38 30L32 26z", STEEL),
    "dinghy": path("M-66-22Q0 0 66-22Q58 40 30 46H-34Q-58 40-66-22z", "#c06a3c", edged("#7a3e22", 5)) + path("M-58-18Q0 4 58-18Q0-34-58-18z", "#5a3420") + line("M-46-14H46", "#d8b080", 9) + line("M-58 12Q0 28 58 12", "#e8d8c0", 5),
    "decanter": path("M-10-38H10V-16Q44 4 46 34Q46 58 24 58H-24Q-46 58-46 34Q-44 4-10-16z", "#dff2f8", 'opacity=".5"') + path("M-38 16H38Q46 54 24 55H-24Q-46 54-38 16z", "#8a1f38") + path("M-10-38H10V-16Q44 4 46 34Q46 58 24 58H-24Q-46 58-46 34Q-44 4-10-16z", "none", edged("#9cc0d0", 6))
                + oval(0, -50, 13, 12, "#dff2f8", edged("#9cc0d0", 5)) + line("M-14-4Q-28 4-32 14", "#fff", 5),
    "door_handle": box(-34, -58, 36, 116, BRASS, 14) + line("M-16-18H48", shade(BRASS, 0.8), 18) + oval(-16, 24, 6, 6, DARK) + line("M-16 26v12", DARK, 6),
    "drape": path("M-56 62Q-58-10-40-34Q-20-62 0-62Q20-62 40-34Q58-10 56 62Q42 50 28 60Q14 50 0 60Q-14 50-28 60Q-42 50-56 62z", CLOTH) + line("M-30-26Q-42 10-34 48M0-50V46M30-26Q42 10 34 48", shade(CLOTH, 0.75), 5),
    "drape_up": path("M-50-36Q-40-62 0-62Q40-62 50-36Q54-18 30-22Q0-10-30-22Q-54-18-50-36z", CLOTH) + line("M-34-40Q0-30 34-40", shade(CLOTH, 0.75), 5),
    "drilled_tank": box(-42, -52, 84, 110, "#3a8fd0", 12, edged("#24506e", 5)) + oval(0, -50, 42, 11, "#6ab4e8", edged("#24506e", 5)) + line("M-42-14H42M-42 26H42", "#24506e", 5) + oval(-21, 6, 8, 8, INK)
                    + oval(17, 6, 19, 19, "#f4f1ea", edged(RED, 6)) + line("M17 6V-6M17 6L25 10", INK, 4) + line("M-6-12L4-6M40-12L30-6M-6 24L4 18M40 24L30 18", "#d8d4c4", 7),
    "duck_coat": path(COAT, "#3f86c8", edged("#24506e", 4) + ' stroke-linejoin="round"') + line("M0-58V60", "#24506e", 3) + "".join(
        oval(x, y, 9, 6, "#ffd23c") + oval(x + 7, y - 7, 5, 5, "#ffd23c") + path(f"M{x + 11} {y - 9}l7 3l-7 3z", "#f08a24") for x, y in ((-20, -24), (16, -8), (-20, 16), (16, 34), (-18, 50))),
    "duct_plan": box(-64, -56, 128, 112, "#2f66a8", 3, edged("#dce8f4", 5)) + "".join(line("M-46 36H-20V-8H14V-38H48M-46-38H-20V-8M14-8V34H48", colour, width) for colour, width in (("#f4f8fc", 15), ("#2f66a8", 7))),
    "earring": path("M0-6V-30Q2-58 24-54Q40-48 32-30", "none", edged(BRASS, 7)) + oval(0, -8, 8, 8, BRASS) + path("M-22 4H22L36 22L0 62L-36 22z", "#bfe9fb", edged("#3f8fb8", 5) + ' stroke-linejoin="round"') + line("M-34 22H34M-12 22L0 58L12 22L0 6z", "#5fb0d8", 4),
    "emblem": TRIANGLE + f'<g transform="translate(0 21) scale(.5)">{EYE}</g>',
    "empty_ring": oval(0, 14, 38, 38, "none", edged(shade(BRASS, 0.75), 14)) + oval(0, 14, 38, 38, "none", edged(BRASS, 8)) + path("M-18-26L-24-48L-10-38M18-26L24-48L10-38M-12-28H12", "none", edged(BRASS, 7)),
    "fallen_chair": '<g transform="translate(0 20) rotate(84) scale(.84) translate(0 75)">' + line("M-38 0V-60M38 0V-60M-38-150V-60M38-150V-60", shade(WOOD, 1.4), 11) + box(-44, -150, 88, 50, shade(WOOD, 1.7), 12) + box(-50, -72, 100, 20, "#3a6a7a", 8) + "</g>",
    "family_tree": lineage(shade(WOOD, 0.8), "#f4e6cc"),
    "finger_clip": line("M38-2Q66 4 58 58", INK, 6) + turned(12, box(-60, -34, 100, 28, "#4a8cc4", 12, edged("#245078", 5))) + turned(-12, box(-60, 6, 100, 28, "#4a8cc4", 12, edged("#245078", 5))) + oval(36, 0, 12, 16, "#245078")
                   + box(-30, -28, 30, 14, "#ff6a5a", 4),
    "first_lit_stick": light_sticks(1),
    "flotsam": turned(-14, box(-64, -20, 120, 26, "#8f8272", 12, edged("#5c5248", 4)) + oval(54, -7, 7, 12, "#c4b49c")) + turned(24, box(-40, 2, 104, 17, "#a39684", 3, edged("#5c5248", 4)) + line("M-28 10H40", "#7a6e60", 3))
               + path("M-66 50Q-54 18-30 36Q-14 14 6 34Q24 18 36 38Q58 24 66 50Q0 68-66 50z", "#3f5c34", edged("#2c4226", 4)) + line("M-42 36Q-34 46-40 55M-4 34Q4 44-4 57M34 38Q28 48 36 55", "#6a8a4c", 5),
    "folded_canvas": folded(CLOTH),
    "false_nail": path("M-24 50Q-30-10-22-34Q0-66 22-34Q30-10 24 50Q0 60-24 50z", "#6a2350", edged("#3c1230", 5)) + path("M-12 34Q-16-8-8-30", "none", edged("#b87aa0", 6)),
    "folded_red": folded("#b83a3a"),
    "folded_yellow": folded("#e0b84a"),
    "folding_screen": "".join(path(f"M{x}-{58 - dip}L{x + 42}-{46 + dip}V{58 - dip}L{x} {46 + dip}z", "#e8dcc0", edged(WOOD, 6)) for x, dip in ((-63, 0), (-21, 12), (21, 0))),
    "egg_tray": egg_tray(3),
    "forearm": path("M50-28Q10-34-18-20L-40-24Q-62-22-64-6Q-64 14-46 20L-18 18Q14 32 50 28z", "#dca884", edged("#a87858", 4)) + line("M-62-6H-44M-62 4H-42M-58 13H-42", "#a87858", 4) + path("M-12-22Q-34-48-50-42Q-56-34-38-20", "#dca884", edged("#a87858", 4)) + box(36, -36, 30, 72, "#dfe6ee", 6, edged("#9aa8b8", 4)),
    "frying_pan": turned(38, line("M40 0H82", shade(WOOD, 0.9), 15)) + oval(-10, -8, 54, 52, "#3a4048", edged("#23282e", 6)) + oval(-10, -8, 40, 38, INK),
    "fuel_puddle": path("M-62 30Q-58 10-24 14Q-6 2 18 12Q62 10 62 32Q58 54 16 50Q-10 62-30 50Q-62 50-62 30z", "#3a3340") + oval(-6, 30, 42, 13, "#7a5a8a") + oval(-10, 29, 28, 8, "#4a8a9a") + oval(-14, 28, 14, 4, "#c8a850"),
    "full_ice_bag": ice_bag("".join(turned(turn, box(x, y, 30, 30, "#eef9fd", 6, edged("#7fbcd8", 4))) for turn, x, y in ((12, -40, 20), (-10, -8, 24), (8, 14, 10), (-16, -34, -8), (14, -6, -16)))),
    "full_egg_tray": egg_tray(6),
    "funnel": path("M-58-44H58L14 8V58L-14 50V8z", STEEL, edged(shade(STEEL, 0.6), 5) + ' stroke-linejoin="round"') + oval(0, -44, 58, 14, shade(STEEL, 0.5), edged(shade(STEEL, 1.25), 6)) + line("M-34-20L-10 4", shade(STEEL, 1.35), 6),
    "furrows": line("M-40 58Q-22 0 22-58M-10 60Q10 4 44-52", "#3a2a20", 8, 'opacity=".8"'),
    "gas_bottle": box(-30, -30, 60, 92, "#3a7ab8", 16, edged("#24506e", 5)) + box(-10, -48, 20, 20, STEEL, 3) + line("M-22-54H22", BRASS, 8) + box(-30, 6, 60, 18, "#f4e8c8"),
    "glass": tumbler(),
    "glow_stick": turned(38, light_stick(True)),
    "grate": oval(0, 0, 60, 60, INK, edged(STEEL, 9)) + "".join(line(f"M{x} {-y}V{y}", STEEL, 8) for x, y in ((-36, 44), (-12, 56), (12, 56), (36, 44))) + oval(0, 0, 9, 9, BRASS),
    "green_drink": tumbler(path("M-35-30H35L27 55H-27z", "#7ac850") + "".join(oval(x, y, 4, 4, "#d4f4a8") for x, y in ((-14, 36), (2, 14), (14, 40), (-8, -8), (16, -14), (-20, 10), (6, -40), (-6, -50)))),
    "green_stick": memory_stick("#3f9a58"),
    "grille": box(-60, -58, 120, 116, INK, 6, edged(STEEL, 9)) + "".join(line(f"M-48 {y}H48", STEEL, 8) for y in range(-40, 41, 16)) + "".join(oval(x, y, 4, 4, INK) for x in (-58, 58) for y in (-56, 56)),
    "gun_case": path("M-18-22V-36H18V-22", "none", edged(shade(LEATHER, 0.7), 8)) + box(-66, -24, 132, 48, LEATHER, 8, edged(shade(LEATHER, 0.6), 5)) + line("M-64-6H64", shade(LEATHER, 0.6), 4) + box(-44, -14, 16, 18, BRASS, 3) + box(28, -14, 16, 18, BRASS, 3),
    "hairpin": turned(34, line("M-12 54V-38Q-12-58 0-58T12-38V-14Q20-6 12 4Q4 14 12 24V54", "#4a3626", 10) + line("M-12 50V-36", "#a88460", 3)),
    "hairbrush": turned(40, box(-10, 4, 20, 60, shade(WOOD, 2), 9) + box(-28, -62, 56, 76, shade(WOOD, 2.1), 26, edged(shade(WOOD, 1.4), 5)) + box(-18, -52, 36, 56, "#f4e6cc", 16)
                 + "".join(oval(x, y, 3, 3, DARK) for x in (-9, 0, 9) for y in (-42, -30, -18, -6))),
    "harmonica": box(-64, -24, 128, 48, "#c4ccd4", 12) + box(-58, -8, 116, 16, "#8a3a34", 3) + line("M-50 0H54", INK, 9, 'stroke-dasharray="1 15"'),
    "hedge": HEDGE,
    "hedge_gap": leaves() + path("M-30 62V0a30 30 0 0 1 60 0V62z", "#cdb98a", edged("#4a7a1c", 5)) + "".join(line(f"M{x} 58Q{x * 0.4} 20 {x * 0.5}-14", "#7a5c40", 6) for x in (-14, 14)),
    "helmet": helmet("M-42-8Q0-18 42-8L38 38Q0 56-38 38z") + line("M-28 6H-6M6 6H28", DARK, 7) + "".join(oval(x, y, 3, 3, DARK) for y in (22, 32) for x in (-16, 0, 16)),
    "hoop_earring": path("M-6-34V-50Q-4-62 8-60", "none", edged(BRASS, 6)) + oval(0, 6, 40, 40, "none", edged(shade(BRASS, 0.7), 13)) + oval(0, 6, 40, 40, "none", edged(BRASS, 8)) + oval(0, 46, 17, 17, "#4fc0b0", edged("#24786c", 5)) + oval(-5, 41, 4, 4, "#e8fff8"),
    "horseshoe": line("M-30-50Q-78 48 0 48T30-50", shade(STEEL, 0.6), 28) + line("M-30-48Q-75 46 0 46T30-48", STEEL, 18) + "".join(oval(x, y, 4, 4, DARK) for x, y in ((-40, -22), (-46, 6), (-28, 36), (28, 36), (46, 6), (40, -22))),
    "ice_bag": ice_bag(),
    "inhaler": box(-10, -62, 30, 30, "#c4ccd4", 5) + path("M-18-42H28V44Q28 54 18 54H-54V20H-18z", "#3a7ab8") + box(-62, 16, 14, 42, "#dce4ea", 4),
    "invitation": INVITATION + path("M-30 62Q-34 30-16 24V2Q-6-10 4 2V24Q40 24 40 62z", "#dca884", edged("#a87858", 4)),
    "invitation_card": INVITATION,
    "lamp_glow": oval(0, 0, 64, 32, "#cfeef8", 'opacity=".25"') + oval(0, 0, 40, 19, "#eafaff", 'opacity=".5"'),
    "lens": oval(0, 0, 60, 56, "#e8ecec", edged(shade(BRASS, 0.6), 8)) + oval(0, 0, 60, 56, "none", edged(BRASS, 4)),
    "light_stick": turned(38, light_stick(False)),
    "light_sticks": light_sticks(0),
    "lighter": box(-26, -6, 52, 66, "#b4bec8", 6) + turned(-60, box(-4, -42, 30, 44, "#c8d0d8", 5)) + box(-14, -20, 28, 16, "#6a7480") + path("M0-18Q-16-38 2-62Q18-36 0-18z", "#f09a30"),
    "lit_sticks": light_sticks(3),
    "live_cable": cabling(lambda y: f"M-54 {y}Q-20 {y - 20} 0 {y}T54 {y}"),
    "lying_peg": turned(76, PEG),
    "medical_case": path("M-22-32V-50H22V-32", "none", edged("#8a8478", 9)) + box(-64, -32, 128, 88, "#f4f1ea", 10, edged("#a8a49a", 5)) + line("M-61-8H61", "#c8c4ba", 4) + red_cross(25),
    "melted_can": path("M-64 34Q-62 10-34 14Q-30-14-6-12Q14-12 20 8Q40-2 48 18Q70 22 62 40Q40 60-4 56Q-54 60-64 34z", "#d8843c", edged("#8a4a1c", 5)) + path("M-40 34Q-26 12-4 18Q20 16 34 34Q20 44-4 40Q-28 46-40 34z", "#f4e8c8") + path("M-6 22Q10 26 12 36L-16 37z", RED)
                  + turned(-24, path("M-22-10Q-24-34-8-36H10Q26-32 24-8z", STEEL) + box(-8, -52, 19, 16, "#f4f1ea", 4)),
    "makeup_box": path("M-22-36V-54H22V-36", "none", edged("#8a3a5a", 8)) + box(-60, -38, 120, 94, "#b85880", 12, edged("#6e2a4a", 5)) + line("M-58-4H58", "#6e2a4a", 4) + box(-12, -14, 24, 22, BRASS, 3) + line("M-44-24H-24M24-24H44", "#e090b0", 5),
    "matches": turned(-14, line("M-28-8V-46M-4-8V-52M20-8V-44", "#e8d0a0", 7) + "".join(oval(x, y, 7, 9, RED) for x, y in ((-28, -48), (-4, -54), (20, -46))) + box(-56, -14, 112, 62, "#c8503c", 5) + box(-56, 34, 112, 14, DARK, 3) + oval(0, 10, 24, 14, "#f0d890")),
    "laughing_photo": photo("#6a86a4") + path("M-24 52Q-32-38 10-38Q52-38 44 52z", "#e6c86e") + path("M-32 54Q-30 28 10 26Q50 28 52 54z", "#d878a0") + oval(10, -4, 23, 26, "#f0cdb0")
                      + path("M-15-8Q-8-34 10-32Q28-34 35-8Q10-26-15-8z", "#e6c86e") + oval(0, -5, 8, 8, "none", edged(INK, 3)) + oval(20, -5, 8, 8, "none", edged(INK, 3)) + path("M-3 7H23Q19 19 10 19Q1 19-3 7z", "#8c2f39")
                      + path("M-66-62L-36-54V54L-66 62z", "#dcd4c0", edged("#a89c84", 3)),
    "inhaler_canister": box(-24, -34, 48, 92, "#c4ccd4", 12, edged("#7a868f", 5)) + box(-12, -52, 24, 20, "#8a949e", 4),
    "laboratory_photo": photo("#c8b08c") + box(-50, -44, 44, 30, "#e8dcc0", 2, edged("#7a6448", 4)) + line("M-28-44V-14", "#7a6448", 4) + line("M8-40H50M8-22H50", "#7a6448", 5) + "".join(box(x, -37, 8, 13, "#9c8460", 2) for x in (12, 25, 38))
                        + box(-54, 24, 108, 9, "#6a5238", 2) + line("M-44 34V52M44 34V52", "#6a5238", 7) + path("M-36-2V8L-50 24H-18L-32 8V-2z", "#f4ecd8", edged("#6a5238", 4)) + path("M4 4H14V24H4z", "#f4ecd8", edged("#6a5238", 4)) + path("M28 2H40V24H28z", "#9c8460", edged("#6a5238", 4)),
    "lapel_pin": oval(0, 0, 58, 58, BRASS, edged(shade(BRASS, 0.6), 5)) + oval(0, 0, 44, 44, "#24508c", edged(shade(BRASS, 1.3), 3)) + line("M-38 2H-20L-10-22L8 24L18 2H38", shade(BRASS, 1.45), 8),
    "latch": box(-34, -54, 68, 50, shade(BRASS, 0.8), 8, edged(shade(BRASS, 0.5), 5)) + box(-24, -22, 48, 78, BRASS, 12, edged(shade(BRASS, 0.5), 5)) + oval(0, 30, 9, 9, shade(BRASS, 0.5)) + "".join(oval(x, -40, 4, 4, DARK) for x in (-22, 22)),
    "lighthouse_photo": photo("#7fa8c0") + path("M12 54L20-22H38L46 54z", "#f4f1ea") + line("M17 8H41M14 30H44", RED, 7) + box(21, -36, 16, 14, "#f0d890") + path("M17-36L29-50L41-36z", INK)
                        + path("M-46 54Q-44 12-24 12Q-4 12-2 54z", "#2b2d36") + line("M-10 24L8 12", "#2b2d36", 8) + path("M-42 6Q-46-28-24-28Q-2-28-6 6z", "#dfe4ee") + oval(-24, -6, 13, 16, "#e6c4ac"),
    "mattress": path("M-50 12H50L66 42H-66z", "#e4dccb") + line("M-22 14L-28 41M4 14V41M30 14L36 41", "#8aa0b8", 4) + box(-66, 41, 132, 17, "#c4b8a0", 4) + path("M-46-2Q-32-8-16-3Q-13 10-19 22Q-36 27-54 22Q-54 8-46-2z", "#fff", edged("#b8b0a0", 3))
                + box(8, 14, 46, 13, "#4a7a8a", 5) + box(9, 3, 43, 13, "#5c90a0", 5),
    "milk_cup": cup("#fffdf6"),
    "mended_note": pasted(*((letter, i % 3 * 30 - 30, i // 3 * 38 - 19, 0) for i, letter in enumerate("SILENT"))),
    "metal_door": box(-62, -58, 124, 116, "#8a98a4", 10, edged("#56626c", 8)) + line("M-58-34V-14M-58 14V34", INK, 9) + line("M36-20V20", INK, 13) + line("M34-18V16", "#c4ccd4", 4),
    "metronome": path("M-44 60L-16-60H16L44 60z", shade(WOOD, 1.3), edged(shade(WOOD, 0.6), 6)) + path("M-26 36L-10-44H10L26 36z", "#f0e4c8") + line("M0 34L20-56", STEEL, 6) + box(6, -28, 18, 14, BRASS, 2),
    "mortar": line("M6-6L44-56", "#b8b4a8", 17) + path("M-54-14H54Q50 42 20 48L26 60H-26L-20 48Q-50 42-54-14z", STONE) + box(-58, -20, 116, 14, shade(STONE, 1.2), 7),
    "mothers_photo": photo("#9cc4b0") + path("M-40-8Q-46-48-14-48Q18-48 12-8z", "#3a2620") + path("M-50 54Q-48 16-14 14Q20 16 22 54z", "#f8f8f4") + line("M-14 18V52", "#b8c0c4", 3)
                     + oval(-14, -16, 19, 22, "#dca884") + oval(30, 10, 18, 18, "#3a2620") + path("M10 54Q12 30 30 30Q48 30 50 54z", "#c8503c") + oval(30, 14, 12, 14, "#dca884")
                     + "".join(oval(x, y, 2, 3, INK) for x, y in ((-21, -18), (-7, -18), (25, 12), (35, 12))) + line("M-22-7q8 8 16 0M25 20q5 5 10 0", "#8c2f39", 3),
    "nail": turned(-38, path("M-7-46H7L5 44L0 62L-5 44z", STEEL, edged(shade(STEEL, 0.5), 4) + ' stroke-linejoin="round"') + box(-22, -58, 44, 13, STEEL, 5, edged(shade(STEEL, 0.5), 4)) + line("M-2-38V36", shade(STEEL, 1.4), 3)),
    "napkin": path("M-52 6L-36-32L-10-22L8-50L30-24L54-20L44 8L58 34L22 36L2 54L-22 36L-56 40z", "#f0ece2", edged("#b0a898", 5)) + line("M-30-14L-6 8L8-30M-6 8L-34 26M-6 8L22 14L40-8M22 14L14 36", "#c8c0b0", 5),
    "navy_knife": path("M-60 60L-40 18L6-26L24-8L-20 40z", "#d4dce4", edged("#6a7682", 4) + ' stroke-linejoin="round"') + line("M-46 46L10-12", "#8a96a2", 3) + line("M18-16L36-34", DARK, 22) + line("M-2-36L34 0", BRASS, 10) + POMMEL,
    "notice_board": box(-62, -54, 124, 108, "#b8905c", 4, edged(WOOD, 9)) + box(-46, -38, 40, 48, "#f4efe2") + box(8, -30, 40, 30, "#9cc4d0") + box(0, 14, 44, 26, "#f0d890") + "".join(oval(x, y, 4, 4, RED) for x, y in ((-26, -36), (28, -28), (22, 16))),
    "open_card_box": box(-58, -60, 116, 30, "#f0b83a", 3) + box(-56, -60, 36, 12, RED, 3) + box(20, -60, 36, 12, "#7cb342", 3) + hollow(-62, 124, -46, 104, "#37474f", "#263238"),
    "open_briefcase": open_suitcase(shade(LEATHER, 1.25), LEATHER, shade(LEATHER, 0.6)),
    "open_cabinet": "".join(path(f"M{x * 48}-62L{x * 67}-52V58L{x * 48} 62z", "#455a64", edged("#263238", 3)) for x in (-1, 1)) + hollow(-50, 100, -62, 124, "#546e7a", "#37474f"),
    "open_case": path("M-56-4L-46-58H46L56-4z", shade(WOOD, 1.3), edged(shade(WOOD, 0.8), 6)) + box(-60, -4, 120, 58, shade(WOOD, 1.1), 6) + path("M-52-2H52L44 12H-44z", DARK) + box(-12, 22, 24, 12, BRASS, 3),
    "open_drawer": path("M-52-44H52L64-8H-64z", DARK, edged(shade(WOOD, 0.6), 6) + ' stroke-linejoin="round"') + box(-64, -8, 128, 56, shade(WOOD, 1.4), 5, edged(shade(WOOD, 0.6), 6)) + oval(0, 20, 10, 10, BRASS),
    "open_envelope": path("M-62-10L0-60L62-10z", "#d8d0bc", edged("#8a7a5c", 5) + ' stroke-linejoin="round"') + box(-46, -42, 92, 80, "#fff", 2, edged("#b8b0a0", 3)) + line("M-32-26H32M-32-12H32", "#a8a08c", 4)
                     + path("M-62-10L0 30L62-10V58H-62z", "#f0e6cc", edged("#8a7a5c", 5) + ' stroke-linejoin="round"') + line("M-58 54L-16 20M58 54L16 20", "#8a7a5c", 4),
    "open_food_box": path("M-44-20L-62-50H-22L-12-20zM44-20L62-50H22L12-20z", "#dcd8cc", edged("#a8a49a", 4)) + path("M-50-22H50L38 54H-38z", "#f4f1ea", edged("#a8a49a", 4)) + path("M-46-18H46L40-2H-40z", "#8a8478"),
    "open_gun_case": box(-64, -50, 128, 48, shade(LEATHER, 0.8), 8, edged(shade(LEATHER, 0.6), 5)) + box(-56, -43, 112, 36, "#7a2f38", 4) + box(-66, -2, 132, 50, LEATHER, 8, edged(shade(LEATHER, 0.6), 5)) + box(-57, 5, 114, 36, "#8f3a44", 4) + line("M-44 26H14M10 24L40 32", "#5e222a", 10),
    "open_handbag": path("M-30-8Q-30-58 0-58Q30-58 30-8", "none", edged("#e8a868", 9)) + path("M-56-10H56L62 58H-62z", "#a45c34", edged("#6e3a1e", 5)) + path("M-50-8H50L42 10H-42z", DARK) + line("M-54-10H54", "#e8a868", 7),
    "open_helmet": helmet("M-42-4Q-44-46 0-58Q44-46 42-4Q0-26-42-4z") + line("M-24-30L-8-36M8-36L24-30", DARK, 6),
    "open_makeup_box": path("M-52-4L-44-60H44L52-4z", "#b85880", edged("#6e2a4a", 5)) + path("M-38-12L-33-50H33L38-12z", "#cfe4ea") + line("M-20-18L-6-44", "#fff", 5) + box(-60, -4, 120, 60, "#b85880", 10, edged("#6e2a4a", 5)) + path("M-54-2H54L46 16H-46z", "#3a1c2a")
                       + "".join(box(x, -12, 10, 22, BRASS, 2) + box(x + 1, -20, 8, 12, colour, 3) for x, colour in ((-40, "#c8343c"), (-24, "#d8607a"), (-8, "#8a2c4a"))) + "".join(oval(x, 5, 10, 6, colour) for x, colour in ((16, "#e8b8a0"), (36, "#9a6ac0"))) + box(-12, 24, 24, 12, BRASS, 3),
    "open_medical_case": path("M-56-4L-48-60H48L56-4z", "#f4f1ea", edged("#a8a49a", 5)) + red_cross(-32, 0.8) + box(-64, -4, 128, 60, "#f4f1ea", 8, edged("#a8a49a", 5)) + box(-54, 4, 74, 42, "#24303a", 5) + line("M-46 25H10", "#3f8a68", 4) + oval(42, 14, 8, 8, RED) + oval(42, 37, 8, 8, STEEL),
    "open_money_bag": path("M-28-32Q-78 14-58 48Q-48 62-20 62H24Q54 62 60 44Q70 10 28-32z", "#fcc21b") + oval(0, -36, 40, 17, "#e8a81c") + oval(0, -36, 29, 10, DARK) + line("M16 6Q4-6-10 2Q-20 14 0 20Q20 26 12 38Q-2 48-16 36M0-8V52", "#6e4a38", 7),
    "open_parcel": path("M-52-16L-64-48H-22L-10-16zM52-16L64-48H22L10-16z", "#e0ac74", edged("#8a5c34", 4)) + box(-56, -18, 112, 76, "#c48c54", 3, edged("#8a5c34", 4)) + path("M-52-16H52L42 4H-42z", DARK),
    "open_purse": path("M-56-10Q-52-50 0-50Q52-50 56-10z", "#c8688a", edged("#8a3a5a", 5)) + path("M-56-10H56Q66 40 40 58H-40Q-66 40-56-10z", "#e088a8", edged("#8a3a5a", 5)) + path("M-50-8H50L40 8H-40z", "#3a1c2a") + line("M-54-10H54", BRASS, 6) + oval(-7, -54, 6, 6, BRASS) + oval(7, -54, 6, 6, BRASS),
    "open_ring_box": path("M-40-2L-32-46H32L40-2z", "#7a2f38", edged("#4c1820", 5)) + path("M-28-8L-23-37H23L28-8z", "#d8c0a8") + box(-44, -4, 88, 44, "#8f3a44", 6, edged("#4c1820", 5)) + path("M-36-2H36L28 12H-28z", "#d8c0a8") + line("M-14 5H14", DARK, 5),
    "open_rolltop": rolltop(box(-50, -44, 100, 66, DARK, 3) + "".join(line(f"M-48 {y}H48", shade(WOOD, 1.6), 7) for y in (-44, -35))),
    "open_suitcase": open_suitcase("#4a8cc4", "#3a78b0", "#245078"),
    "open_toolbox": path("M-58-6L-48-56H48L58-6z", "#a83a34", edged("#6e2420", 5)) + box(-62, -6, 124, 60, "#c84a42", 6, edged("#6e2420", 5)) + path("M-54-4H54L46 12H-46z", DARK) + box(-14, 22, 28, 12, "#c4ccd4", 3) + line("M-36-2L-28-26M20-2L30-22", "#c4ccd4", 7),
    "open_waffle_iron": "".join(box(-58, y, 112, 50, shade(STEEL, 0.8), 10, edged(shade(STEEL, 0.55), 5)) + box(-48, y + 8, 92, 34, INK, 4) + line("".join(f"M{x} {y + 12}V{y + 38}" for x in (-30, -12, 6, 24)) + f"M-44 {y + 25}H40", "#5a6570", 4)
                                for y in (-56, 2)) + line("M58 28H66", INK, 12),
    "orange_jacket": path("M-20-60H20L44-46L58 14L42 20L34-18L36 44H-36L-34-18L-42 20L-58 14L-44-46z", "#e06a2c", edged("#9a441a", 4) + ' stroke-linejoin="round"') + path("M-20-60L0-30L20-60", "#58a8d8", edged("#9a441a", 3)) + line("M0-30V44", "#9a441a", 3),
    "paddle": turned(42, line("M0-10V62", shade(WOOD, 1.6), 9) + path("M-18-62Q0-74 18-62L13-8H-13z", shade(WOOD, 1.9))),
    "paper_dove": path("M-62-20L-14-8L-34 44z", "#dfe6ea", edged("#8a98a4", 4)) + path("M-14-8L20-58L34 6z", "#f6f9fb", edged("#8a98a4", 4)) + path("M-34 44L-14-8L34 6L62-24L54 4L14 40z", "#eef2f5", edged("#8a98a4", 4)) + line("M-14-8L14 40M34 6L14 40", "#b4c0ca", 4),
    "password_note": box(-54, -54, 108, 108, "#f2cf5c") + path("M54 26L26 54H54z", "#c89a2c") + line("M-36-28H20", DARK, 7) + "".join(line(f"M{x}-6V18M{x - 10} 0L{x + 10} 12M{x + 10} 0L{x - 10} 12", "#3a5a8c", 5) for x in (-32, -6, 20)),
    "pasted_note": pasted(("N", -30, -36, -9), ("E", 0, -40, 6), ("V", 30, -34, -5), ("A", -28, 2, 8), ("T", 4, -2, -7), ("L", 32, 4, 10), ("S", -14, 38, -12), ("I", 20, 40, 7)),
    "peg": PEG,
    "photographs": '<g transform="scale(.85)">' + "".join(turned(turn, box(x - 38, -46, 76, 88, "#f4f1ea", 2, edged("#a8a49a", 3)) + box(x - 31, -39, 62, 60, "#9db4bf") + box(x - 25, -30, 28, 51, WOOD, 2, edged(DARK, 3)) + oval(x - 3, -4, 3, 3, BRASS)
                                  + path(f"M{x} 21Q{x}-2 {x + 14}-2T{x + 28} 21z", coat) + oval(x + 14, -12, 8, 10, "#dca884"))
                          for turn, x, coat in ((-20, -22, "#8a3a44"), (18, 22, "#4a6a44"), (0, 0, "#3a6a7a"))) + '</g>',
    "piano_keys": box(-66, -62, 132, 124, "#f4efe2", 0, edged("#1e1a20", 3)) + "".join(line(f"M{x} -60V60", "#b8b0a0", 1) for x in range(-57, 60, 9)) + "".join(box(-59 + i * 9, -60, 5, 74, "#1e1a20", 1) for i in range(13) if i % 7 not in (2, 6)),
    "pillow": path("M-62-30Q-66-44-50-40Q0-50 50-40Q66-44 62-30Q54 4 62 36Q66 50 50 46Q0 54-50 46Q-66 50-62 36Q-54 4-62-30z", "#f4f1ea", edged("#b8b0a0", 5)) + line("M-40-24Q0-34 36-26M-36 30Q-10 36 10 32", "#d8d0c0", 4),
    "pilot": box(-60, -58, 120, 116, "#9cc4d0", 10) + path("M-46 58Q-44 20 0 18Q44 20 46 58z", "#2c4468") + oval(0, -4, 21, 25, "#dca884") + path("M-27-12Q-30-42 0-42Q30-42 27-12z", "#2c4468") + line("M-24-14H24", BRASS, 6)
             + box(-28, -10, 11, 22, INK, 5) + box(17, -10, 11, 22, INK, 5) + box(-60, -58, 120, 116, "none", 10, edged("#8a8274", 9)),
    "photo_of_two": box(-62, -58, 124, 116, "#5a2f3c", 2)
                    + laughing(-26, "#e8c098", "#3f7fc0", oval(0, -42, 13, 12, "#1f1a24") + path("M-28 0Q-32-36 0-36Q32-36 28 0z", "#1f1a24"))
                    + laughing(26, "#dca884", "#9a2430", oval(0, -14, 26, 22, "#1f1a24") + path("M-27-2L-34-30L-20-30L-14-48L0-36L14-48L20-30L34-30L27-2z", "#1f1a24"))
                    + line("M-40 48L-6 40", "#e8c098", 9) + line("M-26 45L-18 43", "#b8503c", 6) + box(-62, -58, 124, 116, "none", 2, edged("#f4efe2", 9)),
    "pink_letter": box(-60, -42, 120, 84, "#f4a6c4", 6, edged("#c05a88", 5)) + line("M-56-38L0 10L56-38", "#c05a88", 5) + path("M0 30Q-30 6-18-8Q-6-16 0-2Q6-16 18-8Q30 6 0 30z", "#d8344c"),
    "pipe": turned(-44, box(-82, -8, 164, 16, STEEL, 2, edged(shade(STEEL, 0.55), 4)) + line("M-34-3H60", shade(STEEL, 1.4), 3) + box(-80, -6, 40, 12, "#5c2a26", 2) + box(60, -13, 20, 26, shade(STEEL, 0.8), 3, edged(shade(STEEL, 0.5), 4))),
    "plank": board(),
    "plum_polish": box(-13, -62, 26, 56, INK, 6) + box(-32, -8, 64, 64, "#6a2350", 12, edged("#3c1230", 5)) + line("M-18 6V36", "#b87aa0", 7),
    "pliers": line("M-4 0Q-40 20-28 56M4 0Q40 20 28 56", RED, 16) + path("M-18 4L-22-34L-2-60V0zM18 4L22-34L2-60V0z", "#9aa6b0") + oval(0, 2, 10, 10, INK),
    "portrait": box(-48, -58, 96, 116, "#d8c49c", 2, edged("#f4efe2", 9)) + path("M-30 30Q-40-44 0-44Q40-44 30 30z", "#3a2620") + path("M-38 54Q-34 24 0 24Q34 24 38 54z", "#f8f8f4") + box(-7, 8, 14, 22, "#d09a78") + oval(0, -8, 19, 24, "#dca884")
                + path("M-20-14Q-12-34 4-32Q20-30 20-12Q4-16-2-24Q-8-14-20-14z", "#3a2620") + line("M-8 4q8 7 16 0", "#8c2f39", 3) + oval(-7, -9, 2, 3, INK) + oval(7, -9, 2, 3, INK) + line("M-9 26Q0 40 9 26", BRASS, 3) + oval(23, 42, 4, 4, BRASS),
    "pruned_tree": lineage(DARK, DARK),
    "purple_folder": path("M-58-42H-14L-4-28H58V46H-58z", "#5a3a86") + path("M-46-26H44V20H-46z", "#f4f1ea") + path("M-64 50L-52-10H64L54 50z", "#8a5cc4", edged("#5a3a86", 4)),
    "rain": "".join(line(f"M{x} {y}l-8 26", "#cfe6f4", 3, 'opacity=".7"') for x, y in ((-50, -60), (-20, -44), (12, -62), (44, -48), (62, -20), (-36, -8), (-4, 4), (28, -14), (50, 22), (-56, 30), (-24, 34), (10, 36))),
    "receiver": line("M24-30V-58", INK, 9) + box(-34, -36, 68, 98, INK, 11, edged("#6a7682", 5)) + box(-24, -26, 48, 46, "#6fd0a0", 4) + line("M-24-3H24M0-26V20", "#3f8a68", 3) + "".join(oval(x, 40, 6, 6, "#c4ccd4") for x in (-18, 0, 18)),
    "record": oval(0, 0, 60, 60, INK) + "".join(oval(0, 0, across, across, "none", edged("#56616c", 2)) for across in (52, 44, 36, 28)) + oval(0, 0, 20, 20, RED) + oval(0, 0, 4, 4, "#f4efe2"),
    "record_player": box(-66, 0, 132, 50, WOOD, 6, edged(shade(WOOD, 0.6), 5)) + "".join(oval(x, 28, 7, 7, BRASS) for x in (-46, -24)) + path("M-66 2L-52-44H52L66 2z", shade(WOOD, 1.4), edged(shade(WOOD, 0.6), 5)) + oval(-10, -20, 44, 18, "#8a9298")
                     + oval(-10, -20, 5, 3, DARK) + line("M48-34L40-10L22-8", "#dce4ea", 6) + oval(48, -34, 8, 6, "#dce4ea"),
    "record_shelf": box(-62, -56, 124, 116, WOOD, 4, edged(shade(WOOD, 0.6), 7)) + "".join(box(-54 + i * 9, y, 7, 40, colour) for y in (-46, 8) for i, colour in enumerate(("#8a3a44", "#d8c8a0", "#3a6a7a", "#b08a40", INK, "#4a6a44") * 2)) + line("M-60 0H60", shade(WOOD, 0.6), 7),
    "remote": turned(28, box(-23, -62, 46, 124, INK, 12, edged("#6a7682", 4)) + oval(0, -46, 7, 7, RED) + oval(0, -20, 15, 15, "#56616c") + oval(0, -20, 6, 6, "#c4ccd4") + "".join(oval(x, y, 4.5, 4.5, "#c4ccd4") for y in (8, 22, 36, 50) for x in (-12, 0, 12))),
    "rifle": line("M-66-6H10", STEEL, 9) + box(-22, -28, 46, 12, STEEL, 6) + path("M-10-14H26L66 6V34L26 10H-10z", WOOD) + line("M4 12q2 16 16 8", INK, 5),
    "ring_box": path("M-40-6L-32-40H32L40-6z", "#7a2f38", edged("#4c1820", 5)) + box(-44, -8, 88, 44, "#8f3a44", 6, edged("#4c1820", 5)) + box(-9, -2, 18, 12, BRASS, 3),
    "rolltop": rolltop("".join(line(f"M-46 {y}H46", shade(WOOD, 1.7), 7) for y in range(-42, 21, 10))),
    "rope_end": turned(-20, line("M-52 0H20", "#7a5c3a", 44) + line("M-52 0H20", CORD, 36) + "".join(line(f"M{x}-16l18 32", "#7a5c3a", 5) for x in range(-58, 14, 14)) + box(24, -22, 20, 44, "#f0dcb4", 4, edged("#7a5c3a", 4))
                       + line("M40-16Q52-26 62-18M42 14Q54 12 60 26", CORD, 5)),
    "rubber_stamp": path("M-12-30H12L18 18H-18z", INK) + oval(0, -38, 24, 22, INK) + oval(-8, -45, 7, 6, "#8a949e") + box(-50, 16, 100, 26, BRASS, 5) + box(-46, 42, 92, 16, RED, 2),
    "sack": SACK,
    "sacks": "".join(f'<g transform="translate({x} {y}) scale(.46)" stroke="#5a4028" stroke-width="5">{SACK}</g>' for x, y in ((-22, -28), (22, -28), (-43, 30), (0, 32), (43, 30))),
    "scrap": SCRAP,
    "seedlings": box(-64, -50, 128, 108, "#dff2f8", 8, edged("#8ab4c8", 6)) + "".join(box(x - 12, y, 24, 16, "#5a3a28", 4) + line(f"M{x} {y + 4}v-10", LEAF, 4) + "".join(
        f'<g transform="translate({x} {y - 6}) rotate({turn})">{oval(0, -7, 4, 7, "#5ab04a")}</g>' for turn in (-70, 0, 70)) for y in (-24, 10, 40) for x in (-45, -15, 15, 45)),
    "sheath": SHEATH,
    "sheathed_knife": SHEATH + line("M26-26L40-40", DARK, 20) + line("M16-36L36-16", BRASS, 9) + POMMEL,
    "sheet": path("M-58-58Q-26-64 4-57Q36-63 62-54Q68-6 64 46Q44 62 20 54Q-6 64-30 56Q-50 64-64 52Q-54 0-58-58z", "#f0ece2", edged("#b8b0a0", 3)) + line("M-40-40Q-32 0-42 42M-6-44Q2-4-8 40M32-42Q40 0 30 40", "#d4ccbc", 4),
    "shelf": box(-62, -60, 124, 122, DARK, 3, edged(WOOD, 8)) + line("M-58 0H58", WOOD, 8) + path("M-44-6Q-58-28-40-44V-52H-26V-44Q-8-28-22-6z", "#b8643c") + "".join(box(x, -44, 9, 38, colour) for x, colour in ((2, "#8a3a44"), (13, "#3a6a7a"), (24, "#b08a40")))
             + oval(46, -18, 9, 12, BRASS) + oval(-32, 34, 18, 18, "#3a7ab8") + path("M-44 56H-20L-32 46z", BRASS) + box(2, 30, 48, 26, "#8a6a48", 3) + line("M2 42H50", BRASS, 4),
    "shovel": line("M38-50L-10 8", shade(WOOD, 1.4), 11) + line("M26-60l24 20", shade(WOOD, 1.2), 11) + path("M8 16L-18-8Q-52 12-60 58Q-16 56 8 16z", STEEL),
    "shut_drawer": box(-64, -34, 128, 68, shade(WOOD, 1.4), 5, edged(shade(WOOD, 0.6), 6)) + box(-52, -23, 104, 46, "none", 3, edged(shade(WOOD, 1.1), 4)) + oval(0, 0, 10, 10, BRASS),
    "shut_record_player": box(-66, 0, 132, 50, WOOD, 6, edged(shade(WOOD, 0.6), 5)) + "".join(oval(x, 28, 7, 7, BRASS) for x in (-46, -24)) + path("M-66 2L-58-30H58L66 2z", shade(WOOD, 1.4), edged(shade(WOOD, 0.6), 5)) + box(-12, -4, 24, 12, BRASS, 3),
    "shut_eyes": "".join(oval(x, y, 25, 33, "#ffcf8c") + line(f"M{x - 16} {y}Q{x} {y + 16} {x + 16} {y - 3}", DARK, 7) for x, y in ((-43, 8), (43, -8))),
    "signature": line("M-60 10Q-44-46-32-22T-34 26Q-16-12-4 2T16 0Q26-16 34 2T62-8", "#1c2c5c", 5) + line("M-48 40Q4 26 56 32", "#1c2c5c", 3),
    "skull_socket": oval(0, 0, 60, 60, INK) + SKULL_SHAPE,
    "spray_can": box(-11, -62, 22, 16, "#f4f1ea", 4) + path("M-30-26Q-28-46-14-46H14Q28-46 30-26z", STEEL) + box(-30, -26, 60, 88, "#d8843c", 6, edged("#8a4a1c", 5)) + box(-30, 0, 60, 32, "#f4e8c8") + path("M0 4L14 28H-14z", RED) + "".join(oval(x, y, 3.5, 3.5, "#cfe6f4") for x, y in ((-26, -56), (-38, -62), (-38, -50), (-50, -56))),
    "spring": turned(24, "".join(oval(0, y, 34, 11, "none", edged(colour, width)) for y in range(-48, 49, 16) for colour, width in ((INK, 10), ("#b4bec8", 5)))),
    "stained_top": path("M-26-54H26L64-26L50 2L34-6V56H-34V-6L-50 2L-64-26z", "#cfe0f0", edged("#5a82a8", 5) + ' stroke-linejoin="round"') + path("M-26-54Q0-24 26-54", "#9cb8d4", edged("#5a82a8", 5))
                   + path("M-12-18Q8-30 16-10Q26 8 12 16Q16 42 4 40Q-4 38-4 22Q-22 14-12-18z", "#9c2038") + oval(20, 28, 5, 6, "#9c2038") + oval(-18, 30, 4, 5, "#9c2038"),
    "stave": box(-64, -60, 128, 120, "#10262f", 8, edged(STEEL, 7)) + "".join(line(f"M-48 {y}H48", "#c8d8e2", 3) for y in range(-32, 33, 16)) + line("M-26 38V-2", "#ffe3a0", 4) + oval(-34, 40, 9, 7, "#ffe3a0"),
    "steel_safe": box(-62, -60, 124, 120, "#74808a", 8, edged("#343c44", 7)) + box(-46, -34, 70, 26, DARK, 3) + "".join(box(x, -30, 13, 18, "#eee6d0", 2) for x in (-43, -26, -9, 8)) + line("M48-36V-14M48 14V36", "#343c44", 9),
    "stick_port": box(-30, -14, 60, 28, INK, 4, edged("#56626c", 6)) + box(-19, -3, 38, 7, "#c4ccd4", 2),
    "storm_cloud": path("M-44 40Q-66 36-62 14Q-58-6-38-6Q-34-36-4-36Q20-38 28-16Q58-18 60 10Q62 38 38 40z", "#4a525e", edged("#343a44", 5)) + line("M-34 26Q-14 12 4 24Q22 10 46 22", "#6a7482", 6),
    "stun_gun": turned(12, line("M-15-40V-28M15-40V-28", "#9aa6b0", 9) + path("M-13-44L-5-54L4-42L13-50", "none", edged("#3fb4f0", 6)) + box(-27, -28, 54, 82, INK, 11, edged("#56616c", 5)) + box(-14, -16, 28, 16, "#e8c03c", 3) + oval(0, 14, 8, 8, RED) + line("M-12 32H12M-12 42H12", "#56616c", 5)),
    "sugar_bowl": path("M-48-8H48Q46 40 20 50H-20Q-46 40-48-8z", "#f4f1ea", edged("#a8a49a", 4)) + "".join(box(x, y, 20, 20, "#fff", 3, edged("#c8c2b4", 3)) for x, y in ((-36, -24), (-10, -28), (16, -24), (-22, -42), (4, -44))) + line("M-46 8H46", "#7fa8c0", 5),
    "surgical_tape": box(-62, -16, 124, 32, "#f4efe2", 5, edged("#b8b0a0", 4)),
    "swab": line("M-52 54L28-28", shade(CORD, 1.25), 8) + line("M32-32L48-48", "#b8c0c8", 26) + line("M32-32L48-48", "#fff", 20),
    "table_lamp": '<radialGradient id="lamplight"><stop offset=".3" stop-color="#ffe9b0" stop-opacity=".5"/><stop offset="1" stop-color="#ffe9b0" stop-opacity="0"/></radialGradient>' + oval(0, -4, 66, 60, "url(#lamplight)") + line("M0 0V50", BRASS, 9) + path("M-26-50H26L44 4H-44z", "#ffe9b0") + oval(0, 54, 30, 9, BRASS),
    "tied_peg": PEG + "".join(line(f"M-17 {y}Q0 {y + 9} 17 {y}", colour, width) for y in (-26, -14, -2) for colour, width in (("#7a5c3a", 12), (CORD, 8))) + line("M17-14Q40-20 64-44", "#7a5c3a", 12) + line("M17-14Q40-20 64-44", CORD, 8),
    "tongs": line("M-20 54Q-36 4 0-54Q36 4 20 54", "#b4bec8", 9) + oval(-19, 56, 11, 7, "#b4bec8") + oval(19, 56, 11, 7, "#b4bec8"),
    "torch": line("M-36 56L10-10", shade(WOOD, 1.2), 16) + path("M-4-2L24 18L50-30L18-52z", "#b8a888", edged("#6a5c48", 5)) + line("M2-14L32 4M12-30L40-10", "#6a5c48", 4) + path("M18-52L50-30L46-46L34-58z", INK),
    "torn_floor": path("M-46 4L-24 8L-4 2L16 8L46 3L58 34L30 31L6 40L-24 33L-60 37z", "#120c08", edged(shade(WOOD, 0.7), 4)) + line("M-26 10L-32 31M14 10L18 33", shade(WOOD, 0.55), 7)
                  + f'<g transform="translate(-24 -4) rotate(-14) scale(.62)">{board()}</g><g transform="translate(18 50) rotate(7) scale(.62)">{board()}</g>',
    "torn_hedge": HEDGE + f'<g transform="scale(.5)">{SCRAP}</g>',
    "tissues": box(-58, -8, 116, 62, "#7fb8c8", 6, edged("#4a8498", 5)) + oval(0, -6, 34, 9, "#3a6a7a") + path("M-24-6Q-34-44-10-40Q0-64 14-42Q36-46 24-6z", "#f8f8f4", edged("#b8c0c4", 4)),
    "tree_socket": oval(0, 0, 60, 60, INK) + TREE_SHAPE,
    "trolley": line("M-54-44V40M54-44V40M54-44l12-12", STEEL, 7) + box(-60, -34, 120, 9, WOOD, 3) + box(-60, 20, 120, 9, WOOD, 3) + "".join(oval(x, 50, 11, 11, INK, edged(STEEL, 4)) for x in (-46, 46))
               + path("M-34-34a26 22 0 0 1 52 0z", "#c4ccd4") + oval(-8, -58, 4, 4, "#c4ccd4") + box(30, -54, 12, 20, "#3a6a44", 3) + oval(-24, 12, 22, 7, "#f4efe2") + oval(24, 12, 22, 7, "#f4efe2"),
    "turned_handle": box(-34, -58, 36, 116, BRASS, 14) + line("M-16-18V44", shade(BRASS, 0.7), 18),
    "twisted_wire": wire("M-64-30Q0-16 64-34") + wire("M-64-8Q0-22 64-6") + wire("M-64 14Q0-4 64 12") + wire("M-6-10Q20 4 0 16T0 40L-16 58") + wire("M6-10Q-20 4 0 16T0 40L18 56"),
    "two_sockets": box(-66, -60, 132, 120, "#8b8574", 8, edged("#4a463a", 6)) + "".join(f'<g transform="translate({x} 0) scale(.5)">{oval(0, 0, 56, 56, INK) + shape}</g>' for x, shape in ((-32, SKULL_SHAPE), (32, TREE_SHAPE))),
    "ukulele": turned(36, box(-7, -62, 14, 66, shade(WOOD, 0.8), 2) + box(-12, -66, 24, 18, WOOD, 4) + path("M0-4Q30-6 26 16Q24 24 30 32Q36 62 0 62Q-36 62-30 32Q-24 24-26 16Q-30-6 0-4z", "#d89a50", edged("#8a5a28", 5))
                      + oval(0, 22, 9, 9, DARK) + box(-12, 44, 24, 6, DARK) + "".join(line(f"M{x}-60V46", "#f4efe2", 1.5) for x in (-4, 0, 4))),
    "valve": line("M-6 26H50", shade(BRASS, 0.6), 28) + line("M-6 26H50", BRASS, 20) + box(-24, -2, 40, 62, BRASS, 5, edged(shade(BRASS, 0.6), 5)) + line("M-4-4V-34", shade(BRASS, 0.7), 13) + oval(-4, -42, 44, 15, RED, edged(shade(RED, 0.6), 5)) + oval(-4, -44, 9, 5, BRASS),
    "waffle_iron": line("M50 8H66", INK, 12) + path("M-58 12Q-58-34-4-34T50 12z", STEEL, edged(shade(STEEL, 0.55), 5)) + box(-62, 12, 116, 30, shade(STEEL, 0.8), 8, edged(shade(STEEL, 0.55), 5)) + box(-50, 44, 18, 10, INK) + box(24, 44, 18, 10, INK),
    "water_bottle": box(-15, -64, 30, 18, "#3a7ab8", 4) + path("M-12-44H12Q14-30 28-18V56Q28 62 22 62H-22Q-28 62-28 56V-18Q-14-30-12-44z", "#bfe4f4", edged("#5a9cc0", 5)) + box(-28, 2, 56, 30, "#3a7ab8") + line("M-18 18q9-9 18 0t18 0", "#fff", 5),
    "water_glass": tumbler(path("M-35-30H35L27 55H-27z", "#8ccbe8")),
    "watering_can": path("M-22-28H38L44 52H-28z", "#5a9a78", edged("#38684e", 5)) + line("M-24 30L-50-18", "#5a9a78", 13) + path("M-66-14L-40-30L-44-38L-68-24z", "#38684e") + path("M-8-28Q6-62 34-50Q64-36 46 12", "none", edged("#38684e", 8)),
    "wheelbarrow": path("M-50-26H54L30 24H-30z", "#3f7d4a") + line("M30 10L66-14M-22 24L10 50M26 24l14 28", DARK, 8) + oval(-34, 42, 18, 18, INK, edged(STEEL, 5)),
    "whiskey": box(-14, -62, 28, 18, DARK, 4) + box(-10, -46, 20, 24, "#c88a3a") + box(-34, -26, 68, 88, "#c88a3a", 10) + box(-26, 0, 52, 38, "#f4e8c8", 3) + line("M-16 12H16M-10 24H10", "#8a3a34", 4),
    "wine_bottle": path("M-8-54H8V-24Q12-10 21 2Q27 10 27 22V55Q27 63 19 63H-19Q-27 63-27 55V22Q-27 10-21 2Q-12-10-8-24z", "#3f7048", edged("#1f4028", 5)) + box(-11, -63, 22, 11, "#5a9060", 3, edged("#1f4028", 4)) + box(-24, 20, 48, 28, "#f4e8c8") + line("M-12 29H12M-7 39H7", "#8a3a34", 4) + line("M-12-2Q-18 6-18 14", "#a8d0a8", 5),
    "zip": line("M-52 0H52", INK, 30) + "".join(box(x, -12 * (i % 2), 6, 12, BRASS, 1) for i, x in enumerate(range(-58, 54, 8))) + box(-16, -15, 30, 30, STEEL, 7, edged(INK, 4)) + line("M-1 10V44", STEEL, 14) + line("M-1 28V42", INK, 5),
}
