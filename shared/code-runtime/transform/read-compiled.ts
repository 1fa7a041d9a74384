import type { NodePath, PluginObject, types, Visitor } from '@babel/core'
import { transform } from '@babel/standalone'
import { bannedNameIn, SOURCE_GATE_LISTS } from '../source-gate'
import type { CompiledModule, NameUse } from './code-graph'

const SUBSTITUTED: readonly string[] = [...SOURCE_GATE_LISTS.bannedGlobals, ...SOURCE_GATE_LISTS.bannedCallables]

type CompiledNames = Pick<CompiledModule, 'requiredPaths' | 'freeNames' | 'breaches'>

/** Whether React is asked for an element of this component, as it is for each tag once that is compiled. */
function isTag({ node, parent }: NodePath): boolean {
  if (parent.type !== 'CallExpression' || parent.arguments[0] !== node) return false
  const { callee } = parent
  const called = callee.type === 'SequenceExpression' ? callee.expressions.at(-1) : callee
  if (called?.type !== 'MemberExpression') return false
  return called.property.type === 'Identifier' && called.property.name === 'createElement'
}

function requiredPath(parent: types.Node): string | undefined {
  const required = parent.type === 'CallExpression' ? parent.arguments[0] : undefined
  return required?.type === 'StringLiteral' ? required.value : undefined
}

/** What compiled code takes from its surroundings. */
export function readCompiled(file: string, code: string): CompiledNames {
  const requiredPaths = new Set<string>()
  const freeNames = new Map<string, NameUse>()
  const breaches = new Set<string>()

  const reader: Visitor = {
    enter({ node, scope }) {
      const banned = bannedNameIn(node, (name) => !scope.getBinding(name))
      if (banned !== undefined) breaches.add(banned)
      // Also where it is only written: `fetch = …` would else replace what the whole page fetches with.
      if (node.type === 'Identifier' && SUBSTITUTED.includes(node.name) && !scope.getBinding(node.name)) {
        freeNames.set(node.name, 'value')
      }
    },
    ReferencedIdentifier(path) {
      const { name } = path.node
      if (path.scope.getBinding(name)) return
      freeNames.set(name, isTag(path) && freeNames.get(name) !== 'value' ? 'tag' : 'value')
      const required = name === 'require' ? requiredPath(path.parent) : undefined
      if (required !== undefined) requiredPaths.add(required)
    },
  }
  const plugin = (): PluginObject => ({
    name: 'code-runtime-read-compiled',
    visitor: { Program: (program) => program.traverse(reader) },
  })
  transform(code, {
    filename: file,
    sourceType: 'script',
    code: false,
    configFile: false,
    babelrc: false,
    plugins: [plugin],
  })
  for (const name of SOURCE_GATE_LISTS.bannedReflection) if (freeNames.has(name)) breaches.add(name)
  return { requiredPaths: [...requiredPaths], freeNames, ...(breaches.size > 0 && { breaches: [...breaches] }) }
}
