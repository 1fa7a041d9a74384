import type { NumberedAnswer, NumberedRequest } from '@quendal/kit/worker-queue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { DRAWING_LIMIT_MS, DrawingEngine } from './drawing-engine'
import type { EngineAnswer, EngineRequest } from './requests'

/** Answers by what the text says. */
class PretendWorker extends EventTarget {
  static started: PretendWorker[] = []
  readonly asked: string[] = []
  isEnded = false
  constructor() {
    super()
    PretendWorker.started.push(this)
  }
  terminate() {
    this.isEnded = true
  }
  postMessage({ id, request: { source, drawAs } }: NumberedRequest<EngineRequest>) {
    this.asked.push(source)
    const tell = (answer: EngineAnswer) =>
      queueMicrotask(() =>
        this.dispatchEvent(new MessageEvent<NumberedAnswer<EngineAnswer>>('message', { data: { id, answer } })),
      )
    if (source === 'offline') return void queueMicrotask(() => this.dispatchEvent(new Event('error')))
    tell({ at: 'begun' })
    if (source === 'endless') return
    if (source === 'long') tell({ at: 'failed', message: 'over the limit', code: 'LIMIT' })
    else if (source === 'bad') tell({ at: 'failed', message: 'Expected a line', code: 'SYNTAX' })
    else if (source === 'part') tell({ at: 'failed', message: 'Importing a module script failed.' })
    else tell(drawAs ? { at: 'drawn', svg: `<svg id="${drawAs}">` } : { at: 'parsed' })
  }
}

const engineOfPage = () => new DrawingEngine(() => new PretendWorker() as unknown as Worker)

beforeEach(() => {
  vi.useFakeTimers()
  PretendWorker.started = []
})
afterEach(() => vi.useRealTimers())

test('a text without end takes its worker along, once, and the queue goes on with another', async () => {
  const engine = engineOfPage()
  const drawings = ['a', 'endless', 'b', 'endless'].map((source) => engine.render('x', source))
  const settled = Promise.allSettled(drawings)
  await vi.advanceTimersByTimeAsync(DRAWING_LIMIT_MS)
  const never = { reason: expect.objectContaining({ message: 'This diagram never finished drawing.' }) }
  expect(await settled).toMatchObject([{ value: { svg: '<svg id="x">' } }, never, { status: 'fulfilled' }, never])
  expect(PretendWorker.started.map(({ asked, isEnded }) => [asked, isEnded])).toEqual([
    [['a', 'endless'], true],
    [['b'], false],
  ])
})

test.each([
  ['long', 'This diagram is too long to draw.', true],
  ['bad', 'Expected a line', false],
  ['offline', 'The diagram renderer could not be loaded. Check your connection.', true],
  ['part', 'The diagram renderer could not be loaded. Check your connection.', true],
])('the text "%s" fails with "%s"', async (source, message, isLoud) => {
  const engine = engineOfPage()
  await expect(engine.render('x', source)).rejects.toThrow(message)
  const quietly = engine.parse(source, { suppressErrors: true })
  await (isLoud ? expect(quietly).rejects.toThrow(message) : expect(quietly).resolves.toBe(false))
  expect(await engine.parse('good')).toBe(true)
})
