import { groupsDigits } from '@quendal/kit/decimal-sign'
import { OWN_DOMAINS } from '@quendal/kit/own-domains'
import { contentStartOf } from '../../../../source/html-text/markup'
import { withHeadStart } from '../../../../source/html-text/whole-document'
import { carryCampaign } from '../in-frame/carry-campaign'
import { drawSelectArrows } from '../in-frame/draw-select-arrows'
import { fitPage } from '../in-frame/fit-page'
import { keepStorage } from '../in-frame/keep-storage'
import { keepThousands } from '../in-frame/keep-thousands'
import { printWhenAsked } from '../in-frame/print-when-asked'
import { reportErrors } from '../in-frame/report-errors'
import { scriptElement, scriptText } from '../in-frame/script-text'
import { tellParent } from '../in-frame/tell-parent'
import { writePlainDigits } from '../in-frame/write-plain-digits'
import { FIRST_TOUCH, FIRST_TOUCH_ASK } from '../messages'
import safetyCss from './safety.css?raw'

/** The least zoom at which a page is still readable. */
const MIN = 0.75
/** In pixels: a box below it is not cut by a page break. */
const KEEP = 480
/** In pixels: with less room at its end a field has no place for an arrow. */
const MINPAD = 6

const FRAME_PAGE_SCRIPT = [
  scriptText(keepStorage),
  scriptText(reportErrors, tellParent),
  scriptText(fitPage, tellParent, MIN, KEEP),
  scriptText(carryCampaign, tellParent, OWN_DOMAINS, { askMessage: FIRST_TOUCH_ASK, answerMessage: FIRST_TOUCH }),
  scriptText(printWhenAsked),
  scriptText(writePlainDigits),
].join(';\n')

const INLINE_MARK = "document.documentElement.setAttribute('data-orvek-fit-inline', '');\n"

function ensureHtmlHead(html: string): string {
  const start = contentStartOf(html, 'html')
  if (start === undefined) return `<!doctype html><html lang="en"><head></head><body>${html}</body></html>`
  if (contentStartOf(html, 'head') !== undefined) return html
  return `${html.slice(0, start)}<head></head>${html.slice(start)}`
}

/** The document with what makes any page behave inside a narrow frame that has no origin. */
export function injectFrameSafety(html: string, { inline = false }: { readonly inline?: boolean } = {}): string {
  if (/<script\s(?:[^<>]*\s)?data-orvek-frame\b/i.test(html)) return html
  const groupSigns = ([',', '.'] as const).filter((sign) => groupsDigits(sign))
  return withHeadStart(
    ensureHtmlHead(html),
    `<style data-orvek-safety="1">${safetyCss}</style>` +
      scriptElement('data-orvek-frame', (inline ? INLINE_MARK : '') + FRAME_PAGE_SCRIPT) +
      scriptElement('data-orvek-select-arrow', scriptText(drawSelectArrows, MINPAD)) +
      scriptElement('data-orvek-thousands', scriptText(keepThousands, groupSigns)),
  )
}
