import {
  ExternalHyperlink,
  InternalHyperlink,
  type IRunOptions,
  type Math as OfficeMath,
  type ParagraphChild,
  TextRun,
} from 'docx'
import { mathKey } from '../../math/formulas'
import { parseMathML } from '../../math/mathml-tree'
import { RTL_SCRIPT } from '../fonts/characters'
import { isFollowed } from '../pdf/link-schemes'
import type { DocumentInline } from '../tree/document-tree'
import type { DocxContext } from './docx-context'
import { CODE_FONT, DOCX_COLORS } from './look'
import { mathmlToOfficeMath } from './office-math'

interface Marks
  extends Pick<
    IRunOptions,
    'bold' | 'italics' | 'strike' | 'color' | 'size' | 'superScript' | 'subScript' | 'shading'
  > {
  /** Word takes no link within a link. */
  readonly isLinked?: boolean
}

const styleOf = ({ isLinked: _, ...style }: Marks) => style

const RTL = '(?=\\p{L})[\\u0590-\\u08ff\\ufb1d-\\ufdff\\ufe70-\\ufeff]'
const LTR = '(?![\\u0590-\\u08ff\\ufb1d-\\ufdff\\ufe70-\\ufeff])\\p{L}'
/** As long as the letters run in one direction. Signs belong to the letters before them. */
const ONE_WAY = new RegExp(`\\P{L}*(?:(?:${RTL}\\P{L}*)+|(?:${LTR}\\P{L}*)+)|\\P{L}+`, 'gu')

/** Word wants to be told which words run from right to left. */
export const textRuns = (text: string, marks: Marks = {}): TextRun[] => {
  const pieces = RTL_SCRIPT.test(text) ? (text.match(ONE_WAY) ?? []) : [text]
  return pieces.map(
    (piece) => new TextRun({ ...styleOf(marks), text: piece, ...(RTL_SCRIPT.test(piece) && { rightToLeft: true }) }),
  )
}

/** A formula, or its TeX where it couldn't be typeset. */
export function mathChild(tex: string, display: boolean, { tree }: DocxContext): OfficeMath | TextRun {
  const { mathml = '', error } = tree.math.get(mathKey(tex, display)) ?? {}
  if (mathml !== '' && error === undefined) return mathmlToOfficeMath(parseMathML(mathml))
  const sign = display ? '$$' : '$'
  return new TextRun({ text: sign + tex + sign, font: CODE_FONT, color: DOCX_COLORS.danger })
}

/** The address as Word takes it. It calls a file damaged that links to something else. */
const linkTarget = (address: string) => (isFollowed(address) ? URL.parse(address.trim())?.href : undefined)

function childrenOf(inline: DocumentInline, marks: Marks, context: DocxContext): ParagraphChild[] {
  const inner = (inlines: readonly DocumentInline[], more: Marks) =>
    inlines.flatMap((one) => childrenOf(one, { ...marks, ...more }, context))
  const jump = (label: string, key: string, more: Marks = {}): ParagraphChild[] => {
    const runs = textRuns(label, { ...marks, ...more })
    return marks.isLinked ? runs : [new InternalHyperlink({ anchor: context.bookmarkOf(key), children: runs })]
  }
  const missing = (label: string) => textRuns(label, { ...marks, bold: true, color: DOCX_COLORS.danger })
  switch (inline.type) {
    case 'text':
      return textRuns(inline.value.replaceAll('\n', ' '), marks)
    case 'strong':
      return inner(inline.children, { bold: true })
    case 'emphasis':
      return inner(inline.children, { italics: true })
    case 'delete':
      return inner(inline.children, { strike: true })
    case 'highlight':
      return inner(inline.children, { shading: { type: 'clear', fill: DOCX_COLORS.highlight } })
    case 'superscript':
      return inner(inline.children, { superScript: true })
    case 'subscript':
      return inner(inline.children, { subScript: true })
    case 'code': {
      const shading = { type: 'clear', fill: DOCX_COLORS.shade } as const
      return [new TextRun({ ...styleOf(marks), text: inline.value, font: CODE_FONT, shading })]
    }
    case 'break':
      return [new TextRun({ break: 1 })]
    case 'link': {
      const link = marks.isLinked ? undefined : linkTarget(inline.url)
      if (link === undefined) return inner(inline.children, {})
      return [
        new ExternalHyperlink({ link, children: inner(inline.children, { color: DOCX_COLORS.link, isLinked: true }) }),
      ]
    }
    case 'image':
      return textRuns(inline.alt, marks)
    case 'xref':
      if (!inline.resolved) return missing(inline.label)
      return jump(inline.label, inline.target.replace(/^sec:/, ''), { color: DOCX_COLORS.link })
    case 'cite':
      return inline.resolved ? jump(inline.label, `ref-${inline.keys[0]}`) : missing(inline.label)
    case 'noteRef':
      return jump(String(inline.n), `note-${inline.n}`, { superScript: true, color: DOCX_COLORS.link })
    case 'math':
      return [mathChild(inline.tex, inline.display, context)]
  }
}

export const inlineChildren = (
  inlines: readonly DocumentInline[],
  context: DocxContext,
  marks: Marks = {},
): ParagraphChild[] => inlines.flatMap((inline) => childrenOf(inline, marks, context))
