import { globalSlot } from '@quendal/kit/global-slot'

export interface RecordedPress {
  readonly element: HTMLElement
  /** On the clock of `performance.now()`. */
  readonly at: number
  readonly byKey: boolean
}

const PRESSES_KEPT = 8
const CONTROLS = 'button, a[href], [role="button"], [role="menuitem"], [tabindex]'

const presses = globalSlot('quendal.design-system.press-record', () => {
  const record: RecordedPress[] = []
  if (typeof document === 'undefined') return record

  function note(event: Event) {
    const element = event.target instanceof Element ? event.target.closest<HTMLElement>(CONTROLS) : null
    const byKey = event instanceof KeyboardEvent
    if (!element || (byKey && !pressesControl(event.key, element))) return
    record.push({ element, at: performance.now(), byKey })
    if (record.length > PRESSES_KEPT) record.shift()
  }
  document.addEventListener('pointerdown', note, true)
  document.addEventListener('keydown', note, true)
  return record
})

/** The arrow opens a menu too, and a dialog opened from that menu must find the way back. */
function pressesControl(key: string, control: Element): boolean {
  return key === 'Enter' || key === ' ' || (key === 'ArrowDown' && control.matches('[aria-haspopup="menu"]'))
}

/** The presses up to that time whose control is still in the page, newest first. */
export const pressesBefore = (before: number): RecordedPress[] =>
  presses.filter(({ element, at }) => at <= before && element.isConnected).reverse()

/** The newest of the last eight presses whose control is still in the page. */
export const latestPress = (): RecordedPress | undefined => pressesBefore(Number.POSITIVE_INFINITY)[0]
