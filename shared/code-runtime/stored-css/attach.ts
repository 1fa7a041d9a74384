import { asError } from './read-or-ensure'

/** Marks a root whose classes are watched, and the wrapper of a page file that has a style sheet of its own. */
export const STORED_CSS_ATTRIBUTE = 'data-orvek-stored-css'
const SHEET_ATTRIBUTE = `${STORED_CSS_ATTRIBUTE}-sheet`
const STATIC_ATTRIBUTE = 'data-orvek-static-classes'

/** Keeps a page file's own style sheet away from the islands in it. */
export const STORED_CSS_ISLAND_GUARD = ':where(:not([data-orvek-primitive="island"] *))'

/** Compiles utility classes. */
export interface StoredCssEngine {
  /** The whole style sheet of these classes. */
  build(classes: ReadonlySet<string>): string
}

export interface AttachOptions {
  /** The engine is large: given as a function, it is loaded when a class first needs it. */
  readonly engine: (() => StoredCssEngine | Promise<StoredCssEngine>) | StoredCssEngine | Promise<StoredCssEngine>
  /** The classes that need no compiling. */
  readonly covered?: () => ReadonlySet<string>
  /** False when classes that were static at save may lack their rules. */
  readonly staticMarksHold?: () => boolean
  readonly onError?: (error: Error) => void
}

export interface StoredCssAttachment {
  stop(): void
  readonly classes: ReadonlySet<string>
  readonly compiledOnDemand: ReadonlySet<string>
}

/** Gives the classes under the root that no sheet covers their rules, also those that come later. */
export function attachStoredCss(root: Element, options: AttachOptions): StoredCssAttachment {
  const { engine: source, covered, staticMarksHold, onError } = options
  const classes = new Set<string>()
  const staticClasses = new Set<string>()
  const compiled = new Set<string>()
  let engine: StoredCssEngine | undefined
  let asked = false
  let stopped = false

  root.setAttribute(STORED_CSS_ATTRIBUTE, '')
  const sheet = root.ownerDocument.createElement('style')
  sheet.setAttribute(SHEET_ATTRIBUTE, '')
  root.ownerDocument.head.append(sheet)

  const note = (element: Element): boolean => {
    const isStatic = element.matches(`[${STATIC_ATTRIBUTE}], [${STATIC_ATTRIBUTE}="tree"] *`)
    const seen = isStatic ? staticClasses : classes
    const before = seen.size
    for (const name of element.classList) seen.add(name)
    return seen.size > before
  }
  const noteTree = (node: Node): boolean => {
    if (!(node instanceof Element)) return false
    return [node, ...node.querySelectorAll('[class]')].map(note).includes(true)
  }

  async function askForEngine() {
    if (asked) return
    asked = true
    try {
      engine = await (typeof source === 'function' ? source() : source)
      rebuild()
    } catch (failure) {
      onError?.(asError(failure))
    }
  }

  function rebuild() {
    if (stopped) return
    const done = covered?.() ?? new Set()
    const seen = staticMarksHold?.() === false ? [...classes, ...staticClasses] : [...classes]
    const needed = seen.filter((name) => !done.has(name) && !compiled.has(name))
    if (needed.length === 0) return
    if (!engine) {
      void askForEngine()
      return
    }
    for (const name of needed) compiled.add(name)
    try {
      sheet.textContent = engine.build(compiled)
    } catch (failure) {
      onError?.(asError(failure))
    }
  }

  const watch = new MutationObserver((changes) => {
    const isNew = changes.map((change) =>
      change.type === 'attributes'
        ? note(change.target as Element)
        : [...change.addedNodes].map(noteTree).includes(true),
    )
    if (isNew.includes(true)) rebuild()
  })
  watch.observe(root, { subtree: true, childList: true, attributeFilter: ['class'] })
  noteTree(root)
  if (typeof source !== 'function') void askForEngine()
  rebuild()

  return {
    classes,
    compiledOnDemand: compiled,
    stop() {
      stopped = true
      watch.disconnect()
      sheet.remove()
      root.removeAttribute(STORED_CSS_ATTRIBUTE)
    },
  }
}
