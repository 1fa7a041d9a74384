import { EndlessWorkError, WorkerQueue } from '@quendal/kit/worker-queue'
import { grammarLoader } from './languages'
import type { HighlightRequest, HighlightResult } from './worker/requests'

/** An ordinary slice takes some milliseconds. */
export const SLICE_LIMIT_MS = 10_000

/**
 * Patterns of grammars can take for ever, and whoever writes a text chooses its language. So code is read in a thread of
 * its own, and what takes too long ends there.
 */
const queue = new WorkerQueue<HighlightRequest, HighlightResult>(
  () => new Worker(new URL('./worker/highlighting-worker.ts', import.meta.url), { type: 'module' }),
  SLICE_LIMIT_MS,
)

interface Endless {
  readonly language: string
  /** Whatever begins like this takes as long. */
  readonly start: string
}

const MOST_ENDLESS = 64
const endless: Endless[] = []

const isEndless = (language: string, code: string) =>
  endless.some((one) => one.language === language && code.startsWith(one.start))

/** The worker has ended meanwhile, or dropped the text, which has to begin anew. */
export class LostTextError extends Error {
  override readonly name = 'LostTextError'
}

type Started = Extract<HighlightResult, { readonly at: 'started' }>
type Tokens = Extract<HighlightResult, { readonly at: 'read' }>

let lastText = 0

/** Reads one text as code, slice by slice. */
export class CodeTokenizer {
  /** The text fed so far. */
  consumed = ''
  readonly #text = ++lastText

  private constructor(
    readonly language: string,
    readonly theme: string,
  ) {}

  /** Also tells the theme's grounds. */
  static async start(language: string, theme: string): Promise<[CodeTokenizer, Started['background']]> {
    const tokenizer = new CodeTokenizer(language, theme)
    const request = { ask: 'start', text: tokenizer.#text, language, theme } as const
    const first = await tokenizer.#ask(request, '')
    const grammar = first.at === 'unknown' ? (await grammarLoader(language)?.())?.default : undefined
    const answer = grammar ? await tokenizer.#ask({ ...request, grammar }, '') : first
    if (answer.at !== 'started') throw new Error(`There is no grammar for "${language}".`)
    return [tokenizer, answer.background]
  }

  async read(slice: string): Promise<Tokens> {
    const tokens = await this.#ask({ ask: 'read', text: this.#text, slice }, slice)
    if (tokens.at !== 'read') throw new LostTextError()
    this.consumed += slice
    return tokens
  }

  #ask(request: HighlightRequest, slice: string): Promise<HighlightResult> {
    const { language } = this
    const start = this.consumed + slice
    const makeRequest = () => {
      if (isEndless(language, start)) throw new EndlessWorkError()
      return request
    }
    return queue.ask(makeRequest, () => {
      if (start === '') return
      endless.push({ language, start })
      if (endless.length > MOST_ENDLESS) endless.shift()
    })
  }
}
