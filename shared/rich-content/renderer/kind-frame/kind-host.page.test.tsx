/*
 * Renders KindHost in a browser page to check which header says the kind, where the outer actions
 * end up and when a cut-off value says so. The choice of record chrome is tested as a plain
 * function at the end. The Host wrapper supplies a Pin button as the outer action, and counting it
 * shows whether the frame and the view both draw it or only one does.
 */
import { irEnvelopeFromValue } from '@quendal/content-ir/envelope'
import { heardConsole } from '@quendal/kit/testing/console'
import type { Block } from '@quendal/rich-content/block'
import { BlockHostProvider, useBlockActions } from '@quendal/rich-content/blocks/claims/block-actions'
import { BlockHeaderRow } from '@quendal/rich-content/blocks/header/block-header-row'
import { registerKindHost } from '@quendal/rich-content/host'
import { freshHost } from '@quendal/rich-content/testing/fresh-host'
import { Suspense, use } from 'react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { KindHost, type KindHostProps } from './kind-host'
import { chooseRecordChrome, type RecordFacts } from './record-chrome'

beforeEach(() => {
  freshHost()
  heardConsole()
  // Comes after freshHost, so that each test starts on a new host with unified blocks on.
  registerKindHost({ unifiedBlocks: true })
})
afterEach(() => vi.restoreAllMocks())

const envelope = irEnvelopeFromValue({ __kind: 'quiz', title: 'Rivers' }, 'quiz')
/**
 * The content is an empty object; the kind and the title come from the envelope in the metadata,
 * of which only the root's status varies.
 */
const block = (type: string, status = 'complete'): Block => ({
  type,
  content: '{}',
  metadata: { __ir: { ...envelope, root: { ...envelope.root, status } } },
})
/**
 * The props are spread last, so a test can override a default such as isStreamActive.
 */
const Host = ({ children, ...props }: Pick<KindHostProps, 'block' | 'children'> & Partial<KindHostProps>) => (
  <BlockHostProvider renderActions={() => <button type="button">{'Pin'}</button>}>
    <KindHost
      envelopeKind="quiz"
      isGated={false}
      isSuppressed={false}
      isStreamActive={false}
      conversationId={undefined}
      messageId={undefined}
      durableMessageId={undefined}
      {...props}
    >
      {children}
    </KindHost>
  </BlockHostProvider>
)
/**
 * A locator looks up its elements at each use, so it also holds after a rerender.
 */
const pins = page.getByRole('button', { name: 'Pin' })
const labels = () => [...document.querySelectorAll('[data-block-type-label]')].map((label) => label.textContent)

/**
 * Draws the outer actions in a header of its own, which takes them over from the frame.
 */
function ViewWithHeader() {
  return <BlockHeaderRow title="Rivers" hostActions={useBlockActions().actions} />
}

test('a view without a header has one that says its kind, and a view with one is left to say it', async () => {
  const { rerender } = await render(<Host block={block('code')}>{'Rivers'}</Host>)
  expect({ labels: labels(), pins: pins.elements().length }).toEqual({ labels: ['Quiz'], pins: 1 })
  await rerender(
    <Host block={block('code')}>
      <ViewWithHeader />
    </Host>,
  )
  // Still one of each: the view's header has taken over the label and the pin, and the frame must
  // not repeat them.
  expect({ labels: labels(), pins: pins.elements().length }).toEqual({ labels: ['Quiz'], pins: 1 })
})

test('while a view loads something anew, nothing of its header jumps to the frame', async () => {
  // Never settles, so the view stays suspended until the test ends.
  const never = new Promise<never>(() => {})
  function View({ isLoading }: { isLoading: boolean }) {
    const { actions } = useBlockActions()
    // Unlike other hooks, use may stand behind a condition.
    if (isLoading) use(never)
    return <section>{actions}</section>
  }
  const Whole = ({ isLoading }: { isLoading: boolean }) => (
    <Host block={block('code')}>
      <Suspense fallback={<p>Loading</p>}>
        <View isLoading={isLoading} />
      </Suspense>
    </Host>
  )
  const { container, rerender } = await render(<Whole isLoading={false} />)
  // Counts only buttons without a title: the copy button is given one, and Pin has none.
  const inHeader = () => container.querySelectorAll('[data-kind-header] button[type=button]:not([title])').length
  expect({ pins: pins.elements().length, inHeader: inHeader() }).toEqual({ pins: 1, inHeader: 0 })
  await rerender(<Whole isLoading />)
  await expect.element(page.getByText('Loading')).toBeVisible()
  // The suspended view has given up its claim, but the frame remembers that there was one and
  // keeps Pin out of its header.
  expect(inHeader()).toBe(0)
})

test('a diagram names itself', async () => {
  // The block has the envelope kind quiz, yet its type is among those that name themselves, so the
  // frame gets no kind to say.
  await render(<Host block={block('mermaid')}>{'A to B'}</Host>)
  expect(labels()).toEqual([])
})

test('a value that was cut off says so, once its answer has ended', async () => {
  const words = page.getByText('This response is incomplete. The content received so far is shown below.')
  const { rerender } = await render(
    <Host block={block('code', 'error')} isStreamActive>
      {'Rivers'}
    </Host>,
  )
  // An error status says nothing while the stream is active; only the rerender without it brings
  // up the words.
  expect(words.elements()).toEqual([])
  await rerender(<Host block={block('code', 'error')}>{'Rivers'}</Host>)
  await expect.element(words).toBeVisible()
})

const ROW = '0d3f6ad2-7c1b-4a55-9d0e-2f6b1c9e8a44'
/**
 * Facts for which the record shows with nothing pending. Each row below changes only what it
 * names.
 */
const whole: RecordFacts = {
  kind: 'quiz',
  isSuppressed: false,
  transcriptMessageId: 'm1',
  durableMessageId: ROW,
  isRecorded: false,
  isSettled: true,
  isComplete: true,
  needsRowId: true,
}

// With neither message id the record shows only if it is recorded already. A durable id that isn't
// a row id, as draft, hides it where one is needed, while a missing one leaves it shown but
// pending. An incomplete value also keeps its record, marked as cut off.
test.for([
  [{}, { shows: true }],
  [{ kind: '' }, { shows: false }],
  [{ isSuppressed: true }, { shows: false }],
  [{ transcriptMessageId: undefined, durableMessageId: undefined }, { shows: false }],
  [{ transcriptMessageId: undefined, durableMessageId: undefined, isRecorded: true }, { shows: true }],
  [{ durableMessageId: 'draft' }, { shows: false }],
  [
    { durableMessageId: undefined, needsRowId: false },
    { shows: true, pending: 'streaming' },
  ],
  [
    { isSettled: false, durableMessageId: undefined },
    { shows: true, pending: 'streaming' },
  ],
  [{ isComplete: false }, { shows: true, pending: 'cut_off' }],
] as const)('the record of a value with %o: %o', ([facts, choice]) => {
  expect(chooseRecordChrome({ ...whole, ...facts })).toEqual(choice)
})
