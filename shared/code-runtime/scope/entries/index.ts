import { CORE_ENTRIES } from './core'
import { named, type ScopeEntry } from './entry'
import { HOST_ENTRIES } from './host-modules'
import { KIND_KIT_ENTRIES } from './kind-kit'
import { UI_ENTRIES } from './ui'

/** The last of them is a misspelling that much stored code has. */
const MARKDOWN_PATHS = [
  '@/components/MarkdownStream',
  '@/components/Markdown',
  '@/components/markdown',
  '@/components/mardown',
]

/** All that stored code may import. Whoever adds a module says here what it offers. */
export const SCOPE_ENTRIES: readonly ScopeEntry[] = [
  ...CORE_ENTRIES,
  ...KIND_KIT_ENTRIES,
  ...MARKDOWN_PATHS.map((path) => named('host')(path, ['MarkdownStream'], 'Draws markdown, also while it arrives.')),
  ...UI_ENTRIES,
  ...HOST_ENTRIES,
]

const BY_PATH = new Map(SCOPE_ENTRIES.map((entry) => [entry.path, entry]))

export const scopeEntryOf = (path: string): ScopeEntry | undefined => BY_PATH.get(path)

export type { ScopeEntry }
