/*
 * Renders the loading placeholders in a browser page and checks what a person would get: the
 * words, the motion, the number of rows and the fallbacks. Each test goes through `shown`, which
 * picks a placeholder by slug and returns its outermost element.
 */
import { expect, test } from 'vitest'
import { render } from 'vitest-browser-react'
import { KIND_LOADING_SLUGS, type KindLoadingProps, loadingPlaceholderForSlug } from './'

async function shown(slug: string | null, props: KindLoadingProps = {}): Promise<HTMLElement> {
  const Placeholder = loadingPlaceholderForSlug(slug)
  const { container } = await render(<Placeholder {...props} />)
  return container.firstElementChild as HTMLElement
}

const bars = (element: HTMLElement) => [...element.querySelectorAll<HTMLElement>('[data-slot="skeleton"]')]

test.each(KIND_LOADING_SLUGS)(
  '"%s" pulses while it arrives, and stands still while its place is held',
  async (slug) => {
    const arriving = await shown(slug)
    expect(arriving.dataset).toMatchObject({ kindLoading: 'unknown', kindLoadingPhase: 'arriving' })
    expect([arriving.role, arriving.ariaBusy, arriving.textContent]).toEqual(['status', 'true', 'Loading…'])
    // `minimal` is a pill without bars, so for that slug this holds on an empty list.
    expect(bars(arriving).every(({ dataset }) => dataset.motion === 'pulse')).toBe(true)

    const reserved = await shown(slug, { kind: 'study_plan', phase: 'reserved' })
    expect([reserved.ariaBusy, reserved.dataset.kindLoading]).toEqual([null, 'study_plan'])
    expect(reserved.textContent).toContain('Coming up')
    expect(bars(reserved).every(({ dataset }) => dataset.motion === undefined && dataset.tone === 'muted')).toBe(true)
    // Content wider than its box would make `scrollWidth` the larger one, so this catches a
    // placeholder that overflows sideways.
    expect(reserved.scrollWidth).toBeLessThanOrEqual(reserved.clientWidth)
  },
)

// Counts are rounded and then held between 1 and 8: 2.4 gives 2, and 20 gives 8. `NaN` and
// `undefined` fall back to the usual 4.
test.each([
  [0, 1],
  [2.4, 2],
  [20, 8],
  [Number.NaN, 4],
  [undefined, 4],
])('a list of %s rows draws %s', async (count, rows) => {
  // Each row of the list consists of two bars, hence the doubling.
  expect(bars(await shown('list', { count, chrome: 'bare' }))).toHaveLength(2 * rows)
})

test.each<[KindLoadingProps, string[]]>([
  [{ kind: 'study_plan' }, ['Study Plan']],
  [{ kind: 'directive_v1_create_task' }, ['Create Task']],
  [
    { title: 'Plan', loadingMessage: 'Reading', description: 'For May', loadingSubtext: 'Soon' },
    ['Plan', 'Reading', 'Soon'],
  ],
  [{ loadingMessage: 'Reading', loadingSubtext: 'Soon' }, ['Reading', 'Soon']],
  [{ title: 'Plan', loadingSubtext: 'Soon', phase: 'reserved' }, ['Plan', 'Coming up']],
])('%j says %j', async (props, lines) => {
  const frame = await shown('card', props)
  // Only elements without children count, so a wrapper doesn't repeat the text of what it holds.
  const texts = [...frame.querySelectorAll('span, p')].map(({ childElementCount, textContent }) =>
    childElementCount === 0 ? textContent : '',
  )
  expect(texts.filter(Boolean)).toEqual(lines)
})

test('an unknown slug and an unknown icon fall back', async () => {
  const drawn = async (slug: string | null, icon?: string) => (await shown(slug, { icon })).innerHTML
  const generic = await drawn('generic')
  // Plain objects inherit `constructor` and `toString`, so a lookup that isn't limited to known
  // keys would find them and not fall back.
  expect([await drawn(null), await drawn('constructor'), await drawn('generic', 'toString')]).toEqual([
    generic,
    generic,
    generic,
  ])
  expect(await drawn('generic', 'map')).not.toBe(generic)
})
