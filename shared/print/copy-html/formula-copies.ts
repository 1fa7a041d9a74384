// Formulas as other programs take them when they are pasted. None of them reads the markup that browsers draw.
import { escapeHtml } from '@quendal/kit/escape-html'
import { canvasToBlob } from '../capture/canvas-blob'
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

const PLACE = /\s(?:width|height|style)="[^"]*"/g

/** Nothing where there is no page that could draw it. */
async function pictureHtml(tex: string, { svg, widthEx, heightEx }: MathTypesetEntry): Promise<string | undefined> {
  if (!svg || !widthEx || !heightEx || typeof Image === 'undefined') return undefined
  const [width, height] = [Math.ceil(widthEx * EX), Math.ceil(heightEx * EX)]
  const size = { width: width * SCALE, height: height * SCALE }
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

/** Each typeset formula in raised and lowered letters, or as a picture where these don't suffice. */
export async function copiedFormulas(
  formulas: ReadonlyMap<string, MathTypesetEntry>,
): Promise<ReadonlyMap<string, string>> {
  const copies = Array.from(formulas, async ([key, entry]): Promise<[string, string][]> => {
    if (entry.mathml === '' || entry.error !== undefined) return []
    const letters = formulaLetters(parseMathML(entry.mathml))
    if (letters) return [[key, letters.map(letterHtml).join('')]]
    const tex = key.slice(key.indexOf(':') + 1)
    const picture = await pictureHtml(tex, entry).catch((error: unknown) => {
      console.error('[@quendal/print] A formula could not be drawn for a copy.', error)
      return undefined
    })
    return [[key, picture ?? `<code>${escapeHtml(tex)}</code>`]]
  })
  return new Map((await Promise.all(copies)).flat())
}
