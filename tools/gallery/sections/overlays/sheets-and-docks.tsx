/*
 * Shows sheets that slide over the page and docks of links. Every opener component holds its own
 * open state, so the sheets do not depend on each other and the page component has no state at
 * all. The docks share one list of links, and the tabbed sheet takes its tabs from a constant
 * outside the components.
 */
import { Button } from '@quendal/design-system/control-button'
import { BalancedFloatingDock, FloatingDock } from '@quendal/design-system/floating-dock'
import { FloatingSheet, type FloatingSheetProps } from '@quendal/design-system/floating-sheet'
import { TabbedBottomSheet } from '@quendal/design-system/tabbed-bottom-sheet'
import { BoxesGlyph, SettingsGlyph, StarGlyph, UsersGlyph } from '@quendal/icons/glyphs'
import { useState } from 'react'
import { Example } from '../../example'
import { LONG_NAME } from '../../samples'

export const title = 'Sheets and docks'

/**
 * The icons here are finished elements, whereas the tabs below pass the glyph components
 * themselves. The two lists are not interchangeable.
 */
const LINKS = [
  { href: '#orders', label: 'Orders', icon: <BoxesGlyph /> },
  { href: '#people', label: 'People', icon: <UsersGlyph /> },
  { href: '#favourites', label: 'Favourites', icon: <StarGlyph /> },
  { href: '#settings', label: 'Settings', icon: <SettingsGlyph /> },
]

/**
 * The entries cover different shapes of a tab: one with a trailing count, one with just an icon,
 * and one with a long label and neither of them.
 */
const TABS = [
  { id: 'orders', label: 'Orders', icon: BoxesGlyph, trailing: 12, content: <p className="p-4">12 orders</p> },
  { id: 'people', label: 'People', icon: UsersGlyph, content: <p className="p-4">Ada, Ben</p> },
  {
    id: 'more',
    label: LONG_NAME,
    // Content may also be a function. It receives show, and calling show with the id of another
    // tab, here orders, lets a button inside the panel ask for that tab.
    content: ({ show }: { show(id: string): void }) => (
      <Button className="m-4" onClick={() => show('orders')}>
        Orders
      </Button>
    ),
  },
]

/**
 * A button together with the sheet it opens. The name is taken out for the button, and the
 * remaining props are spread after the sheet's defaults, so a caller can replace any of them.
 * Passing isOpen or onClose would therefore cut the sheet off from the state kept here. Send only
 * closes the sheet.
 */
function SheetOpener({ name, ...props }: { name: string } & Partial<FloatingSheetProps>) {
  const [isOpen, setOpen] = useState(false)
  return (
    <>
      <Button onClick={() => setOpen(true)}>{name}</Button>
      <FloatingSheet
        isOpen={isOpen}
        onClose={() => setOpen(false)}
        title="Order 4711"
        description="Each order leaves the house on the day after it came in."
        footer={
          <div className="flex justify-end gap-2 p-3">
            <Button variant="primary" onClick={() => setOpen(false)}>
              Send
            </Button>
          </div>
        }
        {...props}
      >
        <p className="wrap-anywhere p-4">{LONG_NAME}</p>
      </FloatingSheet>
    </>
  )
}

function TabbedOpener() {
  const [open, setOpen] = useState(false)
  return (
    <>
      <Button onClick={() => setOpen(true)}>Tabbed</Button>
      <TabbedBottomSheet open={open} onOpenChange={setOpen} title="Northwind" tabs={TABS} />
    </>
  )
}

export default function SheetsAndDocks() {
  // The position serves as key, label and prop at once, so left gives a button named "From the
  // left". The openers after it each vary a few props and leave the others at their defaults.
  return (
    <>
      <Example title="Sheets">
        {(['right', 'left', 'top', 'bottom', 'center'] as const).map((position) => (
          <SheetOpener key={position} name={`From the ${position}`} position={position} />
        ))}
        <SheetOpener name="Spaced" spacing="4" />
        <SheetOpener name="Beside the page" hasBackdrop={false} lockScroll={false} />
        <SheetOpener name="On a phone" isMobile position="bottom" />
        <SheetOpener name="With unsent work" holdsUnsentWork position="center" width="sm" />
        <TabbedOpener />
      </Example>
      <Example title="Docks" note="Names are at the top, at the bottom and at the side." className="gap-8 pt-8">
        <FloatingDock items={LINKS} />
        <FloatingDock items={LINKS} labelPosition="bottom" />
        <BalancedFloatingDock items={LINKS} />
      </Example>
    </>
  )
}
