import { standaloneSvg } from './files'
import { repairDiagram } from './repair/repair-diagram'
import { renderMermaidCached } from './runtime'
import { checkDiagramSource } from './runtime/check-source'
import { DEFAULT_MERMAID_STYLE, type MermaidRenderOptions } from './runtime/style'
import { diagramName } from './source/diagram-name'

const ON_PAPER: MermaidRenderOptions = { ...DEFAULT_MERMAID_STYLE, theme: 'default' }

async function draw(text: string) {
  try {
    return await renderMermaidCached(text, ON_PAPER)
  } catch (failure) {
    const repaired = await repairDiagram(text, checkDiagramSource)
    if (!repaired.valid || repaired.source === text) throw failure
    return await renderMermaidCached(repaired.source, ON_PAPER)
  }
}

/** The diagram for paper: a document of its own, in light colours. It fails where nothing can be drawn. */
export async function mermaidPicture(source: string): Promise<{ readonly svg: string; readonly alt: string }> {
  const { svg } = await draw(source.trim())
  return { svg: standaloneSvg(svg), alt: diagramName(source) }
}
