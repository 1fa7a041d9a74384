import { Button } from '@quendal/design-system/control-button'
import { useCopyFlash } from '@quendal/design-system/copy-flash'
import {
  DropdownMenu,
  DropdownMenuContent,
  DropdownMenuItem,
  DropdownMenuTrigger,
} from '@quendal/design-system/dropdown-menu'
import { CheckGlyph, CopyGlyph, DownloadGlyph, PanelRightOpenGlyph } from '@quendal/icons/glyphs'
import { loadWithRecovery } from '@quendal/kit/chunk-loading'
import { copyTextToClipboard } from '@quendal/kit/clipboard'
import { toast } from '@quendal/kit/notify'
import { useCanvasOpenGuard } from '@quendal/rich-content/blocks/app-bindings/artifacts'
import { useIsAdminDebugger } from '@quendal/rich-content/blocks/app-bindings/people'
import { KindFullScreenButton, useKindFullScreen } from '@quendal/rich-content/blocks/full-screen'
import { BlockHeaderButton } from '@quendal/rich-content/blocks/header/block-header-button'
import { openInCanvasInertProps, useOpenInCanvas } from '@quendal/rich-content/canvas'
import { type ComponentType, type RefObject, useEffect, useState } from 'react'
import type { InspectButtonProps } from '../inspect'
import type { Measure } from '../inspect/inspect-element'
import { mapTitle, type VisualMapRecord } from './read-visual-map'

/** Whether the map can be opened larger, beside the conversation. */
export function useMapCanvas(isWanted: boolean) {
  const { isCanvasAvailable } = useCanvasOpenGuard()
  const canvas = useOpenInCanvas()
  const isFullScreen = useKindFullScreen().active
  const isReachable = isCanvasAvailable && canvas.available
  return { canvas, isReachable, isShown: isWanted && isReachable && !isFullScreen }
}

interface MapActionsProps {
  readonly map: VisualMapRecord
  /** As it was handed to the view. */
  readonly value: unknown
  readonly frame: RefObject<HTMLElement | null>
  readonly isDrawn: boolean
  readonly fallbackSvg: string | undefined
  readonly showsFullScreen: boolean
  readonly opener: ReturnType<typeof useMapCanvas>
}

/** Copies what describes the map, saves its drawing, and opens it elsewhere. */
export function MapActions({ map, value, frame, isDrawn, fallbackSvg, showsFullScreen, opener }: MapActionsProps) {
  const title = mapTitle(map)
  return (
    <span className="flex items-center gap-0.5" data-visual-map-actions="">
      <CopySpec map={map} />
      <ExportMenu title={title} drawing={() => frame.current?.querySelector('svg.ovd')?.outerHTML ?? fallbackSvg} />
      {showsFullScreen && <KindFullScreenButton />}
      {opener.isShown && (
        <BlockHeaderButton
          label="Open on the canvas"
          icon={<PanelRightOpenGlyph />}
          onClick={() =>
            opener.canvas.openInCanvas({ blockType: 'visual_map', title: title ?? 'Visual map', data: value })
          }
          {...openInCanvasInertProps(opener.canvas)}
        >
          Canvas
        </BlockHeaderButton>
      )}
      {isDrawn && <Inspect map={map} frame={frame} />}
    </span>
  )
}

function CopySpec({ map: { type, spec } }: Pick<MapActionsProps, 'map'>) {
  const { copied, flash } = useCopyFlash()
  return (
    <BlockHeaderButton
      label="Copy the map's spec"
      hint={copied ? 'Copied' : undefined}
      icon={copied ? <CheckGlyph /> : <CopyGlyph />}
      onClick={async () => {
        const isTaken = await copyTextToClipboard(JSON.stringify({ type, spec }, null, 2))
        if (isTaken) flash()
        else toast.error('The browser refused the clipboard')
      }}
    />
  )
}

interface ExportMenuProps {
  readonly title: string | undefined
  drawing(): string | undefined
}

function ExportMenu({ title = 'visual-map', drawing }: ExportMenuProps) {
  async function save(format: 'SVG' | 'PNG'): Promise<void> {
    const svg = drawing()
    if (!svg) return void toast.error('Nothing drawn to export yet')
    try {
      const files = await loadWithRecovery(() => import('../mermaid/files'))
      await (format === 'SVG' ? files.downloadMermaidSvg : files.downloadMermaidPng)(svg, title)
    } catch (failure) {
      console.error('[VisualMap] export failed', failure)
      toast.error(`${format} export failed`)
    }
  }
  return (
    <DropdownMenu>
      <DropdownMenuTrigger asChild>
        <Button variant="quiet" icon={<DownloadGlyph />} aria-label="Export the map" title="Export" />
      </DropdownMenuTrigger>
      <DropdownMenuContent align="end">
        <DropdownMenuItem onSelect={() => void save('SVG')}>Download SVG</DropdownMenuItem>
        <DropdownMenuItem onSelect={() => void save('PNG')}>Download PNG</DropdownMenuItem>
      </DropdownMenuContent>
    </DropdownMenu>
  )
}

interface InspectTools {
  readonly InspectButton: ComponentType<InspectButtonProps>
  readonly measure: Measure
}

/** For those who look after the maps. */
function Inspect({ map, frame }: Pick<MapActionsProps, 'map' | 'frame'>) {
  const isAdmin = useIsAdminDebugger()
  const [tools, setTools] = useState<InspectTools>()
  useEffect(() => {
    if (!isAdmin) return
    let isHere = true
    loadWithRecovery(() => Promise.all([import('../inspect'), import('../measure')])).then(
      ([{ default: InspectButton }, { measure }]) => isHere && setTools({ InspectButton, measure }),
      // A map does without it.
      () => {},
    )
    return () => {
      isHere = false
    }
  }, [isAdmin])
  if (!isAdmin || !tools) return null
  const { type, spec, receipt } = map
  const subject = { title: mapTitle(map) ?? 'Visual map', spec: { type, spec }, diagnostics: receipt }
  return <tools.InspectButton target={frame} measure={tools.measure} location="visual-map" subject={subject} />
}
