/*
 * Wraps one rendered block in what its views need around them. The settle frame is outermost, then
 * comes the provider through which views read the block's source and replace parts of it. Blocks
 * other than text also get menu options, a full screen and a menu scope, while a text block's
 * children stand directly in the edit provider.
 */
import { type ReactNode, useMemo } from 'react'
import { BlockEditProvider } from '../block-fields'
import { BlockMenuOptionsProvider } from '../block-menu/contexts'
import { BlockMenuScope } from '../block-menu/scope'
import type { BlockRendererProps } from '../block-renderer/block'
import { useBlockPresentation } from '../block-renderer/presentation'
import { useUnifiedBlocks } from '../contexts'
import { KindFullScreen } from '../full-screen'
import { BlockSettleFrame } from '../staged-reveal'

type Given = 'block' | 'isStreamActive' | 'onContentChange' | 'replaceBlockContent'

interface BlockScopeProps extends Pick<BlockRendererProps, Given> {
  /** Of the block's value. */
  kind: string | undefined
  children: ReactNode
}

/** Around each block: its text can be changed by its views, and it has a menu and a full screen of its own. */
export function BlockScope(props: BlockScopeProps) {
  const { block, kind, isStreamActive = false, onContentChange, replaceBlockContent, children } = props
  const isUnified = useUnifiedBlocks()
  const presentation = useBlockPresentation(block.type, kind)
  const isProse = block.type === 'text'
  // Here onContentChange serves as a switch; the change itself goes through replaceBlockContent.
  const isEditable = Boolean(onContentChange) && typeof block.content === 'string'
  // Undefined while the block streams, even if it is editable, so no view can replace text that is
  // still arriving. The memo keeps one function until an input changes.
  const replace = useMemo(
    () => (isEditable && !isStreamActive ? (old: string, next: string) => replaceBlockContent(old, next) : undefined),
    [isEditable, isStreamActive, replaceBlockContent],
  )
  return (
    <BlockSettleFrame hold={isUnified && !isStreamActive && !isProse}>
      <BlockEditProvider source={block.content} replace={replace} offered={isUnified ? isEditable : undefined}>
        {isProse ? (
          children
        ) : (
          <BlockMenuOptionsProvider value={isUnified ? presentation : undefined}>
            <KindFullScreen>
              <BlockMenuScope>{children}</BlockMenuScope>
            </KindFullScreen>
          </BlockMenuOptionsProvider>
        )}
      </BlockEditProvider>
    </BlockSettleFrame>
  )
}
