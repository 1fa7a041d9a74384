/**
 * Reads the screen to draw from an address: the last part of the path picks it, the query fills
 * its fields. An unknown page becomes the signed-out screen and an unknown problem becomes
 * 'failed', so the result can be drawn without further checks.
 */
export interface ProblemWords {
  readonly title: string
  readonly line: string
  /** Absent where trying again cannot help. */
  readonly retryLabel?: string
}

/**
 * `satisfies` checks the words but keeps the literal keys, from which ProblemKind is made.
 */
export const PROBLEM_KINDS = {
  missing: { title: 'App not available', line: 'Removed, or not shared with you.' },
  denied: { title: 'No access', line: 'Not shared with you.' },
  failed: { title: 'Couldn’t open app', line: 'Quendal didn’t answer.', retryLabel: 'Try Again' },
  clock: { title: 'Couldn’t open app', line: 'This computer’s date looks wrong.', retryLabel: 'Try Again' },
  crashed: { title: 'Page stopped', line: 'The page stopped working.', retryLabel: 'Reload' },
} as const satisfies Record<string, ProblemWords>

export type ProblemKind = keyof typeof PROBLEM_KINDS

export type Screen =
  | { readonly name: 'signing-in'; readonly reason: string }
  | { readonly name: 'problem'; readonly kind: ProblemKind; readonly detail: string }
  | { readonly name: 'offline'; readonly detail: string }
  | { readonly name: 'signed-out'; readonly reason: string; readonly asked: boolean }

/**
 * With `in`, inherited names such as 'constructor' would pass and yield an entry without a title.
 */
const isProblemKind = (word: string): word is ProblemKind => Object.hasOwn(PROBLEM_KINDS, word)

/** The screen to draw at this address. Every address gives one. */
export function screenAt({ pathname, search }: { pathname: string; search: string }): Screen {
  const query = new URLSearchParams(search)
  // A missing field and an empty one both give ''. Of repeated fields the first counts.
  const field = (name: string) => query.get(name) ?? ''
  const kind = field('kind')
  switch (pathname.split('/').at(-1)) {
    case 'signing-in.html':
      return { name: 'signing-in', reason: field('failed') }
    case 'problem.html':
      return { name: 'problem', kind: isProblemKind(kind) ? kind : 'failed', detail: field('detail') }
    case 'offline.html':
      return { name: 'offline', detail: field('detail') }
    default:
      // Only '1' counts as asked; 'true' gives false.
      return { name: 'signed-out', reason: field('failed'), asked: field('asked') === '1' }
  }
}
