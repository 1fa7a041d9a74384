// A bottom drawer that opens at the height of the page's phone menu, and can be pulled up to the whole height.
import { measureCssLength } from '@quendal/design-system/layers/measure-css-length'
import { phoneQuery } from '@quendal/design-system/layers/phone-menus'

const ROOM_ABOVE_PX = 12
const PLACEHOLDER_JUST_LEFT_MS = 600
/** Pulled down by more than this share of its height at rest, the sheet closes. */
const CLOSE_SHARE = 0.25

export interface PhoneSheetGeometry {
  readonly rest: number
  readonly full: number
  readonly restOffset: number
}

/** Nothing on a wide viewport, and while the page names no `--phone-menu-height`. */
export function phoneSheetGeometry(): PhoneSheetGeometry | undefined {
  if (typeof window === 'undefined' || !phoneQuery()?.matches) return undefined
  const rest = Math.round(measureCssLength('var(--phone-menu-height, 0px)'))
  if (rest <= 0) return undefined
  const room = window.innerHeight - measureCssLength('env(safe-area-inset-top, 0px)') - ROOM_ABOVE_PX
  const full = Math.round(Math.max(rest, room))
  return { rest, full, restOffset: full - rest }
}

/** Whether a placeholder has stood in for the sheet, which is then in place already and must not slide in. */
export function isSheetHandover(): boolean {
  const leftAt = Number(document.documentElement.dataset.sheetPlaceholderLeft)
  return document.querySelector('[data-sheet-placeholder]') !== null || Date.now() - leftAt < PLACEHOLDER_JUST_LEFT_MS
}

export const shouldCloseSheet = ({ rest, restOffset }: PhoneSheetGeometry, y: number): boolean =>
  y - restOffset > rest * CLOSE_SHARE

export function readTranslateY({ style }: { style: { transform: string } }): number | undefined {
  const y = Number.parseFloat(/translate3d\([^,]*,([^,]*),/.exec(style.transform)?.[1] ?? '')
  return Number.isNaN(y) ? undefined : y
}
