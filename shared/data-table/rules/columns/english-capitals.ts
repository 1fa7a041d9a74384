import { typingLocale } from '@quendal/kit/format-time/display-settings'

/**
 * Whether names that people gave can be shown in capitals: the engine makes those of English, and to whoever reads Turkish
 * "TARIH" is misspelled.
 */
export const hasEnglishCapitals = (): boolean => 'i'.toLocaleUpperCase(typingLocale('days')) === 'I'
