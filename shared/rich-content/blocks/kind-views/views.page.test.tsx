import { ComponentResolver, type ContentIrRenderHost, ContentIrRenderProvider } from '@quendal/content-ir/components'
import { getPackageKindRegistry, type KindView } from '@quendal/content-ir/registry'
import { heardConsole } from '@quendal/kit/testing/console'
import { bareContentIrHost } from '@quendal/rich-content/blocks/kind-views/content-ir-host'
import { announceHostLoader, awaitHostLoader, registerKindHost } from '@quendal/rich-content/host'
import { freshHost } from '@quendal/rich-content/testing/fresh-host'
import { Suspense, use } from 'react'
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { irEnvelopeFromValue } from '../../kinds/content-ir/envelope'
import { isPartialReadyKind } from '../../kinds/content-ir/routes/binding'
import { ContentIrGenericView, type ContentIrGenericViewProps } from './generic-view'
import { useKindFloor } from './kind-floor'
import { PartialKindBoundary } from './partial-kind-boundary'
import { StillArriving } from './still-arriving'
import { useEnsureKindRenderable } from './use-ensure-kind-renderable'

beforeEach(() => {
  freshHost()
  heardConsole()
})
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

const MENU = { __kind: 'dinner_menu', soup: 'Leek' }

describe('a value without a view of its own', () => {
  async function drawn(props: ContentIrGenericViewProps, host: Partial<ContentIrRenderHost> = {}) {
    const given: unknown[] = []
    const renderValue = (shown: { value: unknown }) => {
      given.push(shown)
      return <p>{JSON.stringify(shown.value)}</p>
    }
    const { container } = await render(
      <ContentIrRenderProvider host={{ ...bareContentIrHost, renderValue, ...host }}>
        <ContentIrGenericView {...props} />
      </ContentIrRenderProvider>,
    )
    return { text: container.textContent, given: given.at(-1) }
  }

  const envelope = irEnvelopeFromValue(MENU, 'dinner_menu')
  const arriving = { ...envelope, root: { ...envelope.root, status: 'streaming' as const } }
  const route = (reason: string) => ({ __ir_route: { by: 'generic', key: 'generic_structured', reason } })

  test.for<[string, ContentIrGenericViewProps, string, unknown]>([
    ['a text that is no value stays as it is', { content: '{"soup": "Le' }, '{"soup": "Le', undefined],
    [
      'a whole one says why',
      { content: '', metadata: { __ir: envelope, ...route('inactive') } },
      JSON.stringify(MENU),
      { value: MENU, kind: 'dinner_menu', note: 'a custom view is registered but held inactive' },
    ],
    [
      'one that arrives says so',
      { content: '{"', metadata: { __ir: arriving } },
      `Still arriving…${JSON.stringify(MENU)}`,
      { value: MENU, kind: 'dinner_menu', note: 'no custom view yet', footer: false },
    ],
    [
      'one whose view was not read can be tried again',
      { content: JSON.stringify(MENU), metadata: route('read-failed') },
      `Couldn't load this viewTry again${JSON.stringify(MENU)}`,
      { value: MENU, kind: 'dinner_menu', note: 'this view could not be loaded', footer: false },
    ],
    [
      'unless nobody knows its kind',
      { content: '[1]', metadata: route('read-failed') },
      '[1]',
      { value: [1], note: 'this view could not be loaded' },
    ],
  ])('%s', async ([, props, text, given]) => {
    expect(await drawn(props)).toEqual({ text, given })
  })

  test('"Try again" reads once, and is free again when no answer comes', async () => {
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
    const refreshKind = vi.fn(() => new Promise<void>(() => {}))
    const retrySchema = vi.fn()
    await drawn(
      { content: JSON.stringify(MENU), metadata: route('read-failed') },
      { components: { refreshKind } as never, kinds: { retrySchema } as never },
    )
    const button = page.getByRole('button', { name: 'Try again' })
    const element = button.element() as HTMLElement
    element.click()
    await expect.element(button).toBeDisabled()
    element.click()
    vi.advanceTimersByTime(10_000)
    await expect.element(button).toBeEnabled()
    expect([refreshKind.mock.calls, retrySchema.mock.calls]).toEqual([[['dinner_menu', 'web', 0]], [['dinner_menu']]])
  })
})

