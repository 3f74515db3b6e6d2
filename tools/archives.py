"""Packs built data into a zip with folder entries, whose files are protected with a password as zip always did it."""
import hashlib
import struct
import zlib

VERSION, PROTECTED, STORED, DEFLATED, FIRST_OF_1980 = 20, 1, 0, 8, 33
CRC_TABLE = [zlib.crc32(bytes([byte]), 0xffffffff) ^ 0xffffffff for byte in range(256)]


def encipher(plain, password):
    """Byte by byte: each is combined with a pad that moves on with the plain bytes."""
    a, b, c = 0x12345678, 0x23456789, 0x34567890
    table, result = CRC_TABLE, bytearray()
    for number, byte in enumerate(password + plain):
        if number >= len(password):
            pad = c & 0xffff | 2
            result.append(byte ^ (pad * (pad ^ 1) >> 8) & 0xff)
        a = table[(a ^ byte) & 0xff] ^ a >> 8
        b = (b + (a & 0xff)) * 134775813 + 1 & 0xffffffff
        c = table[(c ^ b >> 24) & 0xff] ^ c >> 8
    return bytes(result)


def pack(folder, members, archive, password):
    """Puts the folders named in `members`, which lie in `folder`, into the archive."""
    names = {path.relative_to(folder) for member in members for path in (folder / member).rglob("*")}
    names |= {parent for name in names for parent in name.parents if parent.name}
    entries, directory = bytearray(), bytearray()
    for path in sorted(names):
        is_folder = (folder / path).is_dir()
        name = f"{path}/".encode() if is_folder else str(path).encode()
        content = b"" if is_folder else (folder / path).read_bytes()
        checksum = zlib.crc32(content)
        body = b""
        if not is_folder:
            packer = zlib.compressobj(9, wbits=-15)
            # The salt only has to differ from file to file; its last byte tells whether a password fits.
            salt = hashlib.sha256(name + content).digest()[:11] + bytes([checksum >> 24])
            body = encipher(salt + packer.compress(content) + packer.flush(), password.encode())
        flags, method = (0, STORED) if is_folder else (PROTECTED, DEFLATED)
        facts = struct.pack("<HHHHHIIIHH", VERSION, flags, method, 0, FIRST_OF_1980, checksum, len(body), len(content), len(name), 0)
        directory += b"PK\1\2" + struct.pack("<H", VERSION) + facts + struct.pack("<HHHII", 0, 0, 0, 0, len(entries)) + name
        entries += b"PK\3\4" + facts + name + body
    end = b"PK\5\6" + struct.pack("<HHHHIIH", 0, 0, len(names), len(names), len(directory), len(entries), 0)
    growing = archive.with_suffix(".new")
    growing.write_bytes(entries + directory + end)
    growing.replace(archive)
