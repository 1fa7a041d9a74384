/*
 * Moves a portal's content between two containers and checks that the same nodes travel, so that
 * text, focus, caret and scroll positions survive. One test flips a part by double-click and types
 * on after each move, which shows where the caret really is. The other measures both places after
 * each move.
 */
import { named } from '@quendal/design-system/layers/testing/hands'
import { StrictMode, useState } from 'react'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { KeptPortal } from '.'

const onFocus = vi.fn()

/** A part that can be shown full screen, and back in its place. */
function Part() {
  const [slot, setSlot] = useState<Element | null>(null)
  // Null until the screen's div is mounted, so the content stays in the page for one more render
  // and moves once this is set.
  const [screen, setScreen] = useState<Element | null>(null)
  const [full, setFull] = useState(false)
  return (
    <>
      <div ref={setSlot} data-place="page" />
      {full && <div ref={setScreen} data-place="screen" />}
      <KeptPortal container={full ? screen : slot}>
        {/* biome-ignore lint/a11y/noAutofocus: what is drawn takes the keyboard as anywhere else. */}
        <textarea autoFocus aria-label="Note" onFocus={onFocus} onDoubleClick={() => setFull(!full)} />
        <p contentEditable suppressContentEditableWarning onDoubleClick={() => setFull(!full)}>
          one two
        </p>
        <div data-testid="list" className="size-20 overflow-auto scroll-smooth">
          <div className="size-300" />
        </div>
      </KeptPortal>
    </>
  )
}

const place = () => page.getByTestId('list').element().closest('[data-place]')?.getAttribute('data-place')

/** The keyboard stays where it is meanwhile. */
async function flip(element: Element, to: string) {
  // Dispatched by hand, because a real double-click would move the caret and select a word.
  element.dispatchEvent(new MouseEvent('dblclick', { bubbles: true }))
  await expect.poll(place).toBe(to)
}

test('what moves keeps its text, the keyboard, the caret and its scroll positions, and hears nothing', async () => {
  const { container, unmount } = await render(<Part />, { wrapper: StrictMode })
  const note = named('textbox', 'Note').element()
  await expect.element(named('textbox', 'Note')).toHaveFocus()
  const list = page.getByTestId('list').element()
  // The list scrolls smoothly by its class, so without 'instant' the positions could still be on
  // their way when they are read.
  list.scrollTo({ left: 30, top: 200, behavior: 'instant' })

  await userEvent.keyboard('abc{ArrowLeft}')
  await flip(note, 'screen')
  await userEvent.keyboard('x')
  // The caret stood between b and c before the move, so the x lands there.
  await expect.element(named('textbox', 'Note')).toHaveValue('abxc')
  // The one call is from the autofocus; the move itself must not reach the handler.
  expect([list.scrollLeft, list.scrollTop, onFocus.mock.calls.length]).toEqual([30, 200, 1])

  const text = page.getByText('one two')
  await userEvent.click(text)
  document.getSelection()?.collapse(text.element().firstChild, 3)
  // Going back removes the screen's div in the same change, so the content has to leave it first
  // or the list would lose its 200.
  await flip(text.element(), 'page')
  await userEvent.keyboard('x')
  expect([document.activeElement?.textContent, list.scrollTop]).toEqual(['onex two', 200])

  // The list's parent is the portal's own element, which must go from the container once React has
  // emptied it.
  const kept = list.parentElement
  expect(container.contains(kept)).toBe(true)
  await unmount()
  expect(kept?.parentElement).toBeNull()
})

function TwoPlaces({ full }: { full: boolean }) {
  const [slot, setSlot] = useState<Element | null>(null)
  const [screen, setScreen] = useState<Element | null>(null)
  return (
    <>
      <div ref={setSlot} data-place="page" />
      <div ref={setScreen} data-place="screen" />
      <KeptPortal container={full ? screen : slot}>
        <div>
          <textarea style={{ display: 'block', height: 80 }} />
        </div>
      </KeptPortal>
    </>
  )
}

// Both places stay mounted here, so the height of the one left behind can be measured too.
test('what has moved away leaves nothing in its old place', async () => {
  const { container, rerender } = await render(<TwoPlaces full={false} />)
  const heights = () =>
    [...container.querySelectorAll('[data-place]')].map((place) => place.getBoundingClientRect().height)
  const seen = [heights()]
  await rerender(<TwoPlaces full />)
  seen.push(heights())
  await rerender(<TwoPlaces full={false} />)
  seen.push(heights())
  expect(seen).toEqual([
    [80, 0],
    [0, 80],
    [80, 0],
  ])
})
