import type { PageExpression, PageParameter, PageTreeNode } from '../page-tree'
import { readMember } from './members'

/** The component of the file that is being drawn. */
export interface Frame {
  /** Null for the page itself. */
  readonly component: string | null
  /** In how many components it lies. */
  readonly depth: number
}

export class Scope {
  readonly #values = new Map<string, unknown>()

  constructor(
    readonly frame: Frame,
    private readonly outer?: Scope,
  ) {}

  set(name: string, value: unknown): void {
    this.#values.set(name, value)
  }

  get(name: string): unknown {
    for (let scope: Scope | undefined = this; scope; scope = scope.outer) {
      if (scope.#values.has(name)) return scope.#values.get(name)
    }
    throw new Error(`"${name}" is not defined in this file`)
  }

  bind(parameters: readonly PageParameter[], given: readonly unknown[]): void {
    for (const [index, parameter] of parameters.entries()) {
      if (parameter.kind === 'id') this.set(parameter.n, given[index])
      else for (const [key, local] of parameter.names) this.set(local, readMember(given[index], key))
    }
  }
}

/** A node as a value, with the scope it was written in. It is drawn where it lands. */
export class ElementValue {
  constructor(
    readonly node: PageTreeNode,
    readonly scope: Scope,
  ) {}
}

/** An arrow function of a page file. It is no function of ours, so that nothing but a list method can call it. */
export class PageFunction {
  constructor(
    readonly parameters: readonly PageParameter[],
    readonly body: PageExpression,
    readonly scope: Scope,
  ) {}
}
