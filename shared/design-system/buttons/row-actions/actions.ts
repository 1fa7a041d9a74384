import type { RowAction } from '@quendal/design-system/table-contexts'
import type { TapGlyphTone, TapSolidTone } from '@quendal/tap-target'
import type { ComponentType, MouseEvent } from 'react'

export interface IconAction extends Omit<RowAction, 'onClick'> {
  /** The place in which it stands on every row; by default its id. */
  readonly place?: string
  readonly icon: ComponentType<{ className?: string; 'aria-hidden'?: boolean }>
  /** Shown on hover, in place of the label. */
  readonly tooltip?: string
  readonly variant?: 'ghost' | 'link' | 'default' | 'secondary' | 'outline' | 'destructive'
  /** An entry of the menu gives no event. */
  onClick(event?: MouseEvent): unknown
}

export const placeOf = ({ place, id }: Pick<IconAction, 'place' | 'id'>): string => place ?? id

export const isOff = ({ disabled, loading }: IconAction): boolean => Boolean(disabled || loading)

const isDestructive = ({ tone }: IconAction) => tone === 'destructive'

type Look =
  { readonly isSolid: true; readonly tone: TapSolidTone } | { readonly isSolid: false; readonly tone: TapGlyphTone }

const SOLID_TONES = {
  default: 'primary',
  secondary: 'neutral',
  outline: 'neutral',
  destructive: 'destructive',
} as const

export function lookOf(action: IconAction): Look {
  const { variant, tone } = action
  if (variant && Object.hasOwn(SOLID_TONES, variant)) {
    const solid = SOLID_TONES[variant as keyof typeof SOLID_TONES]
    return { isSolid: true, tone: isDestructive(action) ? 'destructive' : solid }
  }
  return { isSolid: false, tone: !tone || tone === 'default' ? 'muted' : (tone as TapGlyphTone) }
}

/** The actions as the menu lists them: those that destroy come last. */
export function menuOrder(actions: readonly IconAction[]): IconAction[] {
  const listed = actions.filter(({ applies }) => applies !== false)
  return [...listed.filter((action) => !isDestructive(action)), ...listed.filter(isDestructive)]
}

/**
 * The places of all rows in one order, so that the same action stands in the same place on every row. Nothing when the
 * rows agree anyway.
 */
export function mergeActionSlots(rows: readonly (readonly IconAction[])[]): readonly IconAction[] | undefined {
  const slots: IconAction[] = []
  const orders = new Set<string>()
  for (const actions of rows) {
    if (!Array.isArray(actions)) continue
    orders.add(JSON.stringify(actions.map(placeOf)))
    let cursor = -1
    for (const action of actions) {
      const known = slots.findIndex((slot) => placeOf(slot) === placeOf(action))
      cursor = known < 0 ? cursor + 1 : known
      if (known < 0) slots.splice(cursor, 0, action)
    }
  }
  return orders.size > 1 ? slots : undefined
}

const MOST_ICONS = 2

interface Shown {
  readonly actions: readonly IconAction[]
  readonly inline?: number
  readonly slots?: readonly IconAction[]
}

/** How many icons a row shows of its own actions. */
export function iconCount({ actions, inline, slots }: Shown): number {
  const wanted = Number.isFinite(inline) ? Math.max(0, Math.floor(inline ?? 0)) : (slots ?? actions).length
  return Math.min(MOST_ICONS, wanted, (Number.isFinite(inline) ? actions : (slots ?? actions)).length)
}

export const doorCount = (icons: number): number => MOST_ICONS - icons
