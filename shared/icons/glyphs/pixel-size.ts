/** The pixels that an icon's `size`, `width` or `height` asks for; nothing for zero and for what is no number. */
export function glyphPixelSize(size: unknown): number | undefined {
  const pixels = typeof size === 'string' ? Number.parseFloat(size) : size
  return typeof pixels === 'number' && Number.isFinite(pixels) && pixels !== 0 ? pixels : undefined
}
