/*
 * Runs the plain notices in a real browser, through toast and without a host except where one is
 * recorded. The tests read what is visible in the stack and cover timing, replacing, folding,
 * keyboard focus and the move into the top layer. The stack outlives a single test, so each one
 * has to leave it empty. Loading notices serve where nothing may run out during the test.
 */
import { Dialog } from 'radix-ui'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { topLayerHostSlot } from '../../pages/top-layer-host'
import { heardConsole } from '../../testing/console'
import { recordToasts } from '../../testing/recording-host'
import { toast } from '.'

/**
 * Takes the direct children of the stack, so the "37 more" button is among them when it is there.
 */
const boxes = () => [...document.querySelectorAll('[data-quendal-notices] > *')]
/**
 * Folded notices stay in the page with display none; the visibility check drops them.
 */
const shown = () =>
  boxes()
    .filter((box) => box.checkVisibility())
    .map((box) => box.textContent)
const FOREVER = Number.POSITIVE_INFINITY

beforeEach(() => {
  heardConsole()
  return () => {
    // Dismissing comes before the real clock returns, so that timers set on the fake clock are
    // cleared on it.
    toast.dismiss()
    vi.useRealTimers()
  }
})

test('texts are drawn as text, and a later notice of an id replaces the earlier one at the bottom', () => {
  toast.info('First', { id: 1 })
  toast.error('<b>Bold</b> $&', { description: 'Why.', remedy: 'How.' })
  toast.success('Second', { id: 1 })
  expect(boxes().map((box) => [box.role, box.getAttribute('data-level'), box.textContent])).toEqual([
    ['alert', 'error', '<b>Bold</b> $&Why. How.'],
    ['status', 'success', 'Second'],
  ])
})

// The last row is longer than a single timer can take: the stack waits 2,147,483,647 ms and then
// the remaining 6. The error row shows a short request raised to the minimum.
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
  // A count of 0 shows that the first timer was cleared and that a loading notice sets none.
  expect([shown(), vi.getTimerCount()]).toEqual([['Long'], 0])
})

