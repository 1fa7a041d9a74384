import { ownValue } from '@quendal/kit/own-value'
import { bundledLanguages } from 'shiki/langs'
import { PLAIN_TEXT } from './plain-text'

const PLAIN_NAMES = ['', 'text', 'plaintext', 'plain', 'txt']

/** What fences call a language, and the highlighter doesn't. */
const ALIASES: Readonly<Record<string, string>> = {
  react: 'tsx',
  shell: 'shellscript',
  sh: 'shellscript',
  bash: 'shellscript',
  zsh: 'shellscript',
  console: 'shellsession',
  terminal: 'shellsession',
  golang: 'go',
  'c#': 'csharp',
  'c++': 'cpp',
}

export const grammarLoader = (id: string) => ownValue(bundledLanguages, id)

/** The grammar by which a fence's language is coloured; "text" when there is none. */
export function resolveHighlightLanguage(language: string | undefined): string {
  const name = (language ?? '').trim().toLowerCase()
  if (PLAIN_NAMES.includes(name)) return PLAIN_TEXT
  const id = ownValue(ALIASES, name) ?? name
  return grammarLoader(id) ? id : PLAIN_TEXT
}
