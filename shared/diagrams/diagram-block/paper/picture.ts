import { nullIfThrown } from '@quendal/kit/null-if-thrown'
import type { PrintPicture } from '@quendal/print/markdown/print-form'
import { mathTextSvg } from '@quendal/print/math/label-svg'
import { parseDiagramSpec } from '@quendal/rich-content/figures/diagram-spec'
import { drawWhole } from './whole'

/** What a diagram is called that says no title. */
const UNNAMED = 'Diagram'
const NOWHERE = new Map<string, never>()

/** The diagram for paper. Nothing for a text that can't be read, or that holds no boxes. */
export async function pictureOfDiagram(text: string): Promise<PrintPicture | null> {
  const diagram = nullIfThrown(() => parseDiagramSpec(text))
  const drawing = diagram && (await drawWhole(diagram, NOWHERE, mathTextSvg))
  const title = diagram?.title?.trim() || UNNAMED
  return drawing ? { svg: drawing.svg, alt: title, ...(title !== UNNAMED && { caption: title }) } : null
}
