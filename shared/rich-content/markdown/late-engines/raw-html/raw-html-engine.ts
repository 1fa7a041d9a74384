import type { Nodes, Root } from 'hast'
import { LateEngine } from '../../../blocks/late-engine/late-engine'
import type { ParseFile } from '../parse-data'

/** `safe` keeps what the list of harmless HTML names; `whole` keeps all, and is for texts whose writer is trusted. */
type RawHtmlPass = 'safe' | 'whole'

type RawHtmlPasses = Readonly<Record<RawHtmlPass, (tree: Root) => void>>

export const rawHtmlEngine = new LateEngine<RawHtmlPasses>(
  () => import('./raw-html-passes'),
  'rich-content: the reader of HTML did not load; HTML reads as written',
)

const hasRawHtml = (node: Nodes): boolean =>
  node.type === 'raw' || ('children' in node && node.children.some(hasRawHtml))

/** The step of the pipeline that reads HTML. Without it HTML is shown as it is written. */
export function rawHtml(pass: RawHtmlPass) {
  return (tree: Root, file: ParseFile): void => {
    if (rawHtmlEngine.pass) rawHtmlEngine.pass[pass](tree)
    else if (hasRawHtml(tree)) {
      if (rawHtmlEngine.state === 'failed') {
        file.data.drawnWithoutEngine = true
        return
      }
      file.data.rawHtmlPending = true
      rawHtmlEngine.load().catch(() => {})
    }
  }
}
