import { messageOf } from '@quendal/kit/message-of'
import { type ComponentType, isValidElement } from 'react'
import { demandedScopeEntries, type ScopeSpec } from '../scope'
import type { CodeError, CodeGraph, CompiledModule, MediaRewrite, TransformOptions } from '../transform'
import { bannedSentence } from './banned-substitutes'
import { bindImports } from './bind-imports'
import { buildScope, type LinkScope } from './link-scope'
import { isRelative } from './relative-paths'
import { ModuleRunner } from './run-modules'
import type { UnresolvedImportRecord } from './unresolved-import'

export interface LinkOptions extends TransformOptions {
  /** Refuses code that imports something that nothing supplies. */
  readonly requireEveryImport?: boolean
  /** The name of the component in a file that exports none by default. */
  readonly componentCandidate?: string
  /** Names the linked code for `onUnresolved`. */
  readonly origin?: string
  readonly onUnresolved?: (origin: string | undefined, misses: readonly UnresolvedImportRecord[]) => void
}

export type CodeLinkResult =
  | {
      readonly ok: true
      // biome-ignore lint/suspicious/noExplicitAny: What a stored component takes is known to its author alone.
      readonly Component: ComponentType<any>
      /** A text for each import or name that nothing supplies. */
      readonly unresolved: readonly string[]
      readonly unresolvedImports: readonly UnresolvedImportRecord[]
      readonly mediaRewrites: readonly MediaRewrite[]
    }
  | { readonly ok: false; readonly error: CodeError }

const refused = (code: string, message: string, diagnostic?: string): CodeLinkResult => ({
  ok: false,
  error: { code, message, retryable: false, ...(diagnostic !== undefined && { diagnostic }) },
})

const nameAndMessage = (failure: unknown) =>
  failure instanceof Error ? `${failure.name}: ${failure.message}` : messageOf(failure)

/** A failure of one file, which is named where there are others. */
function failureIn({ modules }: CodeGraph, file: string, message: string): CodeLinkResult {
  return refused('evaluation_error', modules.size > 1 ? `${file}: ${message}` : message, file)
}

function demandedBy({ code, requiredPaths, declaredTopLevel, jsxBoundLocally = [] }: CompiledModule): string[] {
  return demandedScopeEntries(code, requiredPaths, [...declaredTopLevel, ...jsxBoundLocally])
}

/** Makes a component of compiled code. What is wrong with the code is an answer, not an exception. */
export function linkCodeGraph(graph: CodeGraph, spec: ScopeSpec, options: LinkOptions = {}): CodeLinkResult {
  const modules = [...graph.modules.values()]
  // No file of it may run, since what the substitutes cannot stop would reach the person's session.
  for (const { file, breaches: [banned] = [] } of modules) {
    if (banned !== undefined) return failureIn(graph, file, bannedSentence(banned))
  }

  const demanded = new Set(modules.flatMap(demandedBy))
  let scope: LinkScope
  try {
    scope = buildScope({ ...spec, entries: [...new Set([...(spec.entries ?? []), ...demanded])] })
  } catch (failure) {
    return refused('scope_error', `The import scope could not be built: ${nameAndMessage(failure)}`)
  }
  const pending = scope.pending.filter((path) => demanded.has(path))
  if (pending.length > 0) {
    const message = `The scope entries ${pending.join(', ')} are still loading. Call prepareScope(spec) before compiling.`
    return { ok: false, error: { code: 'scope_not_ready', message, retryable: true } }
  }
  try {
    for (const module of modules) bindImports(graph, module, scope)
  } catch (failure) {
    return refused('scope_error', `The imports could not be linked: ${nameAndMessage(failure)}`)
  }
  if (options.requireEveryImport) {
    const unsupplied = unsuppliedImports(modules, scope)
    if (unsupplied.length > 0) return refused('unsupplied_import', unsuppliedWords(unsupplied), unsupplied.join(','))
  }
  return runGraph(graph, scope, options)
}

const unsuppliedImports = (modules: readonly CompiledModule[], scope: LinkScope) =>
  [...new Set(modules.flatMap(({ requiredPaths }) => requiredPaths))].filter(
    (path) => !isRelative(path) && !scope.modules.has(path),
  )

function unsuppliedWords(paths: readonly string[]): string {
  const quoted = paths.map((path) => `"${path}"`).join(', ')
  const them = paths.length > 1 ? 'them' : 'it'
  return `This component imports ${quoted}, which no package in this app supplies. Add ${them} to the kind component scope (@quendal/rich-content kindComponentScope).`
}

const isComponent = (value: unknown): value is ComponentType =>
  typeof value === 'function' ||
  (typeof value === 'object' && value !== null && '$$typeof' in value && !isValidElement(value))

function runGraph(graph: CodeGraph, scope: LinkScope, options: LinkOptions): CodeLinkResult {
  const { componentCandidate, origin, onUnresolved } = options
  const candidates = graph.modules.get(graph.entry)?.componentCandidates ?? []
  const candidate = candidates.find((name) => name === componentCandidate) ?? candidates.at(-1)
  const runner = new ModuleRunner(graph, scope)
  let Component: unknown
  try {
    Component = runner.component(candidate)
  } catch (failure) {
    return failureIn(graph, runner.currentFile, messageOf(failure))
  }

  const misses = [...scope.unresolved]
  onUnresolved?.(origin, misses)
  if (!isComponent(Component)) {
    const message =
      'This code compiled but returned nothing to render. Export a React component by default from the entry file.'
    return refused('no_component', message, graph.entry)
  }
  return {
    ok: true,
    Component,
    unresolved: misses.map(({ identifier, importPath }) =>
      importPath === null ? identifier : `${identifier} from "${importPath}"`,
    ),
    unresolvedImports: misses,
    mediaRewrites: [...graph.modules.values()].flatMap(({ mediaRewrites = [] }) => mediaRewrites),
  }
}
