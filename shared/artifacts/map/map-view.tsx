/*
 * Draws a map from its source text, with a header, a list of its places and the words of those
 * that could not be placed. The source is parsed once streaming is over, and the result decides
 * between the map and a note that it is unreadable. Map and list get the same shortened markers,
 * and a press in the list moves the map through shared focus state. The map itself is loaded apart
 * and mounted late, with a skeleton of the same box in its place until then.
 */
import { ChatClamp } from '@quendal/design-system/chat-clamp'
import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { Skeleton } from '@quendal/design-system/loaders'
import type { MapFocus } from '@quendal/diagrams/maps/camera'
import { cancelIdle, requestIdle } from '@quendal/diagrams/maps/idle'
import { type MapSpec, parseMapSource } from '@quendal/diagrams/maps/map-source'
import { ListGlyph } from '@quendal/icons/glyphs'
import { loadWithRecovery } from '@quendal/kit/chunk-loading'
import { countedNoun, leftOutNote } from '@quendal/kit/format'
import { clientLazy } from '@quendal/kit/lazy'
import { useInView } from '@quendal/kit/page-hooks'
import { useBlockEdit } from '@quendal/rich-content/artifacts/fields/block-edit'
import { BlockControlsSlot } from '@quendal/rich-content/artifacts/fields/controls-slot'
import { InlineControlField } from '@quendal/rich-content/artifacts/fields/inline-fields'
import { useBlockControlsFor } from '@quendal/rich-content/artifacts/fields/use-block-controls-for'
import { UnreadableArtifact } from '@quendal/rich-content/artifacts/shell'
import { useBlockActions } from '@quendal/rich-content/blocks/claims/block-actions'
import { BlockHeaderRow } from '@quendal/rich-content/blocks/header/block-header-row'
import { listPlacement, useCanvasPresentation } from '@quendal/rich-content/canvas'
import { CopySourceButton } from '@quendal/rich-content/copy/copy-source-button'
import { useEffect, useMemo, useState } from 'react'
import { PlacesList } from './places-list'

/**
 * The map library comes in a chunk of its own, so a page that draws no map does not load it.
 */
const MapCanvas = clientLazy(() => loadWithRecovery(() => import('@quendal/diagrams/maps')), {
  loading: () => <Skeleton height="fill" />,
})

interface MapArtifactViewProps {
  source: string
  isStreamActive?: boolean
  className?: string
}

/** The map under its header, in a canvas with a list of its places. */
export function MapArtifactView({ source, isStreamActive = false, className }: MapArtifactViewProps) {
  // A source that is still streaming is incomplete, and parsing it would show an error for a map
  // that is merely unfinished. So there is neither a map nor an error until the stream ends.
  const read = useMemo(() => (isStreamActive ? undefined : parseMapSource(source)), [source, isStreamActive])
  // Undefined both while streaming and after a failed parse. The count, the actions, the map and
  // the unplaced words all depend on it.
  const spec = read && !('error' in read) ? read : undefined
  const title = spec?.title || 'Map'
  const presentation = useCanvasPresentation()
  // Where the presentation gives no placement for a list, the map stands alone and is lower.
  const placement = listPlacement(presentation) ?? 'none'
  // Counts only for the placement `toggle`: a list at the side is shown regardless of it.
  const [isListOpen, setListOpen] = useState(false)

  const { actions, selected } = useBlockActions()
  const controls = useBlockControlsFor('map', source, useBlockEdit())
  const listName = isListOpen ? 'Hide places' : 'Show places'
  return (
    <div data-selected={selected ? '' : undefined} className={cn('my-3 flex min-w-0 flex-col gap-2', className)}>
      <BlockHeaderRow
        title={
          <InlineControlField controls={controls} fieldKey="title" value={spec?.title ?? ''}>
            {title}
          </InlineControlField>
        }
        subtitle={spec && <span className="max-sm:hidden">{placeCount(spec)}</span>}
        streaming={isStreamActive && '…'}
        actions={
          spec && (
            <>
              {placement === 'toggle' && (
                <Button
                  variant="quiet"
                  icon={<ListGlyph />}
                  pressed={isListOpen}
                  aria-label={listName}
                  title={listName}
                  onClick={() => setListOpen(!isListOpen)}
                />
              )}
              <CopySourceButton source={source} notifies />
              <BlockControlsSlot controls={controls} title="Map controls" />
            </>
          )
        }
        hostActions={actions}
      />
      {isStreamActive && <Skeleton height="9xl" width="full" />}
      {read && 'error' in read && <UnreadableArtifact canvasType="map" reason={read.error} source={source} />}
      {spec && <MapWithPlaces spec={spec} placement={placement} isListOpen={isListOpen} />}
      {spec?.unplaced && (
        <ul className="list-disc ps-5 text-callout">
          {spec.unplaced.map((words, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: two places may be alike.
            <li key={index}>{words}</li>
          ))}
        </ul>
      )}
    </div>
  )
}

