const TAB_STOP = ':is(a[href], button, input, select, textarea, summary, [contenteditable], [tabindex])'

/** The elements inside that Tab leads to, in the page's order. */
export function tabStopsIn(root: Element): HTMLElement[] {
  return [...root.querySelectorAll<HTMLElement>(`${TAB_STOP}:not(:disabled, [tabindex='-1'], [type='hidden'])`)]
}
