import { heardConsole } from '@quendal/kit/testing/console'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { UndrawableDiagramError } from '../engine/library'
import type { MermaidRenderOptions } from '../runtime/style'
import { DiagramDrawer } from './diagram-drawer'
import { DrawTurns } from './draw-turns'

const options: MermaidRenderOptions = { theme: 'default', look: 'classic', layout: 'dagre' }

beforeEach(() => vi.useFakeTimers())
afterEach(() => vi.useRealTimers())

/** Each drawing takes this long. Texts that begin with "bad" can't be read, and "odd" ones can't be drawn. */
function drawerThatTakes(ms: number) {
  const drawn: string[] = []
  const shown: string[] = []
  const drawer = new DiagramDrawer({
    async draw(text) {
      drawn.push(text)
      await new Promise((resolve) => setTimeout(resolve, ms))
      if (text === 'endless') throw new UndrawableDiagramError('never')
      if (/^(?:bad|odd|```)/.test(text)) throw new Error(`no ${text}\nat a place`)
      return { svg: text }
    },
    release() {},
    check: async (text) => (/^(?:bad|```)/.test(text) ? { ok: false, error: 'unreadable' } : { ok: true }),
    onDrawing: ({ svg }) => void shown.push(svg),
    onFailure: ({ error }) => void shown.push(`failed: ${error}`),
    onRepair: ({ valid }) => void shown.push(valid ? 'repaired' : 'not repaired'),
  })
  return { drawer, drawn, shown }
}

test('a text that arrives without a pause is drawn again and again, at the pace of its drawings', async () => {
  const { drawer, drawn, shown } = drawerThatTakes(200)
  for (let piece = 0; piece < 200; piece++) {
    drawer.want({ text: `text ${piece}`, options, isArriving: true })
    await vi.advanceTimersByTimeAsync(20)
  }
  expect(drawn).toEqual(['text 14', 'text 54', 'text 94', 'text 134', 'text 174'])
  drawer.want({ text: 'whole', options, isArriving: false })
  await vi.runAllTimersAsync()
  expect(shown.filter((word) => word !== 'repaired').at(-1)).toBe('whole')
})

test.each([
  ['bad', false, ['not repaired', 'failed: unreadable']],
  ['bad', true, ['not repaired']],
  ['```\ngood\n```', false, ['repaired', 'good']],
  ['odd', false, ['failed: no odd']],
  ['endless', false, ['failed: never']],
])('of the text %j, arriving: %s, people see %j', async (text, isArriving, seen) => {
  heardConsole()
  const { drawer, shown } = drawerThatTakes(10)
  drawer.want({ text, options, isArriving })
  await vi.runAllTimersAsync()
  expect(shown).toEqual(seen)
})

test('only the newest whole text is drawn, and nothing after the place is gone', async () => {
  const { drawer, drawn, shown } = drawerThatTakes(100)
  drawer.want({ text: 'one', options, isArriving: false })
  await vi.advanceTimersByTimeAsync(100)
  drawer.want({ text: 'two', options, isArriving: false })
  await vi.advanceTimersByTimeAsync(300)
  drawer.stop()
  await vi.runAllTimersAsync()
  expect([drawn, shown]).toEqual([['two'], []])
})

test('idle turns come one at a time, and whoever has nothing to draw passes its turn on', async () => {
  const turns = new DrawTurns()
  const woken: string[] = []
  const [a, b, c, seen] = ['a', 'b', 'c', 'seen'].map((name) => ({ wake: () => void woken.push(name) }))
  if (!a || !b || !c || !seen) throw new Error('There are four.')
  for (const turn of [a, b, seen, c]) turns.join(turn)
  turns.begin(seen)
  await vi.advanceTimersByTimeAsync(2000)
  expect(woken).toEqual([])
  turns.end(seen)
  await vi.advanceTimersByTimeAsync(2000)
  expect(woken).toEqual(['a'])
  turns.end(a)
  await vi.advanceTimersByTimeAsync(2000)
  turns.end(b)
  await vi.advanceTimersByTimeAsync(2000)
  expect(woken).toEqual(['a', 'b', 'c'])
})
