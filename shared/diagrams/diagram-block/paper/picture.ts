import { nullIfThrown } from '@quendal/kit/null-if-thrown'
import { mathTextSvg } from '@quendal/print/math/label-svg'
import { parseDiagramSpec } from '@quendal/rich-content/figures/diagram-spec'
import { drawWhole } from './whole'

const NOWHERE = new Map<string, never>()

/** The diagram for paper. Nothing for a text that can't be read, or that holds no boxes. */
export async function pictureOfDiagram(text: string): Promise<{ readonly svg: string; readonly alt: string } | null> {
  const diagram = nullIfThrown(() => parseDiagramSpec(text))
  const drawing = diagram && (await drawWhole(diagram, NOWHERE, mathTextSvg))
  return drawing ? { svg: drawing.svg, alt: diagram.title?.trim() || 'Diagram' } : null
}
