import { ownValue } from '@quendal/kit/own-value'
import type { CodeGraph, CompiledModule, ImportBinding } from '../transform'
import type { LinkScope } from './link-scope'
import { isCapitalised, type ModuleObject } from './module-object'
import { isRelative, resolveRelative } from './relative-paths'
import { UnresolvedImport } from './unresolved-import'

/** Puts something in the place of each import that nothing supplies, and notes it. */
export function bindImports({ modules }: CodeGraph, { file, importBindings }: CompiledModule, scope: LinkScope): void {
  for (const binding of importBindings) {
    const { source } = binding
    const module = scope.modules.get(source)
    if (module) bindExport(module, binding, scope)
    else if (!isRelative(source) || resolveRelative(modules.keys(), file, source) === undefined) {
      noteMissingModule(binding, scope)
    }
  }
}

function noteMissingModule({ source, imported, local }: ImportBinding, scope: LinkScope): void {
  if (imported === 'default') scope.missingModule(source).default ??= UnresolvedImport(local, source)
  const name = imported === 'default' && !isRelative(source) ? local : imported
  scope.noteMiss(imported === '*' ? `* as ${local}` : name, source)
}

function bindExport(module: ModuleObject, { source, imported, local }: ImportBinding, scope: LinkScope): void {
  if (imported === '*' || ownValue(module, imported) !== undefined) return
  if (imported === 'default') {
    module.default = UnresolvedImport(local, source)
    scope.noteMiss(local, source)
  } else if (scope.values.has(imported)) {
    module[imported] = scope.values.get(imported)
  } else {
    console.warn(`[code-runtime] "${source}" has no export "${imported}".`)
    if (isCapitalised(imported)) module[imported] = UnresolvedImport(imported, source)
    scope.noteMiss(imported === local ? imported : `${imported} as ${local}`, source)
  }
}
