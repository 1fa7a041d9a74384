// Formulas for documents and files, which carry them as MathML and SVG.
import { messageOf } from '@quendal/kit/message-of'
import { nap } from '@quendal/kit/nap'
import { decodeHtmlEntities } from '@quendal/rich-content/html-text/entities'
import { withPercentSigns } from '@quendal/rich-content/math-notation/percent-signs'
import { sanitizeMathML, sanitizeMathSvg } from '../safe-html'
import { formulaLetters } from './formula-letters'
import { type MathSpan, mathKey } from './formulas'
import { loadMathKit, type MathKit } from './math-kit'
import { parseMathML } from './mathml-tree'

/** A typeset formula. Where there is an error, the TeX itself is shown. */
export interface MathTypesetEntry {
  readonly mathml: string
  readonly error?: string
  /** Of display math, and of formulas that letters in a line can't write. */
  readonly svg?: string
  readonly widthEx?: number
  readonly heightEx?: number
}

const ERROR = /<merror[^>]*>\s*<mtext[^>]*>([^<]*)/

const lengthInEx = (svg: string, name: 'width' | 'height') =>
  Number(new RegExp(`\\s${name}="([\\d.]+)ex"`).exec(svg)?.[1] ?? 0)

async function typeset(kit: MathKit, { tex: written, display }: MathSpan): Promise<MathTypesetEntry> {
  const tex = withPercentSigns(written)
  try {
    const drawn = await kit.mml(tex, display)
    const error = ERROR.exec(drawn)?.[1]
    if (error !== undefined) return { mathml: sanitizeMathML(drawn), error: decodeHtmlEntities(error) }
    const mathml = sanitizeMathML(drawn.replaceAll(/[\r\n]+\s*/g, ''))
    if (!display && formulaLetters(parseMathML(mathml))) return { mathml }
    const svg = sanitizeMathSvg(await kit.svg(tex, display))
    return { mathml, svg, widthEx: lengthInEx(svg, 'width'), heightEx: lengthInEx(svg, 'height') }
  } catch (error) {
    return { mathml: '', error: messageOf(error) }
  }
}

/** A paper of formulas takes seconds, in which the page must answer. */
const LONGEST_STRETCH_MS = 40

/** Typesets each formula once. The answer holds them by their keys. */
export async function typesetMathBatch(spans: readonly MathSpan[]): Promise<Map<string, MathTypesetEntry>> {
  const entries = new Map<string, MathTypesetEntry>()
  if (spans.length === 0) return entries
  const kit = await loadMathKit()
  let pausedAt = performance.now()
  for (const span of spans) {
    const key = mathKey(span.tex, span.display)
    if (entries.has(key)) continue
    entries.set(key, await typeset(kit, span))
    if (performance.now() - pausedAt < LONGEST_STRETCH_MS) continue
    await nap(0)
    pausedAt = performance.now()
  }
  return entries
}

/** The formula as an SVG element that needs neither fonts nor styles. */
export async function mathToSvg(tex: string, display: boolean): Promise<string> {
  const kit = await loadMathKit()
  return sanitizeMathSvg(await kit.svg(withPercentSigns(tex), display))
}
