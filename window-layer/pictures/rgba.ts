import { endianness } from 'node:os'

/** Brings a file's own pixels (grey or colour, with or without alpha, 8 or 16 bits) to 8-bit RGBA. */
export function toRgba(raw: Uint8Array, pixelCount: number, channels: number): Uint8Array {
  const sampleBytes = raw.length / pixelCount / channels
  if (channels === 4 && sampleBytes === 1) return raw
  const highByte = sampleBytes === 2 && endianness() === 'LE' ? 1 : 0
  const sample = (index: number) => raw[index * sampleBytes + highByte] ?? 0
  const colourStep = channels < 3 ? 0 : 1
  const rgba = new Uint8Array(pixelCount * 4)
  for (let from = 0, to = 0; to < rgba.length; from += channels, to += 4) {
    rgba[to] = sample(from)
    rgba[to + 1] = sample(from + colourStep)
    rgba[to + 2] = sample(from + 2 * colourStep)
    rgba[to + 3] = channels % 2 === 0 ? sample(from + channels - 1) : 255
  }
  return rgba
}
