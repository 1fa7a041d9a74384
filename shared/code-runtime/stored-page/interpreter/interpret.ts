/*
 * Turns the tree of a page file and the site's data into the flat lists of nodes that get drawn.
 * `#node` is the gate that tree nodes pass: it counts the part, lets `#drawn` choose by type, and
 * turns a fault into a note in that place. Expressions go to `evaluate`, and their results come
 * back through `#value`, which may lead to `#node` again for elements. Limits are the exception to
 * local notes: they rise through every node and replace the page.
 */
import { messageOf } from '@quendal/kit/message-of'
import { ownValue } from '@quendal/kit/own-value'
import { isPlainRecord } from '@quendal/kit/unknown-value'
import type { NodeSource, StoredPageNode } from '../draw-nodes'
import { safeStoredElementProps } from '../element-props'
import type { NamedExpression, PageComponent, PageTree, PageTreeNode } from '../page-tree'
import { STORED_PAGE_PRIMITIVES, type StoredPagePrimitive } from '../primitives'
import { isFreeAttribute, isPrototypeName, isSiteAttribute, RESERVED_SITE_NAMES } from '../reserved-names'
import { evaluate, type PageRun, recordOf } from './evaluate'
import { ElementValue, type Frame, PageFunction, Scope } from './scope'
import { endsDrawing, PartsLimitError, StepsLimitError, Work } from './work'

/**
 * Counts components within components, not elements. The page itself has depth 0, and a component
 * can still be placed from depth 20.
 */
const DEEPEST_NESTING = 20
/**
 * Lists, records and elements deeper than this are left out, while texts, numbers and truths still
 * pass.
 */
const DEEPEST_ISLAND_VALUE = 12

/** Handing a value to browser code costs more than evaluating it, and a list may hold itself many times over. */
const STEPS_FOR_ISLAND_VALUE = 50

export interface InterpretOptions {
  /**
   * Used in place of the site's own table, not merged with it.
   */
  readonly primitives?: Readonly<Record<string, StoredPagePrimitive>>
  /** How many items of a list are used. */
  readonly mapMax?: number
  /**
   * How many parts a page may draw, 5000 if not given. One more turns the whole page into a note.
   */
  readonly nodeMax?: number
  /**
   * Fixed once for each page, so its formats agree even if midnight passes during the drawing.
   */
  readonly now?: Date | number
  /** Told each fault, with its line. */
  readonly onError?: (message: string) => void
  /** Whether nodes say where they stand in the file, as an editor needs it. */
  readonly sources?: boolean
}

/**
 * Draws a page file with the site's data. It never throws: a fault becomes a note in the place of what it spoils, and a
 * page that asks for too much becomes one note.
 */
export function interpretStoredPage(
  tree: PageTree,
  data: Readonly<Record<string, unknown>>,
  options: InterpretOptions = {},
): StoredPageNode[] {
  const { mapMax = 500, nodeMax = 5000, now = new Date(), onError } = options
  try {
    const run: PageRun = { data, mapMax, now, work: new Work(nodeMax) }
    return new Drawing(tree, run, options).page()
  } catch (failure) {
    // Whatever ends the drawing is told as too many steps, except the limit on parts, which has
    // its own words. An ordinary fault gets here only from outside a node, such as the `lets` of
    // the main component, and keeps its message.
    const tooMuch = endsDrawing(failure) && !(failure instanceof PartsLimitError)
    const msg = messageOf(tooMuch ? new StepsLimitError() : failure)
    onError?.(msg)
    return [{ t: 'stand', msg }]
  }
}

class Drawing {
  readonly #primitives

  constructor(
    private readonly tree: PageTree,
    private readonly run: PageRun,
    private readonly options: InterpretOptions,
  ) {
    this.#primitives = options.primitives ?? STORED_PAGE_PRIMITIVES
  }

  page(): StoredPageNode[] {
    return this.#component(this.tree.main, {}, { component: null, depth: 0 })
  }

