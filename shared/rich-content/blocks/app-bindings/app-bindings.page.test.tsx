/*
 * Checks in a real browser how content copes with the application around it: a host that is
 * absent, comes late, throws or is replaced. The tests draw bound components and hooks, register a
 * host before or after that, and then compare what the page shows with what the console has heard.
 * Host, page root and global slots are shared state, so a fresh host comes before each test, and
 * tests that mark the root or fill a slot clear it themselves.
 */
import { heardConsole } from '@quendal/kit/testing/console'
import { bareContentIrHost } from '@quendal/rich-content/blocks/kind-views/content-ir-host'
import { announceHostLoader, getHostStore, RemountWhenHostLands, registerKindHost } from '@quendal/rich-content/host'
import { freshHost } from '@quendal/rich-content/testing/fresh-host'
import type { ReactNode } from 'react'
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { ArtifactCard, getArtifactDef, useCanvas } from './artifacts'
import { preloadAppBinding, useHasAppBinding } from './bind'
import { kindHasRecordChrome } from './kinds'
import { MarkdownStream } from './markdown'
import { useIsAuthenticated } from './people'
import { ThemeModeScope, useThemeModeOrScope } from './theme'
import { NestedRichContent, StructuredValueView } from './values'

let heard: ReturnType<typeof heardConsole>

beforeEach(() => {
  freshHost()
  heard = heardConsole()
})
// Without this the spies on `MutationObserver.prototype` would go on recording in later tests.
afterEach(() => void vi.restoreAllMocks())

const textOf = (id: string) => page.getByTestId(id)

function Canvas({ id }: { id: string }) {
  return <p data-testid={id}>{String(useCanvas().isCanvasAvailable)}</p>
}

describe('a host that registers late', () => {
  test('reaches mounted components, new hooks, and every call of a function', async () => {
    const canvas = { open: () => true, close() {}, clear() {}, update() {}, isCanvasAvailable: true }
    const Views = ({ later }: { later?: ReactNode }) => (
      <>
        <ArtifactCard title="Plan" />
        <Canvas id="early" />
        {later}
      </>
    )
    const { rerender } = await render(<Views />)
    // Asked before there is a host, so it answers undefined. This call also causes the third of
    // the warnings expected below.
    expect(getArtifactDef('quiz')).toBeUndefined()
    registerKindHost({
      app: {
        ArtifactCard: ({ title }) => <p data-testid="card">{String(title)}</p>,
        useCanvas: () => canvas,
        getArtifactDef: (canvasType) => ({ canvasType, materializable: true }),
      },
    })
    await rerender(<Views later={<Canvas id="late" />} />)
    await expect.element(textOf('card')).toHaveTextContent('Plan')
    await expect.element(textOf('early')).toHaveTextContent('false')
    await expect.element(textOf('late')).toHaveTextContent('true')
    expect(getArtifactDef('quiz')?.canvasType).toBe('quiz')
    // One warning for each missing name, in the order of first use: the card and the hook as they
    // draw, the function when it is called. The late canvas adds none.
    expect(heard.warn).toEqual([
      '[@quendal/rich-content] The host registered no "app.ArtifactCard", so artifact blocks read as text.',
      '[@quendal/rich-content] The host registered no "app.useCanvas", so nothing opens in a canvas.',
      '[@quendal/rich-content] The host registered no "app.getArtifactDef", so no artifact types are known.',
    ])
  })

  test('mounts afresh what asks for it, and meanwhile nothing counts as missing', async () => {
    // Held open by hand, so that the test can look at the page while the host is still on its way.
    const loaded = Promise.withResolvers<void>()
    announceHostLoader({ load: () => loaded.promise })
    await render(
      <RemountWhenHostLands>
        <Canvas id="canvas" />
      </RemountWhenHostLands>,
    )
    await expect.element(textOf('canvas')).toHaveTextContent('false')
    expect(heard.warn).toEqual([])
    const canvas = { open: () => true, close() {}, clear() {}, update() {}, isCanvasAvailable: true }
    // Registered before the loader settles, so that the children find the host when they mount
    // again. Without the new mount this canvas would stay at false, like `early` in the test
    // above.
    registerKindHost({ app: { useCanvas: () => canvas } })
    loaded.resolve()
    await expect.element(textOf('canvas')).toHaveTextContent('true')
  })
})

