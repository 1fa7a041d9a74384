const PRESSABLE =
  'button, a[href], [role=button], [role=link], input, select, textarea, [tabindex]:not([tabindex="-1"])'

/** Fractional widths may add up to a little more than there is. */
const SLACK_PX = 0.5

export interface ActionWidths {
  readonly room: number
  readonly gap: number
  readonly actions: readonly number[]
  /** The width of the button for the actions that find no room. */
  readonly more: number
}

/** How many actions fit on one line, from the start. */
export function countFitting({ room, gap, actions, more }: ActionWidths): number {
  const widthOf = (count: number) =>
    actions.slice(0, count).reduce((sum, width) => sum + width, 0) + gap * Math.max(0, count - 1)
  if (room === 0 || widthOf(actions.length) <= room + SLACK_PX) return actions.length
  let fitting = 0
  while (fitting < actions.length && widthOf(fitting + 1) + more + gap <= room + SLACK_PX) fitting++
  return fitting
}

export interface FoldedAction {
  readonly label: string
  readonly disabled: boolean
}

export const controlOf = (action: Element): HTMLElement =>
  (action.matches(PRESSABLE) ? action : (action.querySelector(PRESSABLE) ?? action)) as HTMLElement

/** How a menu shows an action that found no room. */
export function foldedAction(action: Element): FoldedAction {
  const control = controlOf(action)
  // What follows the dash is a note.
  const name = (control.getAttribute('aria-label') || control.title).split(' — ')[0]
  return {
    label: control.textContent.trim() || action.textContent.trim() || name || 'Action',
    disabled: control.matches(':disabled') || control.getAttribute('aria-disabled') === 'true',
  }
}
