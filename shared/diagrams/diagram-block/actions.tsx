/*
 * Renders the buttons in the header of a diagram. It keeps no state of its own: editing, printing
 * and exporting are callbacks of the owner. The canvas button acts by itself, and is the one
 * reader of `place`, which tells the canvas where the diagram comes from.
 */
import { BracesGlyph, CheckGlyph, PanelRightOpenGlyph, PencilGlyph, PrinterGlyph } from '@quendal/icons/glyphs'
import { BlockHeaderButton } from '@quendal/rich-content/blocks/header/block-header-button'
import { openInCanvasInertProps, useOpenInCanvas } from '@quendal/rich-content/canvas'
import type { DiagramSpec } from '@quendal/rich-content/figures/diagram-spec'

/** Where the diagram comes from. */
export interface DiagramPlace {
  readonly taskId?: string
  readonly messageId?: string
  readonly conversationId?: string
  readonly artifactId?: string
  /**
   * Reaches the canvas under another name, `artifactIndex`.
   */
  readonly blockIndex?: number
}

interface ActionsProps {
  readonly diagram: DiagramSpec
  readonly place: DiagramPlace
  /**
   * Chooses the label and icon of the toggle, and has no effect where `onToggleEditing` is
   * missing.
   */
  readonly editing: boolean
  /** Missing where the diagram can't be edited. */
  onToggleEditing?(): void
  /**
   * The result is of type unknown because nobody here looks at it, so a function that returns a
   * promise fits too.
   */
  onPrint(): unknown
  onExportJson(): unknown
}

export function DiagramActions({ diagram, place, editing, onToggleEditing, onPrint, onExportJson }: ActionsProps) {
  return (
    <>
      {onToggleEditing && (
        <BlockHeaderButton
          variant="outline"
          label={editing ? 'Done editing' : 'Edit this map'}
          icon={editing ? <CheckGlyph className="text-success-ink" /> : <PencilGlyph />}
          onClick={onToggleEditing}
        />
      )}
      <BlockHeaderButton
        label="Print or save as PDF"
        hint="Print / Save as PDF"
        icon={<PrinterGlyph />}
        onClick={onPrint}
      />
      <OpenInCanvas diagram={diagram} place={place} />
      <BlockHeaderButton
        label="Export map as JSON"
        hint="Export as JSON"
        icon={<BracesGlyph />}
        onClick={onExportJson}
      />
    </>
  )
}

function OpenInCanvas({ diagram, place }: Pick<ActionsProps, 'diagram' | 'place'>) {
  const canvas = useOpenInCanvas()
  // The hook stands above this return, since React needs the same hooks in each render.
  if (!canvas.available) return null
  const { taskId, messageId, conversationId, artifactId, blockIndex } = place
  // The diagram goes along twice, as a value in `data` and as JSON in `content`. Both are made
  // from the same spec on the click, so they agree.
  return (
    <BlockHeaderButton
      label="Open in Canvas"
      hint="Open Canvas"
      icon={<PanelRightOpenGlyph />}
      onClick={() =>
        canvas.openInCanvas({
          blockType: 'diagram',
          title: diagram.title,
          data: diagram,
          content: JSON.stringify(diagram),
          ...{ taskId, messageId, conversationId, artifactId },
          artifactIndex: blockIndex,
          metadata: { sourceMessageId: messageId, conversationId, canvasItemId: artifactId },
        })
      }
      {...openInCanvasInertProps(canvas)}
    />
  )
}
