import type { Element, ElementContent, Root } from 'hast'
import { LateEngine } from '../../../blocks/late-engine/late-engine'
import { nodeText } from '../../node-text'
import type { ParseFile } from '../parse-data'

interface TypesetOptions {
  readonly display: boolean
  /** How many formulas the text holds around this one. */
  readonly formulas?: number
}

/** Typesets a formula. It throws what it can't read. */
export type Typesetter = (tex: string, options: TypesetOptions) => readonly ElementContent[]

const engine = new LateEngine<Typesetter>(() => import('./typesetter'))

const FONT_WAIT_MS = 2500
/** Without these a formula would first be drawn in other letters, and jump. */
const FACES = ['1em KaTeX_Main', 'bold 1em KaTeX_Main', 'italic 1em KaTeX_Math', '1em KaTeX_Size1', '1em KaTeX_Size2']

/** A quick test: a text without these holds no formula. */
export const sourceMayHaveMath = (text: string): boolean => text.includes('$$') || /(?:```|~~~)\s*math/.test(text)

export const installMathEngine = (typesetter: Typesetter): void => engine.install(typesetter)
export const isMathEngineReady = (): boolean => engine.pass !== undefined

/** The listener is called once. */
export function onMathEngineReady(listener: () => void): () => void {
  const remove = engine.onChange(() => {
    if (!isMathEngineReady()) return
    remove()
    listener()
  })
  return remove
}

export const loadMathEngine = (): Promise<void> => engine.load()

async function fontsLoaded(): Promise<void> {
  const fonts = globalThis.document?.fonts
  if (!fonts) return
  let timer: ReturnType<typeof setTimeout> | undefined
  const limit = new Promise((resolve) => {
    timer = setTimeout(resolve, FONT_WAIT_MS)
  })
  await Promise.race([limit, Promise.allSettled(FACES.map((face) => fonts.load(face)))])
  clearTimeout(timer)
}

let loadingWithFonts: Promise<void> | undefined

/** Also waits for the letters of formulas, but never long. */
export function loadMathEngineWithFonts(): Promise<void> {
  loadingWithFonts ??= loadMathEngine().then(fontsLoaded, (error: unknown) => {
    loadingWithFonts = undefined
    throw error
  })
  return loadingWithFonts
}

const classesOf = ({ properties }: Element): readonly (string | number)[] =>
  Array.isArray(properties.className) ? properties.className : []

const isMathItself = (element: Element) =>
  classesOf(element).some((name) => name === 'language-math' || name === 'math-display' || name === 'math-inline')

/** The element that holds the formula, for the element itself or the `pre` around it. */
function formulaOf(element: Element): Element | undefined {
  if (isMathItself(element)) return element
  const first = element.tagName === 'pre' ? element.children.find((child) => child.type === 'element') : undefined
  return first && isMathItself(first) ? first : undefined
}

interface Formula {
  readonly tex: string
  readonly display: boolean
  readonly element: Element
}

function replaceFormulas(parent: Root | Element, draw: (formula: Formula) => readonly ElementContent[]): boolean {
  let found = false
  for (let index = 0; index < parent.children.length; index++) {
    const child = parent.children[index]
    if (child?.type !== 'element') continue
    const formula = formulaOf(child)
    if (!formula) {
      found = replaceFormulas(child, draw) || found
      continue
    }
    const display = child.tagName === 'pre' || classesOf(formula).includes('math-display')
    const drawn = draw({ tex: nodeText(formula), display, element: child })
    parent.children.splice(index, 1, ...drawn)
    index += drawn.length - 1
    found = true
  }
  return found
}

const asWritten = (
  { tex, display, element: { position } }: Formula,
  mark: Readonly<Record<string, string>>,
): Element => ({
  type: 'element',
  tagName: display ? 'div' : 'span',
  properties: { className: ['whitespace-pre-wrap'], ...mark },
  children: [{ type: 'text', value: tex }],
  ...(position && { position }),
})

/** Draws each formula as its source for the moment. The answer tells whether there is one. */
const markPendingMath = (tree: Root): boolean =>
  replaceFormulas(tree, (formula) => [asWritten(formula, { dataMathPending: '' })])

const countFormulas = (parent: Root | Element): number =>
  parent.children.reduce((count, child) => {
    if (child.type !== 'element') return count
    return count + (formulaOf(child) ? 1 : countFormulas(child))
  }, 0)

function typeset(tree: Root, typesetter: Typesetter): void {
  const formulas = countFormulas(tree)
  replaceFormulas(tree, (formula) => {
    try {
      return typesetter(formula.tex, { display: formula.display, formulas })
    } catch {
      // Only whoever wrote the formula could act on the error. They see what they wrote.
      return [asWritten(formula, { dataMathUnreadable: '' })]
    }
  })
}

/** The step of the pipeline that typesets formulas. */
export function mathTransform() {
  return (tree: Root, file: ParseFile): void => {
    const typesetter = engine.pass
    if (typesetter) typeset(tree, typesetter)
    else if (markPendingMath(tree)) file.data.mathPending = true
  }
}
