import { replaceWithBlocks } from '@quendal/content-ir/kind-text/block-text'
import { scanCodeFences } from '@quendal/rich-content/json-text/extract/fences'
import { writtenDrawings } from '@quendal/rich-content/written-drawings'
import { base64Of } from '../document/base64'
import type { PrepareBlock } from '../markdown/print-form'

export interface Drawing {
  /** Draws for paper what the text holds beside words, such as a chart. */
  readonly renderBlock: PrepareBlock
  /** Files take pictures alone, not the drawings of paper. */
  readonly toPng: (svg: string) => Promise<Blob>
}

const escaped = (words: string) => words.replaceAll(/[\\[\]"]/g, '\\$&').replaceAll(/\s+/g, ' ')

/** The text with a picture in the place of each diagram, chart and drawing. What can't be drawn stays as it is. */
export async function withPictures(text: string, { renderBlock, toPng }: Drawing): Promise<string> {
  const blocks = [...scanCodeFences(text), ...writtenDrawings(text)].sort(
    (one, other) => one.fenceStart - other.fenceStart,
  )
  const drawn = await Promise.all(
    blocks.map(async ({ language, content, fenceStart, fenceEnd }) => {
      try {
        // A drawing is its own picture. In words it would have those, too, that nobody sees in it.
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
