/*
 * Edits an ordered list of filter layers that the caller owns. AdvancedFilters shows a button that
 * opens the panel, and beside it a chip for each layer; LayerPanel holds the rows for editing,
 * adding, moving and clearing. Each action builds a new list from rules and passes it to onChange,
 * so nothing changes on screen until the caller hands that list back. Layers without a value may
 * exist while the panel is open and are dropped when it closes.
 */
import {
  type LayerField,
  layerSummary,
  withLayer,
  withMovedLayer,
  withNewLayer,
  withoutIncomplete,
  withoutLayer,
} from '@quendal/data-table/rules/filters/edit-layers'
import type { FilterLayer } from '@quendal/data-table/rules/filters/filter-layer'
import { isLayerComplete } from '@quendal/data-table/rules/filters/layers'
import { tableLookMarks, useTableDensity } from '@quendal/data-table/table/look/table-look'
import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { DeferredPopover, DeferredPopoverContent, DeferredPopoverTrigger } from '@quendal/design-system/deferred-face'
import { useRowDrag } from '@quendal/design-system/reorder-list/use-row-drag'
import { LayersGlyph, PlusGlyph, XGlyph } from '@quendal/icons/glyphs'
import { useLayoutEffect, useRef, useState } from 'react'
import { FilterLayerRow } from './filter-layer-row'

export type { LayerField }

interface AdvancedFiltersProps {
  fields: readonly LayerField[]
  /**
   * Their ids have to be unique, since rows, chips, moves and removals all find a layer by its id.
   */
  rules: readonly FilterLayer[]
  /** Gets the whole new list. */
  onChange(rules: readonly FilterLayer[]): void
  /**
   * Limits only what can be added here. A longer list that is passed in is still shown whole.
   */
  maxRules?: number
  label?: string
}

/** Narrows a table by a list of questions, of which every one must match. */
export function AdvancedFilters(props: AdvancedFiltersProps) {
  const { fields, rules, onChange, label = 'Advanced filters' } = props
  // Both the button and a press on any chip open the same panel.
  const [open, setOpen] = useState(false)
  const density = useTableDensity()
  // Without fields there is nothing to ask about, so even existing rules get no chips.
  if (fields.length === 0) return null

  // A new layer starts without a value, so cleaning up has to wait for the close; doing it on each
  // change would remove the layer before anyone could fill it in. With pricing, x and an empty
  // third layer, closing sends the first two.
  const changeOpen = (next: boolean) => {
    setOpen(next)
    // The comparison below is by identity. A close that drops nothing must not report a change,
    // which holds as long as withoutIncomplete hands back the same list in that case.
    const complete = withoutIncomplete(rules)
    if (!next && complete !== rules) onChange(complete)
  }
  return (
    <div className="flex min-w-0 flex-wrap items-center gap-1.5">
      <DeferredPopover open={open} onOpenChange={changeOpen}>
        <DeferredPopoverTrigger asChild>
          <Button
            variant={rules.length > 0 ? 'secondary' : 'outline'}
            icon={<LayersGlyph />}
            collapse={rules.length > 0 ? undefined : 'container-narrow'}
            aria-label={label}
            title={label}
          >
            {rules.length > 0 ? (
              <>
                {rules.length}
                <span className="max-sm:hidden">layers</span>
              </>
            ) : (
              'Advanced'
            )}
          </Button>
        </DeferredPopoverTrigger>
        <DeferredPopoverContent
          {...tableLookMarks(density)}
          aria-label={label}
          align="start"
          sideOffset={6}
          sizing="fixed"
          width="2xl"
          padding="md"
          textSize="sm"
        >
          <LayerPanel {...props} />
        </DeferredPopoverContent>
      </DeferredPopover>
      {rules.map((layer, index) => (
        <LayerChip
          key={layer.id}
          place={index + 1}
          summary={isLayerComplete(layer) ? layerSummary(layer, fields) : undefined}
          onOpen={() => setOpen(true)}
          onRemove={() => onChange(withoutLayer(rules, layer.id))}
        />
      ))}
    </div>
  )
}

interface LayerChipProps {
  /**
   * Counted from 1, and it shifts when a layer before it is moved or removed.
   */
  place: number
  /** Nothing while the layer lacks a value. */
  summary: string | undefined
  onOpen(): void
  onRemove(): void
}

/**
 * Two buttons side by side, one to open the panel and one to remove the layer, so that removing
 * does not open anything. A layer without a summary gets a dashed warning border and asks for a
 * value.
 */
