/*
 * Renders the gates and notices in a real browser page and compares the text they leave there. The
 * table covers which of rows, empty place, loading line or failure a gate shows; the later tests
 * cover the wording of failures and the facts that the stale notice hands to its host.
 */
import { ErrorActionsProvider, type ErrorFacts } from '@quendal/design-system/errors'
import { QUIET_LINE } from '@quendal/kit/quiet-answer'
import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { ReadFailure, ReadGate, type ReadGateProps, ReadStatusNotice, StaleDataNotice, WholeReadGate } from '.'

const textOf = async (view: React.ReactNode) => (await render(view)).container.textContent
const onRetry = () => {}

const STALE =
  "Couldn't refresh this list. What you see below is the last version we loaded and may be out of date.Try again"
const FAILED = 'Couldn\'t load this listThe read for this list failed, so nothing here is an answer — not "empty".'

// Each case holds a name, the gate's props and the whole text expected. The gate is given "Rows"
// as content and "No orders yet" as its empty place, so the text tells which branch was taken.
// With rows on screen, a retry leads to the stale notice, while without one the full failure with
// its reload button stands above them.
test.for<[string, ReadGateProps, string]>([
  ['failed, with nothing to show', { status: 'error', isEmpty: true, onRetry }, `${FAILED} Try again`],
  ['failed, with rows and a retry', { status: 'error', onRetry }, `${STALE}Rows`],
  ['failed, with rows alone', { status: 'error' }, `${FAILED} Reload pageRows`],
  ['loading, with nothing to show', { status: 'loading', isEmpty: true, what: 'orders' }, 'Loading orders…'],
  ['loading again', { status: 'loading' }, 'Rows'],
  ['answered with nothing', { isEmpty: true }, 'No orders yet'],
  ['what is given beside the read wins', { read: { status: 'error' }, status: 'ready' }, 'Rows'],
])('a gate: %s', async ([, props, text]) => {
  const view = (
    <ReadGate empty="No orders yet" {...props}>
      Rows
    </ReadGate>
  )
  // Trimming drops the space that the loading line has between its spinner and its words.
  expect((await textOf(view))?.trim()).toBe(text)
})

test('content that is whole or nothing waits for the answer', async () => {
  // The whole gate passes its children on as the empty place and claims to be empty, so "Total"
  // can appear only once the read is neither loading nor failed.
  expect(await textOf(<WholeReadGate read={{ status: 'loading' }}>Total</WholeReadGate>)).toBe(' Loading this list…')
  expect(await textOf(<WholeReadGate read={{ status: 'ready' }}>Total</WholeReadGate>)).toBe('Total')
  expect(await textOf(<ReadStatusNotice read={{ status: 'loading' }} />)).toBe('')
})

// The three cases are an error of which nothing is known, one whose code has a sentence of its
// own, and a quiet answer.
test('a failure says what is known of it', async () => {
  expect(await textOf(<ReadFailure error={true} partial />)).toContain(
    'Only this list failed to load; the rest is shown.',
  )
  expect(await textOf(<ReadFailure error={{ code: '57014' }} what="orders" />)).toContain('That took too long.')
  // The quiet code sits on the cause, not on the error itself. The exact match also proves that no
  // retry button is drawn, although a retry is given.
  expect(await textOf(<ReadFailure error={{ cause: { code: 'orvek_quiet' } }} onRetry={onRetry} />)).toBe(QUIET_LINE)
})

test('the stale notice tells the host its facts, and shows a reason only when it says something', async () => {
  // The host's renderer answers null, so it adds no text to the container and only records the
  // facts it is given.
  const heard = vi.fn<(facts: ErrorFacts) => null>()
  const { container } = await render(
    <ErrorActionsProvider render={heard}>
      <StaleDataNotice
        hasData
        what="orders"
        detail="TypeError: rows.map is not a function"
        retrying
        onRetry={onRetry}
      />
      <StaleDataNotice hasData what="orders" partial detail="Pick a date." />
    </ErrorActionsProvider>,
  )
  // The technical detail of the first notice must not surface as the general fallback sentence,
  // whereas the plain detail of the second is shown in brackets.
  expect(container.textContent).not.toContain('Something went wrong')
  expect(container.textContent).toContain('everything else loaded. (Pick a date.)')
  await expect.element(page.getByRole('button', { name: 'Retrying…' })).toBeDisabled()
  // The last call belongs to the second notice, as it is rendered after the first. It is partial
  // and has data, so its title says "load" while its message and operation say "refresh".
  expect(heard.mock.lastCall?.[0]).toStrictEqual({
    title: "Couldn't load orders",
    message: "Couldn't refresh orders: Pick a date.",
    operation: 'Refresh orders',
    details: { rows_on_screen_are_partial: true },
    source: 'inline',
    origin: 'design-system/StaleDataNotice',
  })
})
