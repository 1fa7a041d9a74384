import { ownValue } from '@quendal/kit/own-value'
import type { ScopeEntry, ScopeModule } from '../scope'
import { UnresolvedImport } from './unresolved-import'

/** What an import of a path answers. Compiled code takes the `default` of one with `__esModule`. */
export type ModuleObject = Record<string, unknown>

export const isCapitalised = (name: string) => /^\p{Lu}/u.test(name)

/** An export by its name; for `default` the whole module where it has no default export. */
function exportOf(module: ScopeModule, name: string): unknown {
  const value = ownValue(module, name)
  return name === 'default' ? (value ?? module) : value
}

export function moduleObjectOf({ strategy, exportMap = {} }: ScopeEntry, module: ScopeModule): ModuleObject {
  if (strategy === 'namespace') {
    const whole = exportOf(module, 'default')
    return { ...(whole as ScopeModule), default: whole, __esModule: true }
  }
  const object: ModuleObject = { ...module, __esModule: true }
  for (const [exported, name] of Object.entries(exportMap)) {
    object[name] = exportOf(module, exported)
    if (exported === 'default') object.default = object[name]
  }
  return object
}

/**
 * A module that answers a marked note for each component that it lacks; `onMiss` hears of each once. It does not copy
 * the module, since the icon set has thousands of exports and every component is given it.
 */
export function safeProxyOf(path: string, module: ScopeModule, onMiss: (name: string) => void): ModuleObject {
  const added: ModuleObject = { __esModule: true }
  const exportNamed = (name: string | symbol) =>
    typeof name === 'string' ? (ownValue(added, name) ?? ownValue(module, name)) : undefined
  return new Proxy(added, {
    get(_, name) {
      const value = exportNamed(name)
      if (value !== undefined || typeof name === 'symbol' || !isCapitalised(name)) return value
      onMiss(name)
      added[name] = UnresolvedImport(name, path)
      return added[name]
    },
    set(_, name: string, value) {
      added[name] = value
      return true
    },
    has: (_, name) => exportNamed(name) !== undefined || (typeof name === 'string' && isCapitalised(name)),
    ownKeys: () => [...new Set([...Object.keys(added), ...Object.keys(module)])],
    getOwnPropertyDescriptor(_, name) {
      const value = exportNamed(name)
      return value === undefined ? undefined : { value, writable: true, enumerable: true, configurable: true }
    },
  })
}

/** What of a module stored code may use without importing it. */
export function bareNamesOf(entry: ScopeEntry, module: ScopeModule): [name: string, value: unknown][] {
  const { strategy, exports = [], exportMap = {}, namespaceName } = entry
  if (strategy === 'namespace') return namespaceName ? [[namespaceName, exportOf(module, 'default')]] : []
  if (strategy === 'named') {
    const names = [...exports.map((name) => [name, name] as const), ...Object.entries(exportMap)]
    return names
      .map(([exported, name]): [string, unknown] => [name, exportOf(module, exported)])
      .filter(([, value]) => value !== undefined)
  }
  return Object.entries(module).filter(
    ([name]) => name !== 'default' && name !== '__esModule' && !Object.hasOwn(globalThis, name),
  )
}
