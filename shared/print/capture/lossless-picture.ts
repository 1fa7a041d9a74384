// The PDF writer's own reader of PNG unpacks a picture and packs it anew in script, for seconds a page. It takes further
// formats as plugins, so pictures come as the pixels that the file holds, packed by the browser.
import type { jsPDF } from 'jspdf'

/** The name of the plugin's format. */
export const PIXELS = 'PIXELS'

/** Packed pixels, as a PDF holds them. */
type Pixels = Uint8Array & { readonly width: number; readonly height: number }

const CHANNELS = 3
/** Each row is written as what differs from the row above, which is little on a page. */
const FROM_ABOVE = 2

/** The colours alone, on white paper. */
function withoutAlpha(pixels: Uint8ClampedArray): Uint8Array {
  const colors = new Uint8Array((pixels.length / 4) * CHANNELS)
  for (let from = 0, to = 0; from < pixels.length; from += 4, to += CHANNELS) {
    const alpha = pixels[from + 3] as number
    const paper = 255 - alpha
    for (let channel = 0; channel < CHANNELS; channel++) {
      const value = pixels[from + channel] as number
      colors[to + channel] = paper === 0 ? value : (value * alpha) / 255 + paper
    }
  }
  return colors
}

/** As PNG filters rows: each begins with the name of its filter. */
function filteredRows(colors: Uint8Array, width: number): Uint8Array<ArrayBuffer> {
  const stride = width * CHANNELS
  const rows = new Uint8Array(colors.length + colors.length / stride)
  for (let from = 0, to = 0; from < colors.length; ) {
    rows[to++] = FROM_ABOVE
    for (const end = from + stride; from < end; from++) {
      rows[to++] = (colors[from] as number) - (from < stride ? 0 : (colors[from - stride] as number))
    }
  }
  return rows
}

export async function packedPixels(canvas: HTMLCanvasElement): Promise<Pixels> {
  const { width, height } = canvas
  const shown = canvas.getContext('2d')?.getImageData(0, 0, width, height)
  if (!shown) throw new Error('The canvas has no picture.')
  const rows = filteredRows(withoutAlpha(shown.data), width)
  const packed = new Blob([rows]).stream().pipeThrough(new CompressionStream('deflate'))
  return Object.assign(new Uint8Array(await new Response(packed).arrayBuffer()), { width, height })
}

interface PictureWriter {
  readonly __addimage__: { arrayBufferToBinaryString(bytes: Uint8Array): string }
}

export function installPixels(writer: typeof jsPDF): void {
  const plugins = writer.API as unknown as Record<string, unknown>
  plugins[`process${PIXELS}`] = function (this: PictureWriter, pixels: Pixels, index: number, alias: string) {
    const { width, height } = pixels
    return {
      data: this.__addimage__.arrayBufferToBinaryString(pixels),
      width,
      height,
      index,
      alias,
      colorSpace: 'DeviceRGB',
      bitsPerComponent: 8,
      filter: 'FlateDecode',
      decodeParameters: `/Predictor 15 /Colors ${CHANNELS} /BitsPerComponent 8 /Columns ${width}`,
    }
  }
}
