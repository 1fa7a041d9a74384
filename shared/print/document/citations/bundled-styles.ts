// The styles that need no network. All others come from the public collection.
import { ownValue } from '@quendal/kit/own-value'
import apa from './styles/apa.csl?raw'
import chicagoAuthorDate from './styles/chicago-author-date.csl?raw'
import chicagoNotes from './styles/chicago-fullnote-bibliography.csl?raw'
import harvard from './styles/harvard-cite-them-right.csl?raw'
import ieee from './styles/ieee.csl?raw'
import english from './styles/locales-en-US.xml?raw'
import mla from './styles/modern-language-association.csl?raw'

/**
 * The keys are the ids by which a style is looked up, and the values are the raw CSL texts.
 */
const STYLES: Readonly<Record<string, string>> = {
  apa,
  'chicago-author-date': chicagoAuthorDate,
  'chicago-notes-bibliography': chicagoNotes,
  'harvard-cite-them-right': harvard,
  ieee,
  'modern-language-association': mla,
}

/**
 * Taken from the table, so a new style needs only its import and an entry there.
 */
export const BUNDLED_STYLE_IDS: readonly string[] = Object.keys(STYLES)
export const BUNDLED_CSL_LOCALE_EN_US = english
/**
 * Undefined means that the style isn't bundled and has to come from elsewhere.
 */
export const bundledCslStyle = (id: string): string | undefined => ownValue(STYLES, id)
