import { ownValue } from '@quendal/kit/own-value'
import { isRecord, stringOrEmpty } from '@quendal/kit/unknown-value'

const MODES = ['inline', 'document', 'standalone'] as const

/** A page file that was published as plain HTML. */
export interface StoredHtmlPage {
  readonly v: 1
  readonly kind: 'html'
  readonly mode: (typeof MODES)[number]
  /** Whether the company's header and footer stand around it. */
  readonly shell: 'none' | 'company'
  readonly html: string
  readonly metadata: Readonly<Record<string, unknown>>
  readonly forms: number
  /** Why it was published in this mode. */
  readonly why: string
}

/** The stored value as an HTML page; null for anything else, such as a page tree. */
export function readStoredHtmlPage(stored: unknown): StoredHtmlPage | null {
  if (!isRecord(stored)) return null
  const field = (name: string) => ownValue(stored, name)
  const mode = MODES.find((each) => each === field('mode'))
  const html = field('html')
  if (field('v') !== 1 || field('kind') !== 'html' || !mode || typeof html !== 'string') return null
  const [metadata, forms] = [field('metadata'), field('forms')]
  return {
    v: 1,
    kind: 'html',
    mode,
    shell: field('shell') === 'none' ? 'none' : 'company',
    html,
    metadata: isRecord(metadata) ? metadata : {},
    forms: typeof forms === 'number' ? forms : 0,
    why: stringOrEmpty(field('why')),
  }
}
