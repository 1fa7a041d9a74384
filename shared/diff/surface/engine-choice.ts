/** "auto" takes the code editor for code and for large texts, where the host has one. */
export type DiffEngine = 'auto' | 'light' | 'code-editor'

export interface ResolvedEngine {
  engine: 'heavy' | 'light'
  /** The code editor was asked for by name, and the host has none. */
  heavyUnavailable: boolean
}

const PLAIN_TEXT_LANGUAGES: readonly string[] = ['', 'plaintext', 'text', 'txt', 'markdown', 'md', 'mdx']

/** Above it, two texts together are large. */
const HEAVY_DIFF_CHARS = 60_000

export const isPlainText = (language = ''): boolean => PLAIN_TEXT_LANGUAGES.includes(language.toLowerCase())

export function resolveEngine(
  asked: DiffEngine,
  language: string | undefined,
  characters: number,
  hasHeavy: boolean,
): ResolvedEngine {
  const wantsHeavy =
    asked === 'code-editor' || (asked === 'auto' && (!isPlainText(language) || characters > HEAVY_DIFF_CHARS))
  return {
    engine: wantsHeavy && hasHeavy ? 'heavy' : 'light',
    heavyUnavailable: asked === 'code-editor' && !hasHeavy,
  }
}
