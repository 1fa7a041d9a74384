import katex from 'katex'
import 'katex/contrib/mhchem'
import { MATH_TYPESET_OPTIONS } from '../../math-notation/math-options'
import { withPercentSigns } from '../../math-notation/percent-signs'

interface FormulaOptions {
  readonly display: boolean
  /** Draws the error in the formula's place, rather than to throw it. */
  readonly drawsErrors?: boolean
}

/** The typesetter takes four times as long for twice as many words in a formula, and holds up the page meanwhile. */
const LONGEST = 10_000

/** A line of a formula that stands above the one before it, and would pull all that follows over the text above. */
const LIFTED_LINE = /(class="mspace newline") style="margin-top:-[^"]*"/g

/** The formula as HTML, with MathML beside it. It throws at one that is too long. */
export function formulaHtml(tex: string, { display, drawsErrors = false }: FormulaOptions): string {
  if (tex.length > LONGEST) throw new RangeError(`The formula has more than ${LONGEST} letters.`)
  return katex
    .renderToString(withPercentSigns(tex), {
      ...MATH_TYPESET_OPTIONS,
      displayMode: display,
      throwOnError: !drawsErrors,
    })
    .replaceAll(LIFTED_LINE, '$1')
}
