import { capitalize } from '../../texts/capitalize'
import { wordList } from '../../texts/text-patterns'
import { type Construct, matchesOf, rewrite } from './construct'

const DOMAIN_ENDINGS = new Set(wordList('com org net io ai co dev app edu gov uk us ca me info'))

/** A hyphenated word with one of these is a phrase, as "out-of-date" is. */
const PHRASE_WORDS = new Set(
  wordList(`
    of the to on in a an and or by for at up is it as be per out off non not no with from than then that this you
    your do go`),
)

export const INLINE_CODE: Construct = { pattern: /`([^`\s]+)`/g }

export const BRACKETED_WORD: Construct = { pattern: /\[([A-Za-z][^[\]\r\n\uE000]{1,60})\](?!\()/g }

const LEADING_TAGS: Construct = {
  pattern: new RegExp(String.raw`^(?:${BRACKETED_WORD.pattern.source}[ \t]*)+(?=\S)`, 'g'),
}

export const DOTTED_NAME: Construct = {
  pattern: /\b[a-z][a-z\d_]+(?:\.([a-z][a-z\d_]+))+\b/g,
  counts: ([name, lastPart = '']) =>
    !DOMAIN_ENDINGS.has(lastPart) && (name.includes('_') || name.split('.').length > 2),
}

export const SNAKE_WORD: Construct = {
  pattern: /\b[A-Za-z][A-Za-z\d]*(?:_[A-Za-z\d]+)+\b/g,
  counts: ([word]) => !isInCapitals(word),
}

export const KEBAB_WORD: Construct = {
  pattern: /(?<![\w-])[a-z][a-z\d]*(?:-[a-z][a-z\d]*){2,}(?![\w-])/g,
  counts: ([word]) => !word.split('-').some((part) => PHRASE_WORDS.has(part)),
}

export const PASCAL_WORD: Construct = { pattern: /\b(?:[A-Z][a-z\d]+){3,}\b/g }

export const CAMEL_WORD: Construct = { pattern: /\b[a-z]+(?:[A-Z][a-z\d]+){2,}\b/g }

const REWRITES: readonly (readonly [Construct, (match: RegExpExecArray) => string])[] = [
  [LEADING_TAGS, ([tags]) => tagsAsLeadIn(tags)],
  [BRACKETED_WORD, ([, word = '']) => word],
  [DOTTED_NAME, ([, lastPart = '']) => lastPart],
  [SNAKE_WORD, ([word]) => word.replaceAll('_', ' ')],
  [KEBAB_WORD, ([word]) => word.replaceAll('-', ' ')],
  [PASCAL_WORD, ([word]) => capitalize(humpsApart(word))],
  [CAMEL_WORD, ([word]) => humpsApart(word)],
]

export function codeNamesAsWords(text: string): string {
  return REWRITES.reduce((rest, [construct, words]) => rewrite(rest, construct, words), text)
}

/** "billing_settings" as "Billing settings". */
export function nameAsWords(name: string): string {
  return capitalize(name.replace(/[\s_-]+/g, ' ').trim())
}

export function isInCapitals(word: string): boolean {
  return word === word.toUpperCase()
}

function tagsAsLeadIn(tags: string): string {
  const words = matchesOf(tags, BRACKETED_WORD).map(([, word]) => word)
  return `${words.join(', ')}: `
}

function humpsApart(word: string): string {
  return word.replace(/([a-z\d])([A-Z])/g, '$1 $2').toLowerCase()
}
