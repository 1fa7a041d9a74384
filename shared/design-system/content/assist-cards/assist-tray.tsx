/*
 * Draws a small reminder with a count and, when wanted, a stack of cards that comes and goes with
 * it. The handlers from useTrayState sit on the outer element, so a pointer resting on the cards
 * counts the same as one on the reminder. The hook's `shown` decides both whether the stack is
 * mounted and what the main button is called. That button flips the lasting `open`, while the
 * cross closes the tray and then runs the caller's quiet action.
 */
import { flag } from '@quendal/design-system/attributes'
import { isGiven } from '@quendal/design-system/children'
import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { DropdownMenu, DropdownMenuContent, DropdownMenuTrigger } from '@quendal/design-system/dropdown-menu'
import type { OpenStateProps } from '@quendal/design-system/layers/use-open-state'
import { useNextFocus } from '@quendal/design-system/next-focus'
import type { PeekDoor } from '@quendal/design-system/peek'
import { DoorMenuGroups } from '@quendal/design-system/peek/footer/door-menu-groups'
import { BellOffGlyph, SparklesGlyph, XGlyph } from '@quendal/icons/glyphs'
import { type HTMLAttributes, type PointerEvent, type ReactNode, useRef } from 'react'
import { useTrayState } from './use-tray-state'

type QuietMenu = NonNullable<PeekDoor['menu']>

export interface AssistTrayProps extends Omit<OpenStateProps, 'defaultOpen'> {
  count: number
  /** The suggestions' cards. */
  children?: ReactNode
  quickQuiet: { readonly label: string; onQuiet(): unknown }
  /** Ways to quiet them. */
  menu?: QuietMenu
  /** Leads to all suggestions. */
  allAssists?: ReactNode
  /**
   * Sits on the whole reminder, so a press on either of its buttons gets here too when it bubbles.
   */
  onHandlePointerDown?: (event: PointerEvent<HTMLElement>) => void
  /**
   * Spread ahead of the reminder's own props: a class given here is merged, but an onPointerDown
   * is replaced, so pass that one as onHandlePointerDown.
   */
  reminderAttributes?: HTMLAttributes<HTMLElement> & { readonly [name: `data-${string}`]: unknown }
}

/** The waiting suggestions behind a small reminder with their count. */
export function AssistTray(props: AssistTrayProps) {
  const { count, children, quickQuiet, menu = [], allAssists, onHandlePointerDown, reminderAttributes } = props
  // `shown` is `open` or a hover. A click on the reminder during a mere hover therefore sets
  // `open`, and the cards stay after the pointer has left.
  const { open, setOpen, shown, handlers } = useTrayState(props)
  // Groups without items don't count: a menu made up of empty groups gives no Quiet button, and
  // without allAssists no row for it either.
  const hasMenu = menu.some(({ items }) => items.length > 0)
  const phrase = `${count} ${count === 1 ? 'assist' : 'assists'}`
  // Comes after the hooks, which must run on every render. The negated form also turns away NaN,
  // which `count <= 0` would let through.
  if (!(count > 0)) return null
  return (
    <div
      data-orvek-assist-tray=""
      data-open={flag(shown)}
      className="pointer-events-none flex flex-col items-end gap-2 *:pointer-events-auto [[data-assist-dock-slot=header]_&]:flex-col-reverse"
      {...handlers}
    >
      {shown && (
        <TrayStack>
          {children}
          {(isGiven(allAssists) || hasMenu) && (
            <div className="flex items-center gap-2 rounded-lg border bg-popover px-2 py-1 shadow-raised">
              {allAssists}
              {hasMenu && <QuietMenuButton menu={menu} />}
            </div>
          )}
        </TrayStack>
      )}
      <div
        data-orvek-assist-tray-reminder=""
        {...reminderAttributes}
        className={cn(
          'flex items-center rounded-full border bg-popover p-0.5 shadow-raised data-assist-dock-pending:invisible data-assist-dock-yield:invisible',
          reminderAttributes?.className,
        )}
        onPointerDown={onHandlePointerDown}
      >
        <Button
          variant="quiet"
          capsule
          glyphTone="primary"
          icon={<SparklesGlyph />}
          title={phrase}
          aria-label={`${shown ? 'Hide' : 'Show'} ${phrase}`}
          aria-expanded={shown}
          onClick={() => setOpen(!open)}
        >
          {count}
        </Button>
        <Button
          variant="quiet"
          capsule
          removes
          title={quickQuiet.label}
          aria-label={quickQuiet.label}
          icon={<XGlyph />}
          onClick={() => {
            // Closing also ends a hover, which would otherwise keep the cards up under the resting
            // pointer. It comes first, so it has been asked for even if onQuiet throws. The result
            // is returned to let the Button have whatever onQuiet gives.
            setOpen(false)
            return quickQuiet.onQuiet()
          }}
        />
      </div>
    </div>
  )
}

/** When it goes with the keyboard in it, the reminder gets the keyboard. */
function TrayStack({ children }: { children: ReactNode }) {
  const stack = useRef<HTMLDivElement>(null)
  // The stack is a component of its own so that this hook mounts and unmounts with the cards, not
  // with the tray.
  useNextFocus(stack, '[data-orvek-assist-tray-reminder]')
  return (
    <div
      ref={stack}
      data-orvek-assist-tray-stack=""
      className="orvek-peek-scroll flex max-h-[min(70dvh,40rem)] max-w-full flex-col items-end gap-2 *:shrink-0"
    >
      {children}
    </div>
  )
}

/**
 * While a menu panel is open, useTrayState puts off the end of a hover and ignores presses in the
 * panel, so the stack that holds this button isn't taken away from under its menu.
 */
function QuietMenuButton({ menu }: { menu: QuietMenu }) {
  return (
    <DropdownMenu modal={false}>
      <DropdownMenuTrigger asChild>
        <Button variant="quiet" icon={<BellOffGlyph />}>
          Quiet
        </Button>
      </DropdownMenuTrigger>
      <DropdownMenuContent align="end">
        <DoorMenuGroups groups={menu} />
      </DropdownMenuContent>
    </DropdownMenu>
  )
}
