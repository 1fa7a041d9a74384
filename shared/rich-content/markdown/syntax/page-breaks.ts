import { fenceLineRoles } from '@quendal/rich-content/code-ranges'
import { isPageBreakLine, PAGE_BREAK_CLASS, PAGE_BREAK_LABEL } from '@quendal/rich-content/page-breaks'
import { elementNode, type MarkdownNode, textNode } from '../markdown-tree'
import { replaceMarkerLines } from './marker-lines'

const MAY_HOLD_BREAK = /page|break/i

/** Puts blank lines around each line that breaks the page. Right below a paragraph it would else belong to that. */
export function isolatePageBreakLines(text: string): string {
  if (!MAY_HOLD_BREAK.test(text)) return text
  const lines = text.split('\n')
  if (!lines.some(isPageBreakLine)) return text
  const roles = fenceLineRoles(text)
  const written: string[] = []
  for (const [index, line] of lines.entries()) {
    if (roles[index] !== 'prose' || !isPageBreakLine(line)) {
      written.push(line)
      continue
    }
    if (written.length > 0 && written.at(-1)?.trim() !== '') written.push('')
    written.push(line, '')
  }
  return written.join('\n')
}

const rule = () =>
  elementNode('orvekRule', 'span', {
    ariaHidden: 'true',
    className: ['h-0', 'flex-1', 'border-t', 'border-dashed', 'border-border'],
  })

function pageBreakSeparator(): MarkdownNode {
  const className = [PAGE_BREAK_CLASS, 'not-prose', 'my-6', 'flex', 'items-center', 'gap-3']
  const label = elementNode(
    'orvekLabel',
    'span',
    { className: ['text-xs', 'uppercase', 'tracking-wide', 'text-muted-foreground'] },
    [textNode(PAGE_BREAK_LABEL)],
  )
  return elementNode(
    'orvekPageBreak',
    'div',
    { className, role: 'separator', ariaLabel: PAGE_BREAK_LABEL, dataOrvekPageBreak: '' },
    [rule(), label, rule()],
  )
}

export const pageBreaks = (tree: MarkdownNode, source: string): void =>
  replaceMarkerLines(tree, source, isPageBreakLine, pageBreakSeparator)
