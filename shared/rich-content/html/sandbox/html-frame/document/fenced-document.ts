import { escapeHtml } from '@quendal/kit/escape-html'
import { ensureHtmlDocument, withHeadStart } from '../../../../source/html-text/whole-document'
import { handOn } from '../in-frame/hand-on'
import { scriptElement, scriptText } from '../in-frame/script-text'
import { tellBlocked } from '../in-frame/tell-blocked'
import { tellParent } from '../in-frame/tell-parent'
import { type ColorScheme, FRAME_BLOCKED, FRAME_SCHEME } from '../messages'

const BLOCKED_MARKER = 'data-orvek-blocked'

const policyFor = (sites: readonly string[]) =>
  `<meta http-equiv="Content-Security-Policy" content="default-src data: blob: 'unsafe-inline' 'unsafe-eval' ${escapeHtml(sites.join(' '))}; object-src 'none'">`

const TELL_BLOCKED = scriptElement(BLOCKED_MARKER, scriptText(tellBlocked, tellParent, FRAME_BLOCKED))

/** The document with a policy by which it asks no other site for anything. */
export const withoutSites = (html: string): string => withHeadStart(ensureHtmlDocument(html), policyFor([]))

interface Fence {
  /** The origins that it may reach. */
  readonly sites: readonly string[]
  readonly sandbox: string
  readonly scheme: ColorScheme
}

/**
 * The document inside another one, by which it reaches only these sites. A policy of its own would keep it from asking
 * others for pictures, but not from leading its frame to an address that says what it knows.
 */
export function fencedDocument(html: string, { sites, sandbox, scheme }: Fence): string {
  const document = withHeadStart(ensureHtmlDocument(html), policyFor(sites) + TELL_BLOCKED)
  return `<!doctype html><html style="color-scheme:${scheme}"><head>${policyFor(sites)}${TELL_BLOCKED}
<script>${scriptText(handOn, FRAME_SCHEME)}</script>
<style>html, body { margin: 0; height: 100%; overflow: hidden } iframe { display: block; width: 100%; height: 100%; border: 0 }</style>
</head><body><iframe sandbox="${escapeHtml(sandbox)}" srcdoc="${escapeHtml(document)}"></iframe></body></html>`
}
