import { messageOf } from '@quendal/kit/message-of'
import type { StoredFiles, TransformAnswer, TransformOptions } from './code-graph'
import { missingEntry } from './missing-entry'
import { WorkerClient } from './worker-client'

const client = new WorkerClient(
  typeof Worker === 'undefined'
    ? undefined
    : () => new Worker(new URL('./transform-worker.ts', import.meta.url), { type: 'module' }),
  (reason) => console.warn(`[code-runtime] ${reason}. Stored code is compiled on the page.`),
)

/** The one worker of this page that compiles; nothing when there is none. */
export const startTransformWorker = (): Worker | undefined => client.start()

const answers = new Map<string, TransformAnswer>()
const underWay = new Map<string, Promise<TransformAnswer>>()

/** The whole input. A short hash of it could be made to collide, and one component then be drawn as another. */
const inputKey = (files: StoredFiles, entry: string, { mediaKit = false }: TransformOptions) =>
  JSON.stringify([entry, mediaKit, Object.entries(files)])

/** The compiled files, if they are there already. */
export function transformedNow(
  files: StoredFiles,
  entry: string,
  options: TransformOptions = {},
): TransformAnswer | undefined {
  return answers.get(inputKey(files, entry, options)) ?? missingEntry(files, entry)
}

/** Compiles the files of a component beside the page. Each input is compiled once; a failure is an answer too. */
export function transformOffThread(
  files: StoredFiles,
  entry: string,
  options: TransformOptions = {},
): Promise<TransformAnswer> {
  const key = inputKey(files, entry, options)
  const answer = answers.get(key)
  if (answer) return Promise.resolve(answer)
  const pending = underWay.get(key) ?? transform(key, files, entry, options).finally(() => underWay.delete(key))
  underWay.set(key, pending)
  return pending
}

async function transform(key: string, files: StoredFiles, entry: string, options: TransformOptions) {
  const answer = (await client.transform(files, entry, options)) ?? (await transformOnPage(files, entry, options))
  // Where the compiler itself was missing, it may be there the next time.
  if (answer.ok || !answer.error.retryable) answers.set(key, answer)
  return answer
}

async function transformOnPage(files: StoredFiles, entry: string, options: TransformOptions): Promise<TransformAnswer> {
  try {
    const { transformFiles } = await import('./transform-files')
    return transformFiles(files, entry, options)
  } catch (failure) {
    const message = `The compiler could not be loaded: ${messageOf(failure)}`
    return { ok: false, error: { code: 'compile_error', message, retryable: true } }
  }
}
