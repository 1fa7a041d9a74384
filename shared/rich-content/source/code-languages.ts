/*
 * Finds the usual file ending for a language name by searching one table in three passes, then
 * falls back to txt.
 */
import { ownValue } from '@quendal/kit/own-value'

interface CodeLanguage {
  readonly value: string
  readonly label: string
  /** The endings of its files, the usual one first. */
  readonly exts: readonly string[]
}

/**
 * The first matching row wins, so an ending should stand in one row only: 'h' leads to C++ and
 * gives 'cpp'. The first ending in a row is the one handed out, whichever was asked for.
 */
const CODE_LANGUAGES: readonly CodeLanguage[] = [
  { value: 'plaintext', label: 'Plain Text', exts: ['txt'] },
  { value: 'typescript', label: 'TypeScript', exts: ['ts', 'tsx'] },
  { value: 'javascript', label: 'JavaScript', exts: ['js', 'jsx', 'mjs', 'cjs'] },
  { value: 'python', label: 'Python', exts: ['py'] },
  { value: 'json', label: 'JSON', exts: ['json'] },
  { value: 'html', label: 'HTML', exts: ['html', 'htm'] },
  { value: 'css', label: 'CSS', exts: ['css'] },
  { value: 'scss', label: 'SCSS', exts: ['scss'] },
  { value: 'markdown', label: 'Markdown', exts: ['md', 'mdx'] },
  { value: 'yaml', label: 'YAML', exts: ['yml', 'yaml'] },
  { value: 'xml', label: 'XML', exts: ['xml'] },
  { value: 'sql', label: 'SQL', exts: ['sql'] },
  { value: 'shell', label: 'Shell', exts: ['sh', 'bash', 'zsh'] },
  { value: 'go', label: 'Go', exts: ['go'] },
  { value: 'rust', label: 'Rust', exts: ['rs'] },
  { value: 'java', label: 'Java', exts: ['java'] },
  { value: 'csharp', label: 'C#', exts: ['cs'] },
  { value: 'cpp', label: 'C++', exts: ['cpp', 'cc', 'cxx', 'h', 'hpp'] },
  { value: 'c', label: 'C', exts: ['c'] },
  { value: 'php', label: 'PHP', exts: ['php'] },
  { value: 'ruby', label: 'Ruby', exts: ['rb'] },
  { value: 'swift', label: 'Swift', exts: ['swift'] },
  { value: 'kotlin', label: 'Kotlin', exts: ['kt', 'kts'] },
  { value: 'dart', label: 'Dart', exts: ['dart'] },
  { value: 'dockerfile', label: 'Dockerfile', exts: ['dockerfile'] },
  { value: 'toml', label: 'TOML', exts: ['toml'] },
  { value: 'ini', label: 'INI', exts: ['ini'] },
]

/**
 * Keys must be in lower case, as the name is lowered before the lookup, and each target must be
 * the value of a row above.
 */
const ALIASES = {
  golang: 'go',
  'c++': 'cpp',
  'c#': 'csharp',
  'objective-c': 'c',
  docker: 'dockerfile',
  text: 'plaintext',
  plain: 'plaintext',
}

/** The ending of a file in the language, without its dot. A language may go by many names. */
export function languageFileExtension(language: string): string {
  const name = language.trim().toLowerCase()
  // Exact names go before endings, and aliases come last. ' YAML ' matches a value and gives
  // 'yml', 'bash' matches an ending and gives 'sh', and 'golang' goes through its alias to 'go'.
  const row =
    CODE_LANGUAGES.find(({ value, label }) => value === name || label.toLowerCase() === name) ??
    CODE_LANGUAGES.find(({ exts }) => exts.includes(name)) ??
    CODE_LANGUAGES.find(({ value }) => value === ownValue(ALIASES, name))
  // An empty or unknown name matches no row and gives 'txt'.
  return row?.exts[0] ?? 'txt'
}
