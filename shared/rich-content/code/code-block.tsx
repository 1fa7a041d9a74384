import { KindDataGate } from '../app-bindings/kinds'
import { BlockMenuOptionsProvider } from '../block-menu/contexts'
import type { BlockMenuOptions } from '../contexts/block-menu-options'
import { useUnifiedBlocks } from '../contexts/unified-blocks'
import { KindFullScreen } from '../full-screen'
import { RemountWhenHostLands } from '../host/remount-when-host-lands'
import { isJsonFenceLanguage, isKindJsonText } from '../kind-json/kind-signals'
import { isKnownAbsentKind } from '../kind-json/known-kinds'
import { readKindFromText } from '../kind-json/read-kind'
import { parseFenceMeta } from '../source/fence-meta'
import { CodeBlockBody } from './block/code-block-body'
import type { CodeBlockProps } from './code-block-props'
import { useLiveKind } from './use-live-kind'

/** How code presents itself as a block: its header says the language, and its menu is its own. */
const PRESENTATION: BlockMenuOptions = { title_fallback: 'none', full_screen: true, menu_rows: [] }

function namesAbsentKind(code: string, language: string | undefined): boolean {
  if (!isJsonFenceLanguage(language) || !isKindJsonText(code)) return false
  const kind = readKindFromText(code)
  return kind !== null && isKnownAbsentKind(kind)
}

/** A fenced piece of code. JSON that is a value of a kind is drawn by that kind, where the host knows it. */
export function CodeBlock(props: CodeBlockProps) {
  const { code, language, meta = '', inline = false, showSource = false, isStreamActive = false } = props
  const value = useLiveKind(code, language, !inline && !showSource && !isStreamActive)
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
