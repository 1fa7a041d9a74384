import { ensureHtmlDocument, withHeadStart } from '../../../../source/html-text/whole-document'
import { followLinks } from '../in-frame/follow-links'
import { scriptElement, scriptText } from '../in-frame/script-text'
import { tellParent } from '../in-frame/tell-parent'
import { tellWhenLeft } from '../in-frame/tell-when-left'
import { FRAME_LEFT, FRAME_OPEN_FOREIGN, FRAME_REVEAL } from '../messages'

const LINKS_MARKER = 'data-orvek-links'

const LINKS_SCRIPT = scriptElement(
  LINKS_MARKER,
  [
    scriptText(followLinks, tellParent, { openMessage: FRAME_OPEN_FOREIGN, revealMessage: FRAME_REVEAL }),
    scriptText(tellWhenLeft, tellParent, FRAME_LEFT),
  ].join(';\n'),
)

/** The document with links that work inside a frame. It also tells the page around when it goes. */
export const injectLinks = (html: string): string =>
  html.includes(`${LINKS_MARKER}=`) ? html : withHeadStart(ensureHtmlDocument(html), LINKS_SCRIPT)
