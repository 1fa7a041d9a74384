/*
 * Lays out a card's strip of actions and decides which doors stay on it. The given doors are first
 * checked by takeRecordDoors, then the places that cannot be given up are counted. useDoorBudget
 * measures the strip through the reference set on it and tells how many plain doors still fit, and
 * splitDoors divides them between the strip and More.
 */
import { flag } from '@quendal/design-system/attributes'
import { isGiven } from '@quendal/design-system/children'
import { cn } from '@quendal/design-system/cn'
import type { RowCopy } from '@quendal/design-system/row-brivel-launcher'
import { ExternalLinkGlyph, SettingsGlyph } from '@quendal/icons/glyphs'
import type { ReactNode } from 'react'
import { addressOf } from '../address'
import { PeekCloseButton } from '../card/close-button'
import { densitySpacing, usePeekContext } from '../card/contexts'
import { markAsPart } from '../card/part-marks'
import { PeekRule } from '../card/rule'
import { PeekDoorButton } from '../doors/door-button'
import { takeRecordDoors } from '../doors/take-doors'
import type { PeekDoor } from '../doors/vocabulary'
import { Decision, isOpenPrimary, type PeekDecision, type PeekPrimary, Primary } from './actions'
import { DOOR_BUDGET_BY_SIZE, SHEET_DOOR_BUDGET, splitDoors } from './budget'
import { PeekCopyDoor } from './copy-door'
import { MoreDoors, PeekActionMenu } from './door-menus'
import { KEEPS_WIDTH, useDoorBudget } from './use-door-budget'

export interface PeekFooterProps {
  primary?: PeekPrimary
  /** By default it fills in a portrait card, and stands at the end of a landscape one. */
  primaryAt?: 'fill' | 'end'
  onSettings?(): unknown
  doors?: readonly PeekDoor[]
  copy?: RowCopy
  /** The thing's own address. */
  openHref?: string
  /** Shown in the free space, when the primary leaves any. */
  meta?: ReactNode
  /** Takes the primary's place. */
  decide?: PeekDecision
  at?: 'bottom' | 'top'
  /** Only at the top. */
  onClose?(): void
}

/** A card's strip of actions. Doors that do not fit go under "More". */
export const PeekFooter = /* @__PURE__ */ markAsPart('footer', function PeekFooter(props: PeekFooterProps) {
  const { onSettings, copy, meta, decide, at = 'bottom' } = props
  const card = usePeekContext()
  // Under a decision there is no primary, hence no Open control either, and openHref gets a
  // new-tab door of its own.
  const primary = decide ? undefined : props.primary
  // On a sheet the primary fills whatever primaryAt says.
  const fills =
    card.sheet !== null || (props.primaryAt ?? (card.orientation === 'portrait' ? 'fill' : 'end')) === 'fill'
  const openHref = addressOf(props.openHref)
  // The Open control's menu already offers the new tab, so a separate door would offer it twice.
  const newTabHref = isOpenPrimary(primary) ? undefined : openHref
  const onClose = at === 'top' ? props.onClose : undefined

  const doors = takeRecordDoors(props.doors)
  // These do not go under More: splitDoors leaves out a door with a menu, and they are drawn from
  // this list instead.
  const withMenus = doors.filter(({ menu }) => menu)
  // Counts the places that stay taken however narrow the strip is. Settings, Copy and one door
  // with a menu make 3.
  const fixedDoors = [onSettings, copy, newTabHref].filter(Boolean).length + withMenus.length
  // Labels and busy marks change the natural widths. They end up in a string, which is compared by
  // value, so a redraw with the same ones does not measure again as a new array would.
  const labelled = [primary, decide?.yes, decide?.no].map((action) => [action?.label, action?.busy])
  const [strip, measured] = useDoorBudget({
    form: card.sheet ? 'sheet' : 'card',
    fixedDoors,
    primary: primary ? (fills ? 'fills' : 'natural') : 'none',
    widthsKey: JSON.stringify([labelled, Boolean(decide?.reviewHref), Boolean(onClose), doors.length]),
  })
  // A measured budget already leaves out the fixed doors, so they are subtracted from the fallback
  // alone. An md card with three fixed doors starts from 5 - 3 = 2. Three plain doors exceed that,
  // More takes one of the two places, and so one door is drawn and two go under More. A negative
  // result is treated as zero by splitDoors.
  const { drawn, more } = splitDoors(
    doors,
    measured ?? (card.sheet ? SHEET_DOOR_BUDGET : DOOR_BUDGET_BY_SIZE[card.size]) - fixedDoors,
  )

  // It is made once because it has two possible places: in the free space, where it displaces
  // meta, or after the doors.
  const primaryElement = primary && <Primary primary={primary} openHref={openHref} fills={fills} />
  const rule = card.sheet ? <div aria-hidden className="orvek-peek-rule h-px" /> : <PeekRule />
  return (
    <>
      {at !== 'top' && rule}
      <div
        ref={strip}
        data-orvek-peek-footer=""
        data-orvek-peek-actions-at={at}
        data-sheet={flag(card.sheet)}
        className={cn('orvek-peek-footer', densitySpacing(card).side)}
      >
        {onSettings && (
          <PeekDoorButton door={{ icon: SettingsGlyph, label: 'Settings', onClick: () => onSettings() }} />
        )}
        {primaryElement && fills ? (
          primaryElement
        ) : (
          <div className="orvek-peek-free">
            {isGiven(meta) && (
              <div data-orvek-peek-footer-meta="" className="orvek-peek-meta truncate pe-2">
                {meta}
              </div>
            )}
          </div>
        )}
        {more.length > 0 && <MoreDoors doors={more} />}
        {withMenus.map((door) => (
          <PeekActionMenu key={door.key} door={door} />
        ))}
        {drawn.map((door) => (
          <PeekDoorButton key={door.key} door={door} />
        ))}
        {copy && <PeekCopyDoor copy={copy} />}
        {newTabHref && (
          <PeekDoorButton
            door={{ icon: ExternalLinkGlyph, label: 'Open in new tab', href: newTabHref, newTab: true }}
          />
        )}
        {!fills && primaryElement}
        {(decide || onClose) && (
          <div {...KEEPS_WIDTH} className="flex min-w-0 flex-wrap justify-end gap-1">
            {decide && <Decision decide={decide} />}
            {onClose && <PeekCloseButton onClose={onClose} />}
          </div>
        )}
      </div>
      {at === 'top' && rule}
    </>
  )
})
