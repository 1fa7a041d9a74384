import { withWholeNumbers } from '@quendal/kit/written-number/whole-numbers'
import { withoutEscapeMarks } from '@quendal/rich-content/syntax/escape-marks'
import type { PhrasingContent } from 'mdast'
import { MATH_PLACEHOLDER } from '../../math/formulas'
import type { DocumentNotice } from '../settings/document-notice'
import { fileText } from '../settings/file-text'
import { citationRuns } from './citation-runs'
import type { DocumentInline } from './document-tree'
import { withHtmlMarks } from './html-marks'
import { isLineBreak, losesMarkup, withoutComments } from './html-words'
import type { ParseState } from './parse-state'

export const HTML_STRIPPED: DocumentNotice = {
  code: 'html-stripped',
  message: 'Raw HTML tags in the document were left out of the printed/exported file (their text is kept).',
  remedy: 'Use markdown formatting instead of HTML tags; a page break is the line <!-- pagebreak -->.',
}

/** Neighbouring texts as one, without empty ones. */
function joinTexts(inlines: readonly DocumentInline[]): DocumentInline[] {
  const joined: DocumentInline[] = []
  for (const inline of inlines) {
    const last = joined.at(-1)
    if (inline.type !== 'text') joined.push(inline)
    else if (last?.type === 'text') joined[joined.length - 1] = { type: 'text', value: last.value + inline.value }
    else if (inline.value !== '') joined.push(inline)
  }
  return joined
}

/** Addresses and code hold no formulas: what was taken for one is put back as it was written. */
export const withWrittenMath = (text: string, { formulas }: Pick<ParseState, 'formulas'>): string =>
  fileText(
    text.replace(MATH_PLACEHOLDER, (_, index: string) => {
      const { tex = '', display = false } = formulas[Number(index)] ?? {}
      const sign = display ? '$$' : '$'
      return tex && sign + tex + sign
    }),
  )

/** Words with their formulas, citations and references. */
export function convertWords(words: string, state: ParseState): DocumentInline[] {
  const inlines = words.split(MATH_PLACEHOLDER).flatMap((piece, index): readonly DocumentInline[] => {
    if (index % 2 === 0) return citationRuns(piece, state)
    const formula = state.formulas[Number(piece)]
    return formula ? [{ type: 'math', ...formula }] : []
  })
  return joinTexts(
    inlines.map((inline) =>
      inline.type === 'text'
        ? { type: 'text', value: withWholeNumbers(fileText(withoutEscapeMarks(inline.value))) }
        : inline,
    ),
  )
}

function convertHtml(html: string, state: ParseState): DocumentInline[] {
  if (isLineBreak(html)) return [{ type: 'break' }]
  if (losesMarkup(withoutComments(html))) state.notifyOnce(HTML_STRIPPED)
  return []
}

function convertInline(node: PhrasingContent, state: ParseState): readonly DocumentInline[] {
  switch (node.type) {
    case 'text':
      return convertWords(node.value, state)
    case 'strong':
    case 'emphasis':
    case 'delete':
    case 'highlight':
    case 'superscript':
    case 'subscript':
      return [{ type: node.type, children: convertInlines(node.children, state) }]
    case 'inlineCode':
      return [{ type: 'code', value: withWrittenMath(node.value, state) }]
    case 'break':
      return [{ type: 'break' }]
    case 'link':
      return [{ type: 'link', url: withWrittenMath(node.url, state), children: convertInlines(node.children, state) }]
    case 'image':
      return [{ type: 'image', url: withWrittenMath(node.url, state), alt: withWrittenMath(node.alt ?? '', state) }]
    case 'linkReference': {
      const children = convertInlines(node.children, state)
      const url = state.definitions.get(node.identifier)?.url
      if (url !== undefined) return [{ type: 'link', url, children }]
      return [{ type: 'text', value: '[' }, ...children, { type: 'text', value: ']' }]
    }
    case 'imageReference': {
      const url = state.definitions.get(node.identifier)?.url
      return url === undefined ? [] : [{ type: 'image', url, alt: withWrittenMath(node.alt ?? '', state) }]
    }
    case 'footnoteReference':
      return [{ type: 'noteRef', ...state.notes.markFor(node.identifier) }]
    case 'html':
      return convertHtml(node.value, state)
    default: {
      // A paragraph too heavy for the parser shows as it is written.
      const { type, value } = node as { type: string; value?: string }
      return type === 'orvekAsWritten' ? [{ type: 'text', value: withWrittenMath(value ?? '', state) }] : []
    }
  }
}

export const convertInlines = (nodes: readonly PhrasingContent[], state: ParseState): DocumentInline[] =>
  joinTexts(withHtmlMarks(nodes).flatMap((node) => convertInline(node, state)))
