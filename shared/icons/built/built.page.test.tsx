/*
 * Renders the built icons in a real browser and reads the drawn glyphs back from the DOM. It
 * covers the gate that delays the full icon set, the retry of a record-type list that failed to
 * load, and the sizing of drawn numbers. Registrations and loaded sets live outside the
 * components, so a name used in one test can stay known in the next.
 */
import { heardConsole } from '@quendal/kit/testing/console'
import { afterEach, expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import * as byName from '../by-name'
import { CheckGlyph, CopyGlyph } from '../glyphs'
import {
  IconResolver,
  isIconRegisteredSync,
  NodeRaysCountGlyph,
  RecordTypeIcon,
  setRecordTypeIcons,
  TwinPeaksGlyph,
} from '.'

/**
 * Reads each glyph's name from its class, in document order; an SVG without such a class gives
 * undefined.
 */
const glyphsIn = (container: Element) =>
  [...container.querySelectorAll('svg')].map((svg) => /glyph-([\w-]+)/.exec(svg.classList.value)?.[1])

afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

test('static names draw at once; the others wait behind the gate until the person acts', async () => {
  // Just these two timers are faked, so the waiting one can be counted while the rest of the
  // browser's clock runs on.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  byName.registerStaticIcons({ Done: CheckGlyph })
  const { container } = await render(
    <>
      <IconResolver iconName="message-circle" />
      <byName.IconResolver iconName="Done" />
      <byName.IconResolver iconName="anchor" />
    </>,
  )
  const registered = ['OrvekLogo', 'SessionsList', 'Map', 'Anchor'].filter(isIconRegisteredSync)
  expect(registered).toEqual(['OrvekLogo', 'SessionsList', 'Map'])
  expect(glyphsIn(container)).toEqual(['message-circle', 'check', 'zap'])
  expect(vi.getTimerCount()).toBe(1)
  // The shared slot has no promise yet, which shows that the load has not begun and is not merely
  // unfinished.
  expect(Reflect.get(globalThis, Symbol.for('quendal.icons.set-namespace'))?.promise).toBeUndefined()
  // A key press counts as the person acting: it opens the gate and clears the waiting timer.
  await userEvent.keyboard('a')
  expect(vi.getTimerCount()).toBe(0)
  vi.useRealTimers()
  await expect.poll(() => glyphsIn(container)).toEqual(['message-circle', 'check', 'anchor'])
})

test('after a failed load a record type keeps its fallback, and the next icon loads again', async () => {
  const heard = heardConsole()
  const glyphs: Record<string, typeof CheckGlyph> = { task: CheckGlyph }
  // The first call rejects and later ones return the lookup. That lookup reads a plain object, so
  // for constructor it returns an inherited function, and the fallback must be drawn all the same.
  const load = vi.fn(async () => (type: string) => glyphs[type]).mockRejectedValueOnce(new Error('offline'))
  setRecordTypeIcons(load)
  const icons = (...types: string[]) =>
    types.map((type) => <RecordTypeIcon key={type} type={type} fallback={CopyGlyph} />)
  const { container, rerender } = await render(icons('task', 'other'))
  await expect.poll(() => heard.error).toEqual(['@quendal/icons: the record-type icon list did not load'])
  expect(glyphsIn(container)).toEqual(['copy', 'copy'])
  await rerender(icons('task', 'other', 'constructor'))
  await expect.poll(() => glyphsIn(container)).toEqual(['check', 'copy', 'copy'])
  // One call for each attempt, not for each icon: the first two icons shared the failed one.
  expect(load).toHaveBeenCalledTimes(2)
})

test('a count is fitted between its nodes, and a tight box gives the air', async () => {
  const { container } = await render([
    ...[7, 42, 128].map((count) => <NodeRaysCountGlyph key={count} count={count} />),
    <TwinPeaksGlyph key="peaks" />,
  ])
  const sizing = (text: Element) => ['font-size', 'y', 'textLength'].map((name) => text.getAttribute(name))
  expect([...container.querySelectorAll('text')].map(sizing)).toEqual([
    ['13', '16.1', null],
    ['11.6', '16.1', '10.6'],
    ['9', '15.3', '10.6'],
  ])
  // On the 32-unit box the left air is 3 / 32 * 24 = 2.25; the right is 2.4 / 32 * 24 = 1.8,
  // rounded to the quarter 1.75.
  expect(container.lastElementChild?.getAttribute('style')).toBe(
    '--orvek-glyph-air-l: 2.25; --orvek-glyph-air-r: 1.75;',
  )
})
