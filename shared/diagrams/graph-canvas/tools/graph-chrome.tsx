/*
 * Arranges what floats over a graph canvas: toolbar, zoom controls, minimap, legend and the host's
 * own content at the top. The pane width picks the layout: a phone pane has one panel at the top,
 * with the zoom buttons among the tools, and a wider pane uses separate corners. The measured
 * widths of the right panel and the toolbar's end are taken off the pane width, which tells the
 * toolbar how much room is left. After each render the drawn groups and the fit action are written
 * to `menuLive`, so that the menus offer what the toolbar has.
 */
import { MapGlyph, MinusGlyph, PlusGlyph, SearchGlyph, TagsGlyph } from '@quendal/icons/glyphs'
import { nullIfThrown } from '@quendal/kit/null-if-thrown'
import { useElementSize } from '@quendal/kit/page-hooks'
import { pageStorage, storedJson } from '@quendal/kit/page-storage'
import { Panel, useViewportStore } from '@xyflow/react'
import { type ReactNode, useLayoutEffect, useState } from 'react'
import type { CanvasLive } from '../canvas/live'
import type { ChromeSettings, MinimapSettings } from './chrome'
import { GraphLegend, legendTip } from './graph-legend'
import { GraphMinimap } from './graph-minimap'
import { GraphToolbar } from './graph-toolbar'
import { shownGroups } from './groups'
import { isPhonePane } from './pane'
import type { ToolbarGroup, ToolbarItem } from './toolbar'
import { FitIcon, useFitPress, useZoomPercent, useZoomSteps, ZoomPanel } from './zoom-panel'

interface GraphChromeProps {
  readonly chrome: ChromeSettings
  readonly topLeft?: ReactNode
  readonly topRight?: ReactNode
  readonly toolbarEnd?: ReactNode
  /** The menus read from it which tools there are. */
  readonly menuLive: CanvasLive
}

const PANEL_MARGINS = 24
const TOP_RIGHT_GAP = 8
const TOOLBAR_END_GAP = 6
const VIEW = 'view'

export function GraphChrome({ chrome, topLeft, topRight, toolbarEnd, menuLive }: GraphChromeProps) {
  const { toolbar, minimap, legend, zoom = true } = chrome
  const paneWidth = useViewportStore(({ width }) => width)
  const isPhone = isPhonePane(paneWidth)
  const right = useElementSize()
  const end = useElementSize()
  // Runs without a minimap too, since hooks can't depend on a condition. The empty default of its
  // parameter covers that case.
  const [isMapOn, setMapOn] = useMinimapSwitch(minimap)
  const [ownOpen, setOwnOpen] = useState(legend?.defaultOpen)
  const legendItems = legend?.items ?? []
  // The host's value wins, then the reader's last choice or the default, and then the pane: open
  // unless it is a phone. While `ownOpen` is undefined, the legend follows the pane width.
  const isLegendOpen = legend?.open ?? ownOpen ?? !isPhone
  const openLegend = (open: boolean) => {
    // The own state changes even where the host decides. It then has no effect, because
    // `legend.open` is read first, and the host learns of the press from the callback.
    setOwnOpen(open)
    legend?.onOpenChange?.(open)
  }
  // With `true` or `false` there are no settings, and the hook below still needs an object. Where
  // `zoom` is false its result is not offered: `menuLive.fit` becomes undefined.
  const fitting = typeof zoom === 'object' ? zoom : {}
  const fit = useFitPress(fitting)
  const zoomItems = useZoomItems(fit, isPhone)

  const viewItems: ToolbarItem[] = []
  if (minimap) {
    viewItems.push({
      id: 'minimap',
      label: 'Mini map',
      icon: <MapGlyph size={16} />,
      pressed: isMapOn,
      tooltip: isMapOn ? 'Hide the mini map' : 'Show the mini map',
      onSelect: () => setMapOn(!isMapOn),
    })
  }
  if (legendItems.length > 0) {
    viewItems.push({
      id: 'legend',
      label: 'Legend',
      icon: <TagsGlyph size={16} />,
      pressed: isLegendOpen,
      tooltip: legendTip('Legend', isLegendOpen),
      onSelect: () => openLegend(!isLegendOpen),
    })
  }
  // These go into the same group as the minimap and legend switches, after them.
  if (isPhone && zoom) viewItems.push(...zoomItems)
  const groups = withViewItems(toolbar?.groups ?? [], viewItems)

  // There is no dependency list because `groups` can be a new array in each render. Writing in an
  // effect, and not while rendering, means that only a committed render changes the shared object.
  useLayoutEffect(() => {
    menuLive.groups = shownGroups(groups)
    menuLive.fit = zoom ? fit.press : undefined
    menuLive.fitLabel = fit.label
  })

  // A part that is not measured, or has no width, takes no gap either.
  const beside = (width: number | null, gap: number) => (width ? width + gap : 0)
  // For a pane of 1000 with 150 at the right and 80 at the toolbar's end, 24 + 158 + 86 = 268 is
  // taken, and the toolbar gets 732.
  const taken = PANEL_MARGINS + beside(right.width, TOP_RIGHT_GAP) + beside(end.width, TOOLBAR_END_GAP)
  // Undefined stands for room enough. A pane with no width yet would otherwise leave 0 and squeeze
  // the tools at once. On a phone the row is compact whatever the number.
  const available = isPhone || paneWidth <= 0 ? undefined : Math.max(0, paneWidth - taken)
  const toolbarLine = (groups.length > 0 || toolbarEnd) && (
    <div className="flex items-center gap-1.5" data-graph-toolbar-line>
      <GraphToolbar groups={groups} available={available} phone={isPhone} aria-label={toolbar?.['aria-label']} />
      {toolbarEnd && (
        <div ref={end.ref} className={isPhone ? 'min-w-0 flex-1' : 'shrink-0'} data-graph-toolbar-end>
          {toolbarEnd}
        </div>
      )}
    </div>
  )
  const hasTop = Boolean(toolbarLine || topLeft || topRight)
  // A graph opens below the tools at its top, and so with no box under these either.
  const zoomsAtTop = !isPhone && Boolean(zoom) && groups.length > 0
  // A closed legend still shows its header, so having items counts. A minimap counts only while it
  // is on.
  const hasCorner = legendItems.length > 0 || (minimap && isMapOn)
  return (
    <>
      {isPhone && hasTop && (
        <Panel
          position="top-left"
          className="nopan m-3 right-0 flex flex-col items-start gap-2"
          data-graph-toolbar
          data-no-pan
        >
          {toolbarLine}
          {topRight && <div className="flex flex-wrap gap-2">{topRight}</div>}
          {topLeft}
        </Panel>
      )}
      {!isPhone && (toolbarLine || topLeft) && (
        <Panel
          position="top-left"
          className="nopan m-3 flex flex-col items-start gap-2"
          style={{ maxWidth: Math.max(0, paneWidth - 30) }}
          data-graph-toolbar
          data-no-pan
        >
          {toolbarLine}
          {topLeft}
        </Panel>
      )}
      {!isPhone && (zoomsAtTop || topRight) && (
        <Panel position="top-right" className="nopan m-3" data-graph-toolbar data-no-pan>
          <div ref={right.ref} className="flex flex-col items-end gap-2">
            {zoomsAtTop && <ZoomPanel {...fitting} inline />}
            {topRight}
          </div>
        </Panel>
      )}
      {!isPhone && zoom && !zoomsAtTop && <ZoomPanel {...fitting} />}
      {hasCorner && (
        <Panel
          position="bottom-right"
          // It stays below the tools, however large the text is.
          className="m-3 flex max-h-[calc(100%-5.5rem)] flex-col items-end gap-2"
          data-graph-corner
        >
          <GraphLegend title={legend?.title} items={legendItems} open={isLegendOpen} onOpenChange={openLegend} />
          {minimap && isMapOn && <GraphMinimap {...minimap} />}
        </Panel>
      )}
    </>
  )
}

