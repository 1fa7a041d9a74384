import { JOINERS } from '@quendal/kit/unseen-text'
import { actingMarkup } from '../in-page/acting-markup'
import { inertTexts } from '../in-page/inert-texts'
import { plainStyles } from '../in-page/plain-styles'

/** What it was told that has several words. */
export const phrases = new Set<string>()

const inertIn = (makesElements: boolean) =>
  inertTexts(JOINERS, actingMarkup(document, JOINERS, makesElements, plainStyles(document)), phrases)

/** What a page is told that may have elements of its own. */
export const inert = inertIn(true)
export const inertWithoutElements = inertIn(false)
