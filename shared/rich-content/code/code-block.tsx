/*
 * Draws a fenced piece of code inside its block menu and full-screen frame. The text and its
 * language first go through `useLiveKind`; the value that comes back is given to `KindDataGate`,
 * which has the ordinary code view as its children. Apart from that, the block works out whether
 * it counts as explicit source and, if so, marks itself in the DOM.
 */
import { KindDataGate } from '@quendal/rich-content/blocks/app-bindings/kinds'
import { KindFullScreen } from '@quendal/rich-content/blocks/full-screen'
import { BlockMenuOptionsProvider } from '@quendal/rich-content/blocks/menu/contexts'
import type { BlockMenuOptions } from '@quendal/rich-content/contexts/block-menu-options'
import { useUnifiedBlocks } from '@quendal/rich-content/contexts/unified-blocks'
import { isJsonFenceLanguage, isKindJsonText } from '@quendal/rich-content/kind-json/kind-signals'
import { isKnownAbsentKind } from '@quendal/rich-content/kind-json/known-kinds'
import { readKindFromText } from '@quendal/rich-content/kind-json/read-kind'
import { RemountWhenHostLands } from '../host/remount-when-host-lands'
import { parseFenceMeta } from '../source/fence-meta'
import { CodeBlockBody } from './block/code-block-body'
import type { CodeBlockProps } from './code-block-props'
import { useLiveKind } from './use-live-kind'

/** How code presents itself as a block: its header says the language, and its menu is its own. */
const PRESENTATION: BlockMenuOptions = { title_fallback: 'none', full_screen: true, menu_rows: [] }

function namesAbsentKind(code: string, language: string | undefined): boolean {
  // The language and the look of the text are checked first, so only JSON that passes both has its
  // kind read.
  if (!isJsonFenceLanguage(language) || !isKindJsonText(code)) return false
  const kind = readKindFromText(code)
  return kind !== null && isKnownAbsentKind(kind)
}

/** A fenced piece of code. JSON that is a value of a kind is drawn by that kind, where the host knows it. */
export function CodeBlock(props: CodeBlockProps) {
  const { code, language, meta = '', inline = false, showSource = false, isStreamActive = false } = props
  const value = useLiveKind(code, language, !inline && !showSource && !isStreamActive)
  // A `ts` fence is explicit at once. A JSON fence is so when its source was asked for and the
  // stream has ended, or when it stands as a block, gave no value and names a kind known to be
  // absent.
  const isExplicitSource =
    !isJsonFenceLanguage(language) ||
    (showSource && !isStreamActive) ||
    (!inline && value === undefined && namesAbsentKind(code, language))
  const title = parseFenceMeta(meta).title || language || 'Code'

  const block = (
    <BlockMenuOptionsProvider value={useUnifiedBlocks() ? PRESENTATION : undefined}>
      <KindFullScreen title={title}>
        <CodeBlockBody {...props} />
      </KindFullScreen>
    </BlockMenuOptionsProvider>
  )
  // When `isExplicitSource` flips, the tree changes shape here, so React mounts the block anew and
  // its local state is lost.
  return (
    <KindDataGate component="CodeBlock" data={value}>
      <RemountWhenHostLands>
        {isExplicitSource ? (
          <div data-kind-source="explicit" className="contents">
            {block}
          </div>
        ) : (
          block
        )}
      </RemountWhenHostLands>
    </KindDataGate>
  )
}

export default CodeBlock
