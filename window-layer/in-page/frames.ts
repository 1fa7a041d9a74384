import type { WorldCalls } from '../wire/in-page'
import { asNoPress } from './as-no-press'

/** The address that each frame was last sent to: a frame of another origin does not tell its own. */
const sentTo = new WeakMap<HTMLIFrameElement, string>()

/**
 * Taken from the prototype: in a framed page, an `<img name="URL">` hides `document.URL`, and so can any other member
 * be hidden.
 */
const { prototype } = Document
const elementsIn = (page: Document | null): Iterable<Element> =>
  page ? prototype.querySelectorAll.call(page, '*') : []

/** All that can be reached from here: in open shadow trees and in frames of this origin too. */
function framesIn(elements: Iterable<Element>, found: HTMLIFrameElement[] = []): HTMLIFrameElement[] {
  for (const element of elements) {
    if (element.shadowRoot) framesIn(element.shadowRoot.querySelectorAll('*'), found)
    if (element.localName !== 'iframe') continue
    const frame = element as HTMLIFrameElement
    found.push(frame)
    framesIn(elementsIn(frame.contentDocument), found)
  }
  return found
}

const framesFor = (address: string) => framesIn(elementsIn(document)).filter(({ src }) => src === address)

function shownIn(frame: HTMLIFrameElement): string {
  const page = frame.contentDocument
  const address: string = (page && Reflect.get(prototype, 'URL', page)) ?? sentTo.get(frame) ?? ''
  return address === 'about:blank' ? '' : address
}

/** Where a link or a form of this page was last about to lead. */
let leadsTo = ''

const withoutQuery = (address: string) => address.replace(/[?#].*/s, '')

function noteLead({ type, target }: Event): void {
  if (type === 'submit') leadsTo = Reflect.get(HTMLFormElement.prototype, 'action', target)
  else if (target instanceof Element) leadsTo = target.closest('a')?.href ?? leadsTo
}

/** Newer engines tell where the page itself goes only once that has been judged, unless a script has sent it there. */
export function watchLeads(): void {
  for (const type of ['click', 'submit']) addEventListener(type, noteLead, { capture: true })
}

function isLedByPage(address: string): boolean {
  const refreshes = Array.from(prototype.querySelectorAll.call(document, 'meta[http-equiv="refresh" i]'))
  const leads = refreshes.map((meta) => /url=["']?([^"']*)/i.exec(meta.getAttribute('content') ?? '')?.[1])
  return [leadsTo, ...leads].some((lead) => {
    const there = lead && URL.parse(lead, document.baseURI)
    return there && withoutQuery(there.href) === withoutQuery(address)
  })
}

export const frameCalls: Pick<WorldCalls, 'frameShowing' | 'hasFrameFor' | 'showInFrame'> = {
  frameShowing(address) {
    const frames = framesFor(address)
    const frame = frames.find((candidate) => sentTo.get(candidate) !== address) ?? frames[0]
    if (!frame) return window.length > 0 && !isLedByPage(address) ? '' : null
    const showing = shownIn(frame)
    sentTo.set(frame, address)
    return showing
  },

  hasFrameFor: (address) => framesFor(address).length > 0,

  showInFrame({ address, markup }) {
    asNoPress(() => {
      for (const frame of framesFor(address)) {
        const root = frame.contentDocument?.documentElement
        // Markup that is set this way runs no script element. A sandboxed frame can only be sent somewhere.
        if (root) root.innerHTML = markup
        else frame.contentWindow?.location.replace(`data:text/html;charset=utf-8,${encodeURIComponent(markup)}`)
      }
    })
  },
}
