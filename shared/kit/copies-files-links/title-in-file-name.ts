import { foldAccents } from '../texts/fold-accents'

/** The title in small letters for a file's name. Only Latin ones lose their accents: "請求書" stays as it is. */
export const titleInFileName = (title: string): string =>
  title
    .normalize('NFC')
    .replace(/\p{Script=Latin}+/gu, foldAccents)
    .toLowerCase()
