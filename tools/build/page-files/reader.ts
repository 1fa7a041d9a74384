import type { ESTree } from 'vite'
import type { PageTreeNode } from '../../../shared/code-runtime/stored-page/page-tree.ts'

/** One page file while it is read. */
export interface Reader {
  readonly file: string
  readonly source: string
  /** The hooks that it imports, each with the key of the site data that it reads. */
  readonly hooks: ReadonlyMap<string, string>
  /** The parts of the site that it imports. */
  readonly parts: ReadonlySet<string>
  /** Markup that stands in an expression. Markup itself holds expressions, and so neither file imports the other. */
  markupOf(node: Markup): PageTreeNode
}

export type Markup = ESTree.JSXElement | ESTree.JSXFragment

interface Placed {
  readonly start: number
}

export function lineOf(source: string, { start }: Placed): readonly [line: number, column: number] {
  const before = source.slice(0, start).split('\n')
  return [before.length, (before.at(-1)?.length ?? 0) + 1]
}

/** Page files have a small language of their own; whatever else TypeScript knows stops the build. */
export function refuse({ file, source }: Pick<Reader, 'file' | 'source'>, node: Placed, why: string): never {
  throw new Error(`${file}:${lineOf(source, node).join(':')}: ${why}`)
}

/** Without brackets and types, which mean nothing once the file has been checked. */
export function bare(node: ESTree.Expression): ESTree.Expression {
  switch (node.type) {
    case 'ParenthesizedExpression':
    case 'TSAsExpression':
    case 'TSNonNullExpression':
    case 'TSSatisfiesExpression':
      return bare(node.expression)
    default:
      return node
  }
}
