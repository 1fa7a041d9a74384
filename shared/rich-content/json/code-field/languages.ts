import type { Extension } from '@codemirror/state'

export type CodeLanguage = 'plain' | 'json' | 'python' | 'sql'

/** Each language is code of its own, loaded for the first text in it. */
export async function loadLanguage(language: string): Promise<Extension> {
  switch (language) {
    case 'json':
      return (await import('@codemirror/lang-json')).json()
    case 'python':
      return (await import('@codemirror/lang-python')).python()
    case 'sql':
      return (await import('@codemirror/lang-sql')).sql()
    default:
      return []
  }
}
