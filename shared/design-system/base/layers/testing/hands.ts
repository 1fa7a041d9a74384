// What the page tests of overlays do and look for.
import { expect } from 'vitest'
import { type Locator, page, userEvent } from 'vitest/browser'
import { mergeClasses } from '../../class-merger'
import { setClassMerger } from '../../cn'

setClassMerger(mergeClasses)

type Role = Parameters<typeof page.getByRole>[0]

export const named = (role: Role, name: string | RegExp): Locator => page.getByRole(role, { name, exact: true })

export const button = (name: string): Locator => named('button', name)

/** Presses real keys, and waits for the keyboard to arrive. */
export async function pressTo(keys: string, heir: Locator): Promise<void> {
  await userEvent.keyboard(keys)
  await expect.element(heir).toHaveFocus()
}

/** Waits until whatever moves or fades has done so. */
export async function whenStill(): Promise<void> {
  const finite = document.getAnimations().filter(({ effect }) => effect?.getTiming().iterations === 1)
  await Promise.allSettled(finite.map(({ finished }) => finished))
}

/** Waits until the element is drawn and has come to rest: a real click goes to where it was a moment ago. */
export async function atRest(locator: Locator): Promise<Locator> {
  await expect.element(locator).toBeInViewport()
  await whenStill()
  return locator
}

/** Runs the driver's presses as if they were made at the given times, in milliseconds. */
async function pressAtTimes(times: Iterator<number>, press: () => Promise<void>): Promise<void> {
  const setTime = (event: PointerEvent) => Object.defineProperty(event, 'timeStamp', { value: times.next().value })
  window.addEventListener('pointerdown', setTime, true)
  await press().finally(() => window.removeEventListener('pointerdown', setTime, true))
}

/** Each click stands for itself: the driver can click the same place again sooner than a double press would end. */
export async function click(locator: Locator): Promise<void> {
  const element = await atRest(locator)
  await pressAtTimes([-performance.now() * 1000].values(), () => element.click())
}

/** The driver sends the second half of a double press only when the page is done with the first. A hand is quicker. */
export async function doublePress(locator: Locator): Promise<void> {
  const element = await atRest(locator)
  const began = performance.now()
  await pressAtTimes([began, began + 100].values(), () => element.dblClick())
}

/** The driver has no finger, and cannot hold a button down between two calls. */
export function sendPointer(target: Locator | Element, type: string, init: PointerEventInit = {}): void {
  const element = target instanceof Element ? target : target.element()
  element.dispatchEvent(new PointerEvent(type, { bubbles: true, cancelable: true, pointerType: 'mouse', ...init }))
}

/** A key that no driver can press, such as one of an input method. */
export function sendKey(init: KeyboardEventInit): void {
  document.activeElement?.dispatchEvent(new KeyboardEvent('keydown', { bubbles: true, cancelable: true, ...init }))
}

export const boxOf = (locator: Locator): DOMRect => locator.element().getBoundingClientRect()