test('a component of the host that throws is left out until a mended one comes; what stands beside it stays', async () => {
  registerKindHost({
    app: {
      StructuredValueView: () => {
        throw new Error('Bug')
      },
    },
  })
  await render(
    <>
      <input aria-label="Note" defaultValue="typed" />
      <StructuredValueView value={{ price: 4 }} />
    </>,
  )
  // The package's own JSON view stands in for the component that threw.
  await expect.element(page.getByText(/"price": 4/)).toBeVisible()
  registerKindHost({ app: { StructuredValueView: () => <p>Mended</p> } })
  await expect.element(page.getByText('Mended')).toBeVisible()
  await expect.element(page.getByRole('textbox', { name: 'Note' })).toHaveValue('typed')
})

test('a function of the host that throws answers as a missing one, and says so once', () => {
  const failure = new Error('Bug')
  registerKindHost({
    app: {
      kindHasRecordChrome: () => {
        throw failure
      },
    },
  })
  expect([kindHasRecordChrome('quiz'), kindHasRecordChrome('quiz')]).toEqual([false, false])
  expect(heard.error).toEqual([expect.stringContaining('"app.kindHasRecordChrome" threw')])
})

// Only a null or undefined `value` yields to `data`; 0 and the empty text are values and are
// drawn. The children show when neither is given. The matcher folds white space, so JSON spread
// over lines still matches.
test.for([
  [{ value: 0 }, '0'],
  [{ value: null, data: { a: 1 } }, '{ "a": 1 }'],
  [{ value: '' }, '""'],
  [{ children: 'Nothing here' }, 'Nothing here'],
] as const)('without a host %j reads %s', async ([props, text]) => {
  const { container } = await render(<StructuredValueView {...props} />)
  await expect.element(container.firstElementChild as HTMLElement).toHaveTextContent(text)
  // The marker shows that the package drew this itself and no host did.
  expect(container.querySelector('[data-rich-content-host="bare"]')).not.toBeNull()
})

test('a host that draws kinds also draws the values that have none', async () => {
  registerKindHost({
    contentIrHost: {
      ...bareContentIrHost,
      // Only this member differs from the bare host. The test gives no note, so the words after
      // the comma come from the view that calls `renderValue`.
      renderValue: ({ value, note }) => (
        <p>
          {JSON.stringify(value)}, {note}
        </p>
      ),
    },
  })
  await render(<StructuredValueView value={{ price: 4 }} />)
  await expect.element(page.getByText('{"price":4}, no custom view yet')).toBeVisible()
})

test('a value that contains itself draws; one of a kind shows its card', async () => {
  // Both the bigint and the loop make a plain `JSON.stringify` throw, so the view has to handle
  // each of them.
  const circle: Record<string, unknown> = { big: 12n }
  circle.self = circle
  await render(
    <>
      <StructuredValueView value={circle} />
      <StructuredValueView value={{ __kind: 'checklist_item', title: 'Pack' }} />
    </>,
  )
  await expect.element(page.getByText(/"self": "\[circular\]"/)).toBeVisible()
  await expect.element(page.getByText("Checklist item can't be shown in this app yet.")).toBeVisible()
})

test('nested content and answers read as their text without a host', async () => {
  await render(
    <>
      <NestedRichContent source="inner *text*" />
      <MarkdownStream content="outer *text*" />
    </>,
  )
  await expect.element(page.getByText('inner *text*')).toBeVisible()
  await expect.element(page.getByText('outer *text*')).toBeVisible()
  // Two components lead to three warnings, because drawing them also asks for `splitReply`.
  expect(heard.warn).toEqual([
    expect.stringContaining('"NestedContent"'),
    expect.stringContaining('"app.MarkdownStream"'),
    expect.stringContaining('"splitReply"'),
  ])
})

