/*
 * Runs whole texts through `CodeHighlight` and checks what is published, what is cached and how
 * often lines are read. Requests go to a `Worker` class that answers in this thread, so spies on
 * the highlighter can see the work. The cache, the known backgrounds and the list of endless texts
 * live in modules and outlast each test, so a test that counts reads needs code that no earlier
 * one has finished.
 */
import type { NumberedRequest } from '@quendal/kit/worker-queue'
import { afterEach, expect, test, vi } from 'vitest'
import { cachedHighlight } from './cache'
import { CodeHighlight, type Highlight } from './code-highlight'
import { SLICE_LIMIT_MS } from './code-tokenizer'
import { resolveHighlightLanguage } from './languages'
import { answer } from './worker/answers'
import { getHighlighter } from './worker/highlighter'
import type { HighlightAnswer, HighlightRequest } from './worker/requests'

/** Does the worker's work in this thread, but never ends with a text that says so. Each knows its own texts alone. */
class WorkerHere extends EventTarget {
  /**
   * The last test compares this count before and after, to see how many workers took the place of
   * the ended one.
   */
  static started = 0
  readonly #texts = new Set<number>()
  constructor() {
    super()
    WorkerHere.started += 1
  }
  terminate() {}
  postMessage({ id, request }: NumberedRequest<HighlightRequest>) {
    const tell = (said: HighlightAnswer) =>
      this.dispatchEvent(new MessageEvent('message', { data: { id, answer: said } }))
    // Only a start makes a text known to this instance. A read for a text begun in an earlier
    // worker gets `unknown`, which the tokenizer turns into a `LostTextError`.
    if (request.ask === 'start') this.#texts.add(request.text)
    if (!this.#texts.has(request.text)) return void tell({ at: 'unknown' })
    void answer(request, (said) => {
      // Holds back the answer to a read whose slice contains "endless", so that only the queue's
      // time limit can end the wait.
      if (said.at !== 'read' || request.ask !== 'read' || !request.slice.includes('endless')) tell(said)
    })
  }
}
// Imports have run by now, so this relies on the queue calling its worker factory later.
vi.stubGlobal('Worker', WorkerHere)

afterEach(() => {
  vi.restoreAllMocks()
  vi.useRealTimers()
})

const highlighter = await getHighlighter()
const readLines = () => vi.spyOn(highlighter, 'codeToTokens')

async function run(view: CodeHighlight, code: string, language = 'ts', theme = 'orvek'): Promise<Highlight[]> {
  const published: Highlight[] = []
  await view.run(
    { code, language, theme },
    () => false,
    (highlight) => published.push(highlight),
  )
  return published
}

/**
 * A text that ends in a newline has an empty last line, so joining gives back the exact source.
 */
const textOf = ({ lines }: Highlight) => lines.map((line) => line.map(({ content }) => content).join('')).join('\n')

test.for([
  [undefined, 'text'],
  [' TXT ', 'text'],
  ['sh', 'shellscript'],
  ['console', 'shellsession'],
  ['React', 'tsx'],
  ['c#', 'csharp'],
  ['py', 'py'],
  ['klingon', 'text'],
  ['constructor', 'text'],
  ['__proto__', 'text'],
])('the language %j is coloured as %s', ([language, id]) => {
  expect(resolveHighlightLanguage(language)).toBe(id)
})

test('a text that grows reads each line once, and leaves the lines that have ended as they are', async () => {
  const lines = Array.from({ length: 1000 }, (_, index) => `const line${index} = 'grown ${index}'\n`)
  const view = new CodeHighlight()
  // The empty text starts the tokenizer before the spy is set, and every later text counts as its
  // growth.
  await run(view, '')
  const read = readLines()
  let last: Highlight | undefined
  for (let count = 5; count <= lines.length; count += 5) {
    const next = (await run(view, lines.slice(0, count).join(''))).at(-1)
    // With `count` at 10 this is index 4, the last line that had ended at 5 lines. `toBe` asks for
    // the same object, not an equal one.
    if (last) expect(next?.lines[count - 6]).toBe(last.lines[count - 6])
    last = next
  }
  // Reading from the top on each pass would make 100500 calls instead of 1000.
  expect(read.mock.calls.filter(([line]) => line !== '')).toHaveLength(1000)
  expect(last && textOf(last)).toBe(lines.join(''))
})

test('a growing text has one entry in the cache, from which a new view draws at once', async () => {
  const view = new CodeHighlight()
  const [first] = await run(view, 'let kept')
  expect(cachedHighlight('orvek', 'ts', 'let kept')).toEqual(first?.lines)
  await run(view, 'let kept = 1')
  expect(cachedHighlight('orvek', 'ts', 'let kept')).toBeUndefined()

  const read = readLines()
  expect((await run(new CodeHighlight(), 'let kept = 1')).map(textOf)).toEqual(['let kept = 1'])
  expect(read).not.toHaveBeenCalled()
})

test('a change in the middle begins anew', async () => {
  const view = new CodeHighlight()
  await run(view, 'let a\nlet b')
  expect((await run(view, 'let c\nlet b')).map(textOf)).toEqual(['let c\nlet b'])
})

test('a request that is outdated is left where it stands, and the next goes on from there', async () => {
  const view = new CodeHighlight()
  const publish = vi.fn()
  // Outdated from the start, this run stops after the tokenizer is ready but before it reads, so
  // the next text grows from an empty one.
  await view.run({ code: 'let old', language: 'ts', theme: 'orvek' }, () => true, publish)
  expect(publish).not.toHaveBeenCalled()
  expect((await run(view, 'let old = new')).map(textOf)).toEqual(['let old = new'])
})

test('a long text shows its first lines before its last', async () => {
  let clock = 0
  // Each look at the clock adds 5 ms. One slice of 40 lines stays within the budget of 8, two make
  // 10, so the first result can come before the text is through.
  vi.spyOn(performance, 'now').mockImplementation(() => (clock += 5))
  const code = Array.from({ length: 200 }, (_, index) => `slow(${index})`).join('\n')
  const published = await run(new CodeHighlight(), code)
  expect(published.length).toBeGreaterThan(1)
  expect(code.startsWith(published[0]?.source ?? '-')).toBe(true)
  expect(published.at(-1)?.source).toBe(code)
})

test('JSON has its own palette, and a line of minified code stays plain', async () => {
  const [json] = await run(new CodeHighlight(), '{"a": true}', 'json')
  const colours = new Map(json?.lines[0]?.map(({ content, light, dark }) => [content, [light, dark]]))
  // The key's quotes may be tokens of their own or part of the key, so both forms are looked up.
  expect(colours.get('"a"') ?? colours.get('a')).toEqual(['#0369A1', '#7DD3FC'])
  expect(colours.get('true')).toEqual(['#6D28D9', '#C4B5FD'])

  const minified = `let a="${'x'.repeat(5000)}"`
  const [highlight] = await run(new CodeHighlight(), `${minified}\nlet b`)
  expect(highlight?.lines.map((line) => line.length > 1)).toEqual([false, true])
})

test('the github themes come when they are asked for; an unknown theme fails', async () => {
  const [highlight] = await run(new CodeHighlight(), 'let a', 'ts', 'github')
  expect(highlight?.background).toEqual({ light: '#fff', dark: '#24292e' })
  await expect(run(new CodeHighlight(), 'let a', 'ts', 'constructor')).rejects.toThrow('no code theme "constructor"')
})

test('a grammar is loaded once', async () => {
  const load = vi.spyOn(highlighter, 'loadLanguage')
  for (const language of ['lua', 'lua', 'klingon']) await run(new CodeHighlight(), 'a', language)
  expect(load).toHaveBeenCalledTimes(1)
})

test('code that takes its language for ever stays plain, and is not tried again; all other goes on', async () => {
  const other = new CodeHighlight()
  await run(other, 'let a')
  vi.useFakeTimers()
  const code = 'endless'
  // The expectation is attached before the clock moves, so the rejection finds a handler.
  const first = expect(run(new CodeHighlight(), code)).rejects.toThrow()
  await vi.advanceTimersByTimeAsync(SLICE_LIMIT_MS)
  await first
  const started = WorkerHere.started
  // The clock stands still here, so this failure comes from the remembered start "endless", not
  // from the time limit.
  await expect(run(new CodeHighlight(), `${code}, and more`)).rejects.toThrow()
  // The text of `other` was lost with the old worker; `run` catches that and begins it anew.
  expect((await run(other, 'let a = 1')).map(textOf)).toEqual(['let a = 1'])
  expect(WorkerHere.started).toBe(started + 1)
})
