/*
 * Wraps a drawn block in a settle frame, then in an edit provider that holds the block's text and
 * a way to replace it. All but text blocks also get menu options, a full screen and a menu scope,
 * in that nesting. The flags worked out from the block, the stream and the unified setting decide
 * what each layer receives.
 */
import { BlockEditProvider } from '@quendal/rich-content/artifacts/fields'
import type { BlockRendererProps } from '@quendal/rich-content/block'
import { KindFullScreen } from '@quendal/rich-content/blocks/full-screen'
import { BlockMenuOptionsProvider } from '@quendal/rich-content/blocks/menu/contexts'
import { BlockMenuScope } from '@quendal/rich-content/blocks/menu/scope'
import { BlockSettleFrame } from '@quendal/rich-content/blocks/staged-reveal'
import { useUnifiedBlocks } from '@quendal/rich-content/contexts'
import { useBlockPresentation } from '@quendal/rich-content/renderer/presentation'
import { type ReactNode, useMemo } from 'react'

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
  // Needs both a handler for changes and content that is a string; the handler is only tested for
  // being there, and the change itself goes through replaceBlockContent.
  const isEditable = Boolean(onContentChange) && typeof block.content === 'string'
  // Undefined while the answer streams, so the views get no way to write into a text that is still
  // growing. The memo keeps the function's identity until one of its inputs changes.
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
