import { withoutDatedItems } from '@quendal/rich-content/dated-lines'
import { normalizeMathDelimiters } from './math-notation/normalize-math-delimiters'
import type { Pipeline } from './presets'
import { admonitionsToDirectives } from './syntax/admonitions'
import { lengthenLayoutFences } from './syntax/layout-fences'
import { isolatePageBreakLines } from './syntax/page-breaks'
import { thoughtsInItalics } from './syntax/thoughts'

/** The text as the parser reads it. All places in its tree count in this text. */
export function prepareSource(text: string, { hasOwnSyntax, hasMath, readsHtml }: Pipeline): string {
  const days = withoutDatedItems(text)
  const source = readsHtml ? thoughtsInItalics(days) : days
  const blocks = hasOwnSyntax ? isolatePageBreakLines(lengthenLayoutFences(admonitionsToDirectives(source))) : source
  return hasMath ? normalizeMathDelimiters(blocks) : blocks
}
