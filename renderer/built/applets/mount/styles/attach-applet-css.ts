import { attachStoredCss } from '@quendal/code-runtime/stored-css'
import { globalSlot } from '@quendal/kit/global-slot'
import type { ClassCompiler } from './class-compiler'
import { classesIn, pageClasses } from './page-classes'
import { type AppletSheet, styleCounts } from './stored-sheet'

const COUNT_ATTRIBUTE = 'data-applet-compiled-classes'
const NONE: ReadonlySet<string> = new Set()

interface CompilerSlot {
  compiler?: Promise<ClassCompiler>
}

/** The page's one compiler. A start that failed is forgotten. */
export function runtimeClassCompiler(): Promise<ClassCompiler> {
  const slot = globalSlot<CompilerSlot>('quendal.applets.class-compiler', () => ({}))
  slot.compiler ??= import('./class-compiler').then(({ startClassCompiler }) => startClassCompiler())
  slot.compiler.catch(() => {
    slot.compiler = undefined
  })
  return slot.compiler
}

/** The classes under an applet's root that need no compiling. */
export const coveredClasses = (sheet: AppletSheet, page: Document): ReadonlySet<string> =>
  new Set([...pageClasses(page), ...(sheet.row?.classes ?? [])])

/** Gives the classes under an applet's root their rules where the page's own sheets have none. */
export function attachAppletCss(root: Element, sheet: AppletSheet): { stop(): void } {
  const { ownerDocument: page } = root
  const produced = new Set<string>()
  let covered: { readonly row: AppletSheet['row']; readonly classes: ReadonlySet<string> } | undefined
  let compiles = false
  root.setAttribute(COUNT_ATTRIBUTE, '0')

  function coveredNow(): ReadonlySet<string> {
    if (covered?.row !== sheet.row || !covered) covered = { row: sheet.row, classes: coveredClasses(sheet, page) }
    return covered.classes
  }
  function count(css: string, asked: ReadonlySet<string>): void {
    const before = produced.size
    const drawn = new Set(classesIn(css))
    for (const name of asked) if (drawn.has(name) && !coveredNow().has(name)) produced.add(name)
    styleCounts().compiledOnDemand += produced.size - before
    root.setAttribute(COUNT_ATTRIBUTE, String(produced.size))
  }

  return attachStoredCss(root, {
    // From its first class on, the compiler gets them all. Which of two rules holds depends on their order, and it keeps
    // that only among its own.
    covered: () => (compiles ? NONE : coveredNow()),
    engine: async () => {
      const compiler = await runtimeClassCompiler()
      compiles = true
      return {
        build(classes) {
          const css = compiler.build([...classes])
          count(css, classes)
          return css
        },
      }
    },
    onError: (failure) =>
      console.warn('[applets] the run-time compiler did not start; classes outside stored CSS stay undrawn', failure),
  })
}
