import { JOINERS } from '@quendal/kit/unseen-text'
import { actingMarkup } from '../in-page/acting-markup'
import { inertTexts } from '../in-page/inert-texts'

const inertIn = (makesElements: boolean) =>
  inertTexts(JOINERS, actingMarkup(document, JOINERS, makesElements), new Set())

/** What a page is told that may have elements of its own. */
export const inert = inertIn(true)
export const inertWithoutElements = inertIn(false)
