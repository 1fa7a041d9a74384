/*
 * Draws a dock of links twice, as a phone's menu and as a wide row, and lets CSS show one of them
 * by the viewport's width. In the wide row each move of the pointer measures its distance to every
 * circle and keeps the result in state; the next render turns the distances into sizes and decides
 * which name is shown. When the pointer leaves, the distances are dropped and the items shrink
 * back.
 */
import { flag, type WordOf } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { HostLink } from '@quendal/design-system/links'
import { ownValue } from '@quendal/kit/own-value'
import { type PointerEvent, useState } from 'react'
import type { DockItem } from './dock-item'
import { PhoneDock } from './phone-dock'
import { swollenSize } from './swell'

const LABEL_PLACES = {
  top: 'bottom-full left-1/2 mb-1 -translate-x-1/2',
  bottom: 'top-full left-1/2 mt-1 -translate-x-1/2',
  side: 'top-1/2 left-full ml-2 -translate-y-1/2',
}

/**
 * The size at rest. Half of it is also how near the pointer must be to a circle's centre for the
 * name to show.
 */
const CIRCLE_PX = 40
const ICON_PX = 20

export interface FloatingDockProps {
  items: readonly DockItem[]
  className?: string
  /** How many times its size an item has under the pointer. */
  growthFactor?: number
  labelPosition?: WordOf<typeof LABEL_PLACES>
}

/** A row of round links that swell under the pointer. A phone opens them as a list. */
export function FloatingDock({ items, className, growthFactor = 2, labelPosition = 'top' }: FloatingDockProps) {
  // Both forms are always in the tree, and `md` is where they change places, so the breakpoint
  // here and the one in `WideDock` must stay the same.
  return (
    <div className={cn('flex items-center justify-center', className)}>
      <PhoneDock items={items} className="md:hidden" />
      <WideDock items={items} growthFactor={growthFactor} labelPosition={labelPosition} />
    </div>
  )
}

/** The same with a gentler swell, and the names at the side. */
export function BalancedFloatingDock({ growthFactor = 1.8, labelPosition = 'side', ...props }: FloatingDockProps) {
  // At 1.8 a circle of 40px grows to 72px right under the pointer. Values that the caller gives
  // win over these defaults.
  return <FloatingDock growthFactor={growthFactor} labelPosition={labelPosition} {...props} />
}

/**
 * The sizes change at every move, and the transition smooths the steps between them. With reduced
 * motion they jump.
 */
const SWELLING =
  'transition-[width,height] duration-(--orvek-motion-duration-quick) ease-panel motion-reduce:transition-none'

/**
 * Undefined while no pointer is over the row, which every item reads as being infinitely far away.
 */
function WideDock({ items, growthFactor, labelPosition }: Required<Omit<FloatingDockProps, 'className'>>) {
  // From the pointer to each item's centre, by label.
  const [distances, setDistances] = useState<ReadonlyMap<string, number>>()

  function measure(event: PointerEvent<HTMLElement>): void {
    // The circles are measured anew at each move, because the swelling itself shifts their
    // centres.
    const circles = [...event.currentTarget.querySelectorAll<HTMLElement>('[data-dock-circle]')]
    setDistances(
      new Map(
        circles.map((circle) => {
          // The box is in viewport coordinates, as `clientX` is, so scrolling needs no correction.
          const { left, width } = circle.getBoundingClientRect()
          // With left at 100 and a width of 40 the centre is at 120, and a pointer at 130 gives
          // 10. The sign tells the side, and what reads it takes the absolute value. As labels are
          // the keys, two items of the same label would share one distance.
          return [circle.dataset.dockCircle ?? '', event.clientX - (left + width / 2)]
        }),
      ),
    )
  }

  return (
    <div
      className={cn(
        'hidden h-14 gap-2 rounded-2xl bg-background px-3 md:flex',
        labelPosition === 'top' ? 'items-end pb-2' : 'items-center',
      )}
      onPointerMove={measure}
      onPointerLeave={() => setDistances(undefined)}
    >
      {items.map(({ href, label, icon }) => {
        // Infinity brings the nearness in `swollenSize` down to 0, so the item has its size at
        // rest, and it also fails the test for showing the name.
        const distance = distances?.get(label) ?? Number.POSITIVE_INFINITY
        const circle = swollenSize(CIRCLE_PX, growthFactor, distance)
        // The icon grows by the same factor and so stays half as wide as its circle: 75px from the
        // pointer, at a factor of 2, they are 30px and 60px.
        const inside = swollenSize(ICON_PX, growthFactor, distance)
        return (
          <HostLink
            key={label}
            href={href}
            aria-label={label}
            className="group/dock relative rounded-full outline-none"
          >
            <span
              data-dock-circle={label}
              className={cn(
                'flex items-center justify-center rounded-full bg-muted outline-ring group-focus-visible/dock:outline-2',
                SWELLING,
              )}
              style={{ width: circle, height: circle }}
            >
              <span
                className={cn('flex items-center justify-center [&>svg]:size-full', SWELLING)}
                style={{ width: inside, height: inside }}
              >
                {icon}
              </span>
            </span>
            <span
              aria-hidden
              data-shown={flag(Math.abs(distance) < CIRCLE_PX / 2)}
              className={cn(
                'pointer-events-none absolute z-10 whitespace-nowrap rounded-md bg-muted px-2 py-0.5 text-xs opacity-0 shadow-raised transition-opacity duration-(--orvek-motion-duration-quick) ease-panel data-shown:opacity-100 group-focus-visible/dock:opacity-100 motion-reduce:transition-none',
                ownValue(LABEL_PLACES, labelPosition) ?? LABEL_PLACES.top,
              )}
            >
              {label}
            </span>
          </HostLink>
        )
      })}
    </div>
  )
}
