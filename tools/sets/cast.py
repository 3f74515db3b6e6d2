"""The cast share one figure and differ in colours, hair and what they wear on their heads."""
from reading import Named
from sets.grammar import MARGIN, word

PLAYER = "CHAR_RADOZ"
SVG = '<svg xmlns="http://www.w3.org/2000/svg" width="{}" height="{}" viewBox="{}"><g stroke="#241a1c" stroke-width="5" stroke-linejoin="round" stroke-linecap="round">{}</g></svg>'

# The head fills 340 x 380. Each hair-do is what lies behind the face, and what lies on it.
FRINGE = "M72 178C56 60 130 44 174 46C236 46 286 84 268 178C250 150 236 124 222 104C186 134 124 130 98 128C88 142 80 160 72 178z"
HAIR = Named("hair-do", {
    "short": ("", FRINGE),
    "bald": ("", "M72 190Q62 140 88 116L92 176zM268 190Q278 140 252 116L248 176z"),
    "long": ("M62 170C50 20 290 20 278 170L296 336Q170 352 44 336z", FRINGE),
    "bob": ("M58 170C50 20 290 20 282 170L290 280Q170 322 50 280z", "M70 176C56 24 284 24 270 176L252 132H88z"),
    "bun": ("M126 56a44 44 0 1 1 88 0z", "M72 180C54 26 286 26 268 180Q236 140 170 92Q104 140 72 180z"),
    "curls": ("M60 240a36 36 0 0 1-20-64a40 40 0 0 1 14-74a44 44 0 0 1 66-50a56 56 0 0 1 100 0a44 44 0 0 1 66 50a40 40 0 0 1 14 74a36 36 0 0 1-20 64z",
              "M74 160C60 36 280 36 266 160a26 26 0 0 1-34-30a32 32 0 0 1-62-6a32 32 0 0 1-62 6a26 26 0 0 1-34 30z"),
    "spikes": ("", "M72 176L52 96L90 100L88 48L130 70L156 18L186 64L232 34L238 84L288 88L268 176L244 124L96 124z"),
})
EXTRAS = {
    "glasses": '<g fill="#fff" fill-opacity=".2"><circle cx="130" cy="190" r="31"/><circle cx="210" cy="190" r="31"/></g><path d="M161 188h18M99 184l-24-6M241 184l24-6"/>',
    "beard": '<path d="M78 214Q82 336 170 340Q258 336 262 214Q240 250 210 238Q170 222 130 238Q100 250 78 214z" fill="{hair}"/>',
    "moustache": '<path d="M170 234Q136 222 116 254Q150 260 170 246Q190 260 224 254Q204 222 170 234z" fill="{hair}"/>',
    "cap": '<path d="M74 124L52 70Q170 6 288 70L266 124z" fill="#f4f1e8"/><path d="M70 116H270Q250 154 170 154Q90 154 70 116z" fill="#1d2740"/><circle cx="170" cy="82" r="15" fill="#e8b84a"/>',
    "hat": '<path d="M92 106Q96 26 170 26Q244 26 248 106z" fill="{coat}"/><path d="M22 122Q170 70 318 122Q170 152 22 122z" fill="{coat}"/>',
    "earrings": '<circle cx="68" cy="232" r="11" fill="#e8b84a"/><circle cx="272" cy="232" r="11" fill="#e8b84a"/>',
    "hoop": '<circle cx="68" cy="242" r="15" fill="none" stroke="#e8b84a" stroke-width="6"/><circle cx="68" cy="259" r="7" fill="#4fc0b0" stroke-width="2"/>',
    "band": '<path d="M76 136Q170 88 264 136L258 108Q170 62 82 108z" fill="{shirt}"/>',
}
# Brows, and the mouth.
FACES = {
    "normal": ("M108 160q22-10 42-2M232 160q-22-10-42-2", '<path d="M146 264q24 10 48 0" fill="none"/>'),
    "smiling": ("M108 158q22-14 42-4M232 158q-22-14-42-4", '<path d="M136 256q34 36 68 0z" fill="#fff"/>'),
    "laugh": ("M108 154q22-16 42-4M232 154q-22-16-42-4", '<path d="M132 252q38 64 76 0z" fill="#8c2f39"/>'),
    "sad": ("M108 166l42-14M232 166l-42-14", '<path d="M146 272q24-18 48 0" fill="none"/>'),
    "angry": ("M108 152l44 18M232 152l-44 18", '<path d="M142 272q28-20 56 0z" fill="#fff"/>'),
    "surprised": ("M108 148q22-18 42-4M232 148q-22-18-42-4", '<ellipse cx="170" cy="268" rx="14" ry="19" fill="#8c2f39"/>'),
    "thoughtful": ("M108 162h42M232 150q-22-14-42 2", '<path d="M154 268l38-6" fill="none"/>'),
}
# Below the head, in its measures: the shoulders, and then the rest.
CHEST = ('<path d="M10 470Q14 402 100 388L140 380H200L240 388Q326 402 330 470L340 700H0z" fill="{coat}"/>'
         '<path d="M132 380H208L196 560L170 620L144 560z" fill="{shirt}"/><path d="M140 378Q170 430 200 378" fill="{skin}"/>'
         '<path d="M132 380L96 440L126 456L110 480L170 620zM208 380L244 440L214 456L230 480L170 620z" fill="{coat}"/>'
         '<path d="M62 520L56 700M278 520L284 700" fill="none"/>')