/** Each is a mark on the map and a row of the list, and thousands would hold up the page. */
const MOST_PLACES = 500

/**
 * The note on what is left out comes first, and the plain count stands in when there is none. With
 * 620 markers the note is given 500 of 620; with 2 the header says 2 places.
 */
const placeCount = ({ markers: { length } }: MapSpec) =>
  leftOutNote(Math.min(length, MOST_PLACES), length, 'place') ?? countedNoun(length, 'place')

interface MapWithPlacesProps {
  spec: MapSpec
  placement: 'side' | 'toggle' | 'none'
  isListOpen: boolean
}

/**
 * Holds the focus that list and map share: a press on a place sets it, and the canvas receives it
 * as a prop.
 */
function MapWithPlaces({ spec, placement, isListOpen }: MapWithPlacesProps) {
  const [focus, setFocus] = useState<MapFocus | null>(null)
  const { ref, mayMount } = useDeferredMapMount()
  const { title = 'Map', center, zoom } = spec
  // Cut once for both map and list, so that they show the same places. The memo keeps the array
  // the same when only the focus or the open list changes, so the canvas does not get new markers
  // for that.
  const markers = useMemo(() => spec.markers.slice(0, MOST_PLACES), [spec])
  const isBeside = placement === 'side'
  return (
    <div data-map-places={placement} className={cn('flex min-w-0 gap-3', !isBeside && 'flex-col')}>
      {/* biome-ignore lint/a11y/useSemanticElements: a map is no set of fields. */}
      <div
        ref={ref}
        role="group"
        aria-label={title || 'Map'}
        data-orvek-print-picture=""
        data-map-ready={mayMount ? '' : undefined}
        className={cn(
          'min-w-0 overflow-hidden rounded-lg border border-border',
          isBeside && 'flex-1',
          placement === 'none' ? 'h-72' : 'h-96',
        )}
      >
        {mayMount ? <MapCanvas {...{ markers, center, zoom, focus }} /> : <Skeleton height="fill" />}
      </div>
      {(isBeside || (placement === 'toggle' && isListOpen)) && (
        <ChatClamp maxHeight={isBeside ? 384 : 224} className={isBeside ? 'w-60 shrink-0' : undefined}>
          <PlacesList places={markers} onFocus={setFocus} />
        </ChatClamp>
      )}
    </div>
  )
}

/**
 * Counts as in view this far outside of the visible part, so that the map can be there before it
 * is scrolled to.
 */
const NEAR = '300px'
/**
 * The longest wait for an idle moment: on a busy page the map is mounted after about this time
 * anyway.
 */
const IDLE_WAIT_MS = 600

/** A map is costly: it is drawn once it is about to be seen, and the page has nothing else to do. */
function useDeferredMapMount() {
  const { ref, inView } = useInView({ rootMargin: NEAR })
  const [mayMount, setMayMount] = useState(false)
  useEffect(() => {
    // Once mounted, the map stays, even when it is scrolled out of view. Otherwise it would be
    // built again at each return and lose where the reader had moved it.
    if (!inView || mayMount) return
    const handle = requestIdle(() => setMayMount(true), { timeout: IDLE_WAIT_MS })
    // Scrolling away before the idle moment, or unmounting, withdraws the request, so a map that
    // was only passed by is not mounted.
    return () => cancelIdle(handle)
  }, [inView, mayMount])
  return { ref, mayMount }
}