function LayerChip({ place, summary, onOpen, onRemove }: LayerChipProps) {
  const remove = `Remove filter layer ${place}`
  return (
    <span
      className={cn(
        'inline-flex min-w-0 max-w-full items-center rounded-md border',
        summary ? 'bg-fill-secondary' : 'border-warning border-dashed text-warning-ink',
      )}
    >
      <Button
        variant="quiet"
        size="sm"
        className="min-w-0 shrink"
        title={summary ?? `Layer ${place} needs a value`}
        onClick={() => onOpen()}
      >
        <span className="text-muted-foreground tabular-nums">{place}</span>
        <span dir="auto" className="min-w-0 truncate">
          {summary ?? 'Choose a value'}
        </span>
      </Button>
      <Button
        variant="quiet"
        size="xs"
        icon={<XGlyph />}
        aria-label={remove}
        title={remove}
        onClick={() => onRemove()}
      />
    </span>
  )
}

/**
 * Keeps no copy of the layers; the refs here only serve focus and dragging. The limit is used
 * twice, to disable the button and again in withNewLayer.
 */
function LayerPanel({ fields, rules, onChange, maxRules = 20 }: AdvancedFiltersProps) {
  // Gives the drag its rows, and the effect below a place to look for the moved handle.
  const list = useRef<HTMLUListElement>(null)
  // A string compares by content, so typing in a layer, which makes a new list with the same ids,
  // does not run the effect below. JSON also keeps the ids 'a,b' and 'a', 'b' apart, which a plain
  // join would not.
  const order = JSON.stringify(rules.map(({ id }) => id))
  // The id of the layer that a key has just moved. It is a ref because noting it should not cause
  // a draw.
  const movedByKey = useRef<string>(undefined)
  // Serves the drag as well as the keys. It looks the layer up by id, since the drag knows the row
  // by its id and not by its present index.
  const move = (id: string, to: number) => {
    const next = withMovedLayer(
      rules,
      rules.findIndex((layer) => layer.id === id),
      to,
    )
    // A move that leaves the list as it was is not reported to the caller.
    if (next !== rules) onChange(next)
  }
  const { drag, press } = useRowDrag(list, order, move)
  // A row that moves in the page loses the keyboard.
  // biome-ignore lint/correctness/useExhaustiveDependencies: it runs with each new order.
  useLayoutEffect(() => {
    // Read and cleared in one go, so that one key press moves the focus at most once.
    const id = movedByKey.current
    movedByKey.current = undefined
    // So it is on the first draw and after a drag, where the focus is left alone.
    if (id === undefined) return
    // An id may hold quotes or brackets, which would break the selector unless escaped. As a
    // layout effect this runs before the browser paints, so the lost focus is not seen.
    list.current?.querySelector<HTMLElement>(`[data-reorder-row="${CSS.escape(id)}"] [data-reorder-handle]`)?.focus()
  }, [order])

  return (
    <div className="flex min-w-0 flex-col gap-3">
      <header className="flex items-start justify-between gap-3">
        <div className="min-w-0">
          <h3 className="font-semibold">Narrow these results</h3>
          <p className="text-footnote text-muted-foreground">
            Every layer must match. Drag layers to put them in the order that makes sense to you.
          </p>
        </div>
        {rules.length > 0 && (
          <Button variant="quiet" size="sm" onClick={() => onChange([])}>
            Clear layers
          </Button>
        )}
      </header>
      {rules.length > 0 ? (
        <ul ref={list} aria-label="Filter layers" className="flex max-h-80 flex-col gap-1.5 overflow-y-auto">
          {rules.map((layer, index) => (
            <FilterLayerRow
              key={layer.id}
              index={index}
              layer={layer}
              fields={fields}
              drag={drag?.id === layer.id ? drag : undefined}
              onChange={(changed) => onChange(withLayer(rules, changed))}
              onRemove={() => onChange(withoutLayer(rules, layer.id))}
              onHandlePress={press}
              onMove={(step) => {
                // Noted before the move, so that the effect finds it once the new order is drawn.
                movedByKey.current = layer.id
                // A step of 1 from index 0 asks for index 1, the second place.
                move(layer.id, index + step)
              }}
            />
          ))}
        </ul>
      ) : (
        <div className="rounded-md bg-fill-secondary px-3 py-4 text-center">
          <p className="font-medium">Start with one simple layer</p>
          <p className="text-footnote text-muted-foreground">
            For example: Keyword contains pricing, then Keyword doesn't have the word “what”.
          </p>
        </div>
      )}
      <footer className="flex flex-wrap items-center justify-between gap-2">
        <p className="min-w-0 flex-1 text-footnote text-muted-foreground">
          The regular search still works and is applied before these layers.
        </p>
        <Button
          icon={<PlusGlyph />}
          disabled={rules.length >= maxRules}
          onClick={() => onChange(withNewLayer(rules, fields, maxRules))}
        >
          Add layer
        </Button>
      </footer>
    </div>
  )
}
