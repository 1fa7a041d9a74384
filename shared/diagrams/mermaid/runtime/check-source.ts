import { isUnifiedBlocksOn } from '@quendal/rich-content/contexts/unified-blocks'
import { UndrawableDiagramError } from '../engine/library'
import { diagramErrorText, friendlyParseError } from '../repair/error-text'
import type { ParseCheck } from '../repair/repair-diagram'
import { asMeant } from '../source/as-meant'
import { loadMermaidRuntime } from './load-runtime'

const refused = (failure: unknown): ParseCheck => ({ ok: false, error: friendlyParseError(diagramErrorText(failure)) })

/** Whether the renderer can read the text. It fails only where no change of the text would help. */
export async function checkDiagramSource(source: string): Promise<ParseCheck> {
  try {
    const library = await loadMermaidRuntime()
    if ((await library.parse(asMeant(source), { suppressErrors: true })) !== false) return { ok: true }
    if (!isUnifiedBlocksOn()) return { ok: false }
    try {
      await library.parse(source)
      return { ok: false }
    } catch (failure) {
      return refused(failure)
    }
  } catch (failure) {
    if (failure instanceof UndrawableDiagramError) throw failure
    console.warn('[MermaidRuntime] mermaid.parse threw (not a clean parse failure):', failure)
    return refused(failure)
  }
}
