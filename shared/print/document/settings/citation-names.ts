import { isWebAddress } from '@quendal/kit/outbound'
import { ownValue } from '@quendal/kit/own-value'

/** Short names of citation styles. */
export const CSL_STYLE_ALIASES: Readonly<Record<string, string>> = {
  apa: 'apa',
  'apa-7': 'apa',
  mla: 'modern-language-association',
  'mla-9': 'modern-language-association',
  chicago: 'chicago-author-date',
  'chicago-author-date': 'chicago-author-date',
  'chicago-notes': 'chicago-notes-bibliography',
  'chicago-note': 'chicago-notes-bibliography',
  turabian: 'chicago-notes-bibliography',
  ieee: 'ieee',
  harvard: 'harvard-cite-them-right',
}

/** The style's id; the address of a style's file stays as it is. */
export function cslStyleId(name: string): string {
  const trimmed = name.trim()
  if (isWebAddress(trimmed)) return trimmed
  const id = trimmed
    .toLowerCase()
    .replace(/\.csl$/, '')
    .replace(/\s+/g, '-')
  return ownValue(CSL_STYLE_ALIASES, id) ?? id
}

const TITLES: Readonly<Record<string, string>> = {
  'modern-language-association': 'Works Cited',
  'chicago-notes-bibliography': 'Bibliography',
}

/** What the style calls its list of references. */
export const bibliographyTitleOf = (style: string): string => ownValue(TITLES, style) ?? 'References'

const REGIONS: Readonly<Record<string, string>> = {
  en: 'en-US',
  de: 'de-DE',
  fr: 'fr-FR',
  es: 'es-ES',
  it: 'it-IT',
  pt: 'pt-PT',
  nl: 'nl-NL',
  sv: 'sv-SE',
  da: 'da-DK',
  nb: 'nb-NO',
  no: 'nb-NO',
  fi: 'fi-FI',
  pl: 'pl-PL',
  ru: 'ru-RU',
  ja: 'ja-JP',
  zh: 'zh-CN',
  ko: 'ko-KR',
}

/** The tag by which the citation locales are named. */
export function cslLocaleTag(language: string): string {
  const [name = '', region] = language.replaceAll('_', '-').split('-')
  const known = name.toLowerCase()
  return region ? `${known}-${region.toUpperCase()}` : (ownValue(REGIONS, known) ?? 'en-US')
}
