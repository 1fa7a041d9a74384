import { JOINERS } from '@quendal/kit/unseen-text'
import { actingMarkup } from '../in-page/acting-markup'
import { inertTexts } from '../in-page/inert-texts'
import { plainStyles } from '../in-page/plain-styles'

const inertIn = (makesElements: boolean) =>
  inertTexts(JOINERS, actingMarkup(document, JOINERS, makesElements, plainStyles(document)), new Set())

/** What a page is told that may have elements of its own. */
export const inert = inertIn(true)
export const inertWithoutElements = inertIn(false)