describe('the view that the page has for a kind', () => {
  const Floor = ({ value, kind }: { value: unknown; kind?: string }) => useKindFloor(value, kind) ?? 'nothing yet'

  const Soup: KindView = ({ value }) => {
    const { soup } = value as { soup?: string }
    return <div>{soup && <p>Soup: {soup}</p>}</div>
  }

  test.for([true, false])(
    'a card stands for a value of which it draws nothing (unified blocks: %s)',
    async (unified) => {
      registerKindHost({ unifiedBlocks: unified })
      getPackageKindRegistry().registerViews({ dinner_menu: Soup })
      const { container, rerender } = await render(<Floor value={{ ...MENU, soup: '' }} />)
      const card = unified ? '[data-block-failure="unreadable_value"]' : '[data-kind-stand-in="dinner_menu"]'
      await expect.poll(() => container.querySelector(card)).not.toBeNull()
      await rerender(<Floor value={MENU} />)
      await expect.element(page.getByText('Soup: Leek')).toBeVisible()
      await rerender(<Floor value={{ ...MENU, circle: globalThis }} />)
      await expect.element(page.getByText('Soup: Leek')).toBeVisible()
    },
  )

  test('a view that loads isn’t empty', async () => {
    registerKindHost({ unifiedBlocks: true })
    const soup = Promise.withResolvers<string>()
    const Loaded = () => <p>{use(soup.promise)}</p>
    getPackageKindRegistry().registerViews({
      dinner_menu: () => (
        <Suspense fallback={<span aria-busy="true" />}>
          <Loaded />
        </Suspense>
      ),
    })
    const { container } = await render(<Floor value={MENU} />)
    await expect.poll(() => container.querySelector('[aria-busy]')).not.toBeNull()
    expect(container.querySelector('[data-block-failure]')).toBeNull()
    soup.resolve('Leek, at last')
    await expect.element(page.getByText('Leek, at last')).toBeVisible()
  })

  test('without one a card shows, but not before the host has come', async () => {
    const loaded = Promise.withResolvers<void>()
    announceHostLoader({ load: () => loaded.promise })
    const { container } = await render(<Floor value={[{ __kind: 'seating_plan' }]} />)
    expect(container.textContent).toBe('nothing yet')
    void awaitHostLoader()
    loaded.resolve()
    await expect.element(page.getByText("Seating plan can't be shown in this app yet.")).toBeVisible()
  })
})

test('a component that throws on half a value rests until the value is whole', async () => {
  const reported: { message: string }[] = []
  const host = { ...bareContentIrHost, reportError: (fields: { message: string }) => void reported.push(fields) }
  function Dishes({ value }: { value: { dishes?: string[] } }) {
    return <p>{value.dishes?.join(', ') ?? (value as { dishes: string[] }).dishes.join()}</p>
  }
  const Menu = ({ value, final }: { value: { dishes?: string[] }; final?: boolean }) => (
    <ContentIrRenderProvider host={host}>
      <PartialKindBoundary kind="tasting_menu" final={final} fallback={<p>Skeleton</p>}>
        <StillArriving arriving={!final}>
          <Dishes value={value} />
        </StillArriving>
      </PartialKindBoundary>
    </ContentIrRenderProvider>
  )
  const { rerender, container } = await render(<Menu value={{}} />)
  await expect.element(page.getByText('Skeleton')).toBeVisible()
  expect([isPartialReadyKind('tasting_menu'), reported.length]).toEqual([false, 1])
  await rerender(<Menu value={{ dishes: ['Leek', 'Trout'] }} final />)
  await expect.element(page.getByText('Leek, Trout')).toBeVisible()
  expect(container.querySelector('[aria-busy]')).toBeNull()
})

test('a stored component that can’t be used is told, also when the host comes later', async () => {
  const told: (string | null | undefined)[][] = []
  const components = Object.assign(new ComponentResolver(), {
    wasRefused: (kind: string) => kind === 'secret_menu',
    debugSnapshot: () => ({}),
  })
  components.ingestDbRows([
    {
      kind: 'dinner_menu',
      platform: 'web',
      role: 'output',
      componentKey: 'menu_card',
      source: 'db',
      config: {},
      isActive: true,
      componentSource: null,
      propsTransform: null,
      pinnedKindVersion: null,
      updatedAt: null,
      createdBy: null,
    },
  ])
  const Needs = ({ kind }: { kind: string }) => {
    useEnsureKindRenderable(kind)
    return null
  }
  await render(['dinner_menu', 'secret_menu', 'plain_menu', ''].map((kind) => <Needs key={kind} kind={kind} />))
  registerKindHost({
    componentRegistry: components,
    reportKindComponentIncident: ({ kind, componentKey }) => void told.push([kind, componentKey]),
  })
  await expect
    .poll(() => told)
    .toEqual([
      ['dinner_menu', 'menu_card'],
      ['secret_menu', null],
    ])
})
