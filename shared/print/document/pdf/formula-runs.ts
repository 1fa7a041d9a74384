import { type FormulaLetters, formulaLetters } from '../../math/formula-letters'
import { mathKey } from '../../math/formulas'
import { parseMathML } from '../../math/mathml-tree'
import { isWinAnsi } from '../fonts/characters'
import { CODE_FONT } from '../fonts/pdf-writer'
import type { DocumentTree } from '../tree/document-tree'
import { PDF_COLORS } from './look'
import type { PdfRun } from './pdf-node'

const runOf = ({ overline, ...letters }: FormulaLetters): PdfRun => ({
  ...letters,
  ...(overline && { decoration: 'overline' }),
})

/** A formula as text. One that couldn't be typeset, or that letters can't write, shows its TeX. */
export function mathTextRuns(tex: string, display: boolean, { math, settings }: DocumentTree): PdfRun[] {
  const { mathml = '', error } = math.get(mathKey(tex, display)) ?? {}
  const isTypeset = mathml !== '' && error === undefined
  const letters = isTypeset ? formulaLetters(parseMathML(mathml)) : undefined
  if (letters) return letters.map(runOf)
  const sign = display ? '$$' : '$'
  return [
    {
      text: sign + tex + sign,
      fontSize: 0.9 * settings.fontSize,
      ...(!isTypeset && { color: PDF_COLORS.danger }),
      ...(isWinAnsi(tex) && { font: CODE_FONT }),
    },
  ]
}
