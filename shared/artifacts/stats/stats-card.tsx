import { flag } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { Skeleton } from '@quendal/design-system/loaders'
import { TriangleAlertGlyph } from '@quendal/icons/glyphs'
import { isRecord, textFieldOf } from '@quendal/kit/unknown-value'
import { useBlockEdit } from '@quendal/rich-content/artifacts/fields/block-edit'
import { BlockControlsSlot } from '@quendal/rich-content/artifacts/fields/controls-slot'
import { InlineControlField, InlineRowPopover } from '@quendal/rich-content/artifacts/fields/inline-fields'
import type { BlockControlsModel } from '@quendal/rich-content/artifacts/fields/use-block-controls'
import { useBlockControlsFor } from '@quendal/rich-content/artifacts/fields/use-block-controls-for'
import { ArtifactErrorMenu } from '@quendal/rich-content/artifacts/shell'
import { useBlockActions } from '@quendal/rich-content/blocks/claims/block-actions'
import { BlockHeaderRow } from '@quendal/rich-content/blocks/header/block-header-row'
import { type CanvasFit, useCanvasFit } from '@quendal/rich-content/canvas'
import { CopySourceButton } from '@quendal/rich-content/copy/copy-source-button'
import { type MouseEvent, useMemo, useRef, useState } from 'react'
import { useFirstOfMany } from '../guide/first-of-many'
import { parseStatsText, type Stats } from './read-stats'
import { StatTile } from './stat-tile'

const MOST_COLUMNS: Readonly<Record<CanvasFit, number>> = { narrow: 1, tight: 2, wide: 4, outside: 4 }
const WHILE_ARRIVING = 3
const FILLING = 'repeat(auto-fill, minmax(min(8.5rem, 100%), 1fr))'

interface StatsCardProps {
  content?: string
  isStreamActive?: boolean
  className?: string
}

/** Figures in a grid of tiles, under their title. */
export function StatsCard({ content = '', isStreamActive = false, className }: StatsCardProps) {
  const read = useMemo(() => (isStreamActive ? undefined : parseStatsText(content)), [content, isStreamActive])
  const stats = read && !('error' in read) ? read : undefined
  const title = stats?.title || 'Key metrics'
  const { actions, selected } = useBlockActions()
  const controls = useBlockControlsFor('stats', content, useBlockEdit())
  const columns = Math.min(MOST_COLUMNS[useCanvasFit()], stats?.stats.length ?? WHILE_ARRIVING)
  return (
    <div data-selected={flag(selected)} className={cn('my-3 flex min-w-0 flex-col gap-2', className)}>
      <BlockHeaderRow
        title={
          <InlineControlField controls={controls} fieldKey="title" value={stats?.title ?? ''}>
            {title}
          </InlineControlField>
        }
        streaming={isStreamActive && '…'}
        actions={
          stats && (
            <>
              <CopySourceButton source={content} notifies />
              <BlockControlsSlot controls={controls} title={title} />
            </>
          )
        }
        hostActions={actions}
      />
      {isStreamActive && (
        <div
          aria-busy="true"
          className="grid gap-2"
          style={{ gridTemplateColumns: `repeat(${columns}, minmax(0, 1fr))` }}
        >
          {Array.from({ length: WHILE_ARRIVING }, (_, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: they are all alike.
            <Skeleton key={index} height="9xl" radius="lg" />
          ))}
        </div>
      )}
      {read && 'error' in read && (
        <div role="alert" className="flex items-start gap-2 rounded-lg border border-border px-3 py-2.5 text-callout">
          <TriangleAlertGlyph className="orvek-line-icon text-warning-ink" aria-hidden />
          <span className="min-w-0 flex-1">{read.error}</span>
          <ArtifactErrorMenu error={read.error} />
        </div>
      )}
      {stats && <Tiles stats={stats} columns={columns} controls={controls} />}
    </div>
  )
}

interface TilesProps {
  stats: Stats
  columns: number
  controls: BlockControlsModel | undefined
}

function Tiles({ stats: { stats }, columns, controls }: TilesProps) {
  const [first, more] = useFirstOfMany(stats)
  const fit = useCanvasFit()
  const grid = useRef<HTMLDivElement>(null)
  const [edited, setEdited] = useState<{ readonly index: number; readonly x: number; readonly y: number }>()
  const isOutside = fit === 'outside'
  const canEdit =
    controls !== undefined && isRecord(controls.model) && controls.inline(textFieldOf(controls.model, 'valueKey'))
  function edit(index: number, event: MouseEvent): void {
    const box = grid.current?.getBoundingClientRect()
    if (!box) return
    const tile = event.currentTarget.getBoundingClientRect()
    // A press by keyboard has no position: the fields then open below the tile.
    const [x, y] = event.detail === 0 ? [tile.left, tile.bottom] : [event.clientX, event.clientY]
    setEdited({ index, x: x - box.left, y: y - box.top })
  }
  return (
    <div
      ref={grid}
      data-canvas-fit={isOutside ? undefined : fit}
      className="relative grid gap-2"
      style={{ gridTemplateColumns: isOutside ? FILLING : `repeat(${columns}, minmax(0, 1fr))` }}
    >
      {first.map((stat, index) => (
        <StatTile
          // biome-ignore lint/suspicious/noArrayIndexKey: two figures may have one name.
          key={index}
          stat={stat}
          index={index}
          onEdit={canEdit ? (event) => edit(index, event) : undefined}
        />
      ))}
      {more && <div className="col-span-full">{more}</div>}
      {edited && (
        <InlineRowPopover
          controls={controls}
          rowsKey="rows"
          index={edited.index}
          at={edited}
          onClose={() => setEdited(undefined)}
        />
      )}
    </div>
  )
}
