/*
 * Draws the footer's Copy door and the panel it opens. PeekCopyDoor needs CopyControls from the
 * table host and draws a disabled door when there is none. Otherwise an open panel wraps
 * PeekCopyPalette in RowBrivelLauncher; the palette calls activate, waits for ready, and then
 * hands its empty element to mountMenu to be filled.
 */
import { AnchoredPanel } from '@quendal/design-system/hover-card/anchored-panel'
import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { FrontLayerMark } from '@quendal/design-system/layers/layer-counts'
import { MOTION_POPPER_AT_REST } from '@quendal/design-system/layers/motion'
import { useOverlayRoot } from '@quendal/design-system/layers/overlay-root'
import { FLOATING_PANEL_CLASS } from '@quendal/design-system/layers/surfaces'
import { RowBrivelLauncher, type RowCopy } from '@quendal/design-system/row-brivel-launcher'
import { INERT_ROW_CONTROLS, useOrvekDataTableHost, useTableRowBrivel } from '@quendal/design-system/table-contexts'
import { BrivelGlyph } from '@quendal/icons/glyphs'
import { Popover } from 'radix-ui'
import { useEffect, useRef } from 'react'
import { usePeekHold } from '../card/hold'
import { QuietDoor } from '../doors/door-button'
import { keepFromRow } from '../links'
import { tellMistake } from '../mistakes'

function PeekCopyPalette(callbacks: { close(): void; restoreFocus(): void }) {
  const palette = useRef<HTMLDivElement>(null)
  // PeekCopyDoor passes new functions at each render. As dependencies of the effect below they
  // would take the menu down and mount it again on every redraw, so the effect reads them through
  // this reference.
  const latest = useLatestRef(callbacks)
  const { activate, mountMenu, ready } = useTableRowBrivel() ?? {}
  // A function returned by activate becomes the effect's cleanup, and then runs when the palette
  // goes or activate changes.
  useEffect(() => activate?.(), [activate])
  useEffect(() => {
    // The first render may come before ready is set. The effect depends on it, so mounting is
    // tried again when it changes.
    if (!ready || !mountMenu) return
    mountMenu(
      palette.current,
      () => latest.current.close(),
      () => latest.current.restoreFocus(),
    )
    // Null withdraws the element, so that the host is not left drawing into one that is gone.
    return () => mountMenu(null)
  }, [ready, mountMenu, latest])
  // biome-ignore lint/a11y/useSemanticElements: the host draws buttons into it, not the fields of a form.
  return <div ref={palette} role="group" aria-label="Copy options" data-orvek-peek-copy-palette="" />
}

export function PeekCopyDoor({ copy }: { copy: RowCopy }) {
  const { CopyControls } = useOrvekDataTableHost()
  const root = useOverlayRoot({})
  const door = useRef<HTMLButtonElement>(null)
  // This stands before the early return because React needs the same hooks on every render,
  // whether or not CopyControls is bound.
  usePeekHold(root.open)

  const face = { label: 'Copy', icon: <BrivelGlyph />, 'data-orvek-peek-copy-door': '' }
  if (!CopyControls) {
    tellMistake(
      '[PeekCard] no copy control is bound: set OrvekDataTableHost.CopyControls (the app binds Brivel) — the Copy door is disabled',
    )
    // The door is disabled rather than left out, which agrees with the footer: it counts a place
    // for Copy whenever copy is given.
    return <QuietDoor {...face} title="Copy is not connected here" disabled />
  }
  return (
    <Popover.Root open={root.open} onOpenChange={root.setOpen}>
      <Popover.Trigger asChild>
        <QuietDoor {...face} ref={door} />
      </Popover.Trigger>
      {root.open && (
        <AnchoredPanel
          root={root}
          side="top"
          align="end"
          sideOffset={6}
          collisionPadding={8}
          aria-label="Copy"
          className={`z-[10002] max-h-(--radix-popper-available-height) overflow-y-auto rounded-xl p-1 ${FLOATING_PANEL_CLASS} ${MOTION_POPPER_AT_REST}`}
          onClick={keepFromRow}
          // The host draws the palette from a tree of its own, so Radix would take it for the outside.
          onInteractOutside={(event) =>
            event.target instanceof Element &&
            event.target.closest('[data-orvek-peek-copy-palette]') &&
            event.preventDefault()
          }
        >
          <FrontLayerMark />
          {/* A peek is no row of a table, so the launcher has nothing to drive. */}
          <RowBrivelLauncher copy={copy} placement="menu" controls={INERT_ROW_CONTROLS}>
            <PeekCopyPalette close={() => root.setOpen(false)} restoreFocus={() => door.current?.focus()} />
          </RowBrivelLauncher>
        </AnchoredPanel>
      )}
    </Popover.Root>
  )
}
