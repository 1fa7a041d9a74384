/*
 * Renders the notices in a browser and reads back their text, buttons and attributes, then drives
 * the list of refused reads through its hook. That list is shared by the whole page, so the last
 * two tests end with it empty and the second can count from nothing. The texts are compared as
 * textContent, which joins title, remedy and button labels without a space between them.
 */
import { ErrorActionsProvider, type ErrorFacts } from '@quendal/design-system/errors'
import { TIMED_OUT_SENTENCE } from '@quendal/kit/error-sentences'
import { heardConsole } from '@quendal/kit/testing/console'
import { failure, type RecordsError, success } from '@quendal/records'
import { expect, test, vi } from 'vitest'
import { render, renderHook } from 'vitest-browser-react'
import { RefusalLine, RefusalNotice, refusedReads, useRefusedReads } from '.'

/**
 * The code alone says "internal". What the tests expect for it is the timeout sentence and, on a
 * line, a retry.
 */
const TIMEOUT: RecordsError = { code: 'internal', sqlstate: '57014', message: 'canceling statement' }
const retry = () => {}

// With an empty message the title stands without its full stop, and the sentence is left out
// because it would repeat the title. With a message from the store, that sentence becomes the
// title and keeps its full stop.
test.for<[RecordsError, string]>([
  [{ code: 'already_exists', message: '' }, 'That already existsUse a different name.'],
  [{ code: 'already_exists', message: 'That already exists.' }, 'That already exists.Use a different name.'],
  [TIMEOUT, TIMED_OUT_SENTENCE],
])('%j', async ([error, text]) => {
  const { container } = await render(<RefusalNotice error={error} />)
  expect(container.textContent).toBe(text)
})

// The callbacks are handed in as discard, keep editing, retry, so the order of the buttons must
// come from the notice. Because of "warning" no error facts reach the alert, and the host's render
// function isn't called.
test('the ways out stand in their order, and only a failure is told to the host', async () => {
  const heard = vi.fn<(facts: ErrorFacts) => null>()
  const { container } = await render(
    <ErrorActionsProvider render={heard}>
      <RefusalNotice warning error={TIMEOUT} onDiscard={retry} onKeepEditing={retry} onRetry={retry} />
    </ErrorActionsProvider>,
  )
  expect([...container.querySelectorAll('button')].map(({ textContent }) => textContent)).toEqual([
    'Try again',
    'Keep editing',
    'Discard',
  ])
  expect(container.querySelector('[data-refusal-notice]')?.getAttribute('data-sqlstate')).toBe('57014')
  expect(heard).not.toHaveBeenCalled()
})

test('a line offers a retry only after a timeout', async () => {
  const { container } = await render(
    <>
      <RefusalLine error={TIMEOUT} onRetry={retry} />
      <RefusalLine error={{ code: 'not_found', message: 'The order is gone' }} onRetry={retry} />
    </>,
  )
  expect(container.textContent).toBe(
    `${TIMED_OUT_SENTENCE}Try againThe order is gone. It may have been archived. Go back to the list and open it again from there.`,
  )
})

test('a refused read is kept until it succeeds or its component leaves', async () => {
  const heard = heardConsole()
  const keys = () => refusedReads().list.map(({ key }) => key)
  const { result, unmount } = await renderHook(() => [useRefusedReads('names'), useRefusedReads('levels')])
  const refused = failure({ code: 'door', message: 'Not yours.' })
  // No dock listens here, so each refusal also goes to the console, which makes the two errors
  // counted below.
  expect(result.current.map(({ take }) => take(refused, retry))).toEqual([false, false])
  expect([keys(), heard.error.length]).toEqual([['names', 'levels'], 2])
  result.current[0]?.take(success(1), retry)
  expect(keys()).toEqual(['levels'])
  await unmount()
  expect(keys()).toEqual([])
})

test('two charts that lack one read are told once, until neither needs it', async () => {
  heardConsole()
  const asked = vi.fn()
  const refused = failure({ code: 'door', message: 'Not yours.' })
  const [one, other] = [
    await renderHook(() => useRefusedReads('fields')),
    await renderHook(() => useRefusedReads('fields')),
  ]
  // Both hooks hold the same key. The list shows one entry, whose retry runs the retry of each
  // holder: one entry, two calls.
  for (const { result } of [one, other]) result.current.take(refused, asked)
  await refusedReads().list[0]?.retry()
  expect([refusedReads().list.length, asked.mock.calls.length]).toEqual([1, 2])
  await one.unmount()
  expect(refusedReads().list).toHaveLength(1)
  other.result.current.take(success(1), asked)
  expect(refusedReads().list).toEqual([])
})
