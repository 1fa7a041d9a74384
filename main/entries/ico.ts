const HEADER_BYTES = 22

/** A Windows icon file that holds the one PNG as it is. */
export function icoFromPng(png: Uint8Array): Uint8Array {
  const bytes = Buffer.from(png)
  // A side has one byte, in which 0 stands for 256 or more.
  const sideAt = (offset: number) => {
    const side = bytes.length < 24 ? 0 : bytes.readUInt32BE(offset)
    return side < 256 ? side : 0
  }
  const header = Buffer.alloc(HEADER_BYTES)
  header.writeUInt16LE(1, 2) // an icon, not a cursor
  header.writeUInt16LE(1, 4) // pictures
  header.writeUInt8(sideAt(16), 6)
  header.writeUInt8(sideAt(20), 7)
  header.writeUInt16LE(1, 10) // colour planes
  header.writeUInt16LE(32, 12) // bits per pixel
  header.writeUInt32LE(bytes.length, 14)
  header.writeUInt32LE(HEADER_BYTES, 18)
  return Buffer.concat([header, bytes])
}
