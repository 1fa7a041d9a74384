/** A chart or a link in a drawing has the keyboard as well as a button has it, and is no `HTMLElement`. */
export type Focusable = Element & HTMLOrSVGElement

export const isFocusable = (target: unknown): target is Focusable => target instanceof Element && 'focus' in target

const TAB_STOP = ':is(a[href], button, input, select, textarea, summary, [contenteditable], [tabindex])'

/** The elements inside that Tab leads to, in the page's order. */
export function tabStopsIn(root: Element): HTMLElement[] {
  return [...root.querySelectorAll<HTMLElement>(`${TAB_STOP}:not(:disabled, [tabindex='-1'], [type='hidden'])`)]
}