  #component(component: PageComponent, props: object, frame: Frame): StoredPageNode[] {
    // Of its own: a component never sees its caller's names.
    const scope = new Scope(frame)
    scope.bind(component.ps, [props])
    // In order, so each can use the parameters and the names before it. A fault here spoils the
    // whole component and is noted where that component was placed.
    for (const [name, expression] of component.lets) scope.set(name, evaluate(expression, scope, this.run))
    return component.root ? this.#node(component.root, scope) : []
  }

  #nodes(nodes: readonly PageTreeNode[], scope: Scope): StoredPageNode[] {
    return nodes.flatMap((node) => this.#node(node, scope))
  }

  #node(node: PageTreeNode, scope: Scope): StoredPageNode[] {
    this.run.work.countPart()
    try {
      return this.#drawn(node, scope)
    } catch (failure) {
      // Must go on upwards. If it became a note here, the siblings would keep drawing after the
      // limit.
      if (endsDrawing(failure)) throw failure
      const msg = messageOf(failure)
      this.options.onError?.(`line ${node.at?.[0] ?? '?'}: ${msg}`)
      return [{ t: 'stand', msg }]
    }
  }

  #drawn(node: PageTreeNode, scope: Scope): StoredPageNode[] {
    switch (node.t) {
      case 'text':
        return [{ t: 'text', v: node.v }]
      case 'stand':
        // The file already carries this note, so its words are told as they are, without a line.
        this.options.onError?.(node.msg)
        return [{ t: 'stand', msg: node.msg }]
      case 'x':
        return this.#value(evaluate(node.e, scope, this.run))
      case 'frag':
        return this.#nodes(node.kids, scope)
      case 'el': {
        // Comes before the children, so a refused tag fails without drawing them.
        const props = safeStoredElementProps(node.tag, this.#props(node.props, scope))
        return [{ t: 'el', tag: node.tag, props, kids: this.#nodes(node.kids, scope), ...this.#sourceOf(node, scope) }]
      }
      case 'prim': {
        const part = ownValue(this.#primitives, node.name)
        if (!part) throw new Error(`<${node.name}> is not a part this site can draw`)
        const given = Object.entries(this.#props(node.props, scope))
        const props = Object.fromEntries(
          given.filter(([name, value]) => {
            // Neither has a form that a part of the site could take as a property. Children are
            // drawn separately below.
            if (value instanceof PageFunction || value instanceof ElementValue) return false
            return part.props.includes(name) || isFreeAttribute(name)
          }),
        )
        const kids = this.#nodes(node.kids, scope)
        return [{ t: 'prim', name: node.name, cls: part.cls, props, kids, ...this.#sourceOf(node, scope) }]
      }
      case 'island': {
        const { client } = this.tree
        if (!client?.islands.includes(node.name)) {
          throw new Error(`<${node.name}> runs in the browser, but this file carries no browser code for it`)
        }
        if (client.refused) throw new Error(client.refused)
        const props = this.#islandProps(this.#props(node.props, scope))
        return [{ t: 'client', name: node.name, props, kids: this.#nodes(node.kids, scope) }]
      }
      case 'comp':
        return this.#fileComponent(node, scope)
      default:
        throw new Error('This file holds a part that this site does not know')
    }
  }

  #fileComponent(node: PageTreeNode & { t: 'comp' | 'prim' | 'island' }, scope: Scope): StoredPageNode[] {
    const component = ownValue(this.tree.components, node.name)
    if (!component) throw new Error(`<${node.name}> is not defined in this file`)
    const { depth } = scope.frame
    // Checked before the properties are read, so a component that nests itself ends in a note
    // here.
    if (depth > DEEPEST_NESTING) throw new Error(`<${node.name}> nests itself too deep`)
    const props = this.#props(node.props, scope)
    // Children keep the caller's scope, and with it the caller's names and depth. They are drawn
    // only where the component places them, and replace a property named `children`.
    if (node.kids.length > 0) props.children = new ElementValue({ t: 'frag', kids: node.kids }, scope)
    return this.#component(component, props, { component: node.name, depth: depth + 1 })
  }

  #props(named: readonly NamedExpression[], scope: Scope): Record<string, unknown> {
    return recordOf(named, (expression) => evaluate(expression, scope, this.run))
  }

  /** A value in a place where something is drawn. */
  #value(value: unknown): StoredPageNode[] {
    // Makes `open && <b>` draw nothing when `open` is false. The number 0 is not covered and draws
    // as "0".
    if (value === null || value === undefined || typeof value === 'boolean') return []
    if (typeof value === 'string' || typeof value === 'number') return [{ t: 'text', v: String(value) }]
    if (value instanceof ElementValue) return this.#node(value.node, value.scope)
    if (!Array.isArray(value)) throw new Error('an object cannot be drawn as text')
    return value.flatMap((item) => {
      // Texts and empty lists within a list never pass `#node`, so without this count a list that
      // holds itself many times over would escape the limit on parts.
      this.run.work.countListed()
      return this.#value(item)
    })
  }

  /** What of the properties can cross into browser code: plain data, and elements as their drawn nodes. */
  #islandProps(props: Readonly<Record<string, unknown>>): Record<string, unknown> {
    // Only the names at the top are filtered, so a record inside a property keeps such a key.
    const ofAuthor = Object.entries(props).filter(([name]) => !isSiteAttribute(name))
    return this.#flat(Object.fromEntries(ofAuthor), 0) as Record<string, unknown>
  }

  /** Nothing for what cannot cross. */
  #flat(value: unknown, depth: number): unknown {
    this.run.work.countSteps(STEPS_FOR_ISLAND_VALUE)
    if (value === null || ['string', 'number', 'boolean'].includes(typeof value)) return value
    if (depth > DEEPEST_ISLAND_VALUE) return undefined
    // `recordOf` refuses `__flat` as a name in a file, so a record written there cannot pass for
    // drawn nodes.
    if (value instanceof ElementValue) return { __flat: this.#node(value.node, value.scope) }
    const crosses = (item: unknown) => item !== undefined
    if (Array.isArray(value)) {
      // Cut first and filtered afterwards: items that cannot cross still use up places among the
      // first `mapMax`, and those behind them move up.
      return value
        .slice(0, this.run.mapMax)
        .map((item) => this.#flat(item, depth + 1))
        .filter(crosses)
    }
    if (!isPlainRecord(value)) return undefined
    const entries = Object.entries(value)
      .filter(([name]) => !isPrototypeName(name) && !RESERVED_SITE_NAMES.test(name))
      .map(([name, item]) => [name, this.#flat(item, depth + 1)] as const)
    return Object.fromEntries(entries.filter(([, item]) => crosses(item)))
  }

  #sourceOf({ at, to = at }: PageTreeNode, scope: Scope): { src?: NodeSource } {
    // Without an end in the file, the start serves as both: `[2, 5]` gives `[2, 5, 2, 5]`.
    if (!this.options.sources || !at || !to) return {}
    return { src: { pos: [...at, ...to], in: scope.frame.component } }
  }
}
