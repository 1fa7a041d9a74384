import { readFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { type ESTree, parseSync } from 'vite'
import type {
  NamedExpression,
  PageComponent,
  PageTree,
  PageTreeNode,
} from '../../../shared/code-runtime/stored-page/page-tree.ts'
import { STORED_PAGE_HOOKS, STORED_PAGE_PRIMITIVES } from '../../../shared/code-runtime/stored-page/primitives.ts'
import { expressionOf, namesOf, parameterOf } from './expressions.ts'
import { markupOf, valueNode } from './markup.ts'
import { type Reader, refuse } from './reader.ts'

/** A page tree as the platform stores it. */
type CompiledPage = PageTree & {
  readonly v: 1
  readonly kind: 'tree'
  /** The parts of the site that it draws. */
  readonly uses: readonly string[]
}

const SITE = '@quendal/site'
const SITE_FUNCTIONS = ['cn', 'fmt']

/** By name. A stored page has one table of them, whichever files they came from. */
type Components = Map<string, PageComponent>

/**
 * What the platform makes of a page file when it is published: its default export, and the components that it draws.
 * Components may stand in other files, which are found beside this one.
 */
export function compilePageFile(path: string, source = readFileSync(path, 'utf8')): CompiledPage {
  const all: Components = new Map()
  const main = readPageFile(path, source, all)
  if (!main) throw new Error(`${path}: A page file has a page as its default export.`)
  const components = drawnBy(main, all)
  const uses = new Set([main, ...Object.values(components)].flatMap((component) => namesIn(component, 'prim')))
  return { v: 1, kind: 'tree', uses: [...uses], main, components, client: null }
}

/** Answers the default export, and adds the components. */
function readPageFile(path: string, source: string, components: Components): PageComponent | undefined {
  const { program, errors } = parseSync(path, source)
  const [error] = errors
  if (error) refuse({ file: path, source }, { start: error.labels[0]?.start ?? 0 }, error.message)

  const hooks = new Map<string, string>()
  const parts = new Set<string>()
  const reader: Reader = { file: path, source, hooks, parts, markupOf: (node) => markupOf(node, reader) }
  for (const statement of program.body) {
    if (statement.type !== 'ImportDeclaration' || statement.importKind === 'type') continue
    const from = statement.source.value
    if (from === SITE) takeSiteImports(statement, reader, hooks, parts)
    else if (from.startsWith('.')) {
      const other = `${join(dirname(path), from)}.tsx`
      readPageFile(other, readFileSync(other, 'utf8'), components)
    } else refuse(reader, statement, `A page file imports ${SITE}, and files beside it.`)
  }

  let main: PageComponent | undefined
  for (const statement of program.body) {
    const isExported = statement.type === 'ExportDefaultDeclaration' || statement.type === 'ExportNamedDeclaration'
    const declared = isExported ? statement.declaration : statement
    if (declared?.type === 'FunctionDeclaration') {
      const component = componentOf(declared, reader)
      if (statement.type === 'ExportDefaultDeclaration') main = component
      else addComponent(declared, component, components, reader)
    } else if (declared?.type !== 'ImportDeclaration' && !declared?.type.startsWith('TS')) {
      refuse(reader, statement, 'A page file holds imports, types and functions that draw.')
    }
  }
  return main
}

function addComponent(declared: ESTree.Function, component: PageComponent, all: Components, reader: Reader): void {
  const name = declared.id?.name ?? ''
  const other = all.get(name)
  // A file that two others import comes twice.
  const isSame = other === undefined || JSON.stringify(other) === JSON.stringify(component)
  if (!isSame) refuse(reader, declared, `Another file has a component ${name} too.`)
  all.set(name, component)
}

function takeSiteImports(
  statement: ESTree.ImportDeclaration,
  reader: Reader,
  hooks: Map<string, string>,
  parts: Set<string>,
): void {
  for (const specifier of statement.specifiers) {
    const { name } = specifier.local
    if (specifier.type !== 'ImportSpecifier') refuse(reader, specifier, 'Import the parts of the site by their names.')
    const key = Object.hasOwn(STORED_PAGE_HOOKS, name) && STORED_PAGE_HOOKS[name as keyof typeof STORED_PAGE_HOOKS]
    if (key) hooks.set(name, key)
    else if (Object.hasOwn(STORED_PAGE_PRIMITIVES, name)) parts.add(name)
    else if (!SITE_FUNCTIONS.includes(name)) refuse(reader, specifier, `The site has no ${name}.`)
  }
}

function componentOf(component: ESTree.Function, reader: Reader): PageComponent {
  const lets: NamedExpression[] = []
  const ps = component.params.map((parameter) => parameterOf(parameter as ESTree.ParamPattern, reader))
  return { ps, lets, root: rootOf(component.body?.body ?? [], lets, reader) }
}

/** Names come first, then what is drawn: at once, or by the first condition that holds. */
function rootOf(statements: readonly ESTree.Statement[], lets: NamedExpression[], reader: Reader): PageTreeNode | null {
  const [statement, ...rest] = statements
  if (!statement) return null
  switch (statement.type) {
    case 'VariableDeclaration':
      for (const { id, init } of statement.declarations) {
        if (!init) refuse(reader, id, 'A name has a value.')
        const value = expressionOf(init, reader)
        if (id.type === 'Identifier') lets.push([id.name, value])
        else if (id.type === 'ObjectPattern') {
          for (const [p, name] of namesOf(id, reader)) lets.push([name, { k: 'mem', o: value, p }])
        } else refuse(reader, id, 'A list cannot be taken apart here.')
      }
      return rootOf(rest, lets, reader)
    case 'IfStatement': {
      const { test, consequent, alternate } = statement
      const drawn = (node: PageTreeNode | null) => ({ k: 'jsx', n: node ?? { t: 'frag', kids: [] } }) as const
      const a = drawn(rootOf(consequent.type === 'BlockStatement' ? consequent.body : [consequent], lets, reader))
      const b = drawn(rootOf(alternate ? [alternate] : rest, lets, reader))
      return { t: 'x', e: { k: 'cond', c: expressionOf(test, reader), a, b } }
    }
    case 'ReturnStatement':
      return statement.argument ? valueNode(statement.argument, reader) : null
    default:
      return refuse(reader, statement, `A page file has no ${statement.type}.`)
  }
}

/** What a component draws by its name. */
const namesIn = (component: PageComponent, kind: 'prim' | 'comp'): string[] =>
  [...JSON.stringify(component).matchAll(new RegExp(`"t":"${kind}","name":"(\\w+)"`, 'g'))].map(([, name = '']) => name)

/** The components that the page draws, and those that these draw. The others came along with their file. */
function drawnBy(main: PageComponent, all: Components): Record<string, PageComponent> {
  const drawn: Record<string, PageComponent> = {}
  const visit = (component: PageComponent) => {
    for (const name of namesIn(component, 'comp')) {
      const found = all.get(name)
      if (!found) throw new Error(`<${name}> is drawn, but defined nowhere.`)
      if (Object.hasOwn(drawn, name)) continue
      drawn[name] = found
      visit(found)
    }
  }
  visit(main)
  return drawn
}