test('a button closes its notice before it acts; one without a function is not drawn', async () => {
  // Reuses the id of the notice it sits in. Were the button to act first, the close that follows
  // would remove "Restored", since closing goes by id.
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

test('a notice that goes with the keyboard gives it back to what had it before', async () => {
  const field = document.body.appendChild(document.createElement('input'))
  const undo = { label: 'Undo', onClick() {} }
  toast.loading('First', { id: 1, action: undo })
  toast.loading('Second', { action: undo })
  field.focus()
  // Focus moves from the field to the first button and on to the second. Only the first move comes
  // from outside the stack, so the field stays the element to return to.
  for (const button of document.querySelectorAll<HTMLElement>('[data-quendal-notices] button')) button.focus()
  await userEvent.keyboard('{Enter}')
  expect([shown(), document.activeElement]).toEqual([['FirstUndo'], field])
  document.querySelector<HTMLElement>('[data-quendal-notices] button')?.focus()
  // Here the notice goes without a press, and the focus must still return.
  toast.dismiss(1)
  expect(document.activeElement).toBe(field)
  field.remove()
})

test('notices grow with the text size, and a long text scrolls above its buttons', async () => {
  document.documentElement.style.fontSize = '200%'
  onTestFinished(() => void document.documentElement.style.removeProperty('font-size'))
  toast.error('Not sent', { description: 'Too long. '.repeat(900), action: { label: 'Try again', onClick() {} } })
  await expect.element(page.getByRole('button', { name: 'Try again' })).toBeInViewport({ ratio: 1 })
  await expect.element(page.getByText('Not sent')).toBeInViewport({ ratio: 1 })
  // 28px is 0.875 of a root size of 32px, which is 200% of the usual 16px.
  expect(boxes().map((box) => getComputedStyle(box).fontSize)).toEqual(['28px'])
  // Tab reaches the text itself, which is given a tabindex only because it overflows; End then
  // scrolls it.
  await userEvent.keyboard('{Tab}{End}')
  await expect.poll(() => document.activeElement?.scrollTop).toBeGreaterThan(100)
})

test('notices that read the same are one with a count, unless they have buttons or wait for an end', () => {
  const undo = { label: 'Undo', onClick() {} }
  const ids = [1, 2, 3].map(() => toast.error('Sync failed', { description: 'No connection.' }))
  for (const id of [1, 2]) toast.info('Archived', { id, action: undo })
  // The count sits in the title, hence before the detail.
  expect(shown()).toEqual(['Sync failed ×3No connection.', 'ArchivedUndo', 'ArchivedUndo'])
  toast.dismiss()
  for (const id of [1, 2]) toast.loading('Uploading', { id })
  // Replaces just the upload with id 1. Had the two folded into one box, this would not show which
  // of them is done.
  toast.success('Uploaded', { id: 1 })
  expect(shown()).toEqual(['Uploading', 'Uploaded'])
  // The same three ids fold again, and dismissing one lowers the count to 2 without closing the
  // box.
  for (const id of ids) toast.error('Sync failed', { id })
  toast.dismiss(ids[2])
  expect(shown()).toEqual(['Uploading', 'Uploaded', 'Sync failed ×2'])
})

test('only the newest three show; a press on the rest brings them into reach', async () => {
  const names = Array.from({ length: 40 }, (_, index) => `Notice ${index + 1}`)
  for (const name of names) toast.loading(name)
  expect(shown()).toEqual(['37 more', ...names.slice(-3)])
  await page.getByRole('button', { name: '37 more' }).click()
  expect(shown()).toEqual(['Show fewer', ...names])
  // Expanding scrolls to the top, where the oldest is; the next notice scrolls to the bottom
  // again.
  await expect.element(page.getByText('Notice 1', { exact: true })).toBeInViewport({ ratio: 1 })
  toast.loading('News')
  await expect.element(page.getByText('News')).toBeInViewport({ ratio: 1 })
  // Emptying the stack also ends the expanded state, so the next 40 start folded.
  toast.dismiss()
  for (const name of names) toast.loading(name)
  expect(shown()[0]).toBe('37 more')
})

test("a notice's button that fails is told once, and one that was called off is not", async () => {
  const press = async (end: () => unknown) => {
    toast.loading('Archived', { action: { label: 'Undo', onClick: end } })
    await page.getByRole('button', { name: 'Undo' }).click()
  }
  // An AbortError stands for an action that was called off, so it must add no notice.
  await press(() => Promise.reject(new DOMException('Stopped', 'AbortError')))
  await press(() => {
    // This button reports its failure itself before it throws, so "Locked" must not appear as a
    // second notice. The endless duration keeps the words there until the last check.
    toast.error('Own words', { duration: FOREVER })
    throw new Error('Locked')
  })
  await press(() => Promise.reject(new Error('The project is locked.')))
  await expect.poll(shown).toEqual(['Own words', "That didn't go throughThe project is locked."])
})

test('a notice drawn before there was a host can still be dismissed and replaced', () => {
  for (const id of ['a', 'b', 'c']) toast.loading(id, { id })
  const calls = recordToasts()
  toast.dismiss('a')
  toast.success('Done', { id: 'b' })
  // Both calls reach the host, which makes 2, and they still take "a" and "b" off the plain stack.
  expect([shown(), calls.length]).toEqual([['c'], 2])
})

test('the stack follows the top layer, and comes back when that has left the page', () => {
  const announce = (box: HTMLElement | null) => {
    topLayerHostSlot<HTMLElement>().box = box
    for (const listener of topLayerHostSlot().listeners) listener()
  }
  // The stack starts to listen for the top layer when it is first drawn, so a notice has to come
  // before the announcement.
  toast.loading('Wait')
  const box = document.body.appendChild(document.createElement('div'))
  announce(box)
  expect(box.textContent).toBe('Wait')
  // The stack leaves the page along with the box; the announcement of null moves it back to the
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
  // The paragraph is the control: once it is hidden, the dialog has hidden what lies outside it,
  // and the next check means something.
  await expect.poll(() => beside.ariaHidden).toBe('true')
  expect(boxes()[0]?.closest('[aria-hidden=true]')).toBeNull()
})
