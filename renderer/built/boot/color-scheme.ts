const CHANGING = 'data-appearance-changing'

const runningTransitions = () =>
  typeof CSSTransition === 'undefined' || !document.getAnimations
    ? []
    : document.getAnimations().filter((animation) => animation instanceof CSSTransition)

/**
 * Keeps the class `dark` on the root as the system has it, for the styles that companies store. The colours change in
 * one step. Returns the function that stops following.
 */
export function followColorScheme(
  root: HTMLElement = document.documentElement,
  query: MediaQueryList = matchMedia('(prefers-color-scheme: dark)'),
): () => void {
  function follow(): void {
    if (root.classList.contains('dark') === query.matches) return
    const before = new Set(runningTransitions())
    root.setAttribute(CHANGING, '')
    root.classList.toggle('dark', query.matches)
    // Without a layout in between, the transitions that the change causes would not have begun yet.
    void root.offsetHeight
    for (const transition of runningTransitions()) if (!before.has(transition)) transition.finish()
    root.removeAttribute(CHANGING)
  }
  follow()
  query.addEventListener('change', follow)
  return () => query.removeEventListener('change', follow)
}
