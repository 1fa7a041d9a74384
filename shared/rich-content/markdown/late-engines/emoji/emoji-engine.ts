import { type EngineState, LateEngine } from '../../../blocks/late-engine/late-engine'
import { type MarkdownNode, visitNodes } from '../../markdown-tree'
import { ESCAPE_MARK } from '../../syntax/escape-marks'
import type { ParseFile } from '../parse-data'

/** The emoji of a name, such as `smile` or `+1`. */
export type EmojiTable = (name: string) => string | undefined

const engine = new LateEngine<EmojiTable>(
  () => import('./emoji-table'),
  'rich-content: the emoji shortcode table did not load; shortcodes read as written',
)

const SHORTCODE = new RegExp(`(?<!${ESCAPE_MARK}):(\\+1|[A-Za-z0-9_-]+):`, 'g')

export const installEmojiEngine = (table: EmojiTable): void => engine.install(table)
export const emojiEngineState = (): EngineState => engine.state
export const onEmojiEngineChange = (listener: () => void): (() => void) => engine.onChange(listener)

/** Resolves once the load is over, however it ended. */
export const loadEmojiEngine = (): Promise<void> => engine.load().catch(() => {})

export function hasEmojiShortcode(tree: MarkdownNode): boolean {
  if (tree.type === 'text') return tree.value?.search(SHORTCODE) !== -1
  return tree.children?.some(hasEmojiShortcode) === true
}

/** The step of the pipeline that puts emoji in the place of their names. */
export function emojiShortcodes() {
  return (tree: MarkdownNode, file: ParseFile): void => {
    const table = engine.pass
    if (table) {
      visitNodes(tree, (node) => {
        if (node.type !== 'text' || !node.value?.includes(':')) return
        node.value = node.value.replace(SHORTCODE, (written, name: string) => table(name) ?? written)
      })
    } else if (hasEmojiShortcode(tree)) {
      if (engine.state === 'failed') {
        file.data.drawnWithoutEngine = true
        return
      }
      file.data.emojiPending = true
      void loadEmojiEngine()
    }
  }
}
