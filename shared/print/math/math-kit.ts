// The typesetter for SVG and MathML is large, so it is loaded with the first formula that needs it.

export interface MathKit {
  /** The formula as MathML. What can't be read gives an `merror` with the reason. */
  mml(tex: string, display: boolean): Promise<string>
  /** The formula as an SVG document that needs no fonts and no style sheet. */
  svg(tex: string, display: boolean): Promise<string>
}

const SLOT = Symbol.for('quendal.print.document.mathjax')
const slots = globalThis as { [SLOT]?: Promise<MathKit> | undefined }

/** One kit for all copies of this module in a page. After a failed load the next call loads again. */
export function loadMathKit(): Promise<MathKit> {
  const known = slots[SLOT]
  if (known) return known
  const loading: Promise<MathKit> = import('./mathjax').then(({ mathKit }) => mathKit)
  slots[SLOT] = loading
  loading.catch(() => {
    if (slots[SLOT] === loading) slots[SLOT] = undefined
  })
  return loading
}
