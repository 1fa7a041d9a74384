import { atRest, boxOf, button, named, pressTo, sendPointer } from '@quendal/design-system/layers/testing/hands'
import { useState } from 'react'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { ReorderList } from '.'

const onReorder = vi.fn()
const onToggle = vi.fn()
beforeEach(() => void vi.clearAllMocks())

let setIds: (ids: string[]) => void

function Greek() {
  const [ids, setOrder] = useState(['Alpha', 'Beta', 'Gamma', 'Delta'])
  setIds = setOrder
  return (
    <div data-testid="scrolls" style={{ height: 160, overflow: 'auto' }}>
      <ReorderList
        aria-label="Letters"
        items={ids.map((id) => ({ id, label: id, checked: false }))}
        onToggle={onToggle}
        onReorder={(next) => {
          onReorder(next)
          setOrder(next)
        }}
      />
      <div style={{ height: 400 }} />
    </div>
  )
}

const said = () => page.getByRole('status').element().textContent

test('a row moves by the arrow keys, and keeps the keyboard', async () => {
  await render(<Greek />)
  await pressTo('{Tab}{Tab}', button('Move Alpha'))
  await userEvent.keyboard('{ArrowUp}')
  expect([onReorder.mock.calls.length, said()]).toEqual([0, ''])
  await pressTo('{Tab}{Tab}', button('Move Beta'))
  await userEvent.keyboard('{ArrowDown}')
  expect(onReorder.mock.calls).toEqual([[['Alpha', 'Gamma', 'Beta', 'Delta']]])
  expect(said()).toBe('Beta, position 3 of 4')
  await expect.element(button('Move Beta')).toHaveFocus()
  await userEvent.click(page.getByText('Gamma', { exact: true }))
  expect(onToggle.mock.calls).toEqual([['Gamma', true]])
})

/** Holds the handle, and moves so far. */
async function drag(name: string, dy: number): Promise<(type: string) => void> {
  const handle = await atRest(button(`Move ${name}`))
  const { x, y } = boxOf(handle)
  const send = (type: string, to: number) =>
    sendPointer(handle, type, { pointerId: 7, button: 0, clientX: x, clientY: y + to })
  send('pointerdown', 0)
  send('pointermove', dy)
  return (type) => send(type, dy)
}

test.for([
  [100, 'pointerup', 'Beta Alpha Gamma Delta'],
  [150, 'pointerup', 'Beta Gamma Alpha Delta'],
  [2, 'pointerup', undefined],
  [20, 'pointerup', undefined],
  [100, 'pointercancel', undefined],
] as const)('a row that is dragged by %d px, to a %s', async ([dy, end, order]) => {
  await render(<Greek />)
  const finish = await drag('Alpha', dy)
  finish(end)
  expect(onReorder.mock.calls[0]?.[0].join(' ')).toBe(order)
})

test('Escape calls a drag off, and nobody else hears it', async () => {
  const heard = vi.fn()
  document.addEventListener('keydown', heard)
  onTestFinished(() => document.removeEventListener('keydown', heard))
  await render(<Greek />)
  const finish = await drag('Alpha', 100)
  await expect.element(page.getByText(/^Dropping/)).toBeInTheDocument()
  await userEvent.keyboard('{Escape}')
  await expect.poll(() => page.getByText(/^Dropping/).query()).toBeNull()
  finish('pointerup')
  expect([onReorder.mock.calls, heard.mock.calls]).toEqual([[], []])
})

test('what is scrolled during a drag counts, and another order ends it', async () => {
  await render(<Greek />)
  const finish = await drag('Alpha', 20)
  const box = page.getByTestId('scrolls').element()
  box.scrollTop = 128
  await expect.element(page.getByText('Dropping at position 3')).toBeInTheDocument()
  finish('pointerup')
  expect(onReorder.mock.calls).toEqual([[['Beta', 'Gamma', 'Alpha', 'Delta']]])

  box.scrollTop = 0
  const finishLate = await drag('Beta', 100)
  await expect.element(page.getByText(/^Dropping/)).toBeInTheDocument()
  setIds(['Delta', 'Beta', 'Alpha'])
  await expect.poll(() => page.getByText(/^Dropping/).query()).toBeNull()
  finishLate('pointerup')
  expect(onReorder).toHaveBeenCalledOnce()
  await expect.element(named('list', 'Letters')).toBeVisible()
})
