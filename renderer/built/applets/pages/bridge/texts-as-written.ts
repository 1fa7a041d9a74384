import { mapTexts } from '@quendal/kit/map-texts'
import { JOINERS } from '@quendal/kit/unseen-text'

/** Behind the name of a style sheet. By then, more joiners may stand in it, and the page may have written it anew. */
const ADDED_FOR_NO_SCREEN = new RegExp(String.raw` _*media_*=_*(\\?["'])_+\1`.replaceAll('_', `(?:${JOINERS})`), 'g')
const textAsWritten = (text: string) => text.replaceAll(ADDED_FOR_NO_SCREEN, '').replaceAll(JOINERS, '')

/** What the page hands back, as it was before the page was told of it by `inertTexts`. */
export const textsAsWritten = (value: unknown): unknown => mapTexts(value, textAsWritten, textAsWritten)
