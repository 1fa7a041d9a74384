import katex from 'katex'
import 'katex/contrib/mhchem'
import { MATH_TYPESET_OPTIONS } from '../../math-notation/math-options'
import { withPercentSigns } from '../../math-notation/percent-signs'

interface FormulaOptions {
  readonly display: boolean
  /** Draws the error in the formula's place, rather than to throw it. */
  readonly drawsErrors?: boolean
}

/** The formula as HTML, with MathML beside it. */
export const formulaHtml = (tex: string, { display, drawsErrors = false }: FormulaOptions): string =>
  katex.renderToString(withPercentSigns(tex), {
    ...MATH_TYPESET_OPTIONS,
    displayMode: display,
    throwOnError: !drawsErrors,
  })
