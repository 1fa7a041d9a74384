import { Button } from '@quendal/design-system/control-button'
import { LayoutChip } from '@quendal/design-system/layout-chip'
import { MaximizeGlyph, MinusGlyph, MoveGlyph, PlusGlyph, XGlyph } from '@quendal/icons/glyphs'
import { ownValue } from '@quendal/kit/own-value'
import { toneColor } from '../graph-canvas/lines/tone-color'
import type { LegendEntry, MapController, PickedNode } from '../map-engine'
import { NODE_STATUS_LABELS, NODE_STATUSES } from '../node-status'
import { type LayoutState, layoutChipText } from './layout-state'

/** Rounding makes a map that is seen whole a little larger than itself. */
export const isZoomed = (zoom: number): boolean => zoom > 1.001

export function LayoutChips({
  state,
  isReviewSkipped,
}: {
  readonly state: LayoutState
  readonly isReviewSkipped: boolean
}) {
  const text = layoutChipText(state)
  return (
    <>
      {text && <LayoutChip text={text} checking={state.state === 'checking'} info={state.state === 'verified'} />}
      {isReviewSkipped && state.state !== 'checking' && <LayoutChip text="Not reviewed" info />}
    </>
  )
}

export const PickedChip = ({ node, onClear }: { readonly node: PickedNode; onClear(): void }) => (
  <span className="flex min-w-0 items-center gap-1 text-footnote" data-visual-map-picked={node.id}>
    <span dir="auto" className="truncate font-medium">
      {node.label || node.id}
    </span>
    {node.type && <span className="text-muted-foreground">{node.type}</span>}
    <Button
      variant="quiet"
      placement="cell-glyph"
      icon={<XGlyph />}
      aria-label="Clear the picked node"
      title="Clear the picked node"
      onClick={onClear}
    />
  </span>
)

export interface LegendWords {
  readonly toneLegend?: Readonly<Record<string, string>>
  readonly statusLabels?: Readonly<Record<string, string>>
}

function legendText({ kind, key }: LegendEntry, { toneLegend, statusLabels }: LegendWords): string | undefined {
  if (kind === 'current') return 'Current'
  if (kind === 'tone') return ownValue(toneLegend ?? {}, key)
  return ownValue(statusLabels ?? {}, key) ?? ownValue(NODE_STATUS_LABELS, key) ?? key
}

const swatchColor = ({ kind, key }: LegendEntry) =>
  kind === 'current' ? 'transparent' : toneColor(kind === 'status' ? ownValue(NODE_STATUSES, key)?.tone : key)

export function MapLegend({ entries, ...words }: LegendWords & { readonly entries: readonly LegendEntry[] }) {
  const shown = entries.flatMap((entry) => {
    const text = legendText(entry, words)
    return text ? [{ entry, text }] : []
  })
  if (shown.length === 0) return null
  return (
    <ul
      aria-label="Legend"
      className="flex flex-wrap items-center gap-x-3 gap-y-1 text-footnote"
      data-visual-map-legend=""
    >
      {shown.map(({ entry, text }) => (
        <li
          key={`${entry.kind}:${entry.key}`}
          className="flex items-center gap-1.5"
          data-visual-map-legend-entry={`${entry.kind}:${entry.key}`}
        >
          <span
            aria-hidden
            className="size-2.5 rounded-full border-2"
            style={{
              backgroundColor: swatchColor(entry),
              borderColor: entry.kind === 'current' ? 'hsl(var(--foreground))' : 'transparent',
            }}
          />
          {text}
        </li>
      ))}
    </ul>
  )
}

interface ZoomControlsProps {
  readonly zoom: number
  readonly controller: { readonly current: MapController | undefined }
  /** Missing where one finger always moves the map. */
  readonly oneFinger?: { readonly isOn: boolean; toggle(): void }
}

export function ZoomControls({ zoom, controller, oneFinger }: ZoomControlsProps) {
  const isWhole = !isZoomed(zoom)
  const move = 'Move the map with one finger'
  return (
    <span className="flex items-center gap-0.5" data-visual-map-zoom-controls="">
      {oneFinger && (
        <Button
          className="hidden pointer-coarse:inline-flex"
          variant="quiet"
          icon={<MoveGlyph />}
          aria-label={move}
          title={oneFinger.isOn ? 'One finger scrolls the page' : move}
          pressed={oneFinger.isOn}
          onClick={oneFinger.toggle}
          data-visual-map-move=""
        />
      )}
      <Button
        variant="quiet"
        icon={<MinusGlyph />}
        aria-label="Zoom out"
        title="Zoom out"
        disabled={isWhole}
        onClick={() => controller.current?.zoomOut()}
      />
      <Button
        variant="quiet"
        icon={<PlusGlyph />}
        aria-label="Zoom in"
        title="Zoom in"
        onClick={() => controller.current?.zoomIn()}
      />
      <Button
        variant="quiet"
        icon={<MaximizeGlyph />}
        aria-label="Show the whole map"
        title="Whole map"
        disabled={isWhole}
        onClick={() => controller.current?.resetZoom()}
      />
    </span>
  )
}
