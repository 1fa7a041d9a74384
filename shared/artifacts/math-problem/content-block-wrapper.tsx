/*
 * Frames a block with a header row, one overflow menu and the block's content. The menu is put
 * together on each render in a fixed order: file actions, then the canvas action, then the
 * caller's own, with hidden ones dropped before they become menu items. File and canvas actions
 * exist only when their callback or data was passed in, so a caller turns them on through props.
 * The saving state stands beside the menu and hangs on `onSave` in the same way.
 */
import { cn } from '@quendal/design-system/cn'
import { ErrorActions } from '@quendal/design-system/errors'
import type { Glyph } from '@quendal/icons/glyphs'
import {
  CloudGlyph,
  CloudOffGlyph,
  DownloadGlyph,
  ExternalLinkGlyph,
  SaveGlyph,
  UploadGlyph,
} from '@quendal/icons/glyphs'
import { toast } from '@quendal/kit/notify'
import { isFiniteNumber, stringOrEmpty } from '@quendal/kit/unknown-value'
import type { MenuItem } from '@quendal/rich-content/blocks/app-bindings/app-record'
import { useCanvasOpenGuard } from '@quendal/rich-content/blocks/app-bindings/artifacts'
import { useBlockActions } from '@quendal/rich-content/blocks/claims/block-actions'
import { KindFullScreenButton } from '@quendal/rich-content/blocks/full-screen/full-screen-button'
import { BlockHeaderRow } from '@quendal/rich-content/blocks/header/block-header-row'
import { BlockOverflowMenu } from '@quendal/rich-content/blocks/menu/overflow-menu'
import { useOpenInCanvas } from '@quendal/rich-content/canvas'
import type { ReactNode } from 'react'

type Fields = Readonly<Record<string, unknown>>

interface BlockAction {
  readonly icon: Glyph
  readonly tooltip: string
  onClick(): unknown
  readonly disabled?: boolean
  /** Why it is disabled. */
  readonly reason?: string
  /**
   * Takes the action out of the menu altogether, whereas `disabled` leaves it there with `reason`
   * as its description.
   */
  readonly hidden?: boolean
}

interface SavingProps {
  /** Offers to save at once. Without it nothing is said of saving. */
  onSave?(): unknown
  isSaving?: boolean
  lastSaved?: Date | number | string
  saveError?: string
}

interface ContentBlockWrapperProps extends SavingProps {
  title?: string
  subtitle?: string
  enableCanvas?: boolean
  /** The type under which the canvas opens `canvasData`. */
  canvasType?: string
  canvasData?: unknown
  canvasMetadata?: Fields
  taskId?: string
  onDownload?(): unknown
  onUpload?(): unknown
  allowFullscreen?: boolean
  customActions?: readonly BlockAction[]
  /** Stands before the menu of actions. */
  headerContent?: ReactNode
  className?: string
  contentClassName?: string
  children: ReactNode
}

/** A block whose actions lie in one menu. */
export function ContentBlockWrapper(props: ContentBlockWrapperProps) {
  const { title, subtitle, allowFullscreen = true, headerContent, className = 'my-2', contentClassName } = props
  const { actions: hostActions, selected } = useBlockActions()
  // A hook, so it is called on every render; when the canvas cannot be offered it gives an empty
  // list, which spreads to nothing.
  const openInCanvas = useCanvasAction(props)
  const actions = [...fileActions(props), ...openInCanvas, ...(props.customActions ?? [])]
  return (
    <div data-block-frame="content-wrapper" data-selected={selected ? '' : undefined} className={className}>
      <BlockHeaderRow
        title={title}
        titleAs="h1"
        subtitle={subtitle?.trim() || undefined}
        hostActions={hostActions}
        fullScreen={allowFullscreen && <KindFullScreenButton />}
        actions={
          <>
            <SavingState {...props} />
            {headerContent}
            <BlockOverflowMenu title="Block actions" items={actions.filter(({ hidden }) => !hidden).map(menuItemOf)} />
          </>
        }
      />
      <div className={cn('mt-3', contentClassName)}>{props.children}</div>
    </div>
  )
}

/**
 * Keys go by the place among the actions that are left once hidden ones are dropped: hide the
 * first of three, and the second becomes `action-0`. `disabled` and `description` are spread in
 * only when they are truthy, so other items lack these keys.
 */
