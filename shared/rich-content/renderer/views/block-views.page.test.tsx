/*
 * Renders the views in a browser and checks what a reader sees and can press: audio citations, run
 * answers, values without a readable kind, drawings and the block menu, along with who owns the
 * bar that mends a value. The host is set up afresh before each test, and a test that needs
 * something of the host registers it before it renders.
 */
import { heardConsole } from '@quendal/kit/testing/console'
import { registerKindHost } from '@quendal/rich-content/host'
import { freshHost } from '@quendal/rich-content/testing/fresh-host'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { FixItBarScope, useFixItBarHeldAbove, useOwnsFixItBar } from '../../blocks/fix-it-bar'
import { BlockRenderer } from '../block-renderer'
import { AnswerTextView } from './answer-text-view'
import { AudioCitationBlock } from './audio-citation'
import { AudioSessionProvider, onAudioSeek } from './audio-seek'
import { registerPlainBlockViews } from './plain'
import { SvgBlock } from './plain/media'
import { GenericStructuredBlock } from './structured/generic-structured-block'
import { KindlessStructuredBlock } from './structured/kindless-structured-block'

beforeEach(() => {
  freshHost()
  heardConsole()
})
afterEach(() => vi.restoreAllMocks())

// The second row has no session of its own and is playable through the surrounding one; its 3675
// seconds are 1 hour, 1 minute and 15 seconds. The number 12 isn't text and -1 is below zero, so
// neither gives a start, and the clock stays empty.
test.for([
  [{ start: '12', end: '20', session: 'a' }, 'Play audio from 0:12–0:20', '0:12'],
  [{ start: '3675 s' }, 'Play audio from 1:01:15', '1:01:15'],
  [{ start: 12 }, 'Audio reference', ''],
  [{ start: '-1', session: 'a' }, 'Audio reference', ''],
] as const)('a citation with %o says "%s"', async ([metadata, title, clock]) => {
  // Without a registered player each row would read 'Audio reference'.
  const played = vi.fn()
  const stop = onAudioSeek(played)
  await render(
    <AudioSessionProvider value="around">
      <AudioCitationBlock metadata={metadata} />
    </AudioSessionProvider>,
  )
  const button = page.getByRole('button')
  await expect.element(button).toHaveAttribute('title', title)
  expect(button.element().textContent).toBe(clock)
  stop()
  // Nothing is rendered again by the test: the button learns through its subscription that the
  // last player has gone.
  await expect.element(button).toBeDisabled()
})

test('a citation is played by whoever listens, also when another player throws', async () => {
  const played = vi.fn()
  // The player that throws is registered first, so its error comes before the other's turn.
  const stops = [
    onAudioSeek(() => {
      throw new Error('Bug')
    }),
    onAudioSeek(played),
  ]
  // No provider stands around this one, so the session has to come from the metadata. The button's
  // name joins the words with the clock, 75 seconds being 1:15.
  await render(<AudioCitationBlock content="the wind turned" metadata={{ start: '75', end: '92', session: 'a' }} />)
  await page.getByRole('button', { name: 'the wind turned 1:15' }).click()
  expect(played).toHaveBeenCalledWith({ sessionId: 'a', sessionSeconds: 75, endSeconds: 92, autoplay: true })
  for (const stop of stops) stop()
})

test('the first view of a value has the bar that mends it, and keeps it when it has gone', async () => {
  const View = ({ name }: { name: string }) => <i data-owner={useOwnsFixItBar()}>{name}</i>
  const Hidden = () => <b>{String(useFixItBarHeldAbove())}</b>
  const Views = ({ names, held }: { names: readonly string[]; held?: boolean }) => (
    <FixItBarScope held={held}>
      {names.map((name) => (
        <View key={name} name={name} />
      ))}
      <Hidden />
    </FixItBarScope>
  )
  const { container, rerender } = await render(<Views names={['first', 'second']} />)
  const owners = () => [...container.querySelectorAll('[data-owner=true]')].map((view) => view.textContent)
  expect(owners()).toEqual(['first'])
  await rerender(<Views names={['second', 'third']} />)
  // `second` stays mounted through its key and `third` is new, yet neither takes the bar over from
  // `first`.
  expect(owners()).toEqual([])
  await render(<Views names={['alone']} held />)
  // The earlier render is still in the document, so its scope answers false and the held one true.
  expect([...document.querySelectorAll('b')].map((hidden) => hidden.textContent)).toEqual(['false', 'true'])
  await render(<View name="outside" />)
  // A view outside any scope has no one to share with and owns its bar.
  await expect.element(page.getByText('outside')).toHaveAttribute('data-owner', 'true')
})

