import { wholeStart } from '@quendal/kit/whole-characters'

const BEGINNING_CHARS = 20_000

/** What of a text stands there until its view has come. The engine takes longer to lay out megabytes than that to load. */
export const beginningOf = (text: string): string => wholeStart(text, BEGINNING_CHARS)
