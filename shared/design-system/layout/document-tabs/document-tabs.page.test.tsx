/*
 * Drives a strip of four tabs by keyboard, mouse, drag events, finger and menu in a real browser.
 * Documents plays the caller: it holds the ids and the selected value and removes a tab when it is
 * closed. Reordering is only recorded by a mock and never applied, so the tabs keep their order
 * from one drag to the next. The width decides whether the strip fits, 700 px being enough and 300
 * px too narrow.
 */
import { sendFingerPointers } from '@quendal/design-system/finger-pointers'
import { touchDown } from '@quendal/design-system/finger-pointers/testing/finger'
import { boxOf, button, click, named, pressTo, sendKey } from '@quendal/design-system/layers/testing/hands'
import { useState } from 'react'
import { beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { DocumentTab, DocumentTabs, type DocumentTabsProps } from '.'

sendFingerPointers()

const onClose = vi.fn()
const onReorder = vi.fn()
beforeEach(() => void vi.clearAllMocks())

/**
 * Matches the start of the name as a whole word. The pin comes before the label, so the pinned tab
 * A is found as "Pinned".
 */
const tab = (name: string) => page.getByRole('tab', { name: new RegExp(`^${name}\\b`) })

function Documents({
  width = 700,
  start = 'B',
  ...props
}: Partial<DocumentTabsProps> & { width?: number; start?: string }) {
  const [ids, setIds] = useState(['A', 'B', 'C', 'D'])
  const [value, setValue] = useState<string | null>(start)
  return (
    <div style={{ width }}>
      <DocumentTabs
        aria-label="Documents"
        value={value}
        onValueChange={setValue}
        onReorder={onReorder}
        onClose={(closed) => {
          onClose(closed)
          const left = ids.filter((id) => id !== closed)
          setIds(left)
          // Closing the selected tab selects the first one left, or nothing when the strip is
          // empty.
          if (closed === value) setValue(left[0] ?? null)
        }}
        {...props}
      >
        {ids.map((id) => (
          <DocumentTab key={id} value={id} label={id} pinned={id === 'A'} dirty={id === 'B'} style={{ width: 120 }} />
        ))}
      </DocumentTabs>
    </div>
  )
}

test('the arrows select round the ends, and Delete closes one tab however long it is held', async () => {
  await render(<Documents />)
  await pressTo('{Tab}', tab('B'))
  // From B the first press reaches A, and the second goes round the end to D.
  await pressTo('{ArrowLeft}{ArrowLeft}', tab('D'))
  await expect.element(tab('D')).toHaveAttribute('aria-selected', 'true')
  await userEvent.keyboard('{Delete}')
  // A held key sends repeats, and this one must not close the next tab.
  sendKey({ key: 'Delete', repeat: true })
  expect(onClose.mock.calls).toEqual([['D']])
  // The focus goes to the neighbour C, although Documents selects A after D is closed.
  await expect.element(tab('C')).toHaveFocus()
  await pressTo('{Home}', tab('Pinned'))
  // The tab A is pinned, so the count of closings stays at one.
  await userEvent.keyboard('{Delete}')
  expect(onClose).toHaveBeenCalledOnce()
})

test('a button closes its tab without selecting it, and the first tab is reached when none is selected', async () => {
  // No tab has this id, so the strip needs another tab stop than the selected one.
  await render(<Documents start="?" />)
  expect(page.getByRole('tab', { selected: true }).query()).toBeNull()
  await pressTo('{Tab}', tab('Pinned'))
  await click(button('Close B (unsaved changes)'))
  expect(onClose.mock.calls).toEqual([['B']])
  expect(page.getByRole('tab', { selected: true }).query()).toBeNull()
})

test('a tab is dropped beside another, and stays when it comes back to its place', async () => {
  await render(<Documents />)
  const data = new DataTransfer()
  // The share says how far along the tab the pointer is: 0.2 lies in the front half and gives
  // "before".
  const send = (name: string, type: string, share = 0.5) => {
    const { left, width } = boxOf(tab(name))
    const event = new DragEvent(type, { bubbles: true, cancelable: true, clientX: left + width * share })
    Object.defineProperty(event, 'dataTransfer', { value: data })
    tab(name).element().dispatchEvent(event)
  }
  // The first round goes back over C itself, where there is no target, and drops it there. The
  // second drops it before B. The single call expected at the end therefore belongs to the second
  // round.
  for (const back of [true, false]) {
    send('C', 'dragstart')
    await expect.element(tab('C')).toHaveAttribute('data-dragging')
    send('B', 'dragover', 0.2)
    await expect.element(tab('B')).toHaveAttribute('data-drop', 'before')
    if (back) {
      send('C', 'dragover')
      await expect.element(tab('B')).not.toHaveAttribute('data-drop')
    }
    send(back ? 'C' : 'B', 'drop')
    await expect.element(tab('C')).not.toHaveAttribute('data-dragging')
  }
  expect(onReorder.mock.calls).toEqual([[['A', 'C', 'B', 'D'], { value: 'C', index: 1 }]])
})

test.for([
  ['puts a tab into another place', 700, [[['A', 'C', 'B', 'D'], { value: 'C', index: 1 }]]],
  ['scrolls a strip that is too narrow', 300, []],
] as const)('a finger %s', async ([, width, reordered]) => {
  await render(<Documents width={width} />)
  const finger = touchDown(tab('C'))
  // The first move of 10 px already passes the 8 px from which a finger drags. The results tell
  // whether the page may still scroll, which must be no while a tab is dragged.
  const mayScroll = [-10, -140].map((dx) => finger.moveBy(dx, 0))
  finger.lift()
  expect(mayScroll).toEqual([reordered.length === 0, reordered.length === 0])
  expect(onReorder.mock.calls).toEqual(reordered)
})

test('a strip that is too narrow lists all tabs in a menu, and shows the one that is chosen', async () => {
  const { rerender } = await render(<Documents width={300} />)
  await click(button('All tabs'))
  // The name joins the label with that of the unsaved dot.
  await expect.element(named('menuitem', 'B Unsaved changes')).toBeVisible()
  await click(named('menuitem', 'D'))
  await expect.element(tab('D')).toHaveAttribute('aria-selected', 'true')
  const list = document.querySelector('.orvek-document-tabs-list')
  // Scrolling may take a while, hence the polling. The strip must end up showing the right edge of
  // D, with less than a pixel of tolerance for fractions.
  await expect.poll(() => boxOf(tab('D')).right - (list?.getBoundingClientRect().right ?? 0)).toBeLessThan(1)

  const onMenuOpenChange = vi.fn()
  await rerender(<Documents width={300} {...{ onMenuOpenChange }} />)
  await click(button('All tabs'))
  await expect.element(named('menuitem', 'D')).toBeVisible()
  // The strip now has room, but the menu is still open. The button goes once the menu is closed,
  // and the caller hears of one opening and one closing.
  await rerender(<Documents width={700} {...{ onMenuOpenChange }} />)
  await userEvent.keyboard('{Escape}')
  await expect.poll(() => button('All tabs').query()).toBeNull()
  expect(onMenuOpenChange.mock.calls).toEqual([[true], [false]])
})
