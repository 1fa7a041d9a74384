import { detectDiagramType } from './detect-type'
import { getDiagramTypeInfo } from './diagram-types'
import { extractDiagramTitle } from './front-matter'

/** What the diagram is called for those who don't see it: its title, or what kind of diagram it is. */
export function diagramName(source: string): string {
  const { label } = getDiagramTypeInfo(detectDiagramType(source))
  return extractDiagramTitle(source) ?? (label.endsWith('Diagram') ? label : `${label} diagram`)
}
