import { JOINERS } from '@quendal/kit/unseen-text'
import { actingMarkup } from '../in-page/acting-markup'
import { inertTexts } from '../in-page/inert-texts'
import { plainStyles } from '../in-page/plain-styles'

/** What it was told that has several words. */
export const phrases = new Set<string>()

const waysIn = (makesElements: boolean) => actingMarkup(document, JOINERS, makesElements, plainStyles(document))

/** What a page is told that may have elements of its own. */
export const inert = inertTexts(JOINERS, waysIn(true), phrases)
export const inertWithoutElements = inertTexts(JOINERS, waysIn(false), phrases)
/** The beginning of what it was told. */
export const inertBeginning = inertTexts(JOINERS, waysIn(true).slice(0, 1), phrases)
