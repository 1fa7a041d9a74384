import type { LabelKind, LabelledPart } from '../document-numbering'
import { elementNode, type MarkdownNode, textNode } from '../markdown-tree'

/** How a reference is written: `@fig:sales`, `\ref{fig:sales}` or `\eqref{eq:mass}`. */
type ReferenceStyle = 'at' | 'ref' | 'eqref'

const KIND_WORDS: Readonly<Record<LabelKind, string>> = {
  fig: 'figure',
  tbl: 'table',
  eq: 'equation',
  sec: 'section',
}

export const withoutParentheses = (text: string): string => text.replace(/^\((.*)\)$/, '$1')

/** What a reference shows for a label. `\ref` gives the bare number of an equation. */
const shownFor = ({ kind, display }: LabelledPart, style: ReferenceStyle) =>
  style === 'ref' && kind === 'eq' ? withoutParentheses(display) : display

export function crossReference(
  label: string,
  hint: LabelKind | undefined,
  labels: ReadonlyMap<string, LabelledPart>,
  style: ReferenceStyle,
): MarkdownNode {
  const found = labels.get(label)
  const kind = found?.kind ?? hint ?? 'sec'
  const text = found ? shownFor(found, style) : style === 'at' ? `@${label}` : `(${label})`
  return elementNode(
    'orvekXref',
    'orvek-xref',
    {
      href: `#${label}`,
      dataXref: label,
      dataXrefKind: kind,
      dataXrefStyle: style,
      dataXrefResolved: String(found !== undefined),
      ...(!found && { title: `No ${KIND_WORDS[kind]} labeled "${label}" in this document` }),
    },
    [textNode(text)],
  )
}
