// Formulas as other programs take them when they are pasted. None of them reads the markup that browsers draw.
import { escapeHtml } from '@quendal/kit/escape-html'
import { canvasToBlob } from '../capture/canvas-blob'
import { canvasScale } from '../capture/canvas-scale'
import { base64Of } from '../document/base64'
import { type FormulaLetters, formulaLetters } from '../math/formula-letters'
import { parseMathML } from '../math/mathml-tree'
import type { MathTypesetEntry } from '../math/typeset-batch'

const OVERLINE = '\u0305'

function letterHtml({ text, italics, sup, sub, overline }: FormulaLetters): string {
  const letters = escapeHtml(overline ? Array.from(text, (letter) => letter + OVERLINE).join('') : text)
  const slanted = italics ? `<i>${letters}</i>` : letters
  return sup ? `<sup>${slanted}</sup>` : sub ? `<sub>${slanted}</sub>` : slanted
}

/** Pixels of an "ex" in a copied text. */
const EX = 7.5
/** Sharp on paper too. */
const SCALE = 4
/** A formula can name any size for itself. */
const MOST_PIXELS = 2048 ** 2

const PLACE = /\s(?:width|height|style)="[^"]*"/g

/** Nothing where there is no page that could draw it. */
async function pictureHtml(tex: string, { svg, widthEx, heightEx }: MathTypesetEntry): Promise<string | undefined> {
  if (!svg || !widthEx || !heightEx || typeof Image === 'undefined') return undefined
  const [width, height] = [Math.ceil(widthEx * EX), Math.ceil(heightEx * EX)]
  const scale = canvasScale({ width, height }, SCALE, MOST_PIXELS)
  const size = { width: Math.ceil(width * scale), height: Math.ceil(height * scale) }
  const drawn = svg
    .replaceAll('currentColor', 'black')
    .replace(/<svg[^>]*>/, (tag) =>
      tag.replaceAll(PLACE, '').replace('<svg', () => `<svg width="${size.width}" height="${size.height}"`),
    )
  const picture = Object.assign(new Image(), { src: `data:image/svg+xml,${encodeURIComponent(drawn)}` })
  await picture.decode()
  const canvas = Object.assign(document.createElement('canvas'), size)
  canvas.getContext('2d')?.drawImage(picture, 0, 0, size.width, size.height)
  const png = new Uint8Array(await (await canvasToBlob(canvas, 'image/png')).arrayBuffer())
  return `<img src="data:image/png;base64,${base64Of(png)}" alt="${escapeHtml(tex)}" width="${width}" height="${height}">`
}

const tellUndrawn = (error: unknown): undefined =>
  void console.error('[@quendal/print] A formula could not be drawn for a copy.', error)

/** Each typeset formula in raised and lowered letters, or as a picture where these don't suffice. */
export async function copiedFormulas(
  formulas: ReadonlyMap<string, MathTypesetEntry>,
): Promise<ReadonlyMap<string, string>> {
  const copies = new Map<string, string>()
  // One after the other, since each picture takes much memory until it is packed.
  for (const [key, entry] of formulas) {
    if (entry.mathml === '' || entry.error !== undefined) continue
    const letters = formulaLetters(parseMathML(entry.mathml))
    const tex = key.slice(key.indexOf(':') + 1)
    const copy = letters?.map(letterHtml).join('') ?? (await pictureHtml(tex, entry).catch(tellUndrawn))
    copies.set(key, copy ?? `<code>${escapeHtml(tex)}</code>`)
  }
  return copies
}
