import { ownValue } from '@quendal/kit/own-value'
import { loadPart } from '../load-part'

/** Cuts a word where it may be broken. */
export type SplitWord = (word: string) => readonly string[]

const english = () => import('hyphen/en-us/index.js')
const norwegian = () => import('hyphen/nb/index.js')

const PATTERNS = {
  en: english,
  'en-us': english,
  'en-gb': () => import('hyphen/en-gb/index.js'),
  de: () => import('hyphen/de/index.js'),
  fr: () => import('hyphen/fr/index.js'),
  es: () => import('hyphen/es/index.js'),
  it: () => import('hyphen/it/index.js'),
  pt: () => import('hyphen/pt/index.js'),
  nl: () => import('hyphen/nl/index.js'),
  sv: () => import('hyphen/sv/index.js'),
  da: () => import('hyphen/da/index.js'),
  nb: norwegian,
  no: norwegian,
  nn: () => import('hyphen/nn/index.js'),
  fi: () => import('hyphen/fi/index.js'),
  pl: () => import('hyphen/pl/index.js'),
  cs: () => import('hyphen/cs/index.js'),
  sk: () => import('hyphen/sk/index.js'),
  hu: () => import('hyphen/hu/index.js'),
  ro: () => import('hyphen/ro/index.js'),
  ru: () => import('hyphen/ru/index.js'),
  uk: () => import('hyphen/uk/index.js'),
  tr: () => import('hyphen/tr/index.js'),
  hr: () => import('hyphen/hr/index.js'),
  sl: () => import('hyphen/sl/index.js'),
  ca: () => import('hyphen/ca/index.js'),
  el: () => import('hyphen/el-monoton/index.js'),
  id: () => import('hyphen/id/index.js'),
  la: () => import('hyphen/la/index.js'),
}

const SOFT_HYPHEN = '\u00ad'
const SHORTEST_WORD = 6

/** Nothing for a language without patterns. */
export async function hyphenatorFor(language: string): Promise<SplitWord | undefined> {
  const tag = language.trim().toLowerCase().replaceAll('_', '-')
  const load = ownValue(PATTERNS, tag) ?? ownValue(PATTERNS, tag.split('-')[0] ?? '')
  if (!load) return undefined
  const { default: patterns } = await loadPart(load)
  const options = { hyphenChar: SOFT_HYPHEN, minWordLength: SHORTEST_WORD }
  return (word) => patterns.hyphenateSync(word, options).split(SOFT_HYPHEN)
}

/** Answers name no language, so a text that says "en" may be in any. */
export const isMostlyEnglish = (text: string): boolean => {
  const words = text.match(/\p{L}+/gu) ?? []
  return words.filter((word) => /^(?:the|and)$/i.test(word)).length * 50 >= words.length
}

/** Whether the language's rules for hyphens suit the text. */
export const isHyphenated = (language: string, text: string): boolean =>
  language.toLowerCase() !== 'en' || isMostlyEnglish(text)
