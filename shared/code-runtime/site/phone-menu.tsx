/*
 * Draws a menu button and, while it is open, a sheet of links below the top of the screen. The
 * `open` state drives it all: the button toggles it, and Escape, a press outside or a click on a
 * link clears it. `linksOf` sifts the unchecked `items` each time the open sheet is drawn.
 */
import { useEscapeLayer } from '@quendal/design-system/base/layers'
import { MenuGlyph } from '@quendal/icons/glyphs'
import { isRecord, stringOrEmpty, textOf } from '@quendal/kit/unknown-value'
import { useEffect, useId, useRef, useState } from 'react'
import { isSafeAddress } from '../stored-page'
import { Island, type IslandProps } from './island'

interface PhoneMenuProps extends IslandProps {
  /** Each with a `label` and an `href` or `path`. */
  items?: unknown
  label?: string
}

interface MenuLink {
  readonly href: string
  readonly label: string
  readonly current: boolean
}

function linksOf(items: unknown): MenuLink[] {
  if (!Array.isArray(items)) return []
  return items.filter(isRecord).flatMap(({ path, href, label, current }) => {
    // `path` wins over `href`, and only the winner is tested. An item whose `path` fails is
    // dropped even if its `href` would pass.
    const address = path ?? href
    if (!isSafeAddress(address)) return []
    return [{ href: address, label: label == null ? '' : textOf(label), current: Boolean(current) }]
  })
}

export function PhoneMenu({ className, items, label: given }: PhoneMenuProps) {
  const [open, setOpen] = useState(false)
  const box = useRef<HTMLDivElement>(null)
  const button = useRef<HTMLButtonElement>(null)
  const sheetId = useId()
  const label = stringOrEmpty(given) || 'Menu'

  // Closing removes the sheet and with it any focused link, so the focus is put back on the
  // button.
  useEscapeLayer(open, () => {
    setOpen(false)
    button.current?.focus()
  })
  // The listener is on the document only while the sheet is open, and the cleanup takes it off on
  // closing and on unmounting.
  useEffect(() => {
    if (!open) return
    const closeOutside = ({ target }: PointerEvent) => {
      // The box holds the button as well as the sheet. If a press on the button counted as
      // outside, it would close the sheet and the click that follows would open it again.
      if (!box.current?.contains(target as Node)) setOpen(false)
    }
    document.addEventListener('pointerdown', closeOutside)
    return () => document.removeEventListener('pointerdown', closeOutside)
  }, [open])

  return (
    <Island mark="phone-menu" className={className} ref={box}>
      <button
        ref={button}
        type="button"
        aria-label={label}
        aria-expanded={open}
        aria-controls={open ? sheetId : undefined}
        onClick={() => setOpen(!open)}
        className="flex size-11 items-center justify-center rounded-control hover:bg-muted"
      >
        <MenuGlyph size={20} />
      </button>
      {open && (
        <div
          id={sheetId}
          role="dialog"
          aria-label={label}
          data-site-menu-sheet=""
          className="fixed inset-x-0 top-16 z-50 max-h-[calc(100dvh-4rem)] overflow-y-auto border-border border-b bg-popover p-2 text-popover-foreground shadow-popover"
        >
          <nav aria-label="Main">
            {linksOf(items).map(({ href, label, current }) => (
              <a
                key={`${href} ${label}`}
                href={href}
                aria-current={current ? 'page' : undefined}
                onClick={() => setOpen(false)}
                className="block rounded-control px-3 py-2.5 hover:bg-muted aria-[current=page]:bg-muted aria-[current=page]:font-medium"
              >
                {label}
              </a>
            ))}
          </nav>
        </div>
      )}
    </Island>
  )
}
