/*
 * Calls toast in a real browser page and reads back what lands in the plain stack, the list used
 * while no host draws the notices. The stack sits in a global slot, so notices outlive a test
 * unless they are dismissed. Tests about time use a fake clock, switched on before the first
 * notice so that its timers belong to that clock.
 */
import { Dialog } from 'radix-ui'
import { beforeEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { heardConsole } from '../testing/console'
import { recordToasts } from '../testing/recording-host'
import { topLayerHostSlot } from '../top-layer-host'
import { toast } from '.'

const boxes = () => [...document.querySelectorAll('[data-quendal-notices] > *')]
const shown = () => boxes().map((box) => box.textContent)
const FOREVER = Number.POSITIVE_INFINITY

beforeEach(() => {
  heardConsole()
  // Vitest runs the returned function after each test. Dismissing comes first, while the clock
  // that made the timers is still in place to clear them.
  return () => {
    toast.dismiss()
    vi.useRealTimers()
  }
})

test('texts are drawn as text, and a later notice of an id replaces the earlier one at the bottom', () => {
  toast.info('First', { id: 1 })
  // Markup would lose its tags if parsed, and "$&" would change if used as a replacement string.
  toast.error('<b>Bold</b> $&', { description: 'Why.', remedy: 'How.' })
  toast.success('Second', { id: 1 })
  expect(boxes().map((box) => [box.role, box.getAttribute('data-level'), box.textContent])).toEqual([
    ['alert', 'error', '<b>Bold</b> $&Why. How.'],
    ['status', 'success', 'Second'],
  ])
})

test.for([
  ['success', undefined, 4000],
  ['success', 1000, 1000],
  ['error', 1000, 6000],
  ['warning', undefined, 6000],
  ['loading', 500, 500],
  ['info', 2 ** 31 + 5, 2 ** 31 + 5],
] as const)('%s with the duration %s stays %d ms', ([method, duration, stays]) => {
  vi.useFakeTimers()
  toast[method]('Hello', { duration })
  // The last row is longer than one timer can take: 2147483653 ms is waited as 2147483647 and then
  // 6.
  vi.advanceTimersByTime(stays - 1)
  expect(shown()).toEqual(['Hello'])
  vi.advanceTimersByTime(1)
  expect(shown()).toEqual([])
})

test('the time of a replaced notice does not end its successor', () => {
  vi.useFakeTimers()
  toast.info('Short', { id: 'job' })
  toast.loading('Long', { id: 'job' })
  vi.advanceTimersByTime(3_600_000)
  // No timer left means that the first one was cleared and that loading started none.
  expect([shown(), vi.getTimerCount()]).toEqual([['Long'], 0])
})

test('a button closes its notice before it acts; one without a function is not drawn', async () => {
  // It reuses the id, so closing after acting would remove "Restored" as well.
  const onClick = () => toast.info('Restored', { id: 'same', duration: FOREVER })
  toast.info('Archived', {
    id: 'same',
    duration: FOREVER,
    action: { label: 'Undo', onClick },
    cancel: { label: 'No' } as never,
  })
  expect(shown()).toEqual(['ArchivedUndo'])
  await page.getByRole('button', { name: 'Undo' }).click()
  expect(shown()).toEqual(['Restored'])
})

test('a notice drawn before there was a host can still be dismissed and replaced', () => {
  for (const id of ['a', 'b', 'c']) toast.loading(id, { id })
  const calls = recordToasts()
  toast.dismiss('a')
  toast.success('Done', { id: 'b' })
  // Both later calls reach the recorder, yet "a" and "b" must also leave the stack drawn earlier.
  expect([shown(), calls.length]).toEqual([['c'], 2])
})

test('the stack follows the top layer, and comes back when that has left the page', () => {
  const announce = (box: HTMLElement | null) => {
    topLayerHostSlot<HTMLElement>().box = box
    for (const listener of topLayerHostSlot().listeners) listener()
  }
  toast.loading('Wait')
  const box = document.body.appendChild(document.createElement('div'))
  announce(box)
  expect(box.textContent).toBe('Wait')
  // This takes the stack out of the page with it, until the next announcement moves it back to the
  // body.
  box.remove()
  announce(null)
  expect(shown()).toEqual(['Wait'])
})

test('notices are still read out under a modal dialog', async () => {
  toast.loading('Wait')
  const beside = document.body.appendChild(document.createElement('p'))
  await render(
    <Dialog.Root open>
      <Dialog.Content aria-describedby={undefined}>
        <Dialog.Title>Ask</Dialog.Title>
      </Dialog.Content>
    </Dialog.Root>,
  )
  // Once the neighbour is hidden, Radix has done its hiding; checked earlier, the next line would
  // prove nothing.
  await expect.poll(() => beside.ariaHidden).toBe('true')
  expect(boxes()[0]?.closest('[aria-hidden=true]')).toBeNull()
})
