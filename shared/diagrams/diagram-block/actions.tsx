import { Button } from '@quendal/design-system/control-button'
import { BracesGlyph, CheckGlyph, PanelRightOpenGlyph, PencilGlyph, PrinterGlyph } from '@quendal/icons/glyphs'
import { openInCanvasInertProps, useOpenInCanvas } from '@quendal/rich-content/canvas'
import type { DiagramSpec } from '@quendal/rich-content/figures/diagram-spec'

/** Where the diagram comes from. */
export interface DiagramPlace {
  readonly taskId?: string
  readonly messageId?: string
  readonly conversationId?: string
  readonly artifactId?: string
  readonly blockIndex?: number
}

interface ActionsProps {
  readonly diagram: DiagramSpec
  readonly place: DiagramPlace
  readonly editing: boolean
  /** Missing where the diagram can't be edited. */
  onToggleEditing?(): void
  onPrint(): unknown
  onExportJson(): unknown
}

/** What can be done with a diagram in its card. */
export function DiagramActions({ diagram, place, editing, onToggleEditing, onPrint, onExportJson }: ActionsProps) {
  const editLabel = editing ? 'Done editing' : 'Edit this map'
  return (
    <>
      {onToggleEditing && (
        <Button
          variant="outline"
          icon={editing ? <CheckGlyph className="text-success-ink" /> : <PencilGlyph />}
          aria-label={editLabel}
          title={editLabel}
          onClick={onToggleEditing}
        />
      )}
      <Button
        variant="quiet"
        icon={<PrinterGlyph />}
        aria-label="Print or save as PDF"
        title="Print / Save as PDF"
        onClick={onPrint}
      />
      <OpenInCanvas diagram={diagram} place={place} />
      <Button
        variant="quiet"
        icon={<BracesGlyph />}
        aria-label="Export map as JSON"
        title="Export as JSON"
        onClick={onExportJson}
      />
    </>
  )
}

function OpenInCanvas({ diagram, place }: Pick<ActionsProps, 'diagram' | 'place'>) {
  const canvas = useOpenInCanvas()
  if (!canvas.available) return null
  const { taskId, messageId, conversationId, artifactId, blockIndex } = place
  return (
    <Button
      variant="quiet"
      icon={<PanelRightOpenGlyph />}
      aria-label="Open in Canvas"
      title="Open Canvas"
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
