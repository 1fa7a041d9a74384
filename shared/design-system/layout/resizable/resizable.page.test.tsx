/*
 * Tests the split and the canvas in a real browser, since they depend on measured boxes, focus,
 * window size and storage. The helpers at the top find the panes and the separator by their
 * accessible names and draw a split whose props a test can override. Storage is emptied before
 * each test, because a kept layout would change the starting width of the next.
 */
import { boxOf, button, named, pressTo } from '@quendal/design-system/layers/testing/hands'
import { useState } from 'react'
import { beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { resizePage } from '../../../../tools/testing/page-size'
import { CanvasLayout, ResizableSplit, type ResizableSplitProps } from '.'

const [list, mail] = [named('region', 'List'), named('region', 'Mail')]
const handle = named('separator', 'Resize the list')

const split = (props: Partial<ResizableSplitProps> = {}) => (
  <div style={{ height: 300 }}>
    <ResizableSplit
      leading={<button type="button">First</button>}
      handleLabel="Resize the list"
      leadingLabel="List"
      trailingLabel="Mail"
      {...props}
    >
      Text
    </ResizableSplit>
  </div>
)

const widthOfList = () => Math.round(boxOf(list).width)

beforeEach(() => localStorage.clear())

test('a pane keeps the width that a person gave it: in a narrow window, in a wide one again, and after a reload', async () => {
  const first = await render(split({ autosaveId: 'mail', narrow: 'trailing' }))
  expect(widthOfList()).toBe(280)
  // The first Tab enters the list's button, and the separator comes next.
  await userEvent.keyboard('{Tab}')
  await pressTo('{Tab}', handle)
  await userEvent.keyboard('{ArrowRight}')
  await expect.poll(widthOfList).toBeGreaterThan(300)
  const given = widthOfList()

  // With `narrow` set to 'trailing' the list leaves the page's accessible content, and the mail
  // takes over its room: more than 450 of 500px.
  await resizePage(500)
  await expect.element(list).not.toBeInTheDocument()
  expect(boxOf(mail).width).toBeGreaterThan(450)
  // The narrow window must not have been saved as the person's choice, so the exact width has to
  // return.
  await resizePage(900)
  await expect.poll(widthOfList).toBe(given)
  await resizePage(1000)
  await expect.poll(widthOfList).toBe(given)

  // Unmounting stands for a reload: what the new split knows of the old width comes from storage.
  await first.unmount()
  // The first split would start folded, but its kept layout wins. The second has no `autosaveId`
  // and must start at the default 280, untouched by the first one's layout.
  await render([
    split({ autosaveId: 'mail', defaultCollapsed: true }),
    split({ leadingLabel: 'Other', key: '2' } as object),
  ])
  expect(widthOfList()).toBe(given)
  expect(boxOf(named('region', 'Other')).width).toBe(280)
})

test('a pane folds away by key and by its owner, out of reach of the keyboard', async () => {
  const onCollapsedChange = vi.fn()
  function Folding() {
    const [collapsed, setCollapsed] = useState(true)
    return (
      <>
        <button type="button" onClick={() => setCollapsed(!collapsed)}>
          Fold
        </button>
        {split({
          side: 'trailing',
          collapsed,
          // The name of a method is not in scope in its own body, so the inner call reaches the
          // mock and not this method.
          onCollapsedChange(now) {
            onCollapsedChange(now)
            setCollapsed(now)
          },
        })}
      </>
    )
  }
  await render(<Folding />)
  await expect.poll(widthOfList).toBe(0)
  // Starting folded is no change: the last reported state begins as true as well.
  expect(onCollapsedChange).not.toHaveBeenCalled()
  await userEvent.keyboard('{Tab}')
  await pressTo('{Tab}', handle)
  // The list stands on the right, so moving the separator to its first position gives the list its
  // greatest width, the default `maxSize` of 480.
  await userEvent.keyboard('{Home}')
  await expect.poll(widthOfList).toBe(480)
  await expect.poll(() => onCollapsedChange.mock.calls).toEqual([[false]])
  await pressTo('{Tab}', button('First'))
  expect(boxOf(list).left).toBeGreaterThan(boxOf(mail).left)

  const fold = button('Fold').element() as HTMLElement
  // A click made by script does not move the focus. It is still on the button in the list when the
  // pane folds, so the split has to pass it to the separator.
  fold.click()
  await expect.element(handle).toHaveFocus()
  await expect.poll(() => onCollapsedChange.mock.calls).toEqual([[false], [true]])
})

test('a canvas has a separator between all neighbours, or one panel alone', async () => {
  const panelsOf = (...ids: string[]) => ids.map((id) => ({ id, node: id }))
  const columns = [
    { id: 'left', panels: panelsOf('a', 'b') },
    { id: 'empty', panels: [] },
    { id: 'right', panels: panelsOf('c') },
  ]
  const canvas = (expandedId?: string) => (
    <div style={{ height: 400 }}>
      <CanvasLayout columns={columns} expandedId={expandedId} />
    </div>
  )
  // No panel is called 'gone', so the whole canvas shows. One separator stands between a and b and
  // one between the columns; the empty column must not add a third.
  const { container, rerender } = await render(canvas('gone'))
  expect(page.getByRole('separator').elements()).toHaveLength(2)
  await rerender(canvas('b'))
  expect(container.textContent).toBe('b')
})
