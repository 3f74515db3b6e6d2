"""Reads what the data tools need to know of TrueType and OpenType fonts, and cuts large ones down."""
import struct


class Font:
    """The tables of one font; of a collection, those of its first."""

    def __init__(self, path):
        data = path.read_bytes()
        start = struct.unpack_from(">I", data, 12)[0] if data[:4] == b"ttcf" else 0
        self.tables = {}
        for i in range(struct.unpack_from(">H", data, start + 4)[0]):
            tag, _, offset, length = struct.unpack_from(">4sIII", data, start + 12 + 16 * i)
            self.tables[tag.decode()] = data[offset:offset + length]
        self.units = struct.unpack_from(">H", self.tables["head"], 18)[0]
        self.ascent, self.descent = struct.unpack_from(">hh", self.tables["hhea"], 4)
        self.glyphs = self._read_cmap()

    def _read_cmap(self):
        """Glyph numbers by code point."""
        cmap = self.tables["cmap"]
        best = {}
        for i in range(struct.unpack_from(">H", cmap, 2)[0]):
            offset = struct.unpack_from(">I", cmap, 8 + 8 * i)[0]
            kind = struct.unpack_from(">H", cmap, offset)[0]
            if kind == 12:
                found = {}
                for group in range(struct.unpack_from(">I", cmap, offset + 12)[0]):
                    first, last, glyph = struct.unpack_from(">III", cmap, offset + 16 + 12 * group)
                    found.update(zip(range(first, last + 1), range(glyph, glyph + last - first + 1)))
            elif kind == 4:
                found = self._read_segments(cmap, offset)
            else:
                continue
            if len(found) > len(best):
                best = found
        return best

    @staticmethod
    def _read_segments(cmap, offset):
        count = struct.unpack_from(">H", cmap, offset + 6)[0] // 2
        found = {}
        for i in range(count):
            place = offset + 14 + 2 * i
            last, first, delta, distance = (struct.unpack_from(">H", cmap, p)[0] for p in (
                place, place + 2 + 2 * count, place + 2 + 4 * count, place + 2 + 6 * count))
            for code in range(first, min(last, 0xFFFE) + 1):
                glyph = code
                if distance:
                    glyph = struct.unpack_from(">H", cmap, place + 2 + 6 * count + distance + 2 * (code - first))[0]
                if glyph or not distance:
                    found[code] = (glyph + delta) & 0xFFFF
        return found

    def advance(self, glyph):
        count = struct.unpack_from(">H", self.tables["hhea"], 34)[0]
        return struct.unpack_from(">H", self.tables["hmtx"], 4 * min(glyph, count - 1))[0]

    def box(self, glyph):
        """Left, bottom, right and top of a TrueType outline; nothing for a space. Others count as filling their line."""
        if "glyf" not in self.tables:
            return 0, self.descent, self.advance(glyph), self.ascent
        long = struct.unpack_from(">h", self.tables["head"], 50)[0]
        size, factor = (4, 1) if long else (2, 2)
        begin, end = (v * factor for v in struct.unpack_from(">II" if long else ">HH", self.tables["loca"], size * glyph))
        return struct.unpack_from(">hhhh", self.tables["glyf"], begin + 2) if end > begin else None

    def keep_only(self, codes):
        """Empties the outlines of all other letters. For outlines in the compact format of large fonts."""
        self.glyphs = {code: glyph for code, glyph in self.glyphs.items() if code in codes}
        self.tables["CFF "] = _thinned(self.tables["CFF "], {0, *self.glyphs.values()})
        groups = b"".join(struct.pack(">III", code, code, glyph) for code, glyph in sorted(self.glyphs.items()))
        self.tables["cmap"] = struct.pack(">HHHHIHHIII", 0, 1, 3, 10, 12, 12, 0, 16 + len(groups), 0, len(groups) // 12) + groups

    def save(self, path, tags):
        kept = sorted(tag for tag in tags if tag in self.tables)
        power = 1 << (len(kept).bit_length() - 1)
        head = struct.pack(">4sHHHH", b"OTTO", len(kept), power * 16, power.bit_length() - 1, (len(kept) - power) * 16)
        body, start = b"", len(head) + 16 * len(kept)
        for tag in kept:
            table = self.tables[tag]
            padded = table + bytes(-len(table) % 4)
            total = sum(struct.unpack(f">{len(padded) // 4}I", padded)) & 0xFFFFFFFF
            head += struct.pack(">4sIII", tag.encode(), total, start + len(body), len(table))
            body += padded
        path.write_bytes(head + body)


def _index(data, start):
    """The places of an index's items, and where it ends."""
    count, size = struct.unpack_from(">HB", data, start)
    if count == 0:
        return [], start + 2
    first = start + 2 + size * (count + 1)
    marks = [first + int.from_bytes(data[start + 3 + size * i:start + 3 + size * (i + 1)], "big") for i in range(count + 1)]
    return list(zip(marks, marks[1:])), marks[-1]


def _offsets(data, begin, end):
    """Operators of a dictionary with the place and value of their last operand."""
    found, place, last = {}, begin, None
    while place < end:
        byte = data[place]
        if byte <= 21:
            operator = (byte, data[place + 1]) if byte == 12 else byte
            found[operator] = last
            place += 2 if byte == 12 else 1
        elif byte == 30:
            while data[place] & 0xF != 0xF:
                place += 1
            place += 1
        else:
            length = 5 if byte == 29 else 3 if byte == 28 else 1 if byte < 247 else 2
            last = (place, int.from_bytes(data[place + 1:place + length], "big", signed=True))
            place += length
    return found


def _thinned(cff, kept):
    _, after_names = _index(cff, cff[2])
    (top,), _ = _index(cff, after_names)
    entries = _offsets(cff, *top)
    start = entries[17][1]
    shapes, end = _index(cff, start)

    end_of_shape = b"\x0e"
    items = [cff[a:b] if i in kept else end_of_shape for i, (a, b) in enumerate(shapes)]
    marks = [1]
    for item in items:
        marks.append(marks[-1] + len(item))
    index = struct.pack(">HB", len(items), 4) + struct.pack(f">{len(marks)}I", *marks) + b"".join(items)

    # Whatever lies behind moves up. Offsets that far into the file are all written in five bytes.
    shift = len(index) - (end - start)
    result = bytearray(cff[:start] + index + cff[end:])

    def move(entry, by=0):
        place, value = entry
        if value > start:
            result[place + by + 1:place + by + 5] = struct.pack(">i", value + shift)

    for operator in (15, (12, 36), (12, 37)):
        move(entries[operator])
    for font in _index(cff, entries[12, 36][1])[0]:
        move(_offsets(cff, *font)[18], shift if font[0] > start else 0)
    return bytes(result)
