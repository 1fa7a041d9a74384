import { isTextField } from '@quendal/kit/editable'

export const TINT_HOLD_MS = 8000
export const TINT_FADE_MS = 2000
export const TINT_MS = TINT_HOLD_MS + TINT_FADE_MS

type ChangeState = 'tint' | 'new' | 'cell' | 'gone' | 'removed'

const STATE_ATTRIBUTE = 'data-orvek-changed'
const STYLE_ID = 'orvek-change-effect'

/** A tint stays a little longer than its fade, so that it never ends with a jump. */
const LIFE_MS: Record<ChangeState, number | null> = {
  tint: TINT_MS + 400,
  new: TINT_MS + 400,
  cell: TINT_MS + 400,
  gone: 5500,
  removed: null,
}

const inState = (...states: ChangeState[]) => `:is(${states.map((state) => `[${STATE_ATTRIBUTE}="${state}"]`)})`
const WHOLE = inState('tint', 'new')
const FADE = `orvek-change-fade ${TINT_FADE_MS}ms ease-out ${TINT_HOLD_MS}ms forwards`

// The wash is a background image: it lies over the element's own colour, takes no pointer events, and needs no
// positioning, which would unstick a table's frozen cells.
const STYLE = `
@property --orvek-change-strength { syntax: '<percentage>'; inherits: true; initial-value: 100%; }
@keyframes orvek-change-fade { to { --orvek-change-strength: 0%; } }
@keyframes orvek-change-enter { from { opacity: 0; translate: 0 -8px; } }
[${STATE_ATTRIBUTE}] {
  --orvek-change-strength: 100%;
  --orvek-change-wash: color-mix(in srgb, var(--mle-primary, hsl(var(--primary, 210 80% 45%))) 22%, transparent);
  --orvek-change-shown: color-mix(in srgb, var(--orvek-change-wash) var(--orvek-change-strength), transparent);
}
${inState('cell')}, tr${WHOLE} > * {
  background-image: linear-gradient(var(--orvek-change-shown), var(--orvek-change-shown));
}
${inState('removed')} { display: none !important; }
@media (prefers-reduced-motion: no-preference) {
  ${WHOLE}:not(tr) { background-image: linear-gradient(var(--orvek-change-shown), var(--orvek-change-shown)); }
  ${inState('tint', 'cell')} { animation: ${FADE}; }
  ${inState('new')} { animation: orvek-change-enter 220ms ease-out, ${FADE}; }
  ${inState('gone')} { opacity: 0.35; transition: opacity 250ms; }
}
@media (prefers-reduced-motion: reduce) {
  ${inState('tint', 'new', 'gone')} { outline: 2px solid var(--orvek-change-wash); outline-offset: -2px; }
  ${inState('gone')} { outline-style: dashed; }
}`

function ensureLook(): void {
  if (document.getElementById(STYLE_ID)) return
  document.head.append(Object.assign(document.createElement('style'), { id: STYLE_ID, textContent: STYLE }))
}

const holdsTyping = (element: Element) =>
  element.contains(document.activeElement) && isTextField(document.activeElement)

const timers = new WeakMap<Element, ReturnType<typeof setTimeout>>()

export const thoseIn = (state: ChangeState, elements: readonly Element[]) =>
  elements.filter((element) => element.getAttribute(STATE_ATTRIBUTE) === state)

export function clearState(elements: readonly Element[]): void {
  for (const element of elements) {
    clearTimeout(timers.get(element))
    element.removeAttribute(STATE_ATTRIBUTE)
  }
}

/** An element in which the person is typing is left as it is. */
export function setState(elements: readonly Element[], state: ChangeState): void {
  ensureLook()
  const lifeMs = LIFE_MS[state]
  for (const element of elements.filter((element) => !holdsTyping(element))) {
    clearState([element])
    // Reading a style between the two starts the animation afresh.
    void getComputedStyle(element).animationName
    element.setAttribute(STATE_ATTRIBUTE, state)
    const end = () => clearState(thoseIn(state, [element]))
    if (lifeMs !== null) timers.set(element, setTimeout(end, lifeMs))
  }
}
