/*
 * Presses buttons in a page and checks which presses reach the dead-click reporter: those on a
 * control not yet selected, after which no hand-off, popup change, page change or other answer was
 * noticed within the time window. The reporter and the labels already reported live in a shared
 * slot, so the tests register, stop and clear around their presses.
 */
import { Button } from '@quendal/design-system/control-button'
import { button } from '@quendal/design-system/layers/testing/hands'
import { useState } from 'react'
import { afterEach, expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-react'
import { deadClickSlot } from '../press/dead-click'
import { DEAD_CLICK_WINDOW_MS, registerDeadClickReporter } from '.'

const reporter = vi.fn()

afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
  // A label left in `seen` would silence a report of the same label on the same path in the next
  // test.
  deadClickSlot().seen.clear()
  reporter.mockReset()
})

/**
 * The blank `aria-label` falls back to the button's text, which is empty too, so that button is
 * reported as ''. Menu changes `aria-expanded` on pointerdown, before the click, so its press is
 * judged against the state recorded as the pointer went down.
 */
function Buttons() {
  const [open, setOpen] = useState(false)
  const picker = () => document.querySelector<HTMLInputElement>('input[type=file]')
  return (
    <>
      <input type="file" hidden onClick={(event) => event.preventDefault()} />
      <Button onClick={() => {}}>
        Does
        {'  '}nothing
      </Button>
      <Button onClick={() => {}} aria-label=" " />
      <Button onClick={() => picker()?.click()}>Chooses a file</Button>
      <Button onClick={() => void window.open('about:blank')}>Opens a window</Button>
      <Button onClick={() => window.print()}>Prints</Button>
      <Button onClick={() => location.assign(`#${Math.random()}`)}>Goes to a place</Button>
      <Button onClick={() => {}} aria-selected>
        Is selected
      </Button>
      <Button onClick={() => setOpen(!open)}>{`Is ${open ? 'open' : 'closed'}`}</Button>
      <Button aria-haspopup="menu" aria-expanded={open} onPointerDown={() => setOpen(!open)} onClick={() => {}}>
        Menu
      </Button>
    </>
  )
}

test('only a press after which nothing at all happens is reported, and once for each page', async () => {
  const { open, print } = window
  vi.spyOn(window, 'open').mockReturnValue(null)
  vi.spyOn(window, 'print').mockReturnValue()
  const stop = registerDeadClickReporter(reporter)
  const { container } = await render(<Buttons />)
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  // Going through the buttons twice shows the once-only rule: the second press of a dead one finds
  // its path and label in `seen`.
  for (const element of [...container.querySelectorAll('button'), ...container.querySelectorAll('button')]) {
    // Each in its own place, or the second would complete a double press.
    element.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true, clientX: element.offsetLeft }))
    element.click()
    // What React draws, and what the observer hears of it, comes in microtasks.
    await vi.advanceTimersByTimeAsync(DEAD_CLICK_WINDOW_MS)
  }
  const path = location.pathname
  expect(reporter.mock.calls).toEqual([[{ label: 'Does nothing', path }], [{ label: '', path }]])

  stop()
  vi.restoreAllMocks()
  expect([window.open === open, window.print === print]).toEqual([true, true])
  // With `seen` empty, only the removed reporter keeps this press from being counted, so the total
  // stays at 2.
  deadClickSlot().seen.clear()
  ;(button('Does nothing').element() as HTMLElement).click()
  await vi.advanceTimersByTimeAsync(DEAD_CLICK_WINDOW_MS)
  expect(reporter).toHaveBeenCalledTimes(2)
})

test('an action that throws, and a reporter that does, leave the page as it was', async () => {
  const { click } = HTMLElement.prototype
  const error = vi.spyOn(console, 'error').mockImplementation(() => {})
  const broken = () => {
    throw new Error('Broken')
  }
  const stop = registerDeadClickReporter(broken)
  // `click` is wrapped while the action runs and put back in a `finally`, so the error gets
  // through and the prototype holds its own method again.
  expect(() => deadClickSlot().runNotingHandOff?.(document.body, broken)).toThrow('Broken')
  expect(HTMLElement.prototype.click).toBe(click)

  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  deadClickSlot().watch?.(document.body)
  await vi.advanceTimersByTimeAsync(DEAD_CLICK_WINDOW_MS)
  expect(error.mock.calls).toEqual([['[press] the dead-click reporter threw', new Error('Broken')]])
  stop()
})
