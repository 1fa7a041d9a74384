import { replaceWithBlocks } from '@quendal/content-ir/kind-text/block-text'
import { findCodeRanges } from '@quendal/rich-content/code-ranges'
import { scanCodeFences } from '@quendal/rich-content/json-text/extract/fences'
import { base64Of } from '../document/base64'
import type { PrepareBlock } from '../markdown/print-form'

export interface Drawing {
  /** Draws for paper what the text holds beside words, such as a chart. */
  readonly renderBlock: PrepareBlock
  /** Files take pictures alone, not the drawings of paper. */
  readonly toPng: (svg: string) => Promise<Blob>
}

const escaped = (words: string) => words.replaceAll(/[\\[\]"]/g, '\\$&').replaceAll(/\s+/g, ' ')

const SVG_TAG = /<(\/?)svg(?=[\s>])[^<>]*(?<!\/)>/gi

/** The drawings that stand in the text itself. One may hold others. */
function writtenDrawings(text: string) {
  const code = findCodeRanges(text)
  const isCode = (place: number) => code.some(({ start, end }) => start <= place && place < end)
  const tags = Array.from(text.matchAll(SVG_TAG), ({ 0: tag, 1: slash, index }) => ({
    start: index,
    end: index + tag.length,
    isEnd: slash !== '',
  })).filter(({ start }) => !isCode(start))
  const found: { language: string; content: string; fenceStart: number; fenceEnd: number }[] = []
  for (let first = 0; first < tags.length; first++) {
    let open = 0
    const last = tags.findIndex(({ isEnd }, at) => {
      if (at >= first) open += isEnd ? -1 : 1
      return at >= first && open <= 0
    })
    const [fenceStart, fenceEnd] = [tags[first]?.start ?? 0, tags[last]?.end ?? 0]
    if (last <= first) continue
    found.push({ language: 'svg', content: text.slice(fenceStart, fenceEnd), fenceStart, fenceEnd })
    first = last
  }
  return found
}

/** The text with a picture in the place of each diagram, chart and drawing. What can't be drawn stays as it is. */
export async function withPictures(text: string, { renderBlock, toPng }: Drawing): Promise<string> {
  const blocks = [...scanCodeFences(text), ...writtenDrawings(text)].sort(
    (one, other) => one.fenceStart - other.fenceStart,
  )
  const drawn = await Promise.all(
    blocks.map(async ({ language, content, fenceStart, fenceEnd }) => {
      try {
        // Of a drawing, a letter would have the words alone, also those that nobody sees in it.
        const form =
          language === 'svg'
            ? { svg: content.trim(), alt: '', caption: undefined }
            : await renderBlock({ source: 'fence', type: language, body: content })
        if (!form || !('svg' in form)) return []
        const png = new Uint8Array(await (await toPng(form.svg)).arrayBuffer())
        const address = `data:image/png;base64,${base64Of(png)}`
        // What stands in the brackets is printed below the picture, too.
        const markdown = form.caption
          ? `![${escaped(form.caption)}](${address})`
          : `![](${address} "${escaped(form.alt ?? '')}")`
        return [{ start: fenceStart, end: fenceEnd, markdown }]
      } catch (error) {
        console.error(`[@quendal/print] a ${language} could not be drawn for a file`, error)
        return []
      }
    }),
  )
  return replaceWithBlocks(text, drawn.flat())
}