const menuItemOf = ({ icon, tooltip, onClick, disabled, reason }: BlockAction, index: number): MenuItem => ({
  key: `action-${index}`,
  icon,
  label: tooltip,
  action: onClick,
  ...(disabled && { disabled }),
  ...(reason && { description: reason }),
})

/**
 * Save and download callbacks are handed on as they are, while upload is wrapped, so that its
 * failure is told to the person here.
 */
function fileActions({ onSave, isSaving = false, onDownload, onUpload }: ContentBlockWrapperProps): BlockAction[] {
  const upload = async (): Promise<void> => {
    try {
      // Awaiting inside the `try` catches a rejected promise as well as a plain throw. An upload
      // that resolves without doing anything, as when no file was chosen, stays silent.
      await onUpload?.()
    } catch (failure) {
      console.error('Upload failed:', failure)
      toast.error('Upload failed', { description: 'Check the file format' })
    }
  }
  return [
    ...(onSave ? [{ icon: SaveGlyph, tooltip: 'Save now', onClick: onSave, disabled: isSaving }] : []),
    ...(onDownload ? [{ icon: DownloadGlyph, tooltip: 'Download as file', onClick: onDownload }] : []),
    ...(onUpload ? [{ icon: UploadGlyph, tooltip: 'Import from file', onClick: upload }] : []),
  ]
}

function useCanvasAction(props: ContentBlockWrapperProps): BlockAction[] {
  const { enableCanvas = true, canvasType, canvasData, canvasMetadata = {}, title, taskId } = props
  // Both hooks stand before the early return, since React needs the same hooks in the same order
  // on every render.
  const { isCanvasAvailable } = useCanvasOpenGuard()
  const { available, disabledReason: reason, openInCanvas } = useOpenInCanvas()
  // `canvasData` is judged by truthiness: null or an empty text offers no canvas, while an empty
  // object does.
  if (!(enableCanvas && canvasType && canvasData && isCanvasAvailable && available)) return []
  // Takes the first of the named metadata fields that gives a non-empty text. With no `messageId`
  // but a `sourceMessageId` of "m7" the result is "m7"; when none is filled it is undefined, not
  // the empty text.
  const text = (...names: readonly string[]) => names.map((name) => stringOrEmpty(canvasMetadata[name])).find(Boolean)
  // Tested below as a number and not by truthiness, so that index 0 is kept.
  const { artifactIndex } = canvasMetadata
  const open = () =>
    openInCanvas({
      blockType: canvasType,
      title: title || text('title') || 'Artifact',
      data: canvasData,
      artifactId: text('artifactId'),
      messageId: text('messageId', 'sourceMessageId'),
      conversationId: text('conversationId'),
      artifactIndex: isFiniteNumber(artifactIndex) ? artifactIndex : undefined,
      taskId,
      metadata: { ...canvasMetadata },
    })
  // A reason from the canvas hook does not remove the action: it stays in the menu, disabled, with
  // that reason as its description.
  return [
    { icon: ExternalLinkGlyph, tooltip: 'Open in Canvas', onClick: open, ...(reason && { disabled: true, reason }) },
  ]
}

/**
 * While a save runs, the pulsing cloud takes the place of the last saved time. An error is
 * independent of both and may stand beside either.
 */
function SavingState({ onSave, isSaving, lastSaved, saveError }: SavingProps) {
  if (!onSave) return null
  const savedAt = lastSaved && new Date(lastSaved).toLocaleTimeString()
  return (
    <>
      {isSaving && (
        <span role="status" title="Saving..." className="animate-pulse motion-reduce:animate-none">
          <CloudGlyph className="orvek-line-icon" />
        </span>
      )}
      {!isSaving && savedAt && (
        <span title={`Last saved: ${savedAt}`}>
          <CloudGlyph className="orvek-line-icon" />
        </span>
      )}
      {saveError && (
        // biome-ignore lint/a11y/useSemanticElements: it is no set of fields.
        <span role="group" title={saveError} className="inline-flex items-center text-destructive-ink">
          <CloudOffGlyph className="orvek-line-icon" />
          <ErrorActions error={saveError} origin="rich-content/ContentBlockWrapper" />
        </span>
      )}
    </>
  )
}
