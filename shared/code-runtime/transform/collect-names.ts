import type { NodePath, PluginObject, types } from '@babel/core'
import type { ImportBinding } from './code-graph'

const nameOf = (node: types.Identifier | types.StringLiteral) =>
  node.type === 'StringLiteral' ? node.value : node.name

function importedNameOf(specifier: types.ImportDeclaration['specifiers'][number]): string {
  if (specifier.type === 'ImportNamespaceSpecifier') return '*'
  return specifier.type === 'ImportDefaultSpecifier' ? 'default' : nameOf(specifier.imported)
}

/** It looks when all else is done: by then imports that served as types alone are gone. */
export const collectImports = (bindings: ImportBinding[]) => (): PluginObject => ({
  name: 'code-runtime-collect-imports',
  visitor: {
    Program: {
      exit(program) {
        for (const { node } of program.get('body')) {
          if (node.type !== 'ImportDeclaration' || node.importKind === 'type') continue
          for (const specifier of node.specifiers) {
            if (specifier.type === 'ImportSpecifier' && specifier.importKind === 'type') continue
            const { local } = specifier
            bindings.push({ local: local.name, source: node.source.value, imported: importedNameOf(specifier) })
          }
        }
      },
    },
  },
})

export interface TopLevelNames {
  declaredTopLevel: string[]
  jsxBoundLocally: string[]
}

/** `Chart` of `<Chart.Line>`. */
function rootNameOf(tag: types.JSXOpeningElement['name']): string | undefined {
  if (tag.type === 'JSXMemberExpression') return rootNameOf(tag.object)
  return tag.type === 'JSXIdentifier' ? tag.name : undefined
}

function tagsBoundLocally(program: NodePath<types.Program>): string[] {
  const isBoundEverywhere = new Map<string, boolean>()
  program.traverse({
    JSXOpeningElement({ node, scope }) {
      const name = rootNameOf(node.name)
      if (name === undefined) return
      const binding = scope.getBinding(name)
      const isBound = binding !== undefined && binding.kind !== 'module'
      isBoundEverywhere.set(name, isBound && isBoundEverywhere.get(name) !== false)
    },
  })
  return [...isBoundEverywhere].filter(([, isBound]) => isBound).map(([name]) => name)
}

export const collectTopLevel = (names: TopLevelNames) => (): PluginObject => ({
  name: 'code-runtime-collect-top-level',
  visitor: {
    Program(program) {
      names.jsxBoundLocally = tagsBoundLocally(program)
      names.declaredTopLevel = Object.values(program.scope.bindings)
        .filter(({ kind, path }) => path.parent.type !== 'ImportDeclaration' && kind !== 'param')
        .map(({ identifier }) => identifier.name)
    },
  },
})