test('diagrams follow the theme that the page shows, unless a scope says otherwise', async () => {
  const Theme = ({ id }: { id: string }) => <p data-testid={id}>{useThemeModeOrScope()}</p>
  await render(
    <>
      <Theme id="page" />
      <ThemeModeScope value="dark">
        <Theme id="scope" />
      </ThemeModeScope>
      <ThemeModeScope value="sepia">
        <Theme id="odd" />
      </ThemeModeScope>
    </>,
  )
  const root = document.documentElement
  try {
    // Each step starts from what the one before left: `replace` needs the `dark` class of the
    // first, and the attribute is tried once no class remains. With no mark at all the page counts
    // as light.
    for (const [mark, theme] of [
      [() => root.classList.add('dark'), 'dark'],
      [() => root.classList.replace('dark', 'light'), 'light'],
      [() => root.classList.remove('light'), 'light'],
      [() => root.setAttribute('data-theme', 'dark'), 'dark'],
    ] as const) {
      mark()
      await expect.element(textOf('page')).toHaveTextContent(theme)
      // `sepia` is no theme that the scope knows, so what is inside follows the page.
      await expect.element(textOf('odd')).toHaveTextContent(theme)
      await expect.element(textOf('scope')).toHaveTextContent('dark')
    }
  } finally {
    // The root element outlives the test, so the marks must go even when an expectation fails.
    root.classList.remove('dark', 'light')
    root.removeAttribute('data-theme')
  }
})

test("the page's own viewer says who is signed in, also when it is replaced", async () => {
  const slots = globalThis as { [slot: symbol]: unknown }
  // `Symbol.for` gives the same symbol everywhere, so the test reaches the slot that the hook
  // reads without importing its owner.
  const binding = Symbol.for('quendal.api.page-viewer.binding')
  const viewer = (signedIn: boolean) => ({ hasSession: () => signedIn, subscribe: () => () => {} })
  const SignedIn = () => <p data-testid="signed-in">{String(useIsAuthenticated())}</p>
  slots[binding] = viewer(false)
  try {
    await render(<SignedIn />)
    await expect.element(textOf('signed-in')).toHaveTextContent('false')
    slots[binding] = viewer(true)
    // The viewers made here never report a change, so putting a new one in the slot goes unnoticed
    // until the listeners in this set are called.
    for (const tell of slots[Symbol.for('quendal.api.page-viewer.rebound')] as Set<() => void>) tell()
    await expect.element(textOf('signed-in')).toHaveTextContent('true')
    expect(heard.warn).toEqual([])
  } finally {
    delete slots[binding]
  }
})

test('500 bound components leave nothing behind', async () => {
  // Set on the prototype before the first draw, so that observers created later are caught too.
  const disconnects = vi.spyOn(MutationObserver.prototype, 'disconnect')
  const observes = vi.spyOn(MutationObserver.prototype, 'observe')
  const Bound = () => (
    <span>
      {useThemeModeOrScope()}
      {String(useHasAppBinding('ArtifactCard'))}
      <ArtifactCard />
    </span>
  )
  const { unmount } = await render(Array.from({ length: 500 }, (_, index) => <Bound key={String(index)} />))
  // A lower bound, since one component may listen more than once. After the unmount the count must
  // be exactly 0.
  expect(getHostStore().listeners.size).toBeGreaterThanOrEqual(500)
  await unmount()
  expect(getHostStore().listeners.size).toBe(0)
  // Other code may observe other elements; only observers of the root follow the theme.
  const ofRoot = observes.mock.calls.filter(([target]) => target === document.documentElement)
  // All 500 components share one observer. A `disconnect` call doesn't tell its target, so the
  // test can only ask for at least as many calls as there were observers of the root.
  expect({ observers: ofRoot.length, left: disconnects.mock.calls.length >= ofRoot.length }).toEqual({
    observers: 1,
    left: true,
  })
})

test('a preload that fails is nobody else’s trouble', async () => {
  const preload = vi.fn(() => Promise.reject(new Error('Offline')))
  registerKindHost({ app: { ArtifactCard: Object.assign(() => null, { preload }) } })
  // Nothing is awaited here: the rejection has to be caught inside, or Vitest would report it as
  // unhandled and fail the run.
  preloadAppBinding('ArtifactCard')
  // The host has no such component, and asking for its preload must not throw.
  preloadAppBinding('CopyButtons')
  expect(preload).toHaveBeenCalledOnce()
})