SHADOW = '<ellipse cx="170" cy="1168" rx="190" ry="26" fill="#000" opacity=".3" stroke="none"/>'
LEGS = ('<path d="M72 780L88 1130H156L170 880L184 1130H252L268 780z" fill="#33394a"/>'
        '<path d="M88 1126H156V1166H56Q56 1136 88 1126zM252 1126H184V1166H284Q284 1136 252 1126z" fill="#3d2a20"/>'
        '<path d="M2 690H56V800Q26 836 2 800zM338 690H284V800Q314 836 338 800z" fill="{skin}"/>'
        '<path d="M0 690H340V764H286L290 830H50L54 764H0z" fill="{coat}"/>')


# Who lies down is asleep, or worse.
ASLEEP = ("M108 164q22-8 42 0M232 164q-22-8-42 0", '<path d="M152 266h36" fill="none"/>')
SHUT_EYES = '<path d="M112 190q18 14 36 0M192 190q18 14 36 0" fill="none"/>'


def head(look, face):
    behind, before = HAIR[look["cut"]]
    brows, mouth = FACES.get(face, ASLEEP)
    eyes = SHUT_EYES if face == "asleep" else "".join(f'<ellipse cx="{x}" cy="192" rx="17" ry="13" fill="#fff" stroke-width="3"/><circle cx="{x}" cy="192" r="7" fill="#241a1c"/>' for x in (130, 210))
    worn = [EXTRAS[extra] for extra in look["wears"] if extra != "beard"]
    return (f'<g transform="translate(0 30)"><path d="{behind}" fill="{{hair}}"/><path d="M140 290V360H200V290z" fill="{{skin}}"/>'
            '<path d="M78 176a22 26 0 0 0 0 52M262 176a22 26 0 0 1 0 52" fill="{skin}"/>'
            '<path d="M76 170C76 34 264 34 264 170C264 262 222 316 170 316C118 316 76 262 76 170z" fill="{skin}"/>'
            + EXTRAS["beard"] * ("beard" in look["wears"])
            + f'{eyes}<path d="{brows}M172 204l-12 26h16" fill="none"/>{mouth}<path d="{before}" fill="{{hair}}"/>' + "".join(worn) + "</g>").format(**look)


@word("character", MARGIN)
def character(story, entry):
    who, = entry.names
    story.define(story.characters, who, entry)
    short = who.removeprefix("CHAR_").lower()
    look = {"cut": entry.take("cut", "short"), "wears": entry.take_list("wears"),
            **{part: "#" + entry.take(part, colour) for part, colour in (("skin", "f0c8a0"), ("hair", "4a3020"), ("coat", "556677"), ("shirt", "f4f1e8"))}}
    chest = CHEST.format(**look)
    for figure, shadow, face in ((f"figure_{short}", SHADOW, "normal"), (f"figure_{short}_asleep", "", "asleep")):
        story.figures[figure] = (420, 900)
        story.write(f"stage/{figure}.svg", SVG.format(420, 900, "-110 0 560 1200", shadow + LEGS.format(**look) + chest + head(look, face)))

    story.write(f"stage/portraits/{short}_body.part.svg", SVG.format(560, 720, "-40 0 420 540", chest))
    for face in FACES:
        story.write(f"stage/portraits/{short}_{face}.part.svg", SVG.format(480, 504, "-10 0 360 378", head(look, face)))
    story.write(f"stage/portraits/portraits_{short}.pack", f"{short}_*.part.svg")
    emotes = {"head_pos": f"0.5 {1 - 189 / 540:.5f}", "default_emotion": "NORMAL", **{f"{face}_frame_id": f"{short}_{face}" for face in FACES}}
    story.records[f"data/chars/{short}.json"] = {"id": who, "name_id": story.text(f"{who}_NAME", entry.text or short.title(), "title"),
                                                 "avatar_tex": {"pack_id": f"PORTRAITS_{short.upper()}", "body_frame_id": f"{short}_body", "emotes": emotes}}


def figure_of(story, who, sleeps=False):
    story.characters.require(who)
    return "figure_" + who.removeprefix("CHAR_").lower() + "_asleep" * sleeps
