/*
 * Shows the dock's links as a menu over the whole screen, opened and closed by one button. A
 * single `open` flag drives the look of the menu, its place among the layers that Escape closes,
 * the handling of the focus and the ring that keeps Tab inside. The menu stays in the tree while
 * closed, so that it can slide, and is made inert and invisible instead of being removed.
 */
import { flag } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { useSheetFocus } from '@quendal/design-system/floating-sheet/use-open-sheet'
import { besideNotices, useTabRing } from '@quendal/design-system/focus/tab-ring'
import { useEscapeLayer } from '@quendal/design-system/layers/escape-stack'
import { PANEL_MOTION_CLASS } from '@quendal/design-system/layers/motion'
import { HostLink } from '@quendal/design-system/links'
import { ChevronRightGlyph, MenuGlyph, XGlyph } from '@quendal/icons/glyphs'
import { useMergedRefs } from '@quendal/kit/merge-refs'
import { useRef, useState } from 'react'
import type { DockItem } from './dock-item'

/** The dock's links behind a button. */
export function PhoneDock({ items, className }: { items: readonly DockItem[]; className?: string }) {
  const [open, setOpen] = useState(false)
  const menuRef = useRef<HTMLElement>(null)
  // The same element is held twice: the ref serves the focus hook, while the state brings a new
  // render once the element is there, so that the tab ring is given it and not null.
  const [menu, setMenu] = useState<HTMLElement | null>(null)
  // Shared by Escape, the menu's own button and the links: a chosen link closes the menu too,
  // since a jump within the page would otherwise leave it covering the target.
  const close = () => setOpen(false)
  useEscapeLayer(open, close)
  useSheetFocus(menuRef, open, true)
  // While the menu is closed the ring gets null and has no element to keep the keys in.
  const keepTabInside = useTabRing(open ? menu : null, besideNotices)

  // The two transitions differ on purpose of order: on opening, visibility is not animated and the
  // menu can be seen, and take the focus, at once; on closing it is, so the menu stays visible
  // until it has slid out. `inert` follows the flag without delay, which takes the links out of
  // reach while they still move. The `tabIndex` of -1 lets a script focus the menu itself without
  // making it a stop for Tab.
  return (
    <div className={className}>
      <Button
        variant="quiet"
        aria-label={open ? 'Close menu' : 'Open menu'}
        aria-expanded={open}
        icon={open ? <XGlyph /> : <MenuGlyph />}
        onClick={() => setOpen(!open)}
      />
      <nav
        ref={useMergedRefs<HTMLElement>(menuRef, setMenu)}
        aria-label="Menu"
        data-open={flag(open)}
        inert={!open}
        tabIndex={-1}
        className={cn(
          'fixed inset-0 z-50 flex flex-col bg-background outline-none',
          PANEL_MOTION_CLASS,
          open
            ? 'transition-[translate]'
            : 'pointer-events-none invisible -translate-y-full transition-[translate,visibility]',
        )}
        onKeyDown={keepTabInside}
      >
        <div className="flex shrink-0 items-center justify-between border-b p-4">
          <h2 className="text-title-3">Menu</h2>
          <Button variant="quiet" aria-label="Close menu" icon={<XGlyph />} onClick={close} />
        </div>
        <ul className="min-h-0 flex-1 overflow-y-auto overscroll-contain">
          {items.map(({ href, label, icon }) => (
            <li key={label}>
              <HostLink
                href={href}
                className="focus-ring flex min-h-14 items-center gap-3 border-b px-4 py-2 hover:bg-fill"
                onClick={close}
              >
                <span className="flex size-10 shrink-0 items-center justify-center rounded-full bg-muted [&>svg]:size-5">
                  {icon}
                </span>
                <span dir="auto" className="wrap-anywhere min-w-0 flex-1">
                  {label}
                </span>
                <ChevronRightGlyph className="size-4 shrink-0 text-muted-foreground" />
              </HostLink>
            </li>
          ))}
        </ul>
      </nav>
    </div>
  )
}