/** Where there is no room for the zoom panel, its buttons are tools like others. */
function useZoomItems(fit: ReturnType<typeof useFitPress>, isShown: boolean): readonly ToolbarItem[] {
  // These hooks run on wide panes as well, to keep their order the same. The caller uses the
  // returned tools only on a phone.
  const { zoomIn, zoomOut, zoomToWhole } = useZoomSteps()
  const percent = useZoomPercent(isShown)
  return [
    {
      id: 'zoom-level',
      label: percent,
      icon: <SearchGlyph size={16} />,
      tooltip: 'Zoom to 100%',
      onSelect: zoomToWhole,
    },
    { id: 'zoom-in', label: 'Zoom in', icon: <PlusGlyph size={16} />, onSelect: zoomIn },
    { id: 'zoom-out', label: 'Zoom out', icon: <MinusGlyph size={16} />, onSelect: zoomOut },
    { id: 'fit', label: fit.label, icon: <FitIcon fitted={fit.fitted} />, onSelect: fit.press },
  ]
}

function withViewItems(groups: readonly ToolbarGroup[], items: readonly ToolbarItem[]): readonly ToolbarGroup[] {
  // A host group with the id `view` keeps its place and its tools come first. Without one, a new
  // group goes to the end. The host's arrays are copied and not changed.
  if (items.length === 0) return groups
  if (!groups.some(({ id }) => id === VIEW)) return [...groups, { id: VIEW, label: 'View', items }]
  return groups.map((group) => (group.id === VIEW ? { ...group, items: [...group.items, ...items] } : group))
}

/** Whether the minimap is shown. The page keeps it, where it knows which graph it is. */
function useMinimapSwitch({ storageKey, on, defaultOn = false, onChange }: MinimapSettings = {}) {
  // Without a storage key nothing is read or written, and the choice lasts as long as the
  // component.
  const key = storageKey === undefined ? undefined : `orvek.graph.minimap.${storageKey}`
  const read = () => {
    // Storage can hold anything under this key. Only a real boolean counts, so a kept `false`
    // still wins over a default of true, and other values give the default.
    const kept = key === undefined ? undefined : storedJson(pageStorage('localStorage'), key)
    return typeof kept === 'boolean' ? kept : defaultOn
  }
  // Passed as a function, so that storage is read for the first state and not in each render.
  const [own, setOwn] = useState(read)
  const change = (isOn: boolean) => {
    setOwn(isOn)
    // A full storage keeps nothing. The switch works all the same.
    if (key !== undefined) nullIfThrown(() => pageStorage('localStorage')?.setItem(key, JSON.stringify(isOn)))
    onChange?.(isOn)
  }
  // The host's `on` wins over the own state, even when it is false. The own state is still updated
  // and kept.
  return [on ?? own, change] as const
}
