export interface InitialsOptions {
  readonly fallback?: string
  /** Reads a handle or an e-mail address, such as "jane.doe@…", as words. */
  readonly splitHandles?: boolean
  readonly dropHonorifics?: boolean
}

const HONORIFIC = /^(?:dr|mr|mrs|ms|prof)\.?$/i
/** Also matches what is never closed, so that the search goes on behind what it has read. */
const ASIDES = /\([^)]*\)?|\[[^\]]*\]?/g

function withoutAsides(text: string): string {
  return text.replace(ASIDES, (aside) => (aside.endsWith(aside.startsWith('(') ? ')' : ']') ? ' ' : aside))
}

/** The first letters of a name's first and last word. What stands in brackets counts only when nothing else does. */
export function initialsOf(name: unknown, options: InitialsOptions = {}): string {
  const { fallback = '?', splitHandles, dropHonorifics } = options
  if (typeof name !== 'string') return fallback
  const text = splitHandles ? name.replace(/@.*/s, '').replace(/[._-]+/g, ' ') : name
  const lettersOf = (words: string) =>
    words
      .split(/\s+/)
      .filter((word) => !(dropHonorifics && HONORIFIC.test(word)))
      .flatMap((word) => /[\p{L}\p{N}]/u.exec(word.toUpperCase())?.[0] ?? [])

  const outsideBrackets = lettersOf(withoutAsides(text))
  const [first, ...later] = outsideBrackets.length > 0 ? outsideBrackets : lettersOf(text)
  return first ? first + (later.at(-1) ?? '') : fallback
}
