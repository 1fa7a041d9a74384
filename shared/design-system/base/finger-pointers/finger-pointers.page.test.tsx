/*
 * Plays a finger on a real page and checks which pointer events the elements hear. `touchDown`
 * sends the touch events, the listeners that `sendFingerPointers` sets up turn them into pointer
 * events, and `hear` records the order of arrival. `replayTap` adds the mouse's events that follow
 * a tap. The module's state belongs to the page and passes from test to test.
 */
import { Slider } from '@quendal/design-system/slider'
import { expect, onTestFinished, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { startPointerDrag } from '../window-drag'
import { isFingerEvent, sendFingerPointers } from '.'
import { touchDown } from './testing/finger'

// Comes before any render, so its capture listeners on the window run ahead of those the tests
// add.
sendFingerPointers()

/**
 * `pointerover`, `pointerout`, `lostpointercapture` and `mouseup` are sent too, but the exact
 * lists below leave them out.
 */
const HEARD = ['pointerdown', 'pointermove', 'pointerup', 'pointercancel', 'mousedown', 'click']

function hear(element: Element): string[] {
  const heard: string[] = []
  for (const type of HEARD) {
    // A plain `MouseEvent` has no `pointerType`, so the join leaves a blank at the end for the
    // trim to take off.
    element.addEventListener(type, (event) => heard.push([type, (event as PointerEvent).pointerType].join(' ').trim()))
  }
  return heard
}

/** What the engine sends for a tap, once the finger is up. */
function replayTap(element: Element, clientX: number, clientY: number): boolean[] {
  // An answer is false where a listener prevented the default; the third one is for `mousedown`.
  return ['pointermove', 'pointerdown', 'mousedown', 'pointerup', 'mouseup', 'click'].map((type) => {
    const Kind = type.startsWith('pointer') ? PointerEvent : MouseEvent
    const init = { bubbles: true, cancelable: true, clientX, clientY, pointerId: 1, pointerType: 'mouse' }
    return element.dispatchEvent(new Kind(type, init))
  })
}

test('a tap is one press of a finger, and its click still comes', async () => {
  const screen = await render(<button type="button">Save</button>)
  const save = screen.getByRole('button').element()
  const heard = hear(save)
  const { left, top } = save.getBoundingClientRect()
  touchDown(save, { clientX: left + 5, clientY: top + 5 }).lift()
  // Same point, just after the lift: the pointer events are stopped at the window, while
  // `mousedown` and `click` pass.
  replayTap(save, left + 5, top + 5)
  expect(heard).toEqual(['pointerdown touch', 'pointerup touch', 'mousedown', 'click'])
  // A mouse elsewhere is a mouse.
  replayTap(save, left + 20, top + 5)
  expect(heard.slice(4)).toEqual(['pointermove mouse', 'pointerdown mouse', 'mousedown', 'pointerup mouse', 'click'])
})

test('a refused press moves no focus, and its click still comes', async () => {
  const screen = await render(<button type="button">Save</button>)
  const save = screen.getByRole('button').element()
  save.addEventListener('pointerdown', (event) => event.preventDefault())
  const heard = hear(save)
  touchDown(save, { clientX: 10, clientY: 10 }).lift()
  // Since `pointerdown` was prevented, the window's listener prevents and stops `mousedown` before
  // the button hears it. `click` is not among the types it refuses.
  const [, , mouseDown] = replayTap(save, 10, 10)
  expect([mouseDown, heard.at(-1), heard.includes('mousedown')]).toEqual([false, 'click', false])
})

test.for([
  ['none', [0, -20], 'held'],
  ['pan-y', [0, -20], 'scrolls'],
  ['pan-y', [-20, 4], 'held'],
  ['pan-x', [-20, 4], 'scrolls'],
  ['auto', [0, -20], 'scrolls'],
] as const)('touch-action %s, dragged by %o: %s', async ([touchAction, [dx, dy], outcome]) => {
  await render(
    <div style={{ touchAction }}>
      <p data-testid="card">Card</p>
    </div>,
  )
  const card = page.getByTestId('card').element()
  const heard = hear(card)
  const finger = touchDown(card)
  // `pan-y` with [-20, 4] is a sideways drag, so the page holds it and each move answers false.
  // With [0, -20] the first move still sends `pointermove`, the second cancels the pointer, and
  // the third finds no listener.
  const left = [finger.moveBy(dx, dy), finger.moveBy(dx, dy), finger.moveBy(dx, dy)]
  finger.lift()
  expect(left.every((leftToEngine) => leftToEngine === (outcome === 'scrolls'))).toBe(true)
  expect(heard.at(-1)).toBe(outcome === 'held' ? 'pointerup touch' : 'pointercancel touch')
})

test('once zoomed in, one finger moves the page also where it could drag a card', async () => {
  // At scale 1, `pinch-zoom` allows no panning and the page would hold this drag.
  const scale = vi.spyOn(window.visualViewport as VisualViewport, 'scale', 'get').mockReturnValue(2)
  onTestFinished(() => scale.mockRestore())
  await render(<p data-testid="card" style={{ touchAction: 'pinch-zoom' }} />)
  const card = page.getByTestId('card').element()
  const heard = hear(card)
  const finger = touchDown(card)
  expect([finger.moveBy(-20, 0), finger.moveBy(-20, 0)]).toEqual([true, true])
  expect(heard.at(-1)).toBe('pointercancel touch')
})

test('who keeps the touch moves keeps the finger', async () => {
  await render(<p data-testid="card">Card</p>)
  const card = page.getByTestId('card').element()
  // Runs after the module's own listener on the window, so the refusal counts only at the next
  // move, which looks back at the event before it.
  card.addEventListener('touchmove', (event) => event.preventDefault())
  const heard = hear(card)
  const finger = touchDown(card)
  for (let move = 0; move < 4; move++) finger.moveBy(10, 0)
  finger.lift()
  expect(heard.at(-1)).toBe('pointerup touch')
})

test('a finger is lifted also where touches are kept from what it has pressed', async () => {
  await render(
    <div data-testid="around">
      <p data-testid="card">Card</p>
    </div>,
  )
  const around = page.getByTestId('around').element()
  // These stop touches below the window, so only the module's listeners there can hear the lift.
  for (const type of ['touchstart', 'touchmove', 'touchend']) {
    around.addEventListener(type, (event) => event.stopPropagation(), true)
  }
  const card = page.getByTestId('card').element()
  const heard = hear(card)
  touchDown(card).lift()
  expect(heard).toEqual(['pointerdown touch', 'pointerup touch'])
})

test('a drag goes on when its element leaves the page', async () => {
  await render(
    <div>
      <p data-testid="card" className="touch-none" />
    </div>,
  )
  const card = page.getByTestId('card').element() as HTMLElement
  const seen: unknown[] = []
  card.addEventListener('pointerdown', (event) =>
    startPointerDrag(event, {
      frame: false,
      onMove: ({ dx }) => seen.push(dx),
      onEnd: (_, { cancelled }) => seen.push(cancelled),
    }),
  )
  const finger = touchDown(card)
  finger.moveBy(5, 0)
  const home = card.parentElement
  card.remove()
  // Touches on a removed element no longer reach the window. The listener on the element itself
  // hears them, and the pointer events go to the root element instead.
  finger.moveBy(5, 0)
  finger.lift()
  expect(seen).toEqual([5, 10, false])
  // React takes it away itself.
  home?.append(card)
})

test('a finger drags a slider, which captures it', async () => {
  await render(<Slider aria-label="Volume" defaultValue={[0]} max={100} style={{ width: 200 }} />)
  const thumb = page.getByRole('slider')
  const { left, width, top } = thumb.element().getBoundingClientRect()
  const finger = touchDown(thumb, { clientX: left + width / 2, clientY: top + 4 })
  for (let step = 0; step < 10; step++) finger.moveBy(10, 0)
  finger.lift()
  // Ten moves of 10 px cover about half of the 200 px, so 30 leaves room for the thumb's width.
  await expect.poll(() => Number(thumb.element().ariaValueNow)).toBeGreaterThan(30)
})

test('a mouse is no finger', async () => {
  const told: boolean[] = []
  await render(
    <button type="button" onContextMenu={({ nativeEvent }) => told.push(isFingerEvent(nativeEvent))}>
      Menu
    </button>,
  )
  const element = page.getByRole('button').element()
  const { left, top } = element.getBoundingClientRect()
  // The driver would never let go of the right button, and take later presses for moves.
  element.dispatchEvent(new MouseEvent('contextmenu', { bubbles: true, clientX: left + 3, clientY: top + 3 }))
  touchDown(element, { clientX: left + 3, clientY: top + 3 }).lift()
  // No finger is down any more; the place and the short time since the lift decide.
  element.dispatchEvent(new MouseEvent('contextmenu', { bubbles: true, clientX: left + 3, clientY: top + 3 }))
  expect(told).toEqual([false, true])
})