// Blank text without a `ValueView` gives the default sentence, an object without words goes to its
// `ValueView`, and the asterisks vanish because a string is drawn as markdown.
test.for([
  [{ value: ' \n' }, 'The run finished with an empty answer.'],
  [{ value: { tide: 4 }, ValueView: () => 'A view of the value' }, 'A view of the value'],
  [{ value: 'High at **four**' }, 'High at four'],
] as const)('an answer of %o reads "%s"', async ([props, words]) => {
  await render(<AnswerTextView {...props} />)
  await expect.element(page.getByText(words)).toBeVisible()
})

test('an answer without a kind is told of once for its message', async () => {
  const reported = vi.fn()
  registerKindHost({ reportKindComponentIncident: reported, renderHost: 'desk' })
  const Answer = ({ messageId }: { messageId: string }) => (
    <KindlessStructuredBlock content='{"berth": 12}' conversationId="c" messageId={messageId} />
  )
  // Two of the three answers share message `a`, so two reports are expected, not three.
  await render([<Answer key={1} messageId="a" />, <Answer key={2} messageId="a" />, <Answer key={3} messageId="b" />])
  await expect.element(page.getByText('{ "berth": 12 }').first()).toBeVisible()
  // The part after the first semicolon is the one that names the message.
  expect(reported.mock.calls.map(([incident]) => incident.message.split(';')[1])).toEqual([
    ' source: conversation c message a. Name a shape for this agent or mandate output.',
    ' source: conversation c message b. Name a shape for this agent or mandate output.',
  ])
})

test('a text that can’t be read as its kind is shown as it is written', async () => {
  // The envelope says that reading failed and carries an empty value, so the words on the page can
  // only come from `content`.
  const root = {
    role: 'structured',
    kind: 'quiz',
    kindState: 'raw',
    status: 'error',
    path: [],
    value: {},
    residue: null,
  }
  const metadata = { __ir: { v: 1, engine: 'fe-kind-parser', fingerprint: 'broken-kind-text', root } }
  await render(<GenericStructuredBlock content="{'__kind': 'quiz', Rivers}" metadata={metadata} />)
  await expect.element(page.getByText("{'__kind': 'quiz', Rivers}")).toBeVisible()
})

test('a drawing is a picture once it is whole, and its source when it can’t be drawn', async () => {
  const svg = '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 9 9"><path d="M0 0h9v9"/></svg>'
  // Sixty characters end just after the `<p` of the path, so the closing tag is still to come and
  // the source is shown.
  const { container, rerender } = await render(<SvgBlock content={svg.slice(0, 60)} />)
  expect(container.textContent).toBe(svg.slice(0, 60))
  await rerender(<SvgBlock content={svg} />)
  // The width is above zero only once the browser has decoded the picture, hence the polling.
  await expect.poll(() => container.querySelector('img')?.naturalWidth).toBeGreaterThan(0)
  // This ends like a whole drawing but doesn't open as one, so the view has to fall back to the
  // source.
  await rerender(<SvgBlock content="<p>Waves</svg>" />)
  await expect.element(page.getByText('<p>Waves</svg>')).toBeVisible()
})

test.for(['csv', 'markdown'])('the menu of a plain %s block copies it', async (language) => {
  registerPlainBlockViews()
  registerKindHost({ unifiedBlocks: true })
  const block = { type: 'code', language, content: 'day,high\nMonday,4.1' }
  await render(<BlockRenderer index={0} block={block} replaceBlockContent={() => {}} />)
  // The menu's rows are looked for only after this press has opened it.
  await page.getByRole('button', { name: 'This block' }).click()
  await expect.element(page.getByRole('menuitem', { name: 'Copy block' })).toBeVisible()
})
